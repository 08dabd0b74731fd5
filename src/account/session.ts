let session = 0

/** Every sign-in and every sign-out begins a new session. */
export const beginSession = () => void session++

/**
 * Tells later whether the account that asked is still the one signed in. Whatever writes account data after waiting
 * takes it before the wait and looks at it afterwards:
 * `const same = thisSession(); const reply = await …; if (!same()) return`.
 */
export function thisSession(): () => boolean {
  const asked = session
  return () => asked === session
}

let session = 0
const forgetters: (() => void)[] = []

/** Every sign-in and every sign-out begins a new session. */
export function beginSession(): void {
  session++
  for (const forget of forgetters) forget()
}

/** Whatever keeps account data in memory forgets it here, when the account changes. */
export const onNewSession = (forget: () => void) => void forgetters.push(forget)

/**
 * Tells later whether the account that asked is still the one signed in. Whatever writes account data after waiting
 * takes it before the wait and looks at it afterwards:
 * `const same = thisSession(); const reply = await …; if (!same()) return`.
 */
export function thisSession(): () => boolean {
  const asked = session
  return () => asked === session
}

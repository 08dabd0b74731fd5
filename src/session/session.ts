let session = 0
const listeners = new Set<() => void>()

/** Every sign-in and every sign-out begins a new session. */
export function beginSession(): void {
  session++
  for (const listener of Array.from(listeners)) listener()
}

/** For the key of a lock that must not outlive the session. */
export const sessionNumber = () => session

/** Whatever keeps account data in memory resets it here. The returned function removes the listener. */
export function onNewSession(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/**
 * Tells later whether the same account is still signed in: `const same = thisSession(); await …; if (!same()) return`.
 * `ask` does this for requests; it is needed after other waits, such as a timer or a popup.
 */
export function thisSession(): () => boolean {
  const asked = session
  return () => asked === session
}

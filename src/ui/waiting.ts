/** While one call is unanswered, further calls do nothing. What `act` returns must settle, failures included. */
export function once<A extends unknown[]>(act: (...args: A) => Promise<unknown>) {
  let busy = false
  return async (...args: A): Promise<void> => {
    if (busy) return
    busy = true
    try {
      await act(...args)
    } finally {
      busy = false
    }
  }
}

/**
 * Hands an answer on only while nothing newer was asked: `const newest = latest()`, then at each request
 * `const wanted = newest()` and, with the answer at hand, `if (!wanted()) return`.
 */
export function latest() {
  let asked = 0
  return () => {
    const mine = ++asked
    return () => mine === asked
  }
}

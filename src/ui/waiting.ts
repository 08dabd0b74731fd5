import { shallowReactive } from 'vue'

const locks = shallowReactive(new Set<unknown>())

/**
 * Ignores calls while an earlier one is running. With a `key`, such as `` (id) => `refund ${id}` ``, the lock is shared
 * by everything that uses this key and outlives the screen.
 */
export function once<A extends unknown[]>(
  act: (...args: A) => Promise<unknown>,
  key?: string | NoInfer<(...args: A) => string>,
) {
  const ownLock = {}
  return async (...args: A): Promise<void> => {
    const lock = (typeof key === 'function' ? key(...args) : key) ?? ownLock
    if (locks.has(lock)) return
    locks.add(lock)
    try {
      await act(...args)
    } finally {
      locks.delete(lock)
    }
  }
}

/** Whether a `once` with this key is running. Reactive, so a button can show it. */
export const isRunning = (key: string) => locks.has(key)

/**
 * Tells the newest request from older ones: `const newest = latest()`, then for each request
 * `ask(request, { wanted: newest() })`.
 */
export function latest() {
  let asked = 0
  return () => {
    const mine = ++asked
    return () => mine === asked
  }
}

export const delay = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

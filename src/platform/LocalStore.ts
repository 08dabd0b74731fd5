/**
 * The app's persistent key-value store. Each value lies under its bare key in the platform's own store,
 * which other code reads and empties directly, so nothing is cached here.
 */
export const LocalStore = {
  get,

  /** Keeps a value as text; no value at all removes the key, so that the text "undefined" is never stored. */
  set(key: string, value: unknown): void {
    if (value === undefined || value === null) localStorage.removeItem(key)
    else localStorage.setItem(key, String(value))
  },

  /** The stored text read as JSON. An absent key, or a text that isn't JSON, gives an empty record. */
  getObject<T = Record<string, any>>(key: string): Partial<T> {
    const text = localStorage.getItem(key)
    if (text === null) return {}
    try {
      return JSON.parse(text) ?? {}
    } catch {
      return {}
    }
  },

  setObject(key: string, value: unknown): void {
    LocalStore.set(key, JSON.stringify(value))
  },

  remove(...keys: string[]): void {
    for (const key of keys) localStorage.removeItem(key)
  },
}

function get(key: string): string | undefined
function get<D>(key: string, fallback: D): string | D
function get(key: string, fallback?: unknown): unknown {
  return localStorage.getItem(key) ?? fallback
}

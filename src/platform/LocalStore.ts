import type { StoredKey } from './storedKeys'

/** Values that the platform's store refused, because it is full or switched off. They last until the app ends. */
const unsaved = new Map<string, string>()

/**
 * The app's persistent key-value store. Each value lies under its bare key in the platform's own store, which other
 * code reads and empties directly, so nothing is cached here. It never throws.
 */
export const LocalStore = {
  get,

  /** Stores a value as text and tells whether it was saved. No value removes the key: "undefined" is never stored. */
  set(key: StoredKey, value: unknown): boolean {
    const text = value === undefined || value === null ? undefined : String(value)
    unsaved.delete(key)
    try {
      if (text === undefined) localStorage.removeItem(key)
      else localStorage.setItem(key, text)
      return true
    } catch {
      if (text !== undefined) unsaved.set(key, text)
      return false
    }
  },

  /** The stored text read as JSON. An absent key, or a text that isn't JSON, gives an empty record. */
  getObject<T = Record<string, any>>(key: StoredKey): Partial<T> {
    try {
      return JSON.parse(get(key, '{}')) ?? {}
    } catch {
      return {}
    }
  },

  setObject: (key: StoredKey, value: unknown): boolean => LocalStore.set(key, JSON.stringify(value)),

  remove(...keys: StoredKey[]): void {
    for (const key of keys) LocalStore.set(key, undefined)
  },
}

function get(key: StoredKey): string | undefined
function get<D>(key: StoredKey, fallback: D): string | D
function get(key: StoredKey, fallback?: unknown): unknown {
  try {
    return unsaved.get(key) ?? localStorage.getItem(key) ?? fallback
  } catch {
    return fallback
  }
}

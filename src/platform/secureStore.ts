import { registerPlugin } from '@capacitor/core'

interface SecureStorage {
  get(entry: { key: string }): Promise<{ value?: string }>
  set(entry: { key: string; value: string }): Promise<void>
  remove(entry: { key: string }): Promise<void>
}

const plugin = registerPlugin<SecureStorage>('SecureStorage')

/** The phone's keychain or keystore. It never rejects; a browser has none, and keeps nothing. */
export const secureStore = {
  get: (key: string) =>
    plugin.get({ key }).then(
      (entry) => entry?.value,
      () => undefined,
    ),
  /** Resolves with whether the secret was saved. */
  set: (key: string, value: string) =>
    plugin.set({ key, value }).then(
      () => true,
      () => false,
    ),
  remove: (key: string) => plugin.remove({ key }).catch(() => {}),
}

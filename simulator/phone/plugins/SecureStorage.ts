/*
 * Keeps values in the phone's kept storage, under a prefix that sets them apart from other
 * plugins' keys. A missing key gives undefined instead of null.
 */
import type { Plugin } from '../plugin.ts'

/** The keychain or keystore. */
export const SecureStorage: Plugin = ({ kept }) => ({
  get: ({ key }: { key: string }) => ({ value: kept.getItem(`keystore:${key}`) ?? undefined }),
  set: ({ key, value }: { key: string; value: string }) => kept.setItem(`keystore:${key}`, value),
  remove: ({ key }: { key: string }) => kept.removeItem(`keystore:${key}`),
})

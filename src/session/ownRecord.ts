import { LocalStore } from '@/platform/LocalStore'
import type { OwnRecordKey, StoredKey } from '@/platform/storedKeys'
import { getMerchantId, type Code } from './user'

/**
 * A stored record that outlives a sign-out and that only its merchant sees. The last writer's lies under `key`, with
 * that merchant's id under `<key>_merchantId`; those of other merchants move to `<key>@<id>`.
 *
 * `owner` is the signed-in merchant unless one is given: pass it when the response may arrive after a sign-out.
 * `isOwnWithoutId` recognises a record that an older version stored without an owner.
 */
export function ownRecord<T extends object>(key: OwnRecordKey, isOwnWithoutId?: (record: Partial<T>) => boolean) {
  const ownerKey = `${key}_merchantId` as const
  const movedKey = (owner: Code) => `${key}@${owner}` as const

  function keyOf(owner: Code): StoredKey {
    const last = LocalStore.get(ownerKey)
    const isLast = last ? last === String(owner) : isOwnWithoutId?.(LocalStore.getObject<T>(key))
    return isLast ? key : movedKey(owner)
  }

  return {
    /** An empty record when this merchant has none. */
    get: (owner = getMerchantId()): Partial<T> => (owner ? LocalStore.getObject<T>(keyOf(owner)) : {}),

    set(record: Partial<T>, owner = getMerchantId()): void {
      if (!owner) return
      const last = LocalStore.get(ownerKey)
      if (last !== String(owner)) {
        if (last) LocalStore.set(movedKey(last), LocalStore.get(key))
        // Emptied first, so that an interrupted write never shows one merchant's record to another.
        LocalStore.remove(key)
        LocalStore.set(ownerKey, owner)
      }
      LocalStore.setObject(key, record)
      LocalStore.remove(movedKey(owner))
    },

    remove: (owner = getMerchantId()) => void (owner && LocalStore.remove(keyOf(owner))),
  }
}

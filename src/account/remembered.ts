import { shallowRef } from 'vue'
import { LocalStore } from '@/platform/LocalStore'
import { SqliteDB } from '@/services/SqliteDB'

/** The accounts that signed in on this phone, separated by commas, the latest last. */
export const Account = shallowRef<string>()

/** Brings the remembered accounts back; the phone's database still has them when the store was emptied. */
export async function checkAccount(): Promise<void> {
  Account.value = LocalStore.get('Account')
  if (Account.value) return
  const kept = await SqliteDB.getKeyValue('Account').catch(() => undefined)
  if (!kept) return
  Account.value = kept
  LocalStore.set('Account', kept)
}

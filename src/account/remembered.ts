import { shallowRef } from 'vue'
import { SqliteDB } from '@/pending'
import { LocalStore } from '@/platform/LocalStore'

/** The accounts that signed in on this phone, separated by commas, the latest last. */
export const Account = shallowRef<string>()

/** Brings the remembered accounts back; the phone's database still has them when the store was emptied. */
export async function checkAccount(): Promise<void> {
  Account.value = LocalStore.get('Account')
  if (Account.value) return
  const kept = await SqliteDB.getKeyValue('Account')
  if (!kept) return
  Account.value = kept
  LocalStore.set('Account', kept)
}

import { shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { onNewSession } from '@/session/session'
import { is, user, type Code } from '@/session/user'

export interface Store {
  unionStoreId: Code
  name: string
}

/** The merchant's stores, as they were last fetched. */
export const storesList = shallowRef<Store[]>([])
onNewSession(() => (storesList.value = []))

/** Resolves with whether the list was fetched. A failure leaves it as it was. */
export async function getStores(mid: Code | undefined): Promise<boolean> {
  if (!mid) return false
  const answer = await ask(AccountCenter.getThirdStore({ mid, isMid: user().isKV }))
  if (answer.outcome !== 'done') return false
  storesList.value = asList(answer.reply.result).map(({ storeid, storename }) => ({
    unionStoreId: storeid,
    name: storename,
  }))
  return true
}

export const storeNameOf = (id: Code | undefined) =>
  storesList.value.find(({ unionStoreId }) => is(id, String(unionStoreId)))?.name

/** The stores for a `<PickerField>`. */
export const storeOptions = () =>
  storesList.value.map(({ unionStoreId, name }) => ({ value: unionStoreId, text: name }))

import { shallowRef } from 'vue'
import { ask, type AskOptions } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { onNewSession } from '@/session/session'
import { is, unionMerchantId, user, type Code } from '@/session/user'

export interface Store {
  unionStoreId: Code
  name: string
}

/** The merchant's stores, as they were last fetched. */
export const storesList = shallowRef<Store[]>([])
onNewSession(() => (storesList.value = []))

const askStores = (fields: object, options?: Omit<AskOptions, 'read'>) =>
  ask(AccountCenter.getThirdStore(fields), {
    ...options,
    read: ({ result }) =>
      asList(result).map(({ storeid, storename }): Store => ({ unionStoreId: storeid, name: storename })),
  })

/** Resolves with whether the list was fetched. A failure leaves it as it was. */
export async function getStores(mid: Code | undefined): Promise<boolean> {
  if (!mid) return false
  const answer = await askStores({ mid, isMid: user().isKV })
  if (answer.outcome === 'done') storesList.value = answer.reply
  return answer.outcome === 'done'
}

/** The stores that a platform or a code card can be bound to. It names who asks, and leaves `storesList` alone. */
export function askStoreList(options: Omit<AskOptions, 'read'>) {
  const { isKV: isMid, channelId, structID: departmentId, id: operatorId } = user()
  return askStores({ mid: unionMerchantId(), isMid, channelId, departmentId, operatorId }, options)
}

export const storeNameOf = (id: Code | undefined) =>
  storesList.value.find(({ unionStoreId }) => is(id, String(unionStoreId)))?.name

/** The stores for a `<PickerField>`. */
export const storeOptions = () =>
  storesList.value.map(({ unionStoreId, name }) => ({ value: unionStoreId, text: name }))

/*
 * Lets the merchant choose one of the stores handed over and shows the platforms it is bound to.
 * `chooseStore` sets the store and starts `loadBindings`, whose answer fills `StoreInfo`; the two
 * rows of `bindings` are computed from that. `confirm` takes the chosen store on to the platform
 * page.
 */
import { computed, shallowRef } from 'vue'
import type { Store } from '@/merchant/stores'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { StoreBindings } from '@/services/replies/onboarding'
import { isMerchant, unionMerchantId, type Code } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import type { LoadState } from '@/ui/loadState'
import { go } from '@/ui/navigation'
import { latest } from '@/ui/waiting'
import { leaveUnless } from '../shared/leaveUnless'
import { DADA, TAKE_OUT_PLATFORMS, type TakeOutPlatform } from './platforms'

export function orderSelectStore(storeList: Store[] | undefined) {
  const stores = storeList ?? []
  const options = [
    { text: '请选择', value: '' },
    ...stores.map(({ name, unionStoreId }) => ({ text: name, value: unionStoreId })),
  ]
  const store = shallowRef<Store>()
  const StoreInfo = shallowRef<StoreBindings>({})
  const state = shallowRef<LoadState>('idle')
  const newest = latest()

  async function loadBindings(): Promise<void> {
    // Taken before the check for a store, so that going back to '请选择' also makes a running request
    // unwanted.
    const wanted = newest()
    state.value = store.value ? 'loading' : 'idle'
    if (!store.value) return
    const fields = { unionMerchantId: unionMerchantId(), unionStoreId: store.value.unionStoreId }
    const answer = await ask(AccountCenter.getStores(fields), { wanted, read: ({ result }) => asList(result?.list)[0] })
    if (answer.outcome === 'dropped') return
    // Without an entry the empty object replaces the former store's bindings, which would
    // otherwise stand under the new store.
    StoreInfo.value = (answer.outcome === 'done' && answer.reply) || {}
    state.value = answer.outcome === 'lost' ? 'failed' : 'done'
  }
  // On a return the store may have been bound meanwhile.
  leaveUnless(() => storeList && isMerchant(), loadBindings)

  function chooseStore(id: Code): void {
    store.value = stores.find(({ unionStoreId }) => unionStoreId === id)
    void loadBindings()
  }

  const bindings = computed(() => {
    // A filled id counts as bound: with only `elemeShopId` set, `takeOut` holds 饿了么 alone and
    // `delivery` is empty.
    const isBound = ({ idField }: TakeOutPlatform) => StoreInfo.value[idField]
    const takeOut = TAKE_OUT_PLATFORMS.filter(isBound)
    const delivery = [DADA].filter(isBound)
    // No platform entry stands for `shunfengShopId`. A store with that id alone has an empty list
    // in the second row, yet `hasNone` is false.
    return [
      { label: '已绑定外卖平台', platforms: takeOut, hasNone: !takeOut.length },
      { label: '已绑定配送平台', platforms: delivery, hasNone: !delivery.length && !StoreInfo.value.shunfengShopId },
    ]
  })

  function confirm(): void {
    if (passes([store.value, '请选择门店'])) void go('order-platform', { store: store.value })
  }

  return { options, store, state, bindings, chooseStore, loadBindings, confirm }
}

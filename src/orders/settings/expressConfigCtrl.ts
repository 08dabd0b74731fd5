import { computed, shallowRef } from 'vue'
import { getStores, storeNameOf, storeOptions } from '@/merchant/stores'
import { getMerchantId, type Code } from '@/session/user'
import type { LoadState } from '@/ui/loadState'
import { back, onEnter, whileOpen } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { expressDefaultStore } from './defaultStore'

export function expressConfigCtrl() {
  const stored = expressDefaultStore.get()
  const storeId = shallowRef<Code>(textOf(stored.storeId))
  const state = shallowRef<LoadState>('loading')
  const isOpen = whileOpen()

  async function load(): Promise<void> {
    state.value = 'loading'
    state.value = (await withLoading('努力加载中...', () => getStores(getMerchantId()))) ? 'done' : 'failed'
  }
  onEnter(load)

  return {
    storeId,
    /** The only store that can be chosen without being listed is the stored one. */
    storedName: textOf(stored.storeName),
    options: computed(() => [{ value: '', text: '请选择' }, ...(state.value === 'done' ? storeOptions() : [])]),
    state,
    load,
    saveConfig: once(async () => {
      if (storeId.value === '') return showAlert('请选择门店')
      const storeName = storeNameOf(storeId.value) ?? stored.storeName
      expressDefaultStore.set({ storeId: String(storeId.value), storeName })
      await showAlert('保存成功')
      if (isOpen()) await back()
    }),
  }
}

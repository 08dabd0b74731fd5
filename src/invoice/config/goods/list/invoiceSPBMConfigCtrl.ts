/*
 * Drives the goods list of the stored device, with its search and the actions on a row.
 * `fetchGoods` loads the goods, adds the store's default where the user has one, and puts them in
 * display order. The actions go through `change`, which loads the list again when an action
 * resolves with true.
 */
import { computed, onUnmounted, shallowRef } from 'vue'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import type { AskResult } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { wholeList } from '@/ui/lists/pagedList'
import { go, onEnter } from '@/ui/navigation'
import { NOTICE } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { askGoods, getStoreDefaultGoods, isStoreEmployee } from '../goods'
import { deleteSPBM, setMRZ, unsetStoreDefaultGoods } from './goodsActions'
import { inDisplayOrder, type ListedGoods } from './goodsOrder'

async function fetchGoods(jsbh: string, wanted: () => boolean): Promise<AskResult<ListedGoods[]>> {
  const answer = await askGoods(jsbh, { wanted, loading: '数据请求中...', alert: NOTICE })
  if (answer.outcome !== 'done') return answer
  const { goods, notice } = answer.reply
  if (notice) CommonTools.showPopup(notice)
  // The store's default is asked for when there are goods to mark and the user is a store
  // employee. If that request fails, the goods are still shown, just without a store default.
  const store = goods.length && isStoreEmployee() ? await getStoreDefaultGoods({ wanted }) : undefined
  return { outcome: 'done', reply: inDisplayOrder(goods, store?.outcome === 'done' ? store.reply.bm : undefined) }
}

export function invoiceSPBMConfigCtrl() {
  // Read once, so that loading and the row actions keep to the same device for as long as this
  // controller lives.
  const jsbh = storedDevice().device ?? ''
  const list = wholeList((wanted) => fetchGoods(jsbh, wanted))
  const searchText = shallowRef('')

  // Filters the rows already loaded, without a request. The title counts `list.rows` instead, so a
  // search doesn't change its number.
  const shown = computed(() => {
    const text = searchText.value.trim()
    return text ? list.rows.filter(({ spmc }) => spmc.includes(text)) : list.rows
  })

  function reload(): void {
    searchText.value = ''
    void list.load()
  }
  onEnter(reload)
  onUnmounted(list.clear)

  const change = once(async (act: () => Promise<boolean>) => {
    if (await act()) reload()
  })

  return {
    list,
    shown,
    searchText,
    title: computed(() => (list.state === 'done' || list.rows.length ? `我的商品(${list.rows.length})` : '我的商品')),
    emptyText: computed(() => (list.rows.length ? undefined : '还没有商品，请点击右上角添加')),
    reload,
    showSPBMDetail: (goods: ListedGoods) => go('invoiceSPBMDetail', { goods }),
    addSPBM: () => go('addInvoiceSPBMDetail'),
    remove: (goods: ListedGoods) => change(() => deleteSPBM(jsbh, goods)),
    makeDefault: (goods: ListedGoods) => change(() => setMRZ(jsbh, goods)),
    unsetStoreDefault: () => change(unsetStoreDefaultGoods),
  }
}

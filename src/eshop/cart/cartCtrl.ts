/*
 * Keeps the goods and the selection of the cart page and computes the total from both. The goods
 * start as the sample cart, so changes last no longer than this controller. The selection is held
 * apart from the goods, by their id, and the total follows a change in either.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { askConfirm } from '@/ui/popups'
import { PopupTitle } from '../config/PopupTitle'
import { sampleCart } from '../config/samples'
import { HOME_TAB } from '../config/tabbar'
import { TabbarEvent } from '../include/TabbarEvent'
import { goodsTotal } from '../include/total'
import { push, showTab } from '../routes/navigator'
import { webRoutes } from '../routes/web'

export function cartCtrl() {
  const skuList = ref(sampleCart())
  const selectState = shallowRef(1)
  /** Goods without an entry are selected. */
  const selectSkuIdDic = reactive(new Map<string, number>())

  return {
    skuList,
    selectState,
    totalAmt: computed(() => goodsTotal(skuList.value, ({ id }) => selectSkuIdDic.get(id) !== 0)),
    onClickSelectAll(status: number): void {
      selectState.value = status
      // Writes an entry for each of the goods, since with a status of 0 a missing entry would
      // still count as selected.
      for (const { goods } of skuList.value) for (const { id } of goods) selectSkuIdDic.set(id, status)
    },
    onClickSelectSkuItems(selections: { id: string; status: number }[]): void {
      for (const { id, status } of selections) selectSkuIdDic.set(id, status)
    },
    async onClickDeleteSkuItem(id: string): Promise<void> {
      if (!(await askConfirm(PopupTitle.Delete_Cart_Sku))) return
      for (const group of skuList.value) group.goods = group.goods.filter((goods) => goods.id !== id)
      // Must follow the loop above, which may have emptied a group; a shop without goods is
      // dropped.
      skuList.value = skuList.value.filter(({ goods }) => goods.length)
    },
    onClickBuy: () => push(webRoutes.SubmitOrder),
    onClickHome(): void {
      TabbarEvent.post({ key: 'ShowTabbar', value: '0' })
      showTab(HOME_TAB.index)
    },
  }
}

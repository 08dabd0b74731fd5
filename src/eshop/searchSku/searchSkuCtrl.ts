/*
 * Searches the mall's goods by a typed text and flattens the shop groups it gets into one list of
 * rows. A search stores the text and then refreshes the list, whose loader reads the stored text
 * as it posts; a tap on one of the goods opens its detail page.
 */
import { computed, onUnmounted } from 'vue'
import { wholeList } from '@/ui/lists/pagedList'
import { whileOpen } from '@/ui/navigation'
import { showToast } from '@/ui/popups'
import type { MallGoods, MallShopGroup } from '../api/records'
import { MallApi } from '../api/requests'
import { PopupTitle } from '../config/PopupTitle'
import { pushWithId } from '../routes/navigator'
import { webRoutes } from '../routes/web'

const FOCUS_AFTER_MS = 500

/** A shop's line, or one of its goods below it. */
type ResultRow = Pick<MallShopGroup, 'merchantName'> | { item: MallGoods }

/**
 * A shop with two goods yields three rows: its name, then one row for each of the goods.
 */
const rowsOf = ({ merchantName, goods }: MallShopGroup): ResultRow[] => [
  { merchantName },
  ...goods.map((item) => ({ item })),
]

export function searchSkuCtrl(focusInput: () => void) {
  const isOpen = whileOpen()
  const timer = setTimeout(() => isOpen() && focusInput(), FOCUS_AFTER_MS)
  let productName = ''

  const searchSkuList = wholeList(async (wanted) => {
    const answer = await MallApi.SearchSku.post(productName, wanted)
    if (answer.outcome === 'lost') showToast(PopupTitle.NetworkException)
    if (answer.outcome !== 'refused') return answer
    // A refusal says that nothing was found: there is nothing to retry.
    showToast(PopupTitle.SkuSearchEmptyResult)
    return { outcome: 'dropped' }
  })

  // Stops a pending focus and empties the list when the page goes.
  onUnmounted(() => {
    clearTimeout(timer)
    searchSkuList.clear()
  })

  return {
    searchSkuList,
    rows: computed(() => ([] as ResultRow[]).concat(...searchSkuList.rows.map(rowsOf))),
    // An empty text is refused before anything is stored, so the previous search stays in place.
    onClickSearch(text: string): void {
      if (!text) return showToast(PopupTitle.SkuSearchEmptyContent)
      productName = text
      void searchSkuList.refresh()
    },
    onClickSearchSkuItem: (id: string) => pushWithId(webRoutes.SkuDetail, id),
  }
}

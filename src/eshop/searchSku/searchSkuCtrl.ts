import { onUnmounted } from 'vue'
import { wholeList } from '@/ui/lists/pagedList'
import { whileOpen } from '@/ui/navigation'
import { showToast } from '@/ui/popups'
import { MallApi } from '../api/requests'
import { PopupTitle } from '../config/PopupTitle'
import { pushWithId } from '../routes/navigator'
import { webRoutes } from '../routes/web'

const FOCUS_AFTER_MS = 500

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

  onUnmounted(() => {
    clearTimeout(timer)
    searchSkuList.clear()
  })

  return {
    searchSkuList,
    onClickSearch(text: string): void {
      if (!text) return showToast(PopupTitle.SkuSearchEmptyContent)
      productName = text
      void searchSkuList.refresh()
    },
    onClickSearchSkuItem: (id: string) => pushWithId(webRoutes.SkuDetail, id),
  }
}

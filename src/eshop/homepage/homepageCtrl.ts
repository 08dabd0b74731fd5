/*
 * Loads the goods of the home page as soon as it is created, and opens the search page on request.
 * A failed load shows a toast, which asks for a sign-in when there was no merchant to ask for.
 */
import { isFailure } from '@/services/ask'
import { wholeList } from '@/ui/lists/pagedList'
import { showToast } from '@/ui/popups'
import { MallApi, NO_MERCHANT } from '../api/requests'
import { PopupTitle } from '../config/PopupTitle'
import { push } from '../routes/navigator'
import { webRoutes } from '../routes/web'

export function homepageCtrl() {
  const skuList = wholeList(async (wanted) => {
    const answer = await MallApi.HomeSkuList.post(undefined, wanted)
    if (isFailure(answer)) showToast(answer === NO_MERCHANT ? PopupTitle.NotSignedIn : PopupTitle.NetworkException)
    return answer
  })
  void skuList.load()

  return { skuList, openSearch: () => push(webRoutes.SearchPage) }
}

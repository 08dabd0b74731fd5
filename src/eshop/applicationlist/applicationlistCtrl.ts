/*
 * Loads the merchant's applications in pages of 20, starting at once, and shows the mall's toast
 * for a failed page before the list gets the result.
 */
import { pagedList } from '@/ui/lists/pagedList'
import { toastFailure } from '../api/failures'
import type { PicturedGoods } from '../api/records'
import { MallApi } from '../api/requests'

const pageSize = 20

export function applicationlistCtrl() {
  const applications = pagedList<PicturedGoods>(
    (page, wanted) => MallApi.QueryApps.post({ page, pageSize }, wanted).then(toastFailure),
    { size: pageSize },
  )
  void applications.load()
  return { applications }
}

/*
 * Runs the page on which a merchant opens the take-out order service or views it. Both actions ask
 * for the store list first: with stores they go on to the store selection, without any they show
 * an alert. Applying differs only in that it also stores the opened status on the device before
 * going on.
 */
import { askStoreList } from '@/merchant/stores'
import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { isMerchant, unionMerchantId } from '@/session/user'
import { go, whileOpen } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { leaveUnless } from '../shared/leaveUnless'
import { servicePage } from '../shared/servicePage'
import { OPENED, requireStatus, storeStatus, type Service } from '../shared/serviceStatus'

const NO_STORES = '该商户目前暂无门店，请先创建门店后在进行此操作'

const TAKE_OUT_SERVICE: Service = {
  name: '订单业务',
  type: 'takeout',
  storedKey: 'MERCHANT_ORDER_STATUS',
  // `updateStatus` passes false here, since it asks in the background.
  askStatus: (loading) =>
    ask(EventReport.getThirdOrderStatus({ merchantArr: [unionMerchantId()] }), {
      loading,
      read: ({ result }) => requireStatus(result?.orderStatusValue, result?.orderStatusStr),
    }),
}

export function orderBusiness() {
  leaveUnless(isMerchant)
  const isOpen = whileOpen()

  const applyForOrderBusiness = once(async (applies: boolean) => {
    // A refused request and an empty list are told in the same words.
    const answer = await askStoreList({ loading: true, alert: true, words: { refused: NO_STORES }, wanted: isOpen })
    if (answer.outcome !== 'done') return
    if (applies) storeStatus(TAKE_OUT_SERVICE, { status: OPENED, caption: '已开通' })
    if (answer.reply.length) await go('order-selectStore', { storeList: answer.reply })
    else void showAlert(NO_STORES)
  })

  return servicePage(TAKE_OUT_SERVICE, {
    apply: () => applyForOrderBusiness(true),
    details: { text: '查看', run: () => applyForOrderBusiness(false) },
  })
}

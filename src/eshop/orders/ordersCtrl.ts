/*
 * Runs the orders page: a paged list filtered by tab, and the payment of an order from that list.
 * The loader reads `statusArr` at each page request, so a tab must set it before the list loads.
 * While a payment runs, its order is marked in `paying`, which the pages share; its end decides
 * whether the list is refreshed or the page closes.
 */
import { onUnmounted, shallowRef } from 'vue'
import { pagedList } from '@/ui/lists/pagedList'
import { whileOpen } from '@/ui/navigation'
import { toastFailure } from '../api/failures'
import { isPayable, type MallPayParams, type MallSettlement, type Numeric } from '../api/records'
import { MallApi } from '../api/requests'
import { PopupTitle } from '../config/PopupTitle'
import { pop } from '../routes/navigator'
import { withMallLock, payMallOrder, showMallAlert, unknownPayments, wasPaid } from '../submitOrder/payment'

const pageSize = 20

const ALL = { title: '全部', statusArr: [0, 1] }
const BY_STATUS = [
  { title: '待支付', statusArr: [0] },
  { title: '已支付', statusArr: [1] },
]

/** The order whose payment is under way, also on a page that was left. */
const paying = shallowRef<string>()

export function ordersCtrl(status: string | undefined) {
  const isOpen = whileOpen()
  // "0" selects the first entry of `BY_STATUS` and "1" the second. A missing status becomes NaN,
  // matches no entry and falls back to `ALL`.
  const currentTab = shallowRef(BY_STATUS[Number(status)] ?? ALL)
  let statusArr: Numeric[] = status === undefined ? ALL.statusArr : [status]

  const orders = pagedList<MallSettlement>(
    (page, wanted) => MallApi.QueryOrders.post({ statusArr, page, pageSize }, wanted).then(toastFailure),
    { size: pageSize, key: ({ settlementID }) => settlementID || undefined },
  )
  void orders.load()
  onUnmounted(() => {
    orders.clear()
    // The next opening shows a list of its own.
    unknownPayments.clear()
  })

  /** The user's refresh. The one after a payment may come before the back end hears of the payment. */
  async function refresh(): Promise<void> {
    // Copied before the request: an order that becomes unknown while the list loads may not be
    // covered by this reply, and keeps its mark. A failed refresh removes no marks.
    const seen = [...unknownPayments]
    await orders.refresh()
    if (orders.state === 'done') for (const settlementID of seen) unknownPayments.delete(settlementID)
  }

  return {
    tabs: [ALL, ...BY_STATUS],
    currentTab,
    orders,
    refresh,
    paymentOf({ settlementID }: MallSettlement) {
      // The order of the checks matters: a payment known to have succeeded outranks an unknown
      // one, and both outrank one still running.
      if (wasPaid(settlementID)) return 'paid'
      if (unknownPayments.has(settlementID)) return 'unknown'
      return paying.value === settlementID ? 'running' : undefined
    },
    onClickTabItem(tab: typeof ALL): void {
      // Set before the early return, so a tap on the open tab also replaces a status that came
      // with the address. That takes effect at the next load, as nothing is loaded here.
      statusArr = tab.statusArr
      if (tab === currentTab.value) return
      currentTab.value = tab
      unknownPayments.clear()
      void orders.load()
    },
    onClickContinuePay: withMallLock(async (order: MallPayParams) => {
      if (!isPayable(order)) return showMallAlert(PopupTitle.OrderIncomplete)
      paying.value = order.settlementID
      const end = await payMallOrder(order, { isOpen, payFailureCnt: 0 })
      paying.value = undefined
      // Once the user has left, `pop` would close whatever page is on top by then, so nothing more
      // happens.
      if (end === 'unpaid' || !isOpen()) return
      void (end === 'tooManyFailures' ? pop(false) : orders.refresh())
    }),
  }
}

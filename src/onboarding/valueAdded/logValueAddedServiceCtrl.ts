/*
 * Lists a merchant's value-added purchases page by page, turns each into a card and lets an unpaid
 * one be paid. `paymentOf` weighs the back end's status against what the app knows of payments,
 * and `recordCard` offers the button only when the result is payable. `pay` hands over the row's
 * own settlement number, so that the payment is made for the listed order.
 */
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { EventReport } from '@/services/operations/EventReport'
import type { VasPurchaseRecord } from '@/services/replies/onboarding'
import { is, isMerchant } from '@/session/user'
import { formatDate } from '@/ui/dates'
import type { Fact } from '@/ui/Facts.vue'
import { pagedList } from '@/ui/lists/pagedList'
import { textOf } from '@/ui/text'
import { pageOf } from '../purchase/pageOf'
import { PurchaserIdentity } from '../purchase/purchaser'
import { isPurchasing, onePurchase, payAndTell } from '../purchase/purchasing'
import { isRowOutdated, payTimeOf, withVersion, type Versioned } from '../purchase/settlements'
import { leaveUnless } from '../shared/leaveUnless'

type Row = Versioned<VasPurchaseRecord>

/**
 * Goes into the request and into `pagedList` as its `size`; the two have to agree.
 */
const pageSize = 15

const firstLine = (row: Row) => asList(row.order_info)[0]

/** The back end's status, unless the app knows of a payment that the back end hasn't heard of yet. */
function paymentOf(row: Row): { status?: string; time?: string; isPayable?: boolean } {
  // Only a status of '0' is checked against the app's own knowledge. With another one, name and
  // time come straight from the row.
  if (!is(row.payStatus, '0')) return { status: row.payStatusName, time: row.paytime }
  const time = payTimeOf(row.settlementID)
  if (time) return { status: '已支付', time }
  // An outdated row gets no `isPayable` and so no button, which keeps an order with an unknown
  // result from being paid again here.
  return isRowOutdated(row.settlementID, row) ? { status: '结果未知' } : { status: row.payStatusName, isPayable: true }
}

function recordCard(row: Row) {
  const { status, time, isPayable } = paymentOf(row)
  // An empty total stays empty, so that the card can show '--' instead of a lone 元.
  const total = textOf(row.total)
  const facts: Fact[] = [
    { label: '支付金额：', value: total && `${total}元`, missing: '--', strong: true },
    { label: '服务描述：', value: firstLine(row)?.spec, missing: '--' },
    { label: '订单编号：', value: row.settlementID, missing: '--' },
    { label: '支付状态：', value: status, missing: '--' },
    { label: '支付时间：', value: time, missing: '--' },
    { label: '操作账号：', value: row.operator_account, missing: '--' },
  ]
  return { title: textOf(firstLine(row)?.productName), facts, button: isPayable ? '支付' : undefined }
}

export function logValueAddedServiceCtrl() {
  const logList = pagedList<Row>(
    (page, wanted) => {
      // Taken before the request leaves, not when its answer comes: a payment made in between must
      // count as later than the rows.
      const versioned = withVersion()
      const period = { createTime_start: '1970-01-01 00:00:00', createTime_end: `${formatDate(new Date())} 23:59:59` }
      return ask(
        EventReport.korvelGetVASLog({ page, pageSize, merchantid: PurchaserIdentity().merchantId, ...period }),
        {
          wanted,
          read: (reply) => versioned(pageOf(reply)),
        },
      )
    },
    { size: pageSize, key: ({ settlementID }) => settlementID },
  )
  leaveUnless(isMerchant, logList.load)

  const pay = onePurchase(async (row: Row) => {
    // A row without an order line can still be paid; description and memo are then undefined.
    const { productName, spec } = firstLine(row) ?? {}
    const item = { price: row.actualTotal, desc: productName, memo: spec, settlementID: row.settlementID }
    await payAndTell(item, 'POS', '充值记录')
  })

  return { logList, recordCard, isPurchasing, pay }
}

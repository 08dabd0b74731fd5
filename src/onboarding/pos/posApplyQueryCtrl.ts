/*
 * Lists the merchant's POS orders page by page, shows one of them in a dialog and pays it while it
 * is unpaid. Each page is stamped with a version before it is requested, and `statusSwitch` weighs
 * that stamp against the payment results recorded in the app. Its text is what the merchant sees
 * and also what decides whether `pay` goes ahead.
 */
import { computed, shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { PosApplyRecord } from '@/services/replies/onboarding'
import { isMerchant, user, type Code } from '@/session/user'
import type { Fact } from '@/ui/Facts.vue'
import { pagedList } from '@/ui/lists/pagedList'
import { textOf } from '@/ui/text'
import { pageOf } from '../purchase/pageOf'
import { isPurchasing, onePurchase, payAndTell } from '../purchase/purchasing'
import { isRowOutdated, payTimeOf, withVersion, type Versioned } from '../purchase/settlements'
import { leaveUnless } from '../shared/leaveUnless'

type Row = Versioned<PosApplyRecord>

const pageSize = 20
/**
 * More than a label: `isPayable` compares the status text with it, so no other status may share
 * this wording.
 */
const UNPAID = '待支付'
const STATUSES: Record<string, string> = { 0: UNPAID, 1: '待发货', 2: '待配送', 3: '已完成', 4: '已取消' }

/** The back end's status as text, unless the app knows of a payment that the back end hasn't heard of yet. */
function statusSwitch(row: Row): string {
  const status = textOf(row.status)
  const settlementID = row.settlement_info?.settlementID
  // Only status 0 can lag behind a payment made in the app. Other codes are taken at their word,
  // and one without an entry in the table is shown as it came.
  if (status !== '0') return STATUSES[status] ?? status
  // Tested before the unknown result, so that a payment confirmed late wins over the doubt
  // recorded earlier for the same order.
  if (payTimeOf(settlementID)) return '待发货'
  // If the result became unknown as version 4, a row stamped 3 is in doubt. A row requested
  // afterwards carries 4 and is payable again when the back end still says 0.
  return isRowOutdated(settlementID, row) ? '结果未知' : UNPAID
}

const isPayable = (row: Row) => statusSwitch(row) === UNPAID

/**
 * The facts appear in the order of these keys. An empty refund reason becomes "/", so it doesn't
 * show as missing.
 */
const factsOf = (row: Row): Fact[] =>
  Object.entries({
    订单编号: row.orderID,
    服务商: row.channel_info?.channelName,
    门店名称: row.storeId ? row.store_info?.storeName : '暂无',
    商品名称: row.productName,
    商品型号: row.spec,
    申请数量: row.number,
    总额: row.total,
    申请日期: row.orderDate,
    订单状态: statusSwitch(row),
    顾客名称: row.settlement_info?.customerName,
    联系人: row.settlement_info?.contacts,
    联系电话: row.settlement_info?.mobile,
    配送地址: row.settlement_info?.address,
    备注: row.settlement_info?.comments,
    退单原因: row.refundreason || '/',
  }).map(([label, value]) => ({ label, value, missing: '--', strong: label === '总额' }))

export function posApplyQueryCtrl() {
  let orderID: Code = ''
  const records = pagedList<Row>(
    (page, wanted) => {
      // Taken before the request leaves. Stamped on arrival instead, a row read before a payment
      // ended would look newer than its unknown result and offer a second payment.
      const versioned = withVersion()
      return ask(AccountCenter.posApplyMng({ orderID, page, pageSize, type: 1, merchantId: user().merchantId }), {
        wanted,
        read: (reply) => versioned(pageOf(reply)),
      })
    },
    { size: pageSize, key: (row) => row.orderID },
  )
  leaveUnless(isMerchant, records.load)

  /** No control offers this search. */
  function searchPosApplyOrder(orderId: Code): Promise<void> {
    orderID = orderId
    return records.load()
  }

  const opened = shallowRef<Row>()
  const isShown = shallowRef(false)
  const hiddenPosApplyOrderDetailModal = () => void (isShown.value = false)
  // The status reads the reactive payment results, so an open dialog changes as soon as one is
  // recorded, without a new request.
  const detail = computed(() => opened.value && { facts: factsOf(opened.value), isPayable: isPayable(opened.value) })

  function showPosApplyOrderDetailModal(row: Row): void {
    opened.value = row
    isShown.value = true
  }

  const pay = onePurchase(async () => {
    const row = opened.value
    // Checked again at the press, because a late result may have settled the order since the
    // dialog was opened.
    if (!row || !isPayable(row)) return
    const { total: price, productName: desc, spec: memo, settlement_info } = row
    const item = { price, desc, memo, settlementID: settlement_info?.settlementID }
    const outcome = await payAndTell(item, 'POS', 'POS申请查询')
    // An unpaid order keeps its dialog for another try. The comparison spares the dialog of a
    // different row that was opened during the payment.
    if (outcome !== 'unpaid' && opened.value === row) hiddenPosApplyOrderDetailModal()
  })

  return {
    records,
    statusSwitch,
    isPayable,
    searchPosApplyOrder,
    detail,
    isShown,
    showPosApplyOrderDetailModal,
    hiddenPosApplyOrderDetailModal,
    isPurchasing,
    pay,
  }
}

/*
 * Turns an order record into the labelled rows of its detail screen, grouped into four cards:
 * summary, amounts, delivery and others. Plain fields go straight through `fact`, while the
 * payment and invoice rows first choose their text from the order and then check what the employee
 * may do. What a tap on those rows leads to is passed in as `links`, so the rows carry the
 * callbacks without knowing the screens behind them.
 */
import { copyOrderNumer } from '@/platform/copyOrderNumer'
import type { OrderRecord } from '@/services/replies/orders'
import { checkEmployeeJurisdiction2, is } from '@/session/user'
import { fact } from '@/ui/factRows'
import type { Fact } from '@/ui/Facts.vue'
import { textOf } from '@/ui/text'
import { isPresent } from './orderRules'

/** What the rows that can be tapped lead to. */
interface Links {
  collect: () => unknown
  invoice: () => unknown
  invoices: () => unknown
}

/**
 * A `payStatus` that doesn't match '0' reads 已支付 and can't be tapped. For '0' the employee's right
 * decides: with it the row carries `open` and says so in its text, without it the row only states
 * 未支付.
 */
function payStatus({ payStatus }: OrderRecord, { collect }: Links): Fact {
  const label = '支付状态：'
  if (!is(payStatus ?? undefined, '0')) return { label, value: '已支付' }
  return checkEmployeeJurisdiction2(2)
    ? { label, value: '未支付(点击收款)', open: collect }
    : { label, value: '未支付' }
}

/**
 * Gives one or two rows to spread into the last card. Without an `fpqqlsh` there is one row, 无,
 * which opens the invoice form if the employee may invoice. With one, 已开票 shows to everybody, and
 * the row leading to the stored invoices is added only for those with the right.
 */
function invoiceFacts({ fpqqlsh }: OrderRecord, { invoice, invoices }: Links): Fact[] {
  const mayInvoice = checkEmployeeJurisdiction2(1)
  if (!isPresent(fpqqlsh)) return [{ label: '开票信息：', value: '无', open: mayInvoice ? invoice : undefined }]
  const details = { label: '开票详情：', value: '查看开票详情', open: invoices }
  return [{ label: '开票信息：', value: '已开票' }, ...(mayInvoice ? [details] : [])]
}

/** The rows of the detail, by card. */
export const orderFacts = (order: OrderRecord, links: Links) => ({
  summary: [
    { ...fact('订单金额：', order.totalAmount), strong: true },
    payStatus(order, links),
    fact('订单类型：', order.orderTypestr),
  ],
  amounts: [
    fact('核销金额：', order.marketDiscountAmount, '0'),
    fact('卡券抵扣金额：', order.cardAmount, '0'),
    fact('会员卡余额抵扣金额：', order.balanceAmount, '0'),
    fact('积分抵扣金额：', order.pointAmount, '0'),
    fact('会员折扣抵扣金额：', order.memberCardDiscountAmount, '0'),
    { ...fact('合计：', order.paidAmount, '-'), strong: true },
  ],
  delivery: [
    fact('配送费：', order.originDeliveryFee, '0'),
    fact('配送小费：', order.delivery_tips_real),
    fact('配送状态：', order.deliverystatusstr),
    fact('配送方式：', order.deliveryWaystr, '未选择'),
    fact('配送员：', order.transportContacts, '-'),
    fact('配送员手机号：', order.transportPhone, '-'),
    fact('联系人：', order.receiverContacts, '-'),
    fact('联系方式：', order.receiverPhone, '-'),
    fact('配送地址：', order.receiverAddress, '-'),
  ],
  others: [
    {
      ...fact('订单编号：', order.unionOrderId),
      action: { text: '复制', run: () => copyOrderNumer(textOf(order.unionOrderId)) },
    },
    fact('订单时间：', order.orderTime),
    fact('订单来源：', order.ordersourcestr),
    fact('支付方式：', order.paywaystr),
    ...invoiceFacts(order, links),
  ],
})

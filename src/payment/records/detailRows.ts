/*
 * Turns a payment record into what its detail page shows: a summary, a list of facts and the rows
 * that lead on to refunds, invoices or the order. The functions only read the record, and the page
 * acts on the action that a row names.
 */
import { invoiceNumbersOf } from '@/invoice/stored/saleBalance'
import { copyOrderNumer } from '@/platform/copyOrderNumer'
import type { TransRecord } from '@/services/replies/payments'
import { checkEmployeeJurisdiction2 } from '@/session/user'
import type { Tone } from '@/ui/AmountSummary.vue'
import type { Fact } from '@/ui/Facts.vue'
import { textOf } from '@/ui/text'
import { isEmpty } from '@/ui/values'
import { isInvoiced, refundsOf, timeOf } from '../transRecord'
import { offersCashRefund, offersRefund } from './refundRules'

const yuan = (amount: TransRecord['srcAmt']) => (isEmpty(amount) ? '' : `${amount}元`)

const TONES: Record<string, Tone | undefined> = { s: 'good', r: 'bad', c: 'soft' }

/**
 * A missing total shows as '--', and a status without an entry in TONES gets the accent tone.
 */
export const transSummary = ({ totalSrcAmt, txnStatus = '', txnStatusstr }: TransRecord) => ({
  amount: textOf(totalSrcAmt) || '--',
  status: textOf(txnStatusstr),
  tone: TONES[txnStatus] ?? 'accent',
})

/**
 * A false entry stands for a fact that doesn't apply: the original payment number appears only for
 * a refund, and the operator only where the name is a string, even an empty one. The memo alone
 * leaves out `missing`, so its empty value is displayed in the default way.
 */
export const transFacts = (record: TransRecord): (Fact | false)[] => [
  { label: '实收金额：', value: yuan(record.totalSrcAmt), missing: '' },
  { label: '应收金额：', value: yuan(record.srcAmt), missing: '' },
  {
    label: '支付流水号：',
    value: record.bizOrderNumber,
    missing: '',
    action: { text: '复制', run: () => copyOrderNumer(record.bizOrderNumber) },
  },
  record.txnStatus === 'r' && { label: '原支付流水号：', value: record.parentBizOrderNumber, missing: '' },
  { label: '收款时间：', value: timeOf(record), missing: '' },
  typeof record.operatorName === 'string' && { label: '收款操作员：', value: record.operatorName, missing: '' },
  { label: '收款设备编号：', value: record.merchantInput, missing: '' },
  { label: '支付类型：', value: record.walletTypestr, missing: '' },
  { label: '结款方式：', value: record.sourceStr, missing: '' },
  { label: '支付状态：', value: record.txnStatusstr, missing: '' },
  { label: '备注：', value: record.memo },
]

export type DetailAction = 'refund' | 'cashRefund' | 'parent' | 'refunds' | 'invoice' | 'invoices' | 'order'

/** A row that leads somewhere, or without an `action` only tells something. */
export interface LinkRow {
  label: string
  text: string
  action?: DetailAction
}

export function linkRows(record: TransRecord, parentInvoices: string[], isRefunding: boolean): LinkRow[] {
  const { txnStatus, parentBizOrderNumber, unionOrderId } = record
  const hasInvoiceRight = checkEmployeeJurisdiction2(1)
  const isRefund = txnStatus === 'r'
  // A refund can be invoiced only while it has fewer invoices than its parent payment: with two on
  // the parent, one on the refund still allows it and two don't.
  const mayInvoice = hasInvoiceRight && (!isRefund || invoiceNumbersOf(record).length < parentInvoices.length)
  // While a refund is under way the row has no action, so it can't start a second one.
  const refundLink = (action: DetailAction) => (isRefunding ? { text: '退款中...' } : { text: '点击退款', action })

  // Each condition is judged by truthiness, so a count of 0 or an empty number hides its row. The
  // order here is the order on the page. The invoice row stays without its action where invoicing
  // isn't allowed, and then only tells the status.
  const rows: [shown: unknown, row: LinkRow][] = [
    [offersRefund(record), { label: '退款', ...refundLink('refund') }],
    [parentBizOrderNumber, { label: '父支付详情', text: '查看父支付详情', action: 'parent' }],
    [refundsOf(record).length, { label: '退款详情', text: '查看退款详情', action: 'refunds' }],
    [
      txnStatus === 's' || (isRefund && parentInvoices.length),
      {
        label: '发票信息',
        text: isInvoiced(record) ? '已开票' : '未开票，点击开票',
        action: mayInvoice ? 'invoice' : undefined,
      },
    ],
    [offersCashRefund(record), { label: '现金退款', ...refundLink('cashRefund') }],
    [isInvoiced(record) && hasInvoiceRight, { label: '发票详情', text: '查看开票详情', action: 'invoices' }],
    [unionOrderId && checkEmployeeJurisdiction2(3), { label: '订单详情', text: '查看订单详情', action: 'order' }],
  ]
  return rows.filter(([shown]) => shown).map(([, row]) => row)
}

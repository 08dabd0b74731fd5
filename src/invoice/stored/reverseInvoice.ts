import { openEntry } from '@/invoice/form/openEntry'
import type { SimkeyOutcome } from '@/invoice/simkey/simkey'
import { ask } from '@/services/ask'
import { required, type OptionalFields } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { TransRecord } from '@/services/replies/payments'
import { amountText, centsOf } from '@/ui/amounts'
import { showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { isRunning, once } from '@/ui/waiting'
import { canBeReversed, isSimkey, lacksStatus, leftAfterReversals, recordIn, withLinesAsText } from './invoiceRecord'
import { isDead, queryInvoice } from './issueStatus'
import { noteReversedOnSimkey, savedReversalsOf, wasReversedOnSimkey } from './localReversals'
import { askInvoiceConfirm, wasAnswered } from './notices'
import { kindOf } from './openInvoice'
import { balanceOf } from './saleBalance'

/** What differs between the screens that reverse an invoice. */
interface Reversal {
  /** The screen's own checks for the entry screen. They tell the user themselves. */
  mayEnter?: () => boolean
  /** The number of the red-letter information sheet. */
  xxdbh?: string
  /** The refund that the negative invoice is for. */
  refund?: TransRecord
  /** Reverses an invoice on the SIM-key device that issued it. */
  onSimkey?: () => Promise<SimkeyOutcome>
}

const lockOf = ({ fpqqlsh }: InvoiceRecord) => `reverse ${fpqqlsh}`

export const isBeingReversed = (record: InvoiceRecord) => isRunning(lockOf(record))

/** Asks the user when a negative pre-application for this invoice is saved, unless that one is void by now. */
async function acceptsSavedReversals(record: InvoiceRecord): Promise<boolean> {
  for (const { serial, amount } of savedReversalsOf(record)) {
    const answer = await queryInvoice(serial, '数据请求中...')
    if (answer.outcome === 'dropped') return false
    if (answer.outcome === 'done' && answer.reply && isDead(answer.reply)) continue
    return askInvoiceConfirm(
      `这张发票已保存过负数发票预申请（合计：${amount}元），请先在“发票查询”中核对。是否仍要开具？`,
    )
  }
  return true
}

export const NOT_REVERSIBLE = '原发票已作废、已冲红或尚未开具，无法开具负数发票'

/** Whether something of the invoice is left to reverse. If not, the user is told. */
function checkReversible(record: InvoiceRecord): boolean {
  const isReversible = canBeReversed(record) && !wasReversedOnSimkey(record)
  if (!isReversible) void showAlert(NOT_REVERSIBLE)
  return isReversible
}

/** Asks the user when a negative invoice of this total exceeds what is left of its original. */
export async function acceptsRest(original: Partial<InvoiceRecord>, total: unknown): Promise<boolean> {
  const left = leftAfterReversals(original)
  if (left === undefined || -centsOf(total) <= left) return true
  return askInvoiceConfirm(`原发票仅剩${amountText(left)}元可冲红，是否继续？`)
}

/** The refund's amount if it is less than the invoice. */
function partOf({ je }: InvoiceRecord, { srcAmt }: TransRecord): string | undefined {
  const cents = Math.abs(centsOf(srcAmt))
  return cents && cents < centsOf(je) ? amountText(cents) : undefined
}

/** Asks the user when the refund needs no negative invoice, or when the SIM-key device would reverse more than it. */
async function acceptsRefund(invoice: InvoiceRecord, refund: TransRecord, onSimkey: boolean): Promise<boolean> {
  const balance = await balanceOf({ order_no: refund.parentBizOrderNumber, order_type: 'trans' }, { loading: true })
  if (!balance) return false
  if (balance.left >= 0 && balance.left < Infinity)
    return askInvoiceConfirm('该笔收款的开票金额未超出实收金额，无需冲红。是否仍要开具负数发票？')
  const [part, total] = [partOf(invoice, refund), amountText(centsOf(invoice.je))]
  return !onSimkey || !part || askInvoiceConfirm(`本次退款${part}元，将冲红整张发票${total}元，是否继续？`)
}

/**
 * Run it before a negative invoice is sent: its original may have been reversed since the form was opened, and is
 * loaded again. An original that the back end doesn't know, or refuses to give, stops nothing.
 */
export async function mayStillReverse(
  { kplx, yfpdm, yfphm, je }: OptionalFields<'kplx yfpdm yfphm je'>,
  loading: string,
): Promise<boolean> {
  if (textOf(kplx) !== '1' || !textOf(yfpdm) || !textOf(yfphm)) return true
  const answer = await ask(AccountCenter.queryInvoiceDetailView({ fpdm: yfpdm, fphm: yfphm }), {
    loading,
    words: { lost: '网络请求失败' },
    read: (reply) => {
      const original = recordIn(reply)
      return original && required(!lacksStatus(original) && original)
    },
  })
  if (answer.outcome === 'done' && answer.reply) return checkReversible(answer.reply) && acceptsRest(answer.reply, je)
  return wasAnswered(answer)
}

const openNegativeEntry = (record: InvoiceRecord, { xxdbh, refund }: Reversal) =>
  openEntry({
    ...kindOf(record),
    kpje: `-${(refund && partOf(record, refund)) ?? record.je}`,
    ...(refund && { order_no: refund.bizOrderNumber, order_type: 'trans' }),
    minuInvoiceInfo: { ...withLinesAsText(record), ...(xxdbh !== undefined && { xxdbh }) },
    fpdm: record.fpdm,
    fphm: record.fphm ?? undefined,
  })

/** The one way to a negative invoice: on the entry screen, or on the SIM-key device. */
export const reverseInvoice = once(async (record: InvoiceRecord, reversal: Reversal = {}) => {
  const onSimkey = isSimkey(record) ? reversal.onSimkey : undefined
  if (!onSimkey && reversal.mayEnter?.() === false) return
  if (!checkReversible(record)) return
  if (reversal.refund && !(await acceptsRefund(record, reversal.refund, !!onSimkey))) return
  if (onSimkey) {
    if ((await onSimkey()) === 'success') noteReversedOnSimkey(record)
  } else if (await acceptsSavedReversals(record)) await openNegativeEntry(record, reversal)
}, lockOf)

import { ask, type AskOptions, type AskResult } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { isCode, required, type OptionalFields, type PendingRequest } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { TransRecord } from '@/services/replies/payments'
import { onNewSession } from '@/session/session'
import { amountText, centsOf } from '@/ui/amounts'
import { textOf } from '@/ui/text'
import { isEmpty } from '@/ui/values'
import { isNegative, lacksStatus, leftAfterReversals, recordIn } from './invoiceRecord'
import { isDead } from './issueStatus'
import { wasReversedOnSimkey } from './localReversals'
import { askInvoiceConfirm, wasAnswered } from './notices'

/** What an invoice is for. `order_type` is "trans" for a payment, "order" for a take-out order. */
type Sale = OptionalFields<'order_no order_type'>
type SaleInvoice = Sale & OptionalFields<'je fpslh fpqqlsh'>

const serialOf = ({ fpslh, fpqqlsh }: SaleInvoice) => textOf(fpslh) || textOf(fpqqlsh)

/** In cents. `left` is infinite while nothing is refunded or invoiced. */
interface Balance {
  refunded: number
  invoiced: number
  left: number
}

type Options = Pick<AskOptions, 'loading' | 'wanted'>

/** The serial numbers of a transaction's invoices. Read as text: as JSON numbers, long ones would lose digits. */
export const invoiceNumbersOf = ({ fpqqlsh }: { fpqqlsh?: string | null } = {}): string[] =>
  String(fpqqlsh ?? '').match(/[^\s"[\],]+/g) ?? []

/** The cents that were returned of a payment. The sign of a refund's amount is the back end's choice. */
export const refundedOf = ({ refunds }: Partial<TransRecord> = {}) =>
  asList(refunds).reduce((sum, { srcAmt }) => sum + Math.abs(centsOf(srcAmt)), 0)

/** Without status and total nobody knows what the invoice holds: such a response counts as lost. */
export function readWithTotal(reply: { data?: InvoiceRecord | null }): InvoiceRecord | undefined {
  const invoice = recordIn(reply)
  return invoice && required(!lacksStatus(invoice) && isCode(invoice.je) && invoice)
}

/** The cents of its sale that the invoice takes. */
function heldBy(invoice: InvoiceRecord): number {
  if (isDead(invoice) || isNegative(invoice) || wasReversedOnSimkey(invoice)) return 0
  return leftAfterReversals(invoice) ?? centsOf(invoice.je)
}

/**
 * What is left of a sale to invoice, without the invoice `own`. Nothing after a lost response, which is told. A sale
 * that the back end doesn't know, or refuses to give, counts as untouched.
 */
export async function balanceOf(
  { order_no, order_type }: Sale,
  options: Options,
  own = '',
): Promise<Balance | undefined> {
  const [number, kind] = [textOf(order_no), textOf(order_type)]
  const answers: AskResult<unknown>[] = []
  async function load<Reply, Result>(request: PendingRequest<Reply | undefined>, read: (reply: Reply) => Result) {
    const answer = await ask(request, { ...options, words: { lost: '网络请求失败' }, read })
    answers.push(answer)
    // "No record" comes as null.
    return answer.outcome === 'done' ? (answer.reply ?? undefined) : undefined
  }

  const payment =
    number && kind === 'trans'
      ? await load(AccountCenter.queryTransDetailView({ bizOrderNumber: number }), ({ result }) => result)
      : undefined
  // An order's record doesn't name its payment, so the order alone counts only its own invoices.
  const unionOrderId = kind === 'order' ? number : payment?.unionOrderId
  const order = unionOrderId
    ? await load(AccountCenter.queryOrderDetailView({ unionOrderId }), ({ result }) => result)
    : undefined
  const serials = new Set([...invoiceNumbersOf(payment), ...invoiceNumbersOf(order)])
  serials.delete(own)
  const invoices = await Promise.all(
    [...serials].map((fpqqlsh) => load(AccountCenter.queryInvoiceDetailView({ fpqqlsh }), readWithTotal)),
  )
  if (!wasAnswered(...answers)) return undefined

  const paid = payment ? payment.srcAmt : order?.paidAmount
  const refunded = refundedOf(payment)
  const invoiced = invoices.reduce((sum, invoice) => sum + (invoice ? heldBy(invoice) : 0), 0)
  const isUntouched = isEmpty(paid) || !(refunded || invoiced)
  return { refunded, invoiced, left: isUntouched ? Infinity : centsOf(paid) - refunded - invoiced }
}

/** The last question that was answered with yes, behind its order and invoice. The next form asks again. */
let accepted = ''
onNewSession(() => (accepted = ''))

async function accepts(invoice: SaleInvoice, { refunded, invoiced, left }: Balance): Promise<boolean> {
  const parts = [
    refunded && `已退款${amountText(refunded)}元`,
    invoiced && `已提交开票${amountText(invoiced)}元`,
    `仅剩${amountText(Math.max(left, 0))}元可开票`,
  ]
  const question = `该笔交易${parts.filter(Boolean).join('，')}，是否继续？`
  const key = `${textOf(invoice.order_no)} ${serialOf(invoice)} ${question}`
  if (accepted === key) return true
  const isAccepted = await askInvoiceConfirm(question)
  if (isAccepted) accepted = key
  return isAccepted
}

/**
 * Run it before an invoice for a payment or an order is sent: it asks when the total exceeds what is left of the sale.
 * The invoice itself may be listed already, under the serial number `own`.
 */
export async function mayInvoice(
  request: SaleInvoice,
  loading: string | true,
  own = serialOf(request),
): Promise<boolean> {
  const total = centsOf(request.je)
  if (total <= 0 || !textOf(request.order_no)) return true
  const balance = await balanceOf(request, { loading }, own)
  return !!balance && (total <= balance.left || accepts(request, balance))
}

/**
 * The amount that a new invoice for a payment begins with: what is left of it, or the whole amount if the user agrees
 * to exceed that. False when he doesn't, or after a lost response.
 */
export async function amountToInvoice<Amount>(
  sale: Sale,
  amount: Amount,
  options: Options,
): Promise<Amount | string | false> {
  accepted = ''
  const balance = await balanceOf(sale, options)
  if (!balance) return false
  if (balance.left > 0) return balance.left < Infinity ? amountText(balance.left) : amount
  return (await accepts(sale, balance)) && amount
}

/**
 * The sale that a copy of this invoice is for: the same one where the copy takes the invoice's place, else none. Nothing
 * after a lost response.
 */
export async function saleOfCopy(
  invoice: InvoiceRecord,
): Promise<Pick<InvoiceRecord, 'order_no' | 'order_type'> | undefined> {
  const { order_no, order_type } = invoice
  if (!order_no || heldBy(invoice)) return {}
  accepted = ''
  const balance = await balanceOf(invoice, { loading: true })
  return balance && (balance.left > 0 ? { order_no, order_type } : {})
}

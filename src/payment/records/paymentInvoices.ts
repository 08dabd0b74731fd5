/*
 * Takes a payment or a refund to its invoices. A payment goes to the invoicing screen with the
 * amount still to be invoiced, while a refund has the user pick one of the original payment's
 * invoices, which is fetched and handed to the reversal. A successful SIM-key reversal is
 * announced through `recordChanged`, so that an open detail of the refund reloads. Where `wanted`
 * is passed along, it lets slow lookups end without effect once the screen has closed.
 */
import { askSimkey, fetchSimkeyInoviceParam } from '@/invoice/simkey/simkey'
import { hasStatus, STATUS } from '@/invoice/stored/invoiceRecord'
import { chooseInvoice } from '@/invoice/stored/openInvoice'
import { NOT_REVERSIBLE, reverseInvoice } from '@/invoice/stored/reverseInvoice'
import { amountToInvoice, invoiceNumbersOf, readWithTotal } from '@/invoice/stored/saleBalance'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { TransRecord } from '@/services/replies/payments'
import { is, isNBGXUser } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { go } from '@/ui/navigation'
import { refundsOf } from '../transRecord'
import { recordChanged, TRANS_DETAIL_SCENE } from './loadRecord'

/** What links an invoice to its transaction. */
const orderOf = ({ bizOrderNumber }: TransRecord) => ({ order_no: bizOrderNumber, order_type: 'trans' })

/**
 * Each pair holds a condition and the text for when it fails. The last one concerns accepted
 * invoices only: one without `fphm` can't be reversed, while an invoice in another status passes
 * without it.
 */
const passesRefundChecks = (invoice: InvoiceRecord) =>
  passes(
    [
      !hasStatus(invoice, STATUS.selfServiceWaiting, STATUS.selfServiceExpired),
      '原发票为自助开票，尚未完成开票或已作废，无法开具负数发票',
    ],
    [
      // A special invoice needs a red-letter sheet.
      isNBGXUser() || !is(invoice.fplxdm, INVOICE_TYPE.special, INVOICE_TYPE.electronicSpecial),
      '原发票不支持开具负数发票',
    ],
    [!hasStatus(invoice, STATUS.accepted) || invoice.fphm, NOT_REVERSIBLE],
  )

/** Issues the negative invoice of a refund for one invoice of the refunded payment. */
async function minusInvoiceFromMinusTrans(refund: TransRecord, fpqqlsh: string, wanted: () => boolean) {
  const where = { scene: TRANS_DETAIL_SCENE, refer: { fpqqlsh } }
  const answer = await ask(AccountCenter.queryInvoiceDetailView({ fpqqlsh }), {
    loading: true,
    alert: true,
    words: { refused: '网络错误', lost: '网络错误' },
    log: { service: 2, title: '开具负数发票查询原发票失败', description: '网络请求失败', ...where },
    read: readWithTotal,
    wanted,
  })
  // This is `false` unless the lookup succeeded; `alert: true` leaves telling the user about a
  // failure to `ask`.
  const invoice = answer.outcome === 'done' && answer.reply
  if (!invoice) return

  await reverseInvoice(invoice, {
    refund,
    mayEnter: () => passesRefundChecks(invoice),
    async onSimkey() {
      // The order number is the refund's, but the invoice fields come from the original invoice,
      // which links the negative invoice to the refund.
      const param = { orderId: refund.bizOrderNumber, ...fetchSimkeyInoviceParam(invoice) }
      const outcome = await askSimkey('switchRedSimkeyInvoice', param, {
        log: { title: 'Simkey开具负数发票失败', ...where },
      })
      // Only a success changes the record. Every outcome still goes back to `reverseInvoice`.
      if (outcome === 'success') recordChanged(refund.bizOrderNumber)
      return outcome
    },
  })
}

/** Invoices a payment, or reverses one of `parentInvoices` for a refund. `wanted` holds while the screen is open. */
export async function paymentDetailInvoice(record: TransRecord, parentInvoices: string[], wanted: () => boolean) {
  if (record.txnStatus !== 'r') {
    // Without invoices or refunds the whole `srcAmt` is open, which saves a request. Otherwise
    // `amountToInvoice` has to work out the rest.
    const isUntouched = !invoiceNumbersOf(record).length && !refundsOf(record).length
    const item = isUntouched
      ? record.srcAmt
      : await amountToInvoice(orderOf(record), record.srcAmt, { loading: true, wanted })
    // The test is for `false` alone, so a zero amount would still go on. `wanted` is asked again
    // because the screen may have closed during the lookup.
    return item !== false && wanted() && go('naviInvoice', { item, ...orderOf(record) })
  }
  // Without a chosen invoice nothing is fetched or reversed.
  const fpqqlsh = await chooseInvoice(parentInvoices, '请根据发票流水号开具负数发票')
  if (fpqqlsh) await minusInvoiceFromMinusTrans(record, fpqqlsh, wanted)
}

export async function openInvoicesOf(record: TransRecord): Promise<void> {
  const fpqqlsh = await chooseInvoice(invoiceNumbersOf(record))
  if (fpqqlsh) await go('invoiceDetailsView', { fpqqlsh, ...orderOf(record) })
}

import { askSimkey, fetchSimkeyInoviceParam } from '@/invoice/simkey/simkey'
import { hasStatus, lacksStatus, recordIn, STATUS } from '@/invoice/stored/invoiceRecord'
import { chooseInvoice } from '@/invoice/stored/openInvoice'
import { reverseInvoice } from '@/invoice/stored/reverseInvoice'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { ask } from '@/services/ask'
import { isCode, required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { TransRecord } from '@/services/replies/payments'
import { passes } from '@/ui/forms/formRules'
import { go } from '@/ui/navigation'
import { invoiceNumbersOf } from '../transRecord'
import { recordChanged, TRANS_DETAIL_SCENE } from './loadRecord'

/** What links an invoice to its transaction. */
const orderOf = ({ bizOrderNumber }: TransRecord) => ({ order_no: bizOrderNumber, order_type: 'trans' })

const passesRefundChecks = (invoice: InvoiceRecord) =>
  passes(
    [
      !hasStatus(invoice, STATUS.selfServiceWaiting, STATUS.selfServiceExpired),
      '原发票为自助开票，尚未完成开票或已作废，无法开具负数发票',
    ],
    [invoice.fplxdm !== INVOICE_TYPE.special, '原发票不支持开具负数发票'],
  )

/** Without status and total nobody knows what is left to reverse: such a response counts as lost. */
function readOriginal(reply: { data?: InvoiceRecord | null }): InvoiceRecord | undefined {
  const invoice = recordIn(reply)
  return invoice && required(!lacksStatus(invoice) && isCode(invoice.je) && invoice)
}

/** Issues the negative invoice of a refund for one invoice of the refunded payment. */
async function minusInvoiceFromMinusTrans(refund: TransRecord, fpqqlsh: string, wanted: () => boolean) {
  const where = { scene: TRANS_DETAIL_SCENE, refer: { fpqqlsh } }
  const answer = await ask(AccountCenter.queryInvoiceDetailView({ fpqqlsh }), {
    loading: true,
    alert: true,
    words: { refused: '网络错误', lost: '网络错误' },
    log: { service: 2, title: '开具负数发票查询原发票失败', description: '网络请求失败', ...where },
    read: readOriginal,
    wanted,
  })
  const invoice = answer.outcome === 'done' && answer.reply
  if (!invoice) return

  await reverseInvoice(invoice, {
    order: orderOf(refund),
    mayEnter: () => passesRefundChecks(invoice),
    async onSimkey() {
      const param = { orderId: refund.bizOrderNumber, ...fetchSimkeyInoviceParam(invoice) }
      const outcome = await askSimkey('switchRedSimkeyInvoice', param, {
        log: { title: 'Simkey开具负数发票失败', ...where },
      })
      if (outcome === 'success') recordChanged(refund.bizOrderNumber)
      return outcome
    },
  })
}

/** Invoices a payment, or reverses one of `parentInvoices` for a refund. `wanted` holds while the screen is open. */
export async function paymentDetailInvoice(record: TransRecord, parentInvoices: string[], wanted: () => boolean) {
  if (record.txnStatus !== 'r') return go('naviInvoice', { item: record.srcAmt, ...orderOf(record) })
  const fpqqlsh = await chooseInvoice(parentInvoices, '请根据发票流水号开具负数发票')
  if (fpqqlsh) await minusInvoiceFromMinusTrans(record, fpqqlsh, wanted)
}

export async function openInvoicesOf(record: TransRecord): Promise<void> {
  const fpqqlsh = await chooseInvoice(invoiceNumbersOf(record))
  if (fpqqlsh) await go('invoiceDetailsView', { fpqqlsh, ...orderOf(record) })
}

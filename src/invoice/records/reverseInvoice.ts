import { shallowReactive } from 'vue'
import { openEntry } from '@/invoice/issue/form/openEntry'
import type { SimkeyOutcome } from '@/payment/simkey'
import { onNewSession } from '@/session/session'
import { showAlert } from '@/ui/popups'
import { isRunning, once } from '@/ui/waiting'
import { canBeReversed, isSimkey, withLinesAsText, type InvoiceRecord } from './invoiceRecord'
import { kindOf } from './openInvoice'

/** What differs between the screens that reverse an invoice. */
interface Reversal {
  /** The screen's own checks for the entry screen. They tell the user themselves. */
  mayEnter?: () => boolean
  /** The number of the red-letter information sheet. */
  xxdbh?: string
  /** The refund that the negative invoice is for. */
  order?: { order_no: string; order_type: string }
  /** Has the SIM-key device reverse an invoice that it issued. */
  onSimkey?: () => Promise<SimkeyOutcome>
}

/** The native side tells the back end later, so the record may not show yet that the invoice is reversed. */
const reversedOnSimkey = shallowReactive(new Set<string>())
onNewSession(() => reversedOnSimkey.clear())

const lockOf = ({ fpqqlsh }: InvoiceRecord) => `reverse ${fpqqlsh}`

export const isBeingReversed = (record: InvoiceRecord) => isRunning(lockOf(record))
export const wasReversed = ({ fpqqlsh }: InvoiceRecord) => reversedOnSimkey.has(String(fpqqlsh))

const openNegativeEntry = (record: InvoiceRecord, { xxdbh, order }: Reversal) =>
  openEntry({
    ...kindOf(record),
    kpje: `-${record.je}`,
    ...order,
    minuInvoiceInfo: { ...withLinesAsText(record), ...(xxdbh !== undefined && { xxdbh }) },
    fpdm: record.fpdm,
    fphm: record.fphm ?? undefined,
  })

/** The one way to a negative invoice: on the entry screen, or on the SIM-key device. */
export const reverseInvoice = once(async (record: InvoiceRecord, reversal: Reversal = {}) => {
  const onSimkey = isSimkey(record) ? reversal.onSimkey : undefined
  if (!onSimkey && reversal.mayEnter?.() === false) return
  if (!canBeReversed(record) || wasReversed(record)) void showAlert('原发票已作废、已冲红或尚未开具，无法开具负数发票')
  else if (!onSimkey) await openNegativeEntry(record, reversal)
  else if ((await onSimkey()) === 'success') reversedOnSimkey.add(String(record.fpqqlsh))
}, lockOf)

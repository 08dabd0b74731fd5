import { shallowReactive } from 'vue'
import { checkInvoiceDeviceConfig } from '@/invoice/home/prompts'
import { askSimkey, fetchSimkeyInoviceParam } from '@/payment/simkey'
import { onNewSession } from '@/session/session'
import { isRunning, once } from '@/ui/waiting'
import { isNegative, isSimkey, type InvoiceRecord } from '../invoiceRecord'
import { openNegativeEntry } from '../openInvoice'
import { detailLog } from './scene'

/** The native side tells the back end later, so the record may not show yet that the invoice is reversed. */
const reversedOnSimkey = shallowReactive(new Set<string>())
onNewSession(() => reversedOnSimkey.clear())

const lockOf = ({ fpqqlsh }: InvoiceRecord) => `reverse ${fpqqlsh}`

export const isBeingReversed = (record: InvoiceRecord) => isRunning(lockOf(record))
export const wasReversed = ({ fpqqlsh }: InvoiceRecord) => reversedOnSimkey.has(fpqqlsh)

const reverseOnSimkey = once(async (record: InvoiceRecord) => {
  const outcome = await askSimkey('switchRedSimkeyInvoice', fetchSimkeyInoviceParam(record), {
    log: detailLog('负数发票失败', { fplxdm: record.fplxdm, kpje: record.je }),
    lost: '网络请求错误',
  })
  if (outcome === 'success') reversedOnSimkey.add(record.fpqqlsh)
}, lockOf)

/** Starts the negative invoice that reverses this one. `xxdbh` is the number of its red-letter sheet. */
export async function minusInvoice(record: InvoiceRecord, xxdbh: string): Promise<void> {
  if (isSimkey(record)) await reverseOnSimkey(record)
  else if (checkInvoiceDeviceConfig() && !isNegative(record)) await openNegativeEntry(record, { xxdbh })
}

import { askSimkey, fetchSimkeyInoviceParam } from '@/invoice/simkey/simkey'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { printLog } from './printOrigin'

/** Prints an invoice of a SIM-key device as a receipt. */
export const printSimkeyInvoiceData = (record: InvoiceRecord) =>
  askSimkey('printSimkeyInvoice', fetchSimkeyInoviceParam(record), { log: printLog('detail', '打印小票失败') })

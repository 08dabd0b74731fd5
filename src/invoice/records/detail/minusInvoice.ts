/*
 * Connects the detail screen to the shared reversal in `reverseInvoice`, adding the entry check
 * and the simkey route with this screen's log details.
 */
import { checkInvoiceDeviceConfig } from '@/invoice/device/prompts'
import { askSimkey, fetchSimkeyInoviceParam } from '@/invoice/simkey/simkey'
import { isNegative } from '@/invoice/stored/invoiceRecord'
import { reverseInvoice } from '@/invoice/stored/reverseInvoice'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { detailLog } from './scene'

const reverseOnSimkey = (record: InvoiceRecord) =>
  askSimkey('switchRedSimkeyInvoice', fetchSimkeyInoviceParam(record), {
    log: detailLog('负数发票失败', { fplxdm: record.fplxdm, kpje: record.je }),
    lost: '网络请求错误',
  })

/** Starts the negative invoice that reverses this one. `xxdbh` is the number of its red-letter sheet. */
export const minusInvoice = (record: InvoiceRecord, xxdbh: string) =>
  reverseInvoice(record, {
    xxdbh,
    // The device check runs first, so its outcome comes before the test of the record. A negative
    // invoice can't be reversed again.
    mayEnter: () => checkInvoiceDeviceConfig() && !isNegative(record),
    onSimkey: () => reverseOnSimkey(record),
  })

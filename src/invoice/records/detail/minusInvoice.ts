import { checkInvoiceDeviceConfig } from '@/invoice/home/prompts'
import { askSimkey, fetchSimkeyInoviceParam } from '@/payment/simkey'
import { isNegative, type InvoiceRecord } from '../invoiceRecord'
import { reverseInvoice } from '../reverseInvoice'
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
    mayEnter: () => checkInvoiceDeviceConfig() && !isNegative(record),
    onSimkey: () => reverseOnSimkey(record),
  })

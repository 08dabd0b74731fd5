/*
 * Describes the invoice service for the shared status code: the key its status is stored under,
 * and a query that asks for this one merchant's status and caption.
 */
import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { unionMerchantId } from '@/session/user'
import { requireStatus, type Service } from '../shared/serviceStatus'

export const INVOICE_SERVICE: Service = {
  name: '发票业务',
  type: 'invoice',
  storedKey: 'MERCHANT_INVOICE_STATUS',
  askStatus: (loading) =>
    ask(EventReport.getQdInvoiceStatus({ merchantArr: [unionMerchantId()] }), {
      loading,
      read: ({ result }) => requireStatus(result?.invoiceStatusValue, result?.invoiceStatusStr),
    }),
}

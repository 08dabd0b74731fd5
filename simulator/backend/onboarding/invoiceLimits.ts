/*
 * Keeps invoice limits in one table by merchant, which the update writes and the search reads.
 */
import type { Fields } from '../fields.ts'
import type { Subject } from '../subject.ts'

/** The limits by invoice type. Only the first merchant has set some. */
export const invoiceLimits: Subject = () => {
  const limits: Record<string, Fields[]> = {
    1000101: [{ maxCommonInvoiceMonth: '50000.00', maxCommonInvoiceDay: '9999.99', maxTotalInvoiceMonth: 100000 }],
  }
  return {
    '/api/vovudOru/invoice/limit/search': ({ merchantid }) => ({ code: 0, result: limits[merchantid] ?? [] }),
    '/api/vovudOru/invoice/limit/update'(fields) {
      // The new entry replaces the whole list, so limits left out are gone. Only names with 'max'
      // pass, which keeps the merchant's id out.
      limits[fields.unionMerchantId] = [
        Object.fromEntries(Object.entries(fields).filter(([name]) => name.startsWith('max'))),
      ]
      return { code: 0 }
    },
  }
}

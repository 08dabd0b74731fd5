import type { Subject } from './backend.ts'

/** How much the merchant may invoice, in yuan. */
export const limits: Subject = () => ({
  '/api/invoice/limit/search': () => ({ code: 0, result: { allInvoiceLimit: 100000, quarterLimit: 300000 } }),
})

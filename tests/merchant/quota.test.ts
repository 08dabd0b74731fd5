/*
 * Checks that getLimitSearch stores the backend's limits in localStorage, and that a refusal
 * leaves the stored text untouched.
 */
import { expect, test } from 'vitest'
import { getLimitSearch } from '@/merchant/quota'
import { beginSession } from '@/session/session'
import { backend, signedInAs } from '../world'

test('the invoicing limits are kept as they are sent, and only for who asked', async () => {
  signedInAs('13800000001')
  await getLimitSearch()
  const kept = '{"sum_invoice_quota":100000,"season_invoice_quota":300000}'
  expect(localStorage.invoiceQuota).toBe(kept)
  expect(backend.sent[0]!.fields.unionMerchantId).toBe('1000101')
  backend.answer('/api/invoice/limit/search', { code: 1, result: { allInvoiceLimit: 5 } })
  await getLimitSearch()
  expect(localStorage.invoiceQuota).toBe(kept)
  backend.restore()
  const late = getLimitSearch()
  beginSession()
  // With the key removed after the session change, anything found later could only come from the
  // late reply.
  localStorage.removeItem('invoiceQuota')
  await late
  expect(localStorage.invoiceQuota).toBeUndefined()
})

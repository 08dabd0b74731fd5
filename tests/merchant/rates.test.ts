/*
 * Covers three separate rules: the merchant's reduced rate, the invoicing limits and the two
 * password checks. The rate is read synchronously by is3to1 from what is stored, while
 * getMerchantQyxz fetches it through InvoiceService, replaced here by a spy. Stored answers are
 * bound to merchant and device, so switching either changes what is3to1 gives.
 */
import { beforeEach, describe, expect, test, vi, type MockInstance } from 'vitest'
import { checkEmployeePsw, checkPsw } from '@/account/rules'
import { beginSession } from '@/account/session'
import { InvoiceService } from '@/invoice/gateway/InvoiceService'
import { getLimitSearch } from '@/merchant/limits'
import { getMerchantQyxz, is3to1 } from '@/merchant/reducedRate'
import { backend, settled, signedInAs } from '../world'

describe('the reduced rate', () => {
  const chooseDevice = (device: string) =>
    localStorage.setItem('merchant_config', JSON.stringify({ vovudoru_invoice_device: device }))
  let qyxz: MockInstance<typeof InvoiceService.qyxz>

  beforeEach(() => {
    signedInAs('13800000001')
    chooseDevice('{"jsbh":"499900000001"}')
    qyxz = vi.spyOn(InvoiceService, 'qyxz').mockResolvedValue({ code: 0, data: { xsl: '1' } })
  })

  test('is known from the second call on, and belongs to the merchant and the device', async () => {
    // The first call finds nothing stored and returns false, but it starts the request whose
    // answer the later call uses.
    expect(is3to1()).toBe(false)
    expect(qyxz).toHaveBeenCalledWith({ merchantid: 1000101, jsbh: '499900000001' })
    await settled()
    expect(is3to1()).toBe(true)
    // From here on requests fail, so a true result can only come from what was stored.
    qyxz.mockRejectedValue(new Error('lost'))
    chooseDevice('{"jsbh":"499900000002"}')
    expect(is3to1()).toBe(false)
    chooseDevice('{"jsbh":"499900000001"}')
    expect(is3to1()).toBe(true)
    signedInAs('13800000003')
    expect(is3to1()).toBe(false)
  })

  test('a refusal takes it back, a lost connection and an ended session change nothing', async () => {
    await getMerchantQyxz()
    // Just the next call is rejected; later ones get the approving reply again.
    qyxz.mockRejectedValueOnce(new Error('lost'))
    await getMerchantQyxz()
    const late = getMerchantQyxz()
    beginSession()
    localStorage.removeItem('MERCHANT_QYXZ')
    await late
    expect(localStorage.getItem('MERCHANT_QYXZ')).toBeNull()
    await getMerchantQyxz()
    expect(is3to1()).toBe(true)
    qyxz.mockResolvedValue({ code: 5 })
    await getMerchantQyxz()
    expect(is3to1()).toBe(false)
  })

  // Empty text, cut-off JSON, null and an object without jsbh all leave no device to ask about, so
  // no request may go out.
  test.each(['', '{"jsbh":', 'null', '{"sblx":"1"}'])(
    'the device text %j asks nothing and fails nothing',
    async (text) => {
      chooseDevice(text)
      await getMerchantQyxz()
      expect(is3to1()).toBe(false)
      expect(qyxz).not.toHaveBeenCalled()
    },
  )
})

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
  localStorage.removeItem('invoiceQuota')
  await late
  expect(localStorage.invoiceQuota).toBeUndefined()
})

// The merchant rule wants a letter and a digit in at least six characters and takes other
// characters too: 21 characters pass, 31 don't. The employee rule needs no mixture but allows just
// letters, digits and underscores, from six to 20 characters, so 20 pass and 21 fail.
test.each([
  ['abc123', true, true],
  ['a1中文字符', true, false],
  ['abcdef', false, true],
  ['123456', false, true],
  ['______', false, true],
  ['abc-123', true, false],
  ['abc12', false, false],
  [`a1${'x'.repeat(18)}`, true, true],
  [`a1${'x'.repeat(19)}`, true, false],
  [`a1${'x'.repeat(29)}`, false, false],
  ['', false, false],
])('the password %j: merchant %s, employee %s', (password, merchant, employee) => {
  expect([checkPsw(password), checkEmployeePsw(password)]).toEqual([merchant, employee])
})

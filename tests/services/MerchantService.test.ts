/*
 * Checks the requests MerchantService sends and what it makes of the replies. The function last
 * turns the latest request into one line of path, query and body, so a test compares the whole
 * request at once. The fake back end remembers saved settings, which is why the queries after a
 * save can read them back.
 */
import { describe, expect, test } from 'vitest'
import { MerchantService } from '@/services/MerchantService'
import { backend, signedInAs } from '../world'

/**
 * The token is replaced by T, as its value cannot be foreseen. A request without a body ends in
 * the space before it.
 */
const last = () => {
  const { path, query, body } = backend.sent[backend.sent.length - 1]!
  return `${path}?${query.replace(/token=[0-9a-f]{32}/, 'token=T')} ${body}`
}
const MERCHANT = '/api/posPlat/merchant/config?token=T&orgid=&merchant_id=7 '
const own = { storeId: 301 }

describe('the chosen device is asked for', () => {
  // No store, an empty one or the text 'null' leads to the merchant's own settings. The employee
  // of the fifth row names store 9, yet 301 from the login is asked for. In the last row the store
  // is escaped, so its & does not start a new field.
  test.each([
    ['13800000001', undefined, MERCHANT],
    ['13800000001', '', MERCHANT],
    ['13800000001', 'null', MERCHANT],
    ['13800000003', null, MERCHANT],
    ['13800000002', 9, '/api/queryTerminalInvoiceConfig?token=T&orgid= merchantId=1000101&terminal_key=301'],
    [
      '13800000004',
      'a&b',
      '/api/posPlat/merchant/store/queryconfig?token=T&orgid=&name=vovudoru_invoice_device&store_id=a%26b ',
    ],
  ])('by %s with the store %j', async (login, storeId, request) => {
    signedInAs(login, own)
    await MerchantService.queryConfig(7, storeId as string)
    expect(last()).toBe(request)
  })
})

test('settings are saved by name, for the merchant or for a store, and read again', async () => {
  await MerchantService.saveConfig(7, 'vovudoru_invoice_config', '{"kpr":"陈"}')
  expect(last()).toBe(
    '/api/posPlat/merchant/updateconfig?token=T&orgid= merchant_id=7&name=vovudoru_invoice_config&value=%7B%22kpr%22%3A%22%E9%99%88%22%7D',
  )
  // The settings go out as a nested record, one update[...] field for each, so several can be
  // saved in one request.
  await MerchantService.saveConfigNew(7, { auto_invoice_time: '3', auto_invoice_memo: 'a b' }, 301)
  expect(last()).toBe(
    '/api/posPlat/merchant/store/updateconfig?token=T&orgid= merchant_id=7&store_id=301&update%5Bauto_invoice_time%5D=3&update%5Bauto_invoice_memo%5D=a+b',
  )
  expect(await MerchantService.queryConfig(7)).toEqual({
    code: 0,
    data: { vovudoru_invoice_config: '{"kpr":"陈"}' },
    res: expect.anything(),
  })
  signedInAs('13800000002')
  expect(await MerchantService.queryConfig(7, 301)).toMatchObject({ data: { auto_invoice_time: '3' } })
})

test.each([
  [undefined, ''],
  ['{"orgid":{}}', ''],
  ['{"orgid":"1304&1"}', '1304%261'],
])('with the organisation %s each query says "%s"', async (stored, orgid) => {
  // This request goes out before the organisation is stored. The next one must carry it all the
  // same, so it has to be read for each request and not kept from the first.
  await MerchantService.getStaffInfo({ id: 1 })
  if (stored) localStorage.setItem('orginfo', stored)
  await MerchantService.getMerchantConfigInfo()
  expect(last()).toBe(`/api/vovudOru/getMerchantConfigInfo?token=T&orgid=${orgid} `)
})

// A reply with an error code resolves, and the caller has to look at the code. A status of 500 or
// a lost connection rejects, so callers must handle both ways.
test('a refusal is an answer, but no answer rejects', async () => {
  backend.answer('/api/cloudspeakers/bindCloudspeakers', { code: 5, msg: '序列号不正确' })
  expect(await MerchantService.bindCloudspeakers({ merchantId: 1, sn: 'x' })).toEqual({ code: 5, msg: '序列号不正确' })
  backend.answer('/api/cloudspeakers/bindCloudspeakers', () => new Response('{}', { status: 500 }))
  await expect(MerchantService.bindCloudspeakers({ merchantId: 1, sn: 'x' })).rejects.toThrow('500')
  backend.fail()
  await expect(MerchantService.queryConfig(7)).rejects.toThrow()
})

/*
 * Tests the mall's request side: reading a query, adding up a cart, fitting pictures to the
 * screen, choosing headers, sorting XML replies and letting a delegate stop a call. Requests end
 * at the simulated `backend`, and a page that would open in the browser is caught at the `phone`
 * plugin. Tests that act for a merchant publish a login before they send.
 */
import { expect, test, vi } from 'vitest'
import { doHttpPost, getServerUrl, PostDelegate } from '@/eshop/api/MallRequestUtil'
import { readSku } from '@/eshop/api/records'
import { MallApi } from '@/eshop/api/requests'
import { ShengPayH5 } from '@/eshop/api/ShengPayH5'
import { getCurrentParams } from '@/eshop/include/base-url'
import { goodsTotal } from '@/eshop/include/total'
import { backend, phone } from '../world'
import { MERCHANT, publishLogin } from './mall'

const ORDER = { price: '1.00', desc: '纸 &', memo: '', settlementID: '1' }

// A second = ends the value, so id=1=2 gives 1. Keys stay encoded, the last of two equal keys
// wins, and a broken escape such as %E4 is kept as written, fragment included.
test.each([
  ['a', {}],
  ['a?id=1=2&x=a%20b+c&id2', { id: '1', x: 'a b+c', id2: '' }],
  ['a?k%20=1&k%20=%E4#top', { 'k%20': '%E4#top' }],
])('the query of %s', (address, query) => expect(getCurrentParams(address)).toEqual(query))

// A quantity of 3.9 counts as 3: 19.99 × 3 = 59.97. An empty price gives "--" instead of zero.
test.each([
  ['1.15', '1', '1.15'],
  ['1.005', '1', '1.00'],
  ['2.675', '1', '2.68'],
  ['19.99', '3.9', '59.97'],
  ['', '1', '--'],
])('%s × %s is %s', (price, number, total) => {
  expect(goodsTotal([{ merchantName: '', goods: [{ id: '', name: '', thumbnail: '', price, number }] }])).toBe(total)
})

// The width is 735 unless the height would pass 1307.32: 700 × 500 gives 735 × 525, but 750 × 2000
// would be 1960 high, so the width shrinks to 1307.32 × 750 / 2000 = 490.245.
test.each([
  [400, 400, 735, 735],
  ['700', '500', 735, 525],
  [750, 2000, 490.245, 1307.32],
])('a picture of %s × %s fits a screen', (width, height, imageWidth, imageHeight) => {
  const { contentItems } = readSku({ contentItems: [{ type: 'video' }, { type: 'image', width, height }] })
  // The arrays must be equally long, so this also proves that the video was dropped.
  expect(contentItems).toMatchObject([
    { imageWidth: expect.closeTo(imageWidth), imageHeight: expect.closeTo(imageHeight) },
  ])
})

test('only the pay request goes without the user agent', async () => {
  publishLogin(MERCHANT)
  const fetch = vi.spyOn(globalThis, 'fetch')
  await MallApi.HomeSkuList.post()
  await MallApi.AliPayParams.post(ORDER)
  expect(fetch.mock.calls.map(([, init]) => Object.keys(init!.headers!))).toEqual([
    ['Content-Type', 'user-agent'],
    ['Content-Type'],
  ])
  // A name inherited from Object.prototype must not pass for a configured address.
  expect(getServerUrl('toString')).toBe('')
})

// Return code 0 is done and 1 is refused; a reply without a code is lost, even if it carries data.
test.each([
  [
    '<output><returncode>0</returncode><a>1</a><a>2</a></output>',
    { outcome: 'done', reply: { a: [{ text: '1' }, { text: '2' }] } },
  ],
  ['<output><returncode>1</returncode></output>', { outcome: 'refused' }],
  ['<output><a>1</a></output>', { outcome: 'lost' }],
  ['', { outcome: 'lost' }],
])('the XML reply %s', async (output, answer) => {
  const error = vi.spyOn(console, 'error')
  backend.answer('/api/xml', `<business><body>${output}</body></business>`)
  expect(await doHttpPost(`${location.origin}/api/xml`, '<a/>', {}, 'XML')).toMatchObject(answer)
  expect(backend.sent[0]?.body).toBe('<a/>')
  expect(error).not.toHaveBeenCalled()
})

// An empty delegate blocks the call, while one with other members lets it through; a `saveBefore`
// has to return true.
test.each([
  [undefined, 1],
  [{}, 0],
  [{ other: 1 }, 1],
  [{ saveBefore: () => true }, 1],
  [{ saveBefore: () => {} }, 0],
])('the delegate %o lets %i call through', (delegate, calls) => {
  const fn = vi.fn()
  PostDelegate(delegate, 'save', 1, fn)
  expect(fn).toHaveBeenCalledTimes(calls)
})

test('the web cashier opens with the order in its query', async () => {
  publishLogin(MERCHANT)
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android 9')
  await ShengPayH5.get(ORDER)
  const address = new URL(phone.callsOf('AppVersion.openBrowserWithUrl')[0].arguments[0])
  expect([address.port, address.pathname]).toEqual(['', '/pay/weixin/mobile_test.php'])
  // The values are compared in order and decoded, so "纸 &" arriving whole shows that its & was
  // escaped.
  expect([...address.searchParams.values()]).toEqual([
    '000002',
    '1000101',
    '晨光便利店',
    getServerUrl('AliPayCallback'),
    '1.00',
    '纸 &',
    '{"app_name":"vURE铺易宝","requestFrom":"ANDROID_APP","package_name":"app.merchant"}',
  ])
})

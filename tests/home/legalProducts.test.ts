/*
 * Tests the screen of legal products: which channel an account asks for, what a row or slide
 * opens, and how a purchase shows up afterwards. Opened pages are read from the phone plugin's
 * calls. The purchase is played through against the simulated back end while the mall page counts
 * as open.
 */
import { expect, test } from 'vitest'
import { post } from '../../simulator/phone/actions/post.ts'
import { backend, lastTo, openScreen, pass, phone, seen, settled, tapRow, visible } from '../world'
import { startAs } from './helpers'

const PRODUCTS = '/api/user/product/legalValue'
const opened = () => phone.callsOf('AppVersion.openBrowserWithUrl').map((call) => call.arguments)

test.each([
  ['13800000001', '7'],
  ['13800000003', '2'],
])('%s asks for channel %s, and a row opens the packaged page', async (login, channelId) => {
  await startAs(login)
  await openScreen('legalValueAdd')
  expect(lastTo(PRODUCTS)).toMatchObject({ channelId })
  expect(seen()).toContain('常年法律顾问 已签约 合同起草与审查 未签约')
  await tapRow('合同起草')
  expect(opened()).toEqual([['eshop/skuDetail/index.html?id=502', '商城']])
  expect(phone.callsOf('MobileStatistics.event')).toEqual([{ id: 'legal1', label: '选择入口进入商城' }])
})

test('a product bought in the mall reads "已签约" on the return', async () => {
  let closeMall = () => {}
  // The phone hands over what it would call when the page closes. Keeping it lets the test decide
  // when the user returns.
  await startAs('13800000001', {
    openWebView: (_address, _title, onClose) => ({ back: (closeMall = onClose) }),
  })
  await openScreen('legalValueAdd')
  await tapRow('合同起草')
  const send = (path: string, fields: object) => post(`https://mall.example${path}`, fields)
  // The order number is built from the settlement id of this reply, so the three requests must run
  // in this order: submit, pay, confirm.
  const { pass: order } = await send('/api/mall/submit/order', { merchantId: '1000101', specID: '502', number: '1' })
  const bizOrderNumber = `PL${order.settlementID}-1`
  await send('/api/pay/app', { bizOrderNumber })
  await send('/api/simulator/alipay', { bizOrderNumber })
  // Nothing has told the app of the purchase so far; closing the page is what makes it read the
  // products again.
  closeMall()
  await settled()
  expect(seen()).toContain('合同起草与审查 已签约 劳动用工咨询 未签约')
})

test('there are always three slides, and one without a product opens nothing', async () => {
  await startAs('13800000001')
  // One product for three slides: the other two must ignore the click. The id holds an & to show
  // that it is escaped in the address, as a%26b.
  backend.answer(PRODUCTS, { code: 0, productInfo: [{ specID: 'a&b', product_info: { advertisingURL: '/a.png' } }] })
  await openScreen('legalValueAdd')
  await pass(400)
  const slides = visible('.screen .van-swipe-item')
  expect(slides).toHaveLength(3)
  for (const slide of slides) slide.click()
  await settled()
  expect(opened()).toEqual([['eshop/skuDetail/index.html?id=a%26b', '商城']])
})

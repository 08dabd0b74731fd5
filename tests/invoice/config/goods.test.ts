/*
 * Checks the goods of a device without opening a screen: how they are fetched and held, and how
 * their order, rates, names and prices are worked out. Fetched goods pass into a held list that
 * later calls read, so the first tests change, lose and refuse replies to see what that list still
 * gives. The remaining tests feed plain values to the functions and compare the results.
 */
import { expect, test } from 'vitest'
import { askGoods, getStoreDefaultGoods, heldGoods, type GoodsRecord } from '@/invoice/config/goods/goods'
import { shownName, shownPrice } from '@/invoice/config/goods/goodsTexts'
import { inDisplayOrder } from '@/invoice/config/goods/list/goodsOrder'
import { codeRates, ratesWithPolicy, usableRates } from '@/invoice/config/goods/rates'
import { beginSession } from '@/session/session'
import { backend, signedInAs } from '../../world'
import { deviceOf, EMPLOYEE, OWNER, PLATFORM_10 } from './shop'

test.each([OWNER, PLATFORM_10])('%s gets plain records, whether the device has one or none', async (login) => {
  signedInAs(login)
  const device = deviceOf(login)
  // One record alone must still give a list. Numbers become text, missing fields become empty, and
  // a name with ]]> in it must arrive whole although that sequence ends a CDATA section.
  device.goods = [{ spbm: '1', zxbm: '01', spmc: '<a&b>]]>', spbmjc: '茶', sl: 0.13, yhzcbs: 1 }]
  expect(await askGoods(device.skph)).toMatchObject({
    reply: { goods: [{ spmc: '<a&b>]]>', spbmjc: '茶', sl: '0.13', yhzcbs: '1', kysl: '' }] },
  })
  device.goods = []
  expect(await askGoods(device.skph)).toMatchObject({ outcome: 'done', reply: { goods: [] } })
})

test('the held list is a copy that belongs to one session and one device, and outlasts only a lost request', async () => {
  signedInAs(PLATFORM_10)
  const { skph } = deviceOf(PLATFORM_10)
  const answer = await askGoods(skph)
  if (answer.outcome === 'done') answer.reply.goods[0]!.dj = '99'
  // Neither a change to the reply nor one to an earlier reading may reach the held list, which
  // still gives 2.00.
  heldGoods(skph)[0]!.dj = '98'
  backend.fail()
  await askGoods(skph)
  expect(heldGoods(skph)[0]!.dj).toBe('2.00')
  expect(heldGoods('another')).toEqual([])
  beginSession()
  expect(heldGoods(skph)).toEqual([])

  backend.restore()
  await askGoods(skph)
  backend.shop.taxDevices.refusals.SPBM = { returncode: '1', returnmsg: '设备忙' }
  await askGoods(skph)
  // A refusal empties the list, whereas the lost request above kept it.
  expect(heldGoods(skph)).toEqual([])
})

test('goods are dropped when another device was chosen meanwhile', async () => {
  signedInAs(OWNER)
  const answer = askGoods(deviceOf(OWNER).skph)
  // The device changes while the request is under way, so its goods no longer belong to the chosen
  // one.
  localStorage.invoice_device_config = '{"device":"another"}'
  expect(await answer).toEqual({ outcome: 'dropped' })
})

// A null code or a refused request means that there is no default; only unreadable JSON counts as
// lost.
test.each([
  [
    { code: 0, result: { value: '{"bm":"101"}' } },
    { outcome: 'done', reply: { bm: '101' } },
  ],
  [
    { code: 0, result: { value: '{"bm":null}' } },
    { outcome: 'done', reply: {} },
  ],
  [{ code: 1 }, { outcome: 'done', reply: {} }],
  [
    { code: 0, result: { value: '{' } },
    { outcome: 'lost', text: '网络请求失败' },
  ],
])("the store's default in %j", async (reply, answer) => {
  signedInAs(EMPLOYEE)
  backend.answer('/api/invoice/queryStoreInvoiceSetting', reply)
  expect(await getStoreDefaultGoods()).toEqual(answer)
})

// Goods trade places and the others don't shift. In Abcde with d, d trades with A to give dbcAe,
// then A trades with b for second place: dAcbe. Of two merchant defaults the later leads, unless
// the first is already in front.
test.each([
  ['abcDe', undefined, 'Dbcae'],
  ['aBcDe', undefined, 'DacBe'],
  ['AbcDe', undefined, 'AbcDe'],
  ['Abcde', 'd', 'dAcbe'],
  ['abCde', 'b', 'bCade'],
  ['abCde', 'C', 'Cbade'],
  ['abcde', 'x', 'abcde'],
])("%s (capitals are the merchant's default) with the store's default %s is listed as %s", (given, bm, order) => {
  // Capital letters sort before small ones, so this comparison marks them as the merchant's
  // default.
  const goods = [...given].map((spbm) => ({ spbm, zxbm: '', mrz: spbm < 'a' ? '1' : '0' }) as GoodsRecord)
  expect(inDisplayOrder(goods, bm).map(({ spbm }) => spbm)).toEqual([...order])
})

test('rates', () => {
  expect(usableRates('0.13、0、')).toEqual(['0.13', '0.00'])
  expect(codeRates('9%、3%、免税、0%')).toEqual(['0.00', '0.03', '0.09'])
  expect(ratesWithPolicy(['0.13', '0.03'], '5%、3%')).toEqual(['0.03', '0.05', '0.13'])
  // codeRates adds 0% and 3% even when the text names neither, and puts 0.015 after 0.10.
  // ratesWithPolicy places it between 0.01 and 0.03.
  expect(codeRates('10%、1.5%')).toEqual(['0.00', '0.03', '0.10', '0.015'])
  expect(ratesWithPolicy(['0.03', '0.01'], '1.5%')).toEqual(['0.01', '0.015', '0.03'])
  expect(ratesWithPolicy(['0.13', '0.03'], '')).toEqual(['0.13', '0.03'])
})

test('long names are cut between characters, and prices are grouped', () => {
  // The cake takes two UTF-16 units, so counting by string length would cut too early or through
  // the middle of one. Up to 18 characters stay whole; 19 become 15 and an ellipsis.
  const names = [18, 19].map((length) => shownName({ spmc: '🍰'.repeat(length) } as GoodsRecord))
  expect(names).toEqual(['🍰'.repeat(18), `${'🍰'.repeat(15)}…`])
  expect(['1234567.891', '12', ''].map((dj) => shownPrice({ dj } as GoodsRecord))).toEqual([
    '1,234,567.89',
    '12.00',
    '—',
  ])
})

/*
 * Covers loading the lists of choices for invoices, transactions and orders into three shared
 * values. initConstans starts the requests without being awaited, so load waits for things to
 * settle before a test looks. Which lists are asked for depends on the user's tag and the
 * terminal's mode, and replies are sorted and filtered before they are stored.
 */
import { beforeEach, expect, test } from 'vitest'
import { initConstans, invoiceConstantsDic, orderConstantsDic, transConstantsDic } from '@/merchant/dictionaries'
import { phoneFeatures } from '@/platform/configuration'
import { beginSession } from '@/session/session'
import { backend, settled, signedInAs } from '../world'

beforeEach(() => {
  // These values belong to the modules and outlive a test, so they are emptied before the next
  // one.
  invoiceConstantsDic.value = transConstantsDic.value = orderConstantsDic.value = undefined
})

async function load() {
  initConstans()
  await settled()
}
const pairs = (list: { cons: string; consStr: string }[] | undefined) =>
  list?.map(({ cons, consStr }) => `${cons} ${consStr}`)

test('the order is the same however the members arrive; some texts are no choice', async () => {
  signedInAs('13800000001')
  const status =
    '{"s":"成功","12":"已退款","07":"关闭","2":"查询中","0":"待付","p":"查询超时","3":"查询超时了","x":"百度钱包"}'
  backend.answer(
    '/api/trans/constants',
    () => new Response(`{"code":0,"result":{"status":${status},"payMethod":[],"walletType":null}}`),
  )
  await load()
  // Numeric keys sort by value, so 07 comes between 3 and 12, with letters last; plain object
  // order would put 07 after 12 and s. The texts 查询中, 查询超时 and 百度钱包 are dropped by exact match,
  // which is why 查询超时了 stays.
  expect(pairs(transConstantsDic.value?.status)).toEqual(['0 待付', '3 查询超时了', '07 关闭', '12 已退款', 's 成功'])
  expect(transConstantsDic.value).toMatchObject({ payMethod: [], walletType: [], discountWay: [] })
})

// Platform 11 gets 028 even when the reply lacks it, but not when no types came at all. On
// platform 1 it appears if sent, with the text it was sent with.
test.each([
  ['11', { '004': '专票', '007': '普票' }, ['004 平推专票', '007 平推普票', '028 电子专票']],
  ['1', { '004': '专票', '028': '数电专票' }, ['004 平推专票', '028 数电专票']],
  ['11', undefined, []],
])('on platform %s the invoice types %j are offered as %j', async (platform, fplxdm, expected) => {
  signedInAs('13800000001', { platform })
  backend.answer('/api/invoice/constants', { code: 0, result: { fplxdm } })
  await load()
  expect(pairs(invoiceConstantsDic.value?.fplxdm)).toEqual(expected)
})

test('tax-office users ask for their own lists; simplified terminals for those of the invoices alone', async () => {
  signedInAs('13800000001', { tag: 'taxOffice' })
  phoneFeatures.intactMode = false
  await load()
  // The flag is shared, so it goes back before the checks, where a failure would end the test
  // early.
  phoneFeatures.intactMode = true
  expect(backend.sent.map(({ path, fields }) => [path, fields.status_tag])).toEqual([['/api/invoice/constants', '0']])
  expect(transConstantsDic.value).toBeUndefined()
  expect(invoiceConstantsDic.value?.status).not.toEqual([])
})

test('a failure, or the reply to an ended session, changes nothing', async () => {
  signedInAs('13800000001')
  await load()
  const before = invoiceConstantsDic.value
  backend.fail()
  await load()
  expect(invoiceConstantsDic.value).toBe(before)
  backend.restore()
  const release = backend.hold('/api/invoice/constants')
  initConstans()
  beginSession()
  release()
  await settled()
  // The old lists are gone with the session, and the held reply must not fill them again.
  expect(invoiceConstantsDic.value).toBeUndefined()
})

/*
 * Drives the goods configuration screen against a simulated back end and judges it by the rows on
 * the page, the messages, the log and the documents sent. A test opens the screen for one kind of
 * account, presses a button in the row of a named item and then reads the messages in their order,
 * the confirmation first and the outcome after it. Reading them in another order would compare the
 * wrong texts. Failures are set up between those steps, so that they hit one request and spare the
 * ones before it.
 */
import { describe, expect, test } from 'vitest'
import { backend, fillIn, lastTo, logged, openScreen, seen, settled, tap, told, typed } from '../../world'
import { deviceOf, documents, EMPLOYEE, openAs, OWNER, PASSBY, PLATFORM_10, RIZI, startAs } from './shop'

const SEARCH = '请输入商品名称'
const STORE_DEFAULT = '/api/invoice/updateStoreInvoiceSetting'

/**
 * Queried anew on each call, because the list is redrawn after a change and a kept element could
 * be stale.
 */
const rows = () => [...document.querySelectorAll('.van-swipe-cell')]
const names = () => rows().map((row) => row.querySelector('.title')!.textContent)
/**
 * Relies on names() and rows() having the same order. An absent name gives index -1 and so
 * undefined, and press() then throws instead of clicking a wrong row.
 */
const rowOf = (name: string) => rows()[names().indexOf(name)]!

async function press(name: string, text: string): Promise<void> {
  Array.from(rowOf(name).querySelectorAll('button'))
    .find((button) => seen(button) === text)!
    .click()
  await settled()
}

describe.each([OWNER, PLATFORM_10])('%s', (login) => {
  test('sets a default and deletes, from a search result, and gets the whole new list', async () => {
    await openAs(login, 'invoiceSPBMConfig')
    expect(names()).toEqual(['餐费', '奶油面包', '龙井茶', '矿泉水', '青菜'])
    expect(seen(rowOf('餐费'))).toMatch(/税率：6% 商户默认商品 删除$/)

    await fillIn({ [SEARCH]: ' 茶 ' })
    expect(names()).toEqual(['龙井茶'])
    // Pressed twice on purpose: the next two messages are one confirmation and one success, so the
    // second press must not queue a confirmation of its own.
    await press('龙井茶', '设为默认')
    await press('龙井茶', '设为默认')
    expect(await told()).toBe('温馨提示: 确认将龙井茶设为默认商品?')
    expect(await told()).toBe('提示: 设置成功')
    expect([typed(SEARCH), ...names()]).toEqual(['', '龙井茶', '奶油面包', '矿泉水', '餐费', '青菜'])

    // The cancelled attempt comes first and is checked on the device itself, which must still hold
    // five goods. The deletion may be sent after the confirmation at the earliest.
    await press('青菜', '删除')
    await tap('取消')
    expect(deviceOf(login).goods).toHaveLength(5)
    await press('青菜', '删除')
    expect(await told()).toBe('温馨提示: 确认删除青菜商品')
    expect(await told()).toBe('提示: 删除成功')
    expect(seen()).toContain('我的商品(4)')
  })

  test('has no rows after a failed load, and can retry', async () => {
    await openAs(login, 'invoiceSPBMConfig')
    await press('青菜', '删除')
    await told()
    // The outage starts when the deletion is already confirmed. The success is still told and the
    // reload fails, which is why the retry finds 4 goods, not 5.
    backend.fail()
    await told()
    expect(await told()).toBe('提示: 网络请求失败')
    expect(seen()).not.toContain('我的商品(')
    backend.restore()
    await tap('加载失败，点击重试')
    expect(names()).toHaveLength(4)
  })
})

// An empty list is no failed load on either platform. They differ in the message alone, and the
// second one stays silent.
test.each([
  [OWNER, '提示: 该用户无可用商品编码'],
  [PLATFORM_10, ''],
])('%s without goods', async (login, said) => {
  deviceOf(login).goods = []
  await openAs(login, 'invoiceSPBMConfig')
  expect(await told()).toBe(said)
  expect(seen()).not.toContain('加载失败')
})

// The owner's platform shows a general network message and logs the title again as the
// description. The other one passes the device's own words on to both the message and the log.
test.each([
  [OWNER, 'SPBMSC', '删除', '网络请求失败', '发票商品删除失败', '发票商品删除失败'],
  [PLATFORM_10, 'SPBMSC', '删除', '设备忙', '发票商品删除失败', '设备忙'],
  [OWNER, 'SPBMMRZ', '设为默认', '网络请求失败', '发票商品设置默认失败', '发票商品设置默认失败'],
  [PLATFORM_10, 'SPBMMRZ', '设为默认', '设备忙', '发票商品设置默认失败', '设备忙'],
])('%s: a refused %s leaves the list', async (login, kind, button, said, title, description) => {
  await openAs(login, 'invoiceSPBMConfig')
  // Refusals are keyed by the kind of document, so this one hits the pressed action and not the
  // reading of the list.
  backend.shop.taxDevices.refusals[kind] = { returncode: '1', returnmsg: '设备忙' }
  await press('青菜', button)
  await told()
  expect(await told()).toBe(`提示: ${said}`)
  expect(logged().pop()).toMatchObject({ title, description, level: '5' })
  expect(names()).toHaveLength(5)
})

test('a RIZI merchant lists and deletes by its own address, but sets the default by the general one', async () => {
  await openAs(RIZI, 'invoiceSPBMConfig')
  // The default has to be set before the deletion, since the same item serves both and its row is
  // gone afterwards.
  for (const button of ['设为默认', '删除']) {
    await press('青菜', button)
    await told()
    await told()
  }
  const own = '/api/invoice/xiulian/spbm'
  expect(['SPBM', 'SPBMSC', 'SPBMMRZ'].map((kind) => documents(kind)[0].path)).toEqual([own, own, PASSBY])
  // In the expected input the pid is the bm without its last two digits.
  expect(documents('SPBMSC')).toMatchObject([{ bm: '101011501010000000001', pid: '1010115010100000000', whbz: '1' }])
})

test("a store employee sets, unsets and deletes the store's default, never the merchant's", async () => {
  await openAs(EMPLOYEE, 'invoiceSPBMConfig')
  async function makeDefault(name: string): Promise<void> {
    await press(name, '设为默认')
    expect(await told()).toBe(`温馨提示: 确认将${name}设为门店默认商品?`)
    expect(await told()).toBe('提示: 设置成功')
  }
  await makeDefault('青菜')
  expect(names()).toEqual(['青菜', '餐费', '龙井茶', '矿泉水', '奶油面包'])
  expect(seen(rowOf('青菜'))).toMatch(/门店默认商品 取消门店默认 删除$/)
  // Unsetting asks for no confirmation: the first message is already the success.
  await press('青菜', '取消门店默认')
  expect(await told()).toBe('提示: 设置成功')
  expect(seen()).not.toContain('门店默认')

  await makeDefault('龙井茶')
  // 龙井茶 is the store's default here. Deleting 青菜 sends the setting again with the code of 龙井茶, and
  // deleting 龙井茶 itself sends a null code, so that the setting doesn't point at a deleted item.
  for (const [name, value] of [
    ['青菜', '{"bm":"103030801000000000001"}'],
    ['龙井茶', '{"bm":null}'],
  ] as const) {
    await press(name, '删除')
    await told()
    await told()
    expect(lastTo(STORE_DEFAULT)).toMatchObject({ name: 'default_goods', storeId: '301', value })
  }
  expect(backend.sentTo('/api/invoice/spbmmrz')).toEqual([])
})

test("the goods show although the store's default can't be read", async () => {
  // Start and opening are separate steps here, because the failure has to be set after the
  // requests of the start and before those of the screen.
  await startAs(EMPLOYEE)
  backend.fail('/api/invoice/queryStoreInvoiceSetting')
  await openScreen('invoiceSPBMConfig')
  expect([await told(), names().length]).toEqual(['', 5])
})

test('of 2,000 goods few are drawn and all are searched', async () => {
  await openAs('13800000040', 'invoiceSPBMConfig')
  // The heading counts the whole list while fewer than 100 rows exist in the page, so the search
  // has to work on the data and not on the drawn rows.
  expect(seen()).toContain('我的商品(2000)')
  expect(rows().length).toBeLessThan(100)
  await fillIn({ [SEARCH]: '1994' })
  expect(names()).toEqual(['绿茶 1994 号'])
})

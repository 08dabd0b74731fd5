/*
 * Exercises the search dialog that looks through payments, invoices and orders together. Opening
 * it loads the lists that the account may see, and typing then filters what has come, so a test
 * sets its backend answers before open and types afterwards. Results are read from the rendered
 * records and their marks.
 */
import { expect, test } from 'vitest'
import {
  appears,
  arrivesAt,
  backend,
  currentScreen,
  fillIn,
  lastTo,
  seen,
  settled,
  shownIn,
  startApp,
  tap,
  tapRow,
  typed,
} from '../world'
import { push, startAs } from './helpers'

const [PAYMENTS, INVOICES, ORDERS] = ['/api/trans/listAll', '/api/invoice/listAll', '/api/order/list']
const BOX = '搜索收款/开票/订单等记录'
const NOTHING = '未搜索到相关结果'

const found = () => shownIn('.search-page .record')
/**
 * lastTo gives undefined for a path without a request, so this keeps the paths that were asked, in
 * the order of the constant and not of sending.
 */
const asked = () => [PAYMENTS, INVOICES, ORDERS].filter(lastTo)
const type = (text: string) => fillIn({ [BOX]: text })
const payments = (...numbers: string[]) => ({
  code: 0,
  result: { list: numbers.map((it) => ({ bizOrderNumber: it })) },
})

async function open(): Promise<void> {
  await tap('搜索')
  await appears('搜索指定内容')
  await settled()
}

// The partner's employee gets no payments, the other employee no orders; simplified mode on a
// P1000 takes nothing from the owner.
test.each([
  ['13800000001', 'P1000', [PAYMENTS, INVOICES, ORDERS]],
  ['13800000002', 'MI 9', [PAYMENTS, INVOICES]],
  ['13800000004', 'MI 9', [INVOICES, ORDERS]],
])('%s on a %s asks for %j', async (login, model, paths) => {
  await startAs(login, { model })
  await open()
  expect(asked()).toEqual(paths)
  expect(lastTo(INVOICES)).toMatchObject({
    createTime_start: '2026-03-01 00:00:00',
    createTime_end: '2026-03-11 23:59:59',
    ysStatus: 's,r,y,ys,yc,ysc',
    pagesize: '10000',
    unionMerchantId: login.endsWith('4') ? '800301' : '1000101',
  })
})

test.each([
  ['13800000001', [undefined, undefined, undefined], undefined],
  ['13800000002', ['301', '301'], '9002'],
])('for %s it is narrowed to %j, never to the store chosen in the reports', async (login, stores, empid) => {
  await startAs(login)
  const { statisticSelected } = await import('@/state/statisticSelected')
  // Store 302 is planted here so that it would show up in the requests if the reports' choice
  // leaked into the search.
  statisticSelected.value = { storeName: '鼓楼店', unionStoreId: 302 }
  await open()
  expect(asked().map((path) => lastTo(path)!.unionStoreId)).toEqual(stores)
  expect(lastTo(PAYMENTS)!.empid).toBe(empid)
})

test('signed out it asks for nothing', async () => {
  await startApp()
  await open()
  await type('1')
  expect(asked()).toEqual([])
  expect(seen()).toContain(NOTHING)
})

test('it matches in upper case, marks every occurrence, and shows three rows until more are asked for', async () => {
  await startAs('13800000001')
  // The typed text is raised to upper case but the numbers are not: "a" finds the four with AB and
  // misses ab5.
  backend.answer(PAYMENTS, payments('AB1AB', 'AB2', 'AB3', 'AB4', 'ab5'))
  await open()
  await type('a')
  expect(found()).toHaveLength(3)
  await tap('查看更多收款记录')
  expect(found()).toHaveLength(4)
  expect(seen()).not.toContain('查看更多收款记录')
  await type('ab')
  // New text folds the list back to three rows, even though it had just been unfolded.
  expect(found()).toHaveLength(3)
  // AB1AB holds the text twice, and both places are marked.
  expect(shownIn('.record:first-of-type mark')).toEqual(['AB', 'AB'])
})

test('a row opens its record, and the next opening begins empty', async () => {
  await startAs('13800000001')
  await open()
  await type('fp20260309')
  await tapRow('平推普票')
  await arrivesAt('invoiceDetailsView')
  expect((await currentScreen()).params).toMatchObject({ fpqqlsh: 'FP20260309000054' })
  const { isDialogShown, showDialog } = await import('@/ui/dialogs')
  expect(isDialogShown('searchModal')).toBe(false)
  await showDialog('searchModal')
  await settled()
  // The text typed before the row was opened must not survive into the next opening.
  expect(typed(BOX)).toBe('')
})

test('an order that was found opens its detail', async () => {
  await startAs('13800000001')
  const { unionOrderId } = backend.shop.orders[0]!
  backend.answer(ORDERS, { code: 0, result: { list: [{ unionOrderId }] } })
  await open()
  await type(unionOrderId)
  await tapRow(unionOrderId)
  await arrivesAt('orderDetailsView')
  expect(lastTo('/api/order/detail')).toMatchObject({ unionOrderId })
})

test('it makes way for the screen that a push popup opens', async () => {
  await startAs('13800000001')
  await open()
  await push('超额发票')
  await tap('去看看')
  await arrivesAt('messageCenter')
  expect((await import('@/ui/dialogs')).isDialogShown('searchModal')).toBe(false)
})

test('"nothing found" waits for every list; a failed one is asked again and then matched', async () => {
  await startAs('13800000001')
  backend.fail(PAYMENTS)
  const release = backend.hold(PAYMENTS)
  await open()
  await type('ZZ')
  // Invoices and orders have no match, but payments are still on their way, so the verdict has to
  // wait.
  expect(seen()).not.toContain(NOTHING)
  release()
  await settled()
  // A failed list counts as unknown, not as empty.
  expect(seen()).not.toContain(NOTHING)
  backend.answer(PAYMENTS, payments('ZZ1'))
  await tap('加载失败，点击重试')
  // ZZ1 is matched against the text still in the box, without typing it again.
  expect(found()).toHaveLength(1)
  await type('ZZZ')
  expect(seen()).toContain(NOTHING)
})

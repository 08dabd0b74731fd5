/*
 * Checks the requests that the order list sends for a period, a page, a search and a filter, and
 * what it then shows. The date is fixed at 15 March 2026, 16:00, so the expected ranges and times
 * hold on whatever day the tests run. The count comes from a request of its own, separate from the
 * one for the rows.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MERCHANT, startAs } from '../payment/counter'
import {
  appears,
  arrivesAt,
  backend,
  goBackTo,
  lastTo,
  newWorld,
  openScreen,
  searchFor,
  settled,
  tap,
  tapRow,
  typed,
} from '../world'
import { ORDER, orderOf, ownFields, shown } from './helpers'

const LIST = '/api/order/list'
const SEARCH = '请输入订单编号'
const TODAY = 'createTime_start=2026-03-15 00:00:00&createTime_end=2026-03-15 23:59:59'
const rows = () => document.querySelectorAll('.record').length

beforeEach(async () => {
  // Only the date is faked, so timers go on running. It is set before the world is made, and
  // months count from 0: 2 is March.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 15, 16) })
  newWorld()
  await startAs(MERCHANT)
})
afterEach(() => void vi.useRealTimers())

test("today's orders are counted by a request of their own, and come in pages", async () => {
  await openScreen('orderListView')
  // The first request asks for the count: it has the dates and the merchant but no page.
  expect(Object.keys(backend.sentTo(LIST)[0]!.fields).slice(0, 4).join()).toBe(
    'createTime_start,createTime_end,unionMerchantId,appID',
  )
  expect(ownFields(LIST)).toBe(`page=1&pagesize=15&order[orderTime]=desc&${TODAY}&unionMerchantId=1000101`)
  expect(shown()).toContain('2026-03-15 至 2026-03-15（订单数量） 门店：所有门店 19 待接单 26-03-15 15:58 在线支付')
  expect(rows()).toBe(15)

  // Loading more waits on a timer, which is faked here and then moved on by a second. 15 rows
  // become the 19 that were counted.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  await tap('加载更多')
  await vi.advanceTimersByTimeAsync(1000)
  await settled()
  expect(rows()).toBe(19)
})

// A period of 1 reaches back six days from the 15th, and 2 begins with the month. The text "1" is
// not the number 1 and, like an unknown 6, falls back to today.
test.each([
  [1, '2026-03-09'],
  [2, '2026-03-01'],
  ['1', '2026-03-15'],
  [6, '2026-03-15'],
])('period %j begins on %s', async (queryType, day) => {
  await openScreen('orderListView', { queryType: queryType as 0 })
  expect(lastTo(LIST)!.createTime_start).toBe(`${day} 00:00:00`)
})

test('a search sends no dates and shows no count; blanks lead back to the period', async () => {
  await openScreen('orderListView')
  const { unionOrderId } = backend.shop.orders.at(-1)!
  await searchFor(SEARCH, ` ${unionOrderId} `)
  // The blanks around the number are cut off, and the dates are sent empty rather than left out,
  // so an order of another day can be found.
  expect(ownFields(LIST)).toBe(
    `createTime_start=&createTime_end=&page=1&pagesize=15&unionOrderId=${unionOrderId}&unionMerchantId=1000101`,
  )
  expect([rows(), shown().includes('订单数量')]).toEqual([1, false])
  await searchFor(SEARCH, '1')
  expect(shown()).toContain('没有找到符合条件的相关记录')
  await searchFor(SEARCH, '  ')
  expect(shown()).toContain('（订单数量）')
})

test('a filter uses the range, which survives the detail while the filter does not', async () => {
  await openScreen('orderListView')
  await tap('选择时间')
  await appears('完成')
  const { reportDatePicker } = await import('@/ui/dates/dateRange')
  // The range is written straight into the shared picker instead of turning its wheels.
  Object.assign(reportDatePicker, { startDate: '2026-03-14', endDate: '2026-03-15' })
  await tap('完成')
  await tap('筛选')
  await appears('支付类型 饿了么')
  for (const text of ['京东到家', '待接单', '确定']) await tap(text)
  expect(lastTo(LIST)).toMatchObject({ createTime_start: '2026-03-14 00:00:00', orderStatus: '0', orderSource: '5' })

  await tapRow('待接单 26-03-15')
  await arrivesAt('orderDetailsView')
  expect(shown()).toContain(orderOf(ORDER.newJd).unionOrderId)
  await goBackTo('orderListView')
  // Two days hold 20 orders, one more than today alone. The range outlives the visit to the
  // detail; leaving the list puts the picker back to its prompt.
  expect(shown()).toContain('2026-03-14 至 2026-03-15（订单数量） 门店：所有门店 20')
  expect([lastTo(LIST)!.orderStatus, typed(SEARCH)]).toEqual([undefined, ''])
  await tap('返回')
  expect(reportDatePicker.startDate).toBe('请选择开始时间')
})

test('a response without a count is no count of 0', async () => {
  backend.answer(LIST, { code: 0, result: { list: [{ unionOrderId: '1', statusstr: '待接单' }] } })
  await openScreen('orderListView')
  // Without a total the count offers a retry, while the row that did arrive still shows.
  expect(shown()).toContain('加载失败，点击重试 待接单')
})

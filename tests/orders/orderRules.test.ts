/*
 * Pins down the rules that turn an order's codes into its buttons, its exceptions and its status
 * line. They are called directly, without a screen or a back end, so a failing row of a table
 * names the codes at fault.
 */
import { expect, test } from 'vitest'
import { buttonsOf, exceptionsOf, orderStatusLine } from '@/orders/takeOut/orderRules'
import type { OrderRecord } from '@/services/replies/orders'

/**
 * Arguments left out stay undefined, which stands for a field that the order lacks.
 */
const jd = (orderStatus: number, deliveryStatus?: number, deliveryWay?: number) => ({
  orderSource: 5,
  orderStatus,
  deliveryStatus,
  deliveryWay,
})
const dada = { orderStatus: 1, orderType: 2, deliveryWay: 1, deliveryStatus: 0, isThirdDelivery: 1 }
/**
 * Turns the numbers into texts and undefined into null, so that one row covers both forms of a
 * code.
 */
const asTexts = (order: OrderRecord) =>
  Object.fromEntries(Object.entries(order).map(([name, value]) => [name, value?.toString() ?? null]))

// Neighbouring rows differ in one code. A delivery way that is absent or null allows 配送, while 0
// does not; a Dada order with delivery status 0 offers no tip, but with 1 or null it does.
test.each<[OrderRecord, string]>([
  [{ orderStatus: 0, orderType: 2 }, '拒单 接单'],
  [{}, '打印小票'],
  [{ orderStatus: 1, orderType: 2 }, '打印小票 配送'],
  [{ orderStatus: 6, orderType: 2, deliveryWay: null }, '打印小票 配送'],
  [{ orderStatus: 1, orderType: 1 }, '打印小票'],
  [{ orderStatus: 1, orderType: 2, deliveryWay: 0 }, '打印小票'],
  [{ orderStatus: 2, orderType: 2 }, '打印小票'],
  [{ orderStatus: 3, orderType: 2 }, '打印小票'],
  [{ orderStatus: 4, orderType: 2 }, '打印小票'],
  [dada, '打印小票'],
  [{ ...dada, deliveryStatus: 1 }, '打印小票 加价配送'],
  [{ ...dada, deliveryStatus: null }, '打印小票 加价配送'],
  [{ ...dada, statusstr: '已取消' }, '打印小票 加价配送'],
  [{ ...dada, isThirdDelivery: 0 }, '打印小票 加价配送'],
  [{ ...dada, isThirdDelivery: 0, orderStatus: 0 }, '拒单 接单 加价配送'],
  [jd(1, 1, 6), '打印小票 自行配送'],
  [jd(2, 1, 6), '打印小票'],
  [jd(1, 1), '打印小票'],
  [jd(3, 10, 6), '打印小票 重新配送'],
  [jd(1, 10), '打印小票'],
  [jd(1, 1, 7), '打印小票 配送成功 退货'],
  [jd(2, 3, 7), '打印小票 配送成功 退货'],
  [jd(1, 3, 6), '打印小票'],
  [{ ...jd(1, 1, 7), orderSource: 2 }, '打印小票'],
])('%j has the buttons %s, with numbers and with texts', (order, buttons) => {
  expect([order, asTexts(order)].map((it) => buttonsOf(it).join(' '))).toEqual([buttons, buttons])
})

// The last exception decides the line: codes 10 and 11 give "pickUp cancellation" and the hint to
// cancel. Where delivery decides, its own text replaces the status and the reason follows it: 配送
// and 原因 make 配送原因.
test.each<[OrderRecord, string, string]>([
  [{ orderStatus: 1 }, '', '状态'],
  [{ orderStatus: 6 }, 'refund', '状态（点击同意/拒绝）'],
  [jd(9, 3), 'refused', '状态（点击退货）'],
  [jd(9, 1), '', '状态'],
  [{ ...jd(1, 13), deliveryCancelReason: '原因' }, 'undelivered', '配送原因（点击退货）'],
  [{ ...jd(1, 11), deliveryCancelReason: null }, 'pickUp', '配送（点击同意/拒绝）'],
  [jd(10, 11), 'pickUp cancellation', '状态（点击取消订单）'],
  [jd(6, 13), 'refund undelivered', '配送（点击退货）'],
  [jd(0, 13), '', '状态'],
  [jd(3, 11), '', '状态'],
  [{ ...jd(10, 13), orderSource: 1 }, '', '状态'],
])('%j has the exceptions "%s" and reads %s', (codes, exceptions, text) => {
  const order = { ...codes, statusstr: '状态', deliverystatusstr: '配送' }
  expect([exceptionsOf(order).join(' '), orderStatusLine(order).text]).toEqual([exceptions, text])
})

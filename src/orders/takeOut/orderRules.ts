/*
 * Decides from an order's codes which footer buttons it gets, which exceptions the merchant has to
 * answer, and what the status line says. The rules stand in two tables of predicates, and
 * `buttonsOf` and `exceptionsOf` filter the keys of these, so the order of the entries is the
 * order of the results. `orderStatusLine` builds on `exceptionsOf` and lets its last entry win.
 * Nothing is stored, so a reloaded order is judged afresh.
 */
import type { OrderRecord } from '@/services/replies/orders'
import { is } from '@/session/user'
import { textOf } from '@/ui/text'

type CodeField = 'orderStatus' | 'orderSource' | 'orderType' | 'deliveryStatus' | 'deliveryWay' | 'isThirdDelivery'

const has = (order: OrderRecord, field: CodeField, ...codes: string[]) => is(order[field] ?? undefined, ...codes)

export const isPresent = (value: unknown) => value !== undefined && value !== null
export const isJdHome = (order: OrderRecord) => has(order, 'orderSource', '5')
const isNew = (order: OrderRecord) => has(order, 'orderStatus', '0')
/**
 * An order with one of these four codes gets no exceptions, and neither 配送 nor 自行配送.
 */
const isUnderWay = (order: OrderRecord) => !has(order, 'orderStatus', '0', '2', '3', '4')
const hasWay = (order: OrderRecord) => isPresent(order.deliveryWay)
const isOwnJdDelivery = (order: OrderRecord) =>
  isJdHome(order) && has(order, 'deliveryStatus', '1', '3') && has(order, 'deliveryWay', '7')

/** When each button of the footer shows, in their order. */
const BUTTON_RULES = {
  拒单: isNew,
  接单: isNew,
  打印小票: (order) => !isNew(order),
  配送: (order) => isUnderWay(order) && has(order, 'orderType', '2') && !hasWay(order),
  // Needs way '1' and at least one of the three conditions in brackets. With status '0',
  // `isThirdDelivery` '1' and another text than 已取消 the button is hidden; a change in any one of
  // these brings it back.
  加价配送: (order) =>
    has(order, 'deliveryWay', '1') &&
    (!has(order, 'deliveryStatus', '0') || order.statusstr === '已取消' || !has(order, 'isThirdDelivery', '1')),
  // Way '7' is excluded here and required by `isOwnJdDelivery`, so this button never shows
  // together with 配送成功 and 退货.
  自行配送: (order) =>
    isJdHome(order) &&
    isUnderWay(order) &&
    has(order, 'deliveryStatus', '1') &&
    hasWay(order) &&
    !has(order, 'deliveryWay', '7'),
  重新配送: (order) => isJdHome(order) && has(order, 'deliveryStatus', '10') && hasWay(order),
  配送成功: isOwnJdDelivery,
  退货: isOwnJdDelivery,
} satisfies Record<string, (order: OrderRecord) => boolean>

export type OrderButton = keyof typeof BUTTON_RULES

/**
 * `Object.keys` keeps the order of insertion for names like these. A key that looks like an
 * integer would jump to the front.
 */
export const buttonsOf = (order: OrderRecord) =>
  (Object.keys(BUTTON_RULES) as OrderButton[]).filter((button) => BUTTON_RULES[button](order))

/** A request of the customer or the platform that the merchant has to answer. */
export type Exception = 'refund' | 'refused' | 'undelivered' | 'pickUp' | 'cancellation'

/**
 * Two can hold at once, as the rules look at different fields: `orderStatus` '6' with
 * `deliveryStatus` '13' on a JdHome order gives refund and undelivered.
 */
const EXCEPTION_RULES: Record<Exception, (order: OrderRecord) => boolean> = {
  refund: (order) => has(order, 'orderStatus', '6'),
  refused: (order) => isJdHome(order) && has(order, 'orderStatus', '9') && has(order, 'deliveryStatus', '3'),
  undelivered: (order) => isJdHome(order) && has(order, 'deliveryStatus', '13'),
  pickUp: (order) => isJdHome(order) && has(order, 'deliveryStatus', '11'),
  cancellation: (order) => isJdHome(order) && has(order, 'orderStatus', '10'),
}

/** In the order in which they are asked. */
export const exceptionsOf = (order: OrderRecord) =>
  (Object.keys(EXCEPTION_RULES) as Exception[]).filter((name) => isUnderWay(order) && EXCEPTION_RULES[name](order))

const HINTS: Record<Exception, string> = {
  refund: '（点击同意/拒绝）',
  refused: '（点击退货）',
  undelivered: '（点击退货）',
  pickUp: '（点击同意/拒绝）',
  cancellation: '（点击取消订单）',
}

/** The status line. The last exception decides its text and what a tap on it opens. */
export function orderStatusLine(order: OrderRecord): { text: string; exception?: Exception } {
  // `pop` works on the fresh array of the filter. From refund and undelivered it takes
  // undelivered, so the courier's text and 点击退货 show.
  const exception = exceptionsOf(order).pop()
  const isCouriers = exception === 'undelivered' || exception === 'pickUp'
  const text = isCouriers
    ? textOf(order.deliverystatusstr) + textOf(order.deliveryCancelReason)
    : textOf(order.statusstr)
  return { text: text + (exception ? HINTS[exception] : ''), exception }
}

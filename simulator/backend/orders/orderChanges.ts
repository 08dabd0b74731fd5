/*
 * Answers the requests that change a take-out order: accepting or rejecting it, settling refunds
 * and cancellations, calling a courier and finishing a delivery. Nearly all answers come from one
 * helper, which finds the order, tests whether its present state allows the operation and writes
 * the changes into the shared order object, where later requests see them. The couriers' own
 * progress is a separate function that moves a batch of orders on by one state per call.
 */
import type { Fields } from '../fields.ts'
import { centsOf } from '../payments/ledger.ts'
import { storesOf } from '../stores.ts'
import type { Answer, Subject } from '../subject.ts'
import { merchantOf } from '../taxDevice/device.ts'
import { DELIVERY_WAYS, type Order } from './firstOrders.ts'

const CHANGED = '订单状态已变更，请刷新后重试'

/**
 * States 1, 5, 6, 9 and 10 count as open, so an order with a refund or cancellation pending is
 * still open.
 */
const isOpen = ({ orderStatus }: Order) => ![0, 2, 3, 4].includes(orderStatus)
/**
 * A quote sets no delivery way, so an order can be quoted again until a courier is confirmed or
 * created for it. After that this test fails and a second courier is refused.
 */
const needsCourier = (it: Order) => isOpen(it) && it.orderType === 2 && !it.deliveryWay
const isOwnDelivery = ({ deliveryWay, deliveryStatus }: Order) =>
  deliveryWay === 7 && (deliveryStatus === 1 || deliveryStatus === 3)
/**
 * One object serves all returns, because Object.assign copies its fields into the order and
 * doesn't keep the object.
 */
const RETURNED = { orderStatus: 3, deliveryStatus: 5 }

/** Everything that changes a take-out order, and the delivery ways of a store. */
export const orderChanges: Subject = ({ orders, accounts }) => {
  // Counts over all orders, so the first quote is Dada00000001 whichever order asks for it. A new
  // quote replaces the order's old one, and only the last can be confirmed.
  let quotes = 0

  /** An operation that an order allows only in some states. `reply` is what a success adds to the code. */
  const change =
    (
      isAllowed: (order: Order, fields: Fields) => unknown,
      changes: (order: Order, fields: Fields) => Partial<Order>,
      reply: (order: Order, fields: Fields) => Fields = () => ({}),
      reasonIn = 'errmsg',
    ): Answer =>
    (fields) => {
      const order = orders.find(({ unionOrderId }) => unionOrderId === fields.unionOrderId)
      // An unknown order and a forbidden state share the code 10001 and differ only in the text.
      // `reasonIn` names the field for that text, since accept and reject answer in "msg".
      if (!order || !isAllowed(order, fields)) return { code: 10001, [reasonIn]: order ? CHANGED : '订单不存在' }
      // `changes` runs on the old state and `reply` on the new one, as Object.assign returns the
      // changed order itself. So a tip of "3" on an order that has 200 cents gives 500, and the
      // precreate reply can read the quote just written.
      return { code: 0, ...reply(Object.assign(order, changes(order, fields)), fields) }
    }
  const says = (msg: string) => () => ({ msg })
  const decide = (orderStatus: number) =>
    change(
      (it) => it.orderStatus === 0,
      () => ({ orderStatus }),
      says('success'),
      'msg',
    )

  // A chargeback turns on whether a reason is sent: without one the refund is agreed and the order
  // ends as 3, with one, even an empty text, it goes back to 1. The isAgreed answers compare with
  // the text 'true', so anything else counts as a refusal.
  return {
    '/api/order/accept': decide(1),
    '/api/order/reject': decide(4),
    '/api/order/chargeback': change(
      (it) => it.orderStatus === 6,
      (_, { reason }) => ({ orderStatus: reason === undefined ? 3 : 1 }),
      (_, { reason }) => ({ result: reason === undefined ? '已同意退款' : '已拒绝退款' }),
    ),
    '/api/order/jdhome/orderCancelOperate': change(
      (it) => it.orderStatus === 10,
      (_, { isAgreed }) => ({ orderStatus: isAgreed === 'true' ? 3 : 1 }),
      says('审核成功'),
    ),

    '/api/delivery/merchant/logistics': ({ unionStoreId }) =>
      accounts.some((it) => String(storesOf(accounts, merchantOf(it))[0]?.storeid) === unionStoreId)
        ? { code: 0, data: DELIVERY_WAYS }
        : { code: -1, errmsg: '门店未绑定配送方式' },
    '/api/delivery/precreate': change(
      needsCourier,
      () => ({ quote: `Dada${String(++quotes).padStart(8, '0')}` }),
      ({ quote }) => ({ result: { distance: 2999, fee: 6.5, deliveryNo: quote } }),
    ),
    '/api/delivery/confirm': change(
      (it, { deliveryNo }) => needsCourier(it) && it.quote === deliveryNo,
      () => ({ deliveryWay: 1, deliveryStatus: 0 }),
    ),
    '/api/delivery/create': change(
      (it, { deliveryWay }) => needsCourier(it) && deliveryWay in DELIVERY_WAYS,
      (_, { deliveryWay }) => ({ deliveryWay: Number(deliveryWay), deliveryStatus: 1 }),
    ),
    '/api/delivery/settip': change(
      (it, { amount }) => isOpen(it) && it.deliveryWay === 1 && centsOf(amount) > 0,
      ({ tipCents = 0 }, { amount }) => ({ tipCents: tipCents + centsOf(amount) }),
    ),

    '/api/delivery/jdhome/modifySellerDelivery': change(
      (it) => it.deliveryWay === 6 && it.deliveryStatus === 1,
      () => ({ deliveryWay: 7 }),
      says('已转为商家自送'),
    ),
    '/api/delivery/jdhome/urgeDispatching': change(
      (it) => it.deliveryStatus === 10,
      () => ({ deliveryStatus: 0, deliveryCancelReason: undefined }),
      says('已重新呼叫配送员'),
    ),
    '/api/delivery/jdhome/deliveryEndOrder': change(
      isOwnDelivery,
      () => ({ orderStatus: 2, deliveryStatus: 4 }),
      says('订单已妥投'),
    ),
    '/api/delivery/jdhome/cancelAndRefund': change(isOwnDelivery, () => RETURNED, says('订单已取消并退款')),
    '/api/delivery/jdhome/confirmReceiveGoods': change(
      (it) => it.deliveryStatus === 13 || it.orderStatus === 9,
      () => RETURNED,
      says('已确认收到退货'),
    ),
    '/api/delivery/jdhome/receiveFailedAudit': change(
      (it) => it.deliveryStatus === 11,
      (_, { isAgreed }) => ({ deliveryStatus: isAgreed === 'true' ? 10 : 1 }),
      says('审核成功'),
    ),
  }
}

/**
 * Keyed by the present delivery status. An order at 0 is delivered after three calls, 0 to 1 to 3
 * to 4, and its order status follows to 5 and then 2. As 4 has no entry, it stops there.
 */
const NEXT_STEP: Record<number, Partial<Order>> = {
  0: { deliveryStatus: 1 },
  1: { deliveryStatus: 3, orderStatus: 5 },
  3: { deliveryStatus: 4, orderStatus: 2 },
}

/** The couriers do their next step. An order that waits for the merchant's answer stays. Gives how many moved. */
export function moveOrdersOn(orders: Order[]): number {
  // A missing delivery status becomes -1, which has no next step. Way 7 is left out because the
  // merchant delivers and ends such an order by a request.
  const moving = orders.filter(
    ({ orderStatus, deliveryWay, deliveryStatus = -1 }) =>
      [1, 5].includes(orderStatus) && deliveryWay !== 7 && deliveryStatus in NEXT_STEP,
  )
  for (const order of moving) Object.assign(order, NEXT_STEP[order.deliveryStatus!])
  return moving.length
}

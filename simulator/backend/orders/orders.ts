/*
 * Answers the list and the detail of take-out orders and puts in the new order of a customer.
 * Stored orders hold codes and item prices; the texts, sums, pay state and invoice serials are
 * worked out again for each request, so they follow what has changed meanwhile. The detail takes
 * the fields of a list row and adds its own. Pay ways come from the payments' map of paid orders,
 * invoices from the tax device of the merchant who asks.
 */
import type { Fields } from '../fields.ts'
import { rowsOfPage } from '../paging.ts'
import { centsOf, yuanOf } from '../payments/ledger.ts'
import type { Shop } from '../shop.ts'
import { storesOf } from '../stores.ts'
import type { Subject } from '../subject.ts'
import { invoicesOf } from '../taxDevice/issuing.ts'
import { DELIVERY_STATUSES, DELIVERY_WAYS, order, SOURCES, STATUSES, type Order } from './firstOrders.ts'

const FEE_CENTS = 300
const PAY_WAYS: Record<string, string> = { 2: '微信', 3: '支付宝', 6: '银行卡', 7: '现金' }

/**
 * Joins two kinds of invoices: for an order flagged isInvoiced, at most one whose amount is
 * exactly the text '128.00', and those that name the order themselves, except with status '1'. A
 * merchant without a device gets an empty list.
 */
function serialsOf({ taxDevices }: Shop, merchantId: unknown, { unionOrderId, isInvoiced }: Order): string[] {
  const device = taxDevices.find({ merchantId })
  const invoices = device ? invoicesOf(device).toReversed() : []
  const earlier = isInvoiced ? invoices.filter(({ je }) => je === '128.00').slice(0, 1) : []
  const own = invoices.filter(({ order_no, status }) => order_no === unionOrderId && status !== '1')
  return [...earlier, ...own].map(({ fpqqlsh }) => fpqqlsh)
}

/** An order as the back end lists it. */
function listed({ payments }: Shop, it: Order) {
  const { unionOrderId, orderTime, orderSource, orderStatus } = it
  const payWay = payments.paidOrders.get(unionOrderId)
  // An entry in paidOrders outweighs the order's own flag, so marking an order as paid leaves the
  // order untouched. An empty pay way counts as none.
  const isUnpaid = it.isUnpaid && !payWay
  return {
    unionOrderId,
    orderTime,
    orderSource,
    ordersourcestr: SOURCES[orderSource] ?? '第三方订单',
    orderStatus,
    statusstr: STATUSES[orderStatus]!,
    payStatus: isUnpaid ? 0 : 1,
    payWay,
    paywaystr: isUnpaid ? '到店支付' : (PAY_WAYS[payWay ?? ''] ?? '在线支付'),
  }
}

function detailed(shop: Shop, merchantId: unknown, it: Order): Fields {
  const { orderType, items, deliveryWay, deliveryStatus, deliveryCancelReason, refund_reason, tipCents = 0 } = it
  // The store is a position in this list. If the merchant has fewer stores, the detail falls back
  // to the first one's id.
  const stores = storesOf(shop.accounts, merchantId)
  const isDelivered = orderType === 2
  // Summed in whole cents, with the delivery fee as the starting value. Goods of 71.00 on a
  // delivered order make 7400 cents, a total of 74.00; if the source is '2', the coupon brings the
  // paid amount to 72.00.
  const cents = items.reduce((sum, { num, price }) => sum + num * centsOf(price), isDelivered ? FEE_CENTS : 0)
  const couponCents = it.orderSource === '2' ? 200 : 0
  // Status 0 is falsy too, so no courier is named while the order still waits for one to take it.
  const hasCourier = !!deliveryStatus && deliveryWay !== 7 && deliveryWay !== 100
  const serials = serialsOf(shop, merchantId, it)
  return {
    ...listed(shop, it),
    unionStoreId: (stores[it.store] ?? stores[0])?.storeid,
    orderType,
    orderTypestr: isDelivered ? '外卖' : '自提',
    totalAmount: yuanOf(cents),
    paidAmount: yuanOf(cents - couponCents),
    cardAmount: couponCents ? yuanOf(couponCents) : null,
    menuItems: encodeURIComponent(JSON.stringify(items)),
    originDeliveryFee: isDelivered ? yuanOf(FEE_CENTS) : 'null',
    delivery_tips_real: yuanOf(tipCents),
    deliveryWay: deliveryWay ?? null,
    deliveryWaystr: DELIVERY_WAYS[deliveryWay ?? ''] ?? '',
    deliveryStatus: deliveryStatus ?? null,
    deliverystatusstr: DELIVERY_STATUSES[deliveryStatus ?? ''] ?? '未配送',
    deliveryCancelReason,
    isThirdDelivery: 0,
    transportContacts: hasCourier ? '赵师傅' : '',
    transportPhone: hasCourier ? '13900000077' : '',
    receiverContacts: '王女士',
    receiverPhone: '13900000066',
    receiverAddress: isDelivered ? '宁波市海曙区药行街 152 号天一家园 3 幢 1202 室' : 'null',
    title: 'null',
    refund_reason,
    fpqqlsh: serials.length ? JSON.stringify(serials) : null,
  }
}

/** The list and the detail of take-out orders. */
export const orders: Subject = (shop) => ({
  '/api/order/list'(asked) {
    const { createTime_start, createTime_end, page = 1, pagesize = 15 } = asked
    // Times are compared as texts, and a missing or empty end becomes '9', which sorts after any
    // year that starts with 2. A blank filter lets everything through, but an orderStatus of '0'
    // is a non-empty text and does filter.
    const all = ordersOf(shop, asked.unionMerchantId, asked.unionStoreId)
      .filter(({ orderTime }) => orderTime >= (createTime_start || '') && orderTime <= (createTime_end || '9'))
      .filter((it) =>
        (['unionOrderId', 'orderStatus', 'orderSource'] as const).every(
          (name) => !asked[name] || asked[name] === String(it[name]),
        ),
      )
    // The count covers all matches, not just the rows of this page.
    return { code: 0, result: { order_count: all.length, list: rowsOfPage(all, page, pagesize) } }
  },
  '/api/order/detail'({ unionOrderId, userPhone }) {
    // The phone only decides whose stores and invoices go into the detail; the order is found by
    // its id alone. An unknown phone leaves the merchant undefined.
    const { record } = shop.accounts.find(({ record }) => record.phone === userPhone) ?? {}
    const found = shop.orders.find((it) => it.unionOrderId === unionOrderId)
    if (!found) return { code: 1, errmsg: '订单不存在' }
    return { code: 0, result: detailed(shop, record?.qdMerchantId ?? record?.merchantId, found) }
  },
})

/**
 * An order stores only the position of its store, so the id it is compared with depends on the
 * merchant who asks. A position without a store matches no real id.
 */
export function ordersOf(shop: Shop, merchantId: unknown, storeId: unknown) {
  const stores = storesOf(shop.accounts, merchantId)
  return shop.orders
    .filter(({ store }) => !storeId || String(stores[store]?.storeid) === String(storeId))
    .map((it) => listed(shop, it))
}

/** A customer orders. */
export const addNewOrder = ({ orders }: Shop) => void orders.unshift(order(0, 700100 + orders.length, '2', 0))

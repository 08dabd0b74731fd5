/*
 * Provides the take-out orders a shop starts with and lists them by store and time. The starting
 * orders come from a function, so their times are counted back from the moment it is called. An
 * order holds the position of its store in the merchant's list, not a store id, and ordersOf
 * translates between the two.
 */
import type { Subject } from './backend.ts'
import type { Shop } from './shop.ts'
import { storesOf } from './stores.ts'
import { day, minutesAgo } from './taxDevice/dates.ts'

const SOURCES: Record<string, string> = { 1: '饿了么', 2: '美团外卖', 5: '京东到家' }

const order = (minutes: number, number: string, orderSource: string, statusstr: string, store: number) => ({
  unionOrderId: day(new Date(Date.now() - minutes * 60_000)) + number,
  orderSource,
  ordersourcestr: SOURCES[orderSource],
  statusstr,
  orderTime: minutesAgo(minutes),
  /** Which of the merchant's stores got it. */
  store,
})

/** The take-out orders that every shop begins with, newest first. */
export const firstOrders = () => [
  order(12, '700012', '2', '待接单', 0),
  order(40, '700009', '1', '配送中', 0),
  order(75, '700004', '5', '已完成', 1),
  order(25 * 60, '700031', '2', '已完成', 0),
]

export const orders: Subject = (shop) => ({
  '/api/order/list'({ unionMerchantId, unionStoreId, createTime_start = '', createTime_end = '9' }) {
    // Times are compared as texts. The defaults let everything through: the empty text sorts
    // before any other, and '9' after any year that begins with 2.
    const list = ordersOf(shop, unionMerchantId, unionStoreId).filter(
      ({ orderTime }) => orderTime >= createTime_start && orderTime <= createTime_end,
    )
    return { code: 0, result: { count: list.length, list } }
  },
})

export function ordersOf({ accounts, orders }: Shop, merchantId: unknown, storeId: unknown) {
  const stores = storesOf(accounts, merchantId)
  // Without a storeId every order passes. A position beyond the merchant's stores gives undefined,
  // which matches no real store id.
  return orders.filter(({ store }) => !storeId || String(stores[store]?.storeid) === String(storeId))
}

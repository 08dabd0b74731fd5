import { day, minutesAgo } from '../taxDevice/dates.ts'

export const SOURCES: Record<string, string> = { 1: '饿了么', 2: '美团外卖', 4: '微盟', 5: '京东到家', 6: '微信点餐' }
export const STATUSES: Record<string, string> = {
  0: '待接单',
  1: '已接单',
  2: '已完成',
  3: '已取消',
  4: '已拒单',
  5: '配送中',
  6: '退款中',
  9: '用户拒收',
  10: '申请取消',
}
export const DELIVERY_STATUSES: Record<string, string> = {
  0: '待接单',
  1: '待取货',
  3: '配送中',
  4: '已送达',
  5: '已退回',
  10: '取货失败',
  11: '取货失败待审核',
  13: '投递失败',
}
export const DELIVERY_WAYS: Record<string, string> = {
  1: '达达配送',
  2: '蜂鸟配送',
  5: '顺丰配送',
  6: '京东-众包',
  7: '京东-商家自送',
  100: '自行配送',
}

/** A take-out order. Its texts, its pay status and its invoices are added when it is asked for. */
export interface Order {
  unionOrderId: string
  orderTime: string
  orderSource: string
  orderStatus: number
  /** Which of the merchant's stores got it. Only the first has delivery ways. */
  store: number
  /** 1 is picked up by the customer, 2 delivered. */
  orderType: number
  items: { itemName: string; num: number; price: string }[]
  deliveryWay?: number
  deliveryStatus?: number
  deliveryCancelReason?: string
  refund_reason?: string
  tipCents?: number
  /** The number of the last quote of 达达. */
  quote?: string
  isUnpaid?: boolean
  /** Has an invoice from the tax device's history. */
  isInvoiced?: boolean
}

const GOODS: [itemName: string, price: string][] = [
  ['招牌鸡腿饭', '22.00'],
  ['冰红茶 500ml', '3.50'],
  ['茶叶蛋', '2.00'],
  ['全麦火腿三明治（加热）', '12.80'],
  ['鲜牛奶 950ml', '16.90'],
  ['矿泉水', '2.00'],
  ['关东煮组合', '15.00'],
]

const orderId = (minutes: number, number: number) => day(new Date(Date.now() - minutes * 60_000)) + number

export const order = (
  minutes: number,
  number: number,
  orderSource: string,
  orderStatus: number,
  more?: Partial<Order>,
): Order => ({
  unionOrderId: orderId(minutes, number),
  orderTime: minutesAgo(minutes),
  orderSource,
  orderStatus,
  store: 0,
  orderType: 2,
  items: Array.from({ length: 2 + (number % 3) }, (_, at) => {
    const [itemName, price] = GOODS[(number + at) % GOODS.length]!
    return { itemName, num: 1 + ((number + at) % 3), price }
  }),
  ...more,
})

const HOUR = 60
const by = (deliveryWay: number, deliveryStatus: number) => ({ deliveryWay, deliveryStatus })

/** The order that payments of the history name. */
export const collectedOrderId = () => orderId(25 * HOUR, 700031)

/** The take-out orders that every shop begins with, newest first. */
export const firstOrders = (): Order[] => [
  order(2, 700012, '2', 0),
  order(4, 700009, '1', 5, by(1, 3)),
  order(6, 700013, '5', 0),
  order(8, 700014, '4', 1, { isUnpaid: true, orderType: 1 }),
  order(10, 700015, '2', 1),
  order(12, 700016, '1', 1, { store: 1 }),
  order(14, 700017, '2', 6, { refund_reason: '少送了一份，不想要了' }),
  order(16, 700018, '5', 1, by(7, 1)),
  order(18, 700019, '5', 1, by(6, 1)),
  order(20, 700020, '5', 1, by(6, 10)),
  order(22, 700021, '5', 1, { ...by(6, 11), deliveryCancelReason: '门店未备好货' }),
  order(24, 700022, '5', 5, { ...by(6, 13), deliveryCancelReason: '联系不上顾客' }),
  order(26, 700023, '5', 9, by(6, 3)),
  order(28, 700024, '5', 10),
  order(30, 700025, '5', 6, { ...by(6, 13), deliveryCancelReason: '地址有误' }),
  order(35, 700026, '6', 2, {
    isInvoiced: true,
    orderType: 1,
    items: [{ itemName: '龙井茶', num: 1, price: '128.00' }],
  }),
  order(40, 700027, '', 3),
  order(50, 700028, '1', 4),
  order(75, 700004, '5', 2, { store: 1, ...by(6, 4) }),
  order(25 * HOUR, 700031, '2', 2, by(5, 4)),
  ...Array.from({ length: 14 }, (_, at) =>
    order((2 + at) * 24 * HOUR, 700040 + at, ['2', '1', '5', '4', '6', ''][at % 6]!, at % 5 === 4 ? 3 : 2, {
      store: at % 4 === 3 ? 1 : 0,
      ...(at % 5 !== 4 && by(at % 6 === 2 ? 6 : 2, 4)),
    }),
  ),
]

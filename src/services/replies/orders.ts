import type { Code } from '@/session/user'
import type { RequestFields } from '../backend/reply'

/** Any field may be absent or null, which mean the same. */
type Sparse<Fields> = { [Name in keyof Fields]?: Fields[Name] | null }

/** A take-out order as the back end lists and details it. Amounts are yuan. */
export type OrderRecord = Sparse<{
  unionOrderId: string
  unionStoreId: Code
  orderTime: string
  /** 5 is 京东到家, which has delivery flows of its own. */
  orderSource: Code
  ordersourcestr: string
  /** 0 new; 2, 3 and 4 closed; 6 asks for a refund; 9 refused by the customer; 10 asks to cancel. */
  orderStatus: Code
  statusstr: string
  /** 2 is to be delivered. */
  orderType: Code
  orderTypestr: string
  /** 0 is unpaid. */
  payStatus: Code
  payWay: Code
  paywaystr: string
  /** 10 can be dispatched again, 11 is a failed pick-up to audit, 13 a failed delivery. */
  deliveryStatus: Code
  deliverystatusstr: string
  deliveryCancelReason: string
  /** 1 达达, 2 蜂鸟, 5 顺丰, 6 京东's couriers, 7 the shop for 京东, 100 the shop. Absent until one is chosen. */
  deliveryWay: Code
  deliveryWaystr: string
  isThirdDelivery: Code
  originDeliveryFee: Code
  delivery_tips_real: Code
  transportContacts: string
  transportPhone: string
  receiverContacts: string
  receiverPhone: string
  receiverAddress: string
  /** Printed on the receipt only. */
  title: string
  /** The percent-encoded JSON text of a list of `{ itemName, num, price }`. */
  menuItems: string
  totalAmount: Code
  paidAmount: Code
  marketDiscountAmount: Code
  cardAmount: Code
  balanceAmount: Code
  pointAmount: Code
  memberCardDiscountAmount: Code
  /** The JSON text of the list of its invoices' serial numbers. */
  fpqqlsh: string
  refund_reason: string
}>

export interface OrderDetail {
  result: OrderRecord
}

/** The names of delivery ways by their ids. */
export type DeliveryWays = Record<string, string>

export type TakeOutSetting =
  | 'auto_order'
  | 'auto_delivery'
  | 'auto_delivery_fee'
  | 'auto_delivery_way'
  | 'receipts_print_num'

export type TakeOutConfig = Sparse<Record<TakeOutSetting, Code>>

export type Cargo = Sparse<{ cargo_type: Code; name: string; count: Code; amount: Code }>

/** A same-city delivery order as the back end lists it. */
export type DeliveryOrder = Sparse<{
  deliveryNo: string
  status: Code
  status_text: string
  contact: string
  mobile: Code
  address: string
  receiverContacts: string
  receiverPhone: Code
  receiverAddress: string
  /** The JSON text of a list of {@link Cargo}. */
  cargos: string
  fee: Code
  bz: string
  /** The pickup time in seconds since 1970. */
  delay_publish_time: Code
}>

/** The same as it is saved. With `deliveryNo` it changes that order. */
export type DeliveryRequest = RequestFields<
  'deliveryWay unionMerchantId contact phone address receiverContacts receiverPhone receiverAddress cargos delayPublishTime beizhu unionStoreId',
  'deliveryNo'
>

export interface CancelReason {
  id: Code
  reason: string
}

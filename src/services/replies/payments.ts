import type { Code } from '@/session/user'

/** A payment or a refund as the back end lists and details it. Any field may be absent or null. */
export interface TransRecord {
  bizOrderNumber: string
  /** On a refund: the payment that it returns. */
  parentBizOrderNumber?: string | null
  unionMerchantId?: Code
  /** The take-out order that the payment collected. */
  unionOrderId?: string | null
  walletType?: Code
  walletTypestr?: string
  /** "s" paid, "r" a refund, "c" refunded, "p" pending; "y", "ys", "yc" and "ysc" pre-authorisations. */
  txnStatus?: string
  txnStatusstr?: string
  /** A second status text, which decides whether a refund is offered. */
  ysStatusstr?: string
  transDate?: string
  transTime?: string
  /** Yuan received. */
  totalSrcAmt?: Code
  /** Yuan due. */
  srcAmt?: Code
  /** The collecting device. */
  merchantInput?: string
  operatorName?: string | null
  sourceStr?: string
  memo?: string | null
  /** The JSON text of the list of its invoices' flow numbers. */
  fpqqlsh?: string | null
  refunds?: { bizOrderNumber: string; srcAmt?: Code }[] | null
}

/** A cloud speaker that is bound to the merchant. */
export interface Speaker {
  sn: string
  transfers_no?: string
  product_series?: string
  device_name?: string
  updated_at?: string
  /** Invoice-review notices: 0 off, 1 or 3 on. */
  pushStatus?: Code
}

/** The reply of the statistics of payments and of invoices. */
export interface Totals {
  result: { list: { pay_count: Code }[] }
}

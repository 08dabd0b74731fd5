import type { Code } from '@/session/user'
import type { RequestFields } from '../backend/reply'

// The requests and responses of take-out bindings, purchases and invoice limits.

/** One page of a list; `total` counts the rows of all pages. */
export interface RowsPage<Row> {
  rows: Row[]
  total: Code
}

/** A store's id on each platform, or null where it isn't bound. */
export type StoreBindings = Partial<
  Record<'meituanStoreId' | 'elemeShopId' | 'weimoStoreId' | 'dadaShopId' | 'shunfengShopId', Code | null>
>

export interface DadaAccount {
  dadaId: Code
  dadaShopId: Code
  dadaFullName: string
}

export type DadaRequest = RequestFields<'dada_id dada_shop_id dada_full_name quendalStoreId'>

/** One spec of a product that the platform sells. `price` is in yuan. */
export interface Product {
  product_info?: { productID: Code; productName: string; categoryID: Code }
  specID: Code
  spec: string
  price: Code
  exchange: Code
  commission: Code
  unit?: string
}

export type VasOffer = Product
export type PosProduct = Product

export interface VasBalance {
  appCodeMap: string
  limit: Code
  usage: Code
  dt: string
  validDate: string
}

export interface VasPurchaseRecord {
  order_info?: { productName: string; spec: string }[]
  /** What is shown; `actualTotal` is what is paid. */
  total: Code
  actualTotal: Code
  settlementID: Code
  /** 0 is unpaid. */
  payStatus: Code
  payStatusName: string
  paytime: string
  operator_account: string
}

export interface DeliveryStore {
  storeId: Code
  storeName: string
  contacts: string
  mobile: string
  address: string
}

export interface PosApplyRecord {
  orderID: Code
  orderDate: string
  number: Code
  total: Code
  status: Code
  channel_info?: { channelName: string }
  storeId?: Code
  store_info?: { storeName: string }
  productName: string
  spec: string
  settlement_info?: { settlementID: Code } & Record<
    'customerName' | 'contacts' | 'mobile' | 'address' | 'comments',
    string
  >
  refundreason?: string
}

export interface SalesmanReply {
  merchant: { operatorId: Code; name: string; cellPhone: string; address: string }
  operator: { warehouseID: Code }
}

/** Orders a service, or with the customer's address a terminal. */
export type OrderRequest =
  RequestFields<'operationType merchantId payMethod dataFrom channelId salemanname userId userEmail'> &
    RequestFields<'storeId number comments productID specID categoryID productName spec exchange commission'> &
    Partial<RequestFields<'customerName contacts mobile address'>>

export type SettlementOrderRequest =
  RequestFields<'channelId merchantId merchantName storeId warehouseID total trade_type'> &
    RequestFields<'comments salecode customerName contacts mobile address particialDelivery freightFee memo shoppingList'> &
    RequestFields<'salesmanName categoryID commission userId operator_account'>

/** In yuan. `Day` is the limit of a single invoice. */
export type InvoiceLimits = Record<
  `max${'Common' | 'Roll' | 'E'}Invoice${'Month' | 'Day'}` | 'maxTotalInvoiceMonth',
  Code
>

/** Who sets up tax devices in the merchant's province. */
export interface QDcontacts {
  name: string
  landline?: string | null
  tel?: string | null
}

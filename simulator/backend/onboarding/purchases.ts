/*
 * Sells terminals, paper and value-added services to merchants and lists what they bought. Orders
 * live in one array that starts with a few old ones and only grows. Two requests place orders
 * through the same checks, and the lists are worked out from the array on every call. Whether an
 * order is paid isn't stored with it: the simulated Alipay is asked by settlement id each time, so
 * a payment shows up in the lists and balances without any further step.
 */
import type { Fields } from '../fields.ts'
import { merchantAccount } from '../merchantData.ts'
import { rowsOfPage } from '../paging.ts'
import { storesOf } from '../stores.ts'
import type { Subject } from '../subject.ts'

const [TERMINALS, PAPER, SERVICES] = [1, 2, 5]

/**
 * The last digit of a specID tells the variants of one product apart: 1011 and 1012 both give
 * productID 101. The quota is how many uses a service package brings, and stays 0 for goods.
 */
const product = (categoryID: number, specID: number, productName: string, spec: string, price: string, quota = 0) => ({
  product_info: { productID: Math.floor(specID / 10), productName, categoryID },
  specID,
  spec,
  price,
  exchange: 1,
  commission: '0.00',
  unit: categoryID === SERVICES ? '份' : '台',
  quota,
})

const PRODUCTS = [
  product(TERMINALS, 1011, '智能POS', '标准版', '899.00'),
  product(TERMINALS, 1012, '智能POS', '带打印机', '1299.00'),
  product(TERMINALS, 1021, '扫码盒', 'USB 接口', '99.90'),
  product(PAPER, 1031, '热敏打印纸', '57mm × 50 卷', '45.00'),
  product(SERVICES, 5011, '短信通知', '1000 条', '60.00', 1000),
  product(SERVICES, 5012, '短信通知', '5000 条', '275.00', 5000),
  product(SERVICES, 5021, '电子发票', '500 张', '99.00', 500),
  product(SERVICES, 5022, '电子发票', '2000 张', '360.00', 2000),
  product(SERVICES, 5031, '发票查验', '200 次', '39.90', 200),
  product(SERVICES, 5041, '云打印', '3000 次', '120.00', 3000),
]
type Product = (typeof PRODUCTS)[number]

interface Order {
  settlementID: number
  product: Product
  createdAt: string
  fields: Fields
  /** Of an old order: paid before the simulation began (3), or cancelled (4). */
  status?: 3 | 4
}

/**
 * The Swedish locale writes 2024-05-01 13:05:09, a form whose text order is also its time order.
 * The fixed time zone makes the result independent of the machine's.
 */
const timeOf = (ms: number) => new Date(ms).toLocaleString('sv', { timeZone: 'Asia/Shanghai' })
const daysAgo = (days: number) => timeOf(Date.now() - days * 86_400_000)
const isService = ({ product_info }: Product) => product_info.categoryID === SERVICES
/**
 * Prices are texts, so both factors are converted first. Three at '99.90' give '299.70', with
 * toFixed hiding the rounding error of the multiplication.
 */
const totalOf = ({ product, fields }: Order) => (Number(product.price) * Number(fields.number)).toFixed(2)

function pageOf(rows: unknown[], { page = 1, pageSize }: Fields) {
  // The total counts the rows before the page is cut out, so the client can tell how many pages
  // there are.
  return { code: 0, total: rows.length, rows: rowsOfPage(rows, page, pageSize) }
}

/** The first merchant's earlier orders. */
function firstOrders(): Order[] {
  const customer = { customerName: '晨光便利店', contacts: '陈晨', mobile: '13800000001', address: '海曙区灵桥路 8 号' }
  const fields = {
    merchantId: '1000101',
    userEmail: 'owner@example.com',
    number: 1,
    comments: '工作日送货',
    ...customer,
  }
  // The last two have no status, so they remain unpaid until Alipay reports a payment for 700005
  // or 700006.
  const earlier: [specID: number, days: number, status?: 3 | 4][] = [
    [1011, 90, 3],
    [5021, 60, 3],
    [1021, 30, 4],
    [5011, 20, 3],
    [1021, 3],
    [5031, 2],
  ]
  // Every specID above must exist in PRODUCTS, because the result of find is used unchecked. All
  // six orders share one fields object.
  return earlier.map(([specID, days, status], at) => ({
    settlementID: 700001 + at,
    product: PRODUCTS.find((it) => it.specID === specID)!,
    createdAt: daysAgo(days),
    fields,
    status,
  }))
}

/** Value-added services and terminals. An order is unpaid until the simulated Alipay has paid it. */
export const purchases: Subject = ({ accounts, alipay }) => {
  const orders = firstOrders()
  // Status 3 has to be tested separately, since those orders were paid without the simulated
  // Alipay.
  const isPaid = ({ status, settlementID }: Order) => status === 3 || alipay.isPaid(settlementID)
  // Everything that isn't a service counts as the other kind, so paper is listed together with the
  // terminals.
  const ordersOf = (merchantId: string, ofServices: boolean) =>
    orders.filter(({ fields, product }) => fields.merchantId === merchantId && isService(product) === ofServices)

  function place(fields: Fields) {
    // Compares texts, so a specID sent as a number would not match.
    const product = PRODUCTS.find(({ specID }) => String(specID) === fields.specID)
    if (!merchantAccount(accounts, fields.merchantId)) return { code: 1, des: '商户不存在' }
    if (!product) return { code: 1, des: '商品已下架' }
    // Written as a negation so that a missing number is refused too: it becomes NaN, for which
    // every comparison is false. 99 still passes and 100 doesn't.
    if (!(Number(fields.number) <= 99)) return { code: 1, des: '库存不足' }
    // Unique as long as orders are never removed from the array. After the six old ones the next
    // is 700007.
    const settlementID = 700001 + orders.length
    orders.push({ settlementID, product, createdAt: daysAgo(0), fields })
    return { code: 0, des: '申请成功', settlementID }
  }

  function paytimeOf({ settlementID, createdAt }: Order): string {
    // The part after the first hyphen of the payment's number is its time in seconds: 1700000000
    // becomes 2023-11-15 06:13:20. Old orders without a payment fall back to the day they were
    // placed.
    const seconds = alipay.paymentsOf(settlementID)[0]?.fields.bizOrderNumber.split('-')[1]
    return seconds ? timeOf(seconds * 1000) : createdAt
  }

  const serviceRecord = (order: Order) => ({
    order_info: [{ productName: order.product.product_info.productName, spec: order.product.spec }],
    total: totalOf(order),
    actualTotal: totalOf(order),
    settlementID: order.settlementID,
    payStatus: isPaid(order) ? 1 : 0,
    payStatusName: isPaid(order) ? '已支付' : '未支付',
    paytime: isPaid(order) ? paytimeOf(order) : null,
    operator_account: order.fields.userEmail,
  })

  function terminalRecord(order: Order) {
    const { settlementID, product, createdAt, status } = order
    const { merchantId, storeId, number, customerName, contacts, mobile, address, comments } = order.fields
    // An order without a storeId, as the old ones are, matches no store and gets null for both
    // store fields below.
    const store = storesOf(accounts, merchantId).find(({ storeid }) => String(storeid) === storeId)
    return {
      orderID: `D${settlementID}`,
      orderDate: createdAt,
      number,
      total: totalOf(order),
      status: status ?? (isPaid(order) ? 1 : 0),
      channel_info: { channelName: '宁波直营服务商' },
      storeId: store?.storeid ?? null,
      store_info: store ? { storeName: store.storename } : null,
      productName: product.product_info.productName,
      spec: product.spec,
      settlement_info: { settlementID, customerName, contacts, mobile, address, comments },
      refundreason: status === 4 ? '商户取消' : '',
    }
  }

  /** One row for each service that was paid for. */
  function balancesOf(merchantId: string) {
    // Paid orders are grouped by product name, not by specID, so packages of different sizes add
    // up in one row: 短信通知 with 1000 and with 5000 gives a limit of 6000.
    const paid = ordersOf(merchantId, true).filter(isPaid)
    const nameOf = ({ product }: Order) => product.product_info.productName
    return [...new Set(paid.map(nameOf))].map((appCodeMap) => {
      const bought = paid.filter((order) => nameOf(order) === appCodeMap)
      // Orders are kept oldest first, so this is the earliest purchase. There is at least one,
      // because the name was taken from the same paid orders.
      const { createdAt: dt, status } = bought[0]!
      const limit = bought.reduce((sum, { product }) => sum + product.quota, 0)
      // Only a service first bought before the simulation shows some usage. The validity ends with
      // the year after the first purchase, so one from 2024 lasts until 2025-12-31.
      return { appCodeMap, limit, usage: status ? 137 : 0, dt, validDate: `${Number(dt.slice(0, 4)) + 1}-12-31` }
    })
  }

  return {
    '/api/merchant/get/VAS': (fields) => pageOf(PRODUCTS.filter(isService), fields),
    '/api/merchant/get/VASBalance': (fields) => pageOf(balancesOf(fields.merchantid), fields),
    '/api/merchant/get/VASLog': (fields) =>
      pageOf(ordersOf(fields.merchantid, true).map(serviceRecord).toReversed(), fields),
    '/api/user/product/list': ({ productName = '' }) => ({
      code: 0,
      rows: PRODUCTS.filter(({ product_info }) => product_info.productName.includes(productName)),
    }),
    '/api/user/pos/apply/update': place,
    '/api/user/pos/applyMngForApp'(fields) {
      // Reversed to put the newest order first. An orderID, such as D700001, narrows the list to
      // that order, and without one all rows stay.
      const records = ordersOf(fields.merchantId, false).map(terminalRecord).toReversed()
      return pageOf(
        records.filter(({ orderID }) => !fields.orderID || orderID === fields.orderID),
        fields,
      )
    },

    // The older way to order a service
    '/api/merchant/add/VAS': () => ({ code: 0 }),
    '/api/merchant/get/operator'({ merchantId }) {
      const record = merchantAccount(accounts, merchantId)?.record
      if (!record) return { code: 1, des: '商户不存在' }
      // The defaults apply where a value is undefined, not where it is null. Without merchant_info
      // the account's own record supplies the values.
      const { operatorId = 501, name, cellPhone = record.phone, address = '' } = record.merchant_info ?? record
      return { code: 0, merchant: { operatorId, name, cellPhone, address }, operator: { warehouseID: 12 } }
    },
    '/api/merchant/get/order': ({ merchantId, operator_account, shoppingList }) =>
      place({ merchantId, userEmail: operator_account, ...shoppingList?.[0] }),
  }
}

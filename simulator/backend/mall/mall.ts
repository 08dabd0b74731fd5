/*
 * Serves a mall: it lists, searches and describes goods, keeps a cart and orders for each
 * merchant, and draws the pictures. Carts, orders and sold quantities live inside one `mall` call,
 * and `buyer` creates a merchant's share on first use. Both submit requests pass through
 * `withGoods`, which refuses bad input before anything changes. A new order goes to the merchant's
 * own list and to `mallOrders`, which `legalProducts` reads, while payment is asked of `alipay` by
 * settlementID whenever it is needed.
 */
import type { Fields } from '../fields.ts'
import { rowsOfPage } from '../paging.ts'
import type { Subject } from '../subject.ts'
import { ALL_GOODS, USUAL_GOODS, type Goods } from './goods.ts'
import { picture } from './pictures.ts'

const PICTURES = '/storage/mall/goods.svg'
const ACCOUNT_WITH_MANY_GOODS = '13800000040'
const EARLIER_ORDERS = 26
const NO_GOODS = { code: 1, des: '商品不存在或已下架' }

interface Order {
  settlementID: string
  lines: { goods: Goods; number: number }[]
  wasPaidEarlier?: boolean
}

/**
 * Expects the id as a string, as a query or form gives it; a number never matches.
 */
const find = (id: unknown) => ALL_GOODS.find((goods) => String(goods.id) === id)
/**
 * Resolved against the URL of the request, so the link is absolute and leads back to the host that
 * was asked.
 */
const pictureOf = ({ id }: Goods, { url }: Request, more = '') => new URL(`${PICTURES}?id=${id}${more}`, url).href
/**
 * Rounding to two places hides what floating point leaves behind: 3 pieces at "1.15" come to
 * "3.45".
 */
const totalOf = ({ lines }: Order) =>
  lines.reduce((sum, { goods, number }) => sum + Number(goods.price) * number, 0).toFixed(2)

/**
 * The total counts the rows before paging.
 */
function pageOf<Row>(rows: Row[], page: unknown, size: unknown) {
  return { code: 0, rows: rowsOfPage(rows, page, size), total: rows.length }
}

/** The mall: its goods, and each merchant's cart and orders. */
export const mall: Subject = ({ accounts, alipay, mallOrders }) => {
  // One counter for all merchants, so no two orders here share a settlementID. The first
  // merchant's earlier orders get 900001 to 900026.
  let lastId = 900000
  const sold = new Map<Goods, number>()
  const buyers = new Map<string, { cart: Map<Goods, number>; orders: Order[] }>()
  // Ordering lowers the rest at once, paid or not. The earlier orders made up by `buyer` are not
  // counted.
  const restOf = (goods: Goods) => goods.stock - (sold.get(goods) ?? 0)
  const isPaid = (order: Order) => order.wasPaidEarlier || alipay.isPaid(order.settlementID)

  /** Each merchant has bought before. Every fifth of those orders is unpaid, and every fourth has several goods. */
  function buyer(merchantId: unknown) {
    const id = String(merchantId)
    if (!buyers.has(id)) {
      const orders = Array.from({ length: EARLIER_ORDERS }, (_, at) => {
        // Steps of 7 through 30 goods do not repeat within 26 orders. For merchant 1000101, order
        // 3 gives 1000122 % 30 = 12, which is goods 113. An id that is no number yields NaN, and
        // `|| 0` then falls back to the first goods.
        const from = (at * 7 + Number(id)) % USUAL_GOODS.length || 0
        // An order holds goods of one shop only, because the list of settlements names just the
        // shop of the first line.
        const alike = USUAL_GOODS.filter(({ shop }) => shop === USUAL_GOODS[from]!.shop)
        const bought = at % 4 === 2 ? alike.slice(0, 5) : [USUAL_GOODS[from]!]
        const lines = bought.map((goods) => ({ goods, number: 1 }))
        return { settlementID: String(++lastId), lines, wasPaidEarlier: at % 5 !== 1 }
      })
      // Stored before it is returned, so later calls get the same cart and orders and use up no
      // more ids.
      buyers.set(id, { cart: new Map(), orders })
    }
    return buyers.get(id)!
  }

  function offeredTo(merchantId: unknown): Goods[] {
    // Looked up on each call through the phone number, since the full catalogue is tied to an
    // account and requests carry only a merchantId.
    const many = accounts.find(({ phone }) => phone === ACCOUNT_WITH_MANY_GOODS)
    return String(many?.record.merchantId) === merchantId ? ALL_GOODS : USUAL_GOODS
  }

  const entry = (goods: Goods, number: number, request: Request) => ({
    id: String(goods.id),
    name: goods.name,
    price: goods.price,
    number: String(number),
    rest: String(restOf(goods)),
    limit: String(goods.limit),
    thumbnail: pictureOf(goods, request),
  })

  /** Runs `buy` when this merchant can have this quantity. */
  const withGoods =
    (buy: (goods: Goods, number: number, fields: Fields) => object) =>
    (fields: Fields): object => {
      // The checks go from merchant to goods to quantity to limit to stock, and the first that
      // fails gives the answer. An empty number becomes 0 and is refused as a wrong quantity.
      const [goods, number] = [find(fields.specID), Number(fields.number)]
      if (!fields.merchantId) return { code: 1, des: '商户不存在' }
      if (!goods) return NO_GOODS
      if (!Number.isInteger(number) || number < 1) return { code: 1, des: '购买数量有误' }
      if (goods.limit && number > goods.limit) return { code: 1, des: `每单限购 ${goods.limit} ${goods.unit}` }
      // The whole rest may be taken: of goods 109, with a stock of 2, an order for 2 passes and
      // one for 3 does not.
      return number > restOf(goods) ? { code: 1, des: '库存不足' } : buy(goods, number, fields)
    }

  return {
    '/api/mall/sku/list'({ merchantId, page, pagesize }, request) {
      const cells = offeredTo(merchantId).map((goods) => ({
        id: String(goods.id),
        name: goods.name,
        src: pictureOf(goods, request),
        desc: '',
        price: goods.price,
        url: '',
      }))
      return pageOf(cells, page, pagesize)
    },

    '/api/mall/sku/detail'({ specID }, request) {
      const goods = find(specID)
      if (!goods) return NO_GOODS
      // Services have no stock to show, a single picture, and a contract in place of a refund.
      const isService = goods.drawing === 'contract'
      const wide = (shade: number) => pictureOf(goods, request, `&width=450&shade=${shade}`)
      const result = {
        ...entry(goods, 1, request),
        productID: `P${goods.id}`,
        unit: goods.unit,
        freight: '0.00',
        showRest: !isService,
        merchantName: goods.shop,
        images: (isService ? [0] : [0, 1, 2]).map((shade) => ({ src: wide(shade), url: '' })),
        shopInfo: { showAuth: true, showProtect: true, showContract: isService, showRefund: !isService },
        contentItems: [
          { type: 'text', text: `${goods.name}，由${goods.shop}提供。` },
          { type: 'image', src: wide(3), width: 450, height: 300 },
          { type: 'text', text: isService ? '付款后一个工作日内，律师会电话联系您。' : '付款后 48 小时内发货。' },
        ],
      }
      return { code: 0, result }
    },

    '/api/mall/sku/search'({ merchantId, productName, specIDs }, request) {
      // With specIDs this looks up chosen goods, as for a cart, among all goods; without them it
      // searches by name in what the merchant is offered.
      const found =
        specIDs === undefined
          ? offeredTo(merchantId).filter(({ name }) => name.includes(productName))
          : ALL_GOODS.filter(({ id }) => specIDs.split(',').includes(String(id)))
      // Goods that are not in the cart count as one piece.
      const quantity = (goods: Goods) => (specIDs === undefined ? 1 : (buyer(merchantId).cart.get(goods) ?? 1))
      // One row for each shop, in the order in which the shops first turn up among the goods
      // found.
      const rows = [...new Set(found.map(({ shop }) => shop))].map((merchantName) => ({
        merchantId: '2',
        merchantName,
        goods: found.filter(({ shop }) => shop === merchantName).map((it) => entry(it, quantity(it), request)),
      }))
      return { code: 0, rows }
    },

    '/api/mall/submit/productCart': withGoods((goods, number, { merchantId }) => {
      // Replaces the quantity in the cart and does not add to it.
      buyer(merchantId).cart.set(goods, number)
      return { code: 0 }
    }),

    '/api/mall/submit/order': withGoods((goods, number, { merchantId }) => {
      // Has to come before the new id is taken, so that on a merchant's first request the earlier
      // orders get the lower numbers.
      const { orders } = buyer(merchantId)
      const order = { settlementID: String(++lastId), lines: [{ goods, number }] }
      // New orders go to the front, ahead of the earlier ones.
      orders.unshift(order)
      mallOrders.push({ merchantId, specID: String(goods.id), settlementID: order.settlementID })
      sold.set(goods, (sold.get(goods) ?? 0) + number)
      const pass = { price: totalOf(order), desc: goods.name, memo: goods.shop, settlementID: order.settlementID }
      return { code: 0, des: '下单成功', pass }
    }),

    '/api/mall/query/settlements'({ merchantId, statusArr = [], page, pageSize }, request) {
      const rows = buyer(merchantId).orders.map((order) => ({
        settlementID: order.settlementID,
        merchantName: order.lines[0]!.goods.shop,
        payStatus: isPaid(order) ? 1 : 0,
        payStatusStr: isPaid(order) ? '已支付' : '待支付',
        total: totalOf(order),
        goods: order.lines.map(({ goods, number }) => entry(goods, number, request)),
      }))
      // The statuses are 1 for paid and 0 for unpaid, as strings or numbers. Without statusArr
      // nothing is listed.
      const asked = rows.filter(({ payStatus }) => statusArr.map(Number).includes(payStatus))
      return pageOf(asked, page, pageSize)
    },

    // The services among the paid orders.
    '/api/mall/query/applications'({ unionMerchantId, page, pageSize }, request) {
      // Each service line becomes a row of its own, so one order with three services gives three
      // rows and counts as three in the total.
      const rows = buyer(unionMerchantId)
        .orders.filter(isPaid)
        .flatMap(({ settlementID, lines }) => lines.map(({ goods }) => ({ goods, orderID: settlementID })))
        .filter(({ goods }) => goods.drawing === 'contract')
        .map(({ goods, orderID }) => ({
          appID: `A${goods.id}`,
          specID: goods.id,
          orderID,
          productID: `P${goods.id}`,
          name: goods.name,
          thumbnail: pictureOf(goods, request),
        }))
      return pageOf(rows, page, pageSize)
    },

    // The path that `pictureOf` links to; both use PICTURES, so they can't drift apart.
    [PICTURES]({ id, shade = 0, width }) {
      const goods = find(id)
      if (!goods) return new Response('No such picture', { status: 404 })
      // A missing width becomes NaN and then undefined, which lets `picture` use its default. The
      // shade is added to the id, so the pictures of one goods differ in color.
      return picture(goods.drawing, goods.id + Number(shade), Number(width) || undefined)
    },
  }
}

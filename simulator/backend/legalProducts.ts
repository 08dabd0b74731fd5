/*
 * Lists three legal products with the last paid order of each, and serves an icon and a banner for
 * each one. Orders come from `mallOrders`, where the specID is a string, and count only once
 * `alipay` says that their settlement is paid. The picture paths are built from the same table as
 * the list.
 */
import type { Subject } from './subject.ts'

/**
 * A lastOrder given here wins over any order from the mall, so 501 counts as bought by every
 * merchant.
 */
const PRODUCTS = [
  { specID: 501, productName: '常年法律顾问', color: '#1f4e9e', lastOrder: { orderId: 'L20260105001' } },
  { specID: 502, productName: '合同起草与审查', color: '#0f8560' },
  { specID: 503, productName: '劳动用工咨询', color: '#b3591b' },
]

/**
 * Returns a handler, so each request gets a Response of its own; a body can be read only once.
 */
const picture = (width: number, height: number, color: string, text: string) => () =>
  new Response(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><rect width="100%" height="100%" rx="12" fill="${color}"/><text x="50%" y="50%" dy="0.35em" fill="#fff" font-size="28" text-anchor="middle">${text}</text></svg>`,
    { headers: { 'Content-Type': 'image/svg+xml' } },
  )

/** The legal products and their pictures. */
export const legalProducts: Subject = ({ mallOrders, alipay }) => ({
  '/api/user/product/legalValue': ({ merchantId }) => ({
    code: 0,
    productInfo: PRODUCTS.map(({ specID, productName, lastOrder }) => ({
      specID,
      lastOrder:
        lastOrder ??
        mallOrders.find(
          (order) =>
            order.merchantId === merchantId && order.specID === String(specID) && alipay.isPaid(order.settlementID),
        ),
      product_info: { productName, imageURL: `/legal/${specID}.svg`, advertisingURL: `/legal/${specID}-banner.svg` },
    })),
  }),
  ...Object.fromEntries(
    PRODUCTS.flatMap(({ specID, productName, color }) => [
      [`/storage/legal/${specID}.svg`, picture(48, 48, color, productName[0]!)],
      [`/storage/legal/${specID}-banner.svg`, picture(400, 200, color, productName)],
    ]),
  ),
})

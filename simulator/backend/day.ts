import type { Subject } from './backend.ts'

const banner = (name: string, redirect_url = '') => ({ image_url: `/src/merchant/banners/${name}.svg`, redirect_url })

/** What the home page tells of the shop's day. */
export const day: Subject = () => ({
  '/api/bizApp/advert/query': () => ({
    code: 0,
    result: [banner('shop', 'https://shop.example/news?from=home'), banner('payment'), banner('invoice')],
  }),
  '/api/bizApp/statistic/panel': ({ operatorId }) => ({
    code: 0,
    // One employee's share of the day is smaller than the shop's.
    data: operatorId
      ? {
          trans_today: '862.50',
          trans_month: '18420.00',
          invoice_today: '320.00',
          invoice_month: '6180.00',
          invoice_quarter: '17450.30',
          invoice_se_month: '180.00',
          invoice_se_quarter: '508.26',
          order_today: 3,
        }
      : {
          trans_today: '3286.40',
          trans_month: '86120.75',
          invoice_today: '1580.00',
          invoice_month: '32460.90',
          invoice_quarter: '98315.20',
          invoice_se_month: '945.46',
          invoice_se_quarter: '2863.55',
          order_today: 17,
        },
  }),
})

/*
 * Computes the totals that the home page shows, anew at each request, from the shop's orders,
 * payments and invoices. For every period it takes the first day and adds up whatever is dated
 * from then on, so the periods overlap and a payment of today counts in all four.
 */
import { formatDate, getMonthStartDate, getQuaterStartDate, getWeekStartDate } from '@/ui/dates'
import type { Fields } from './fields.ts'
import { ordersOf } from './orders/orders.ts'
import { centsOf, takings, yuanOf } from './payments/ledger.ts'
import type { Shop } from './shop.ts'
import type { Subject } from './subject.ts'
import { countedInvoices } from './taxDevice/lists.ts'

const banner = (name: string, redirect_url = '') => ({ image_url: `/src/merchant/banners/${name}.svg`, redirect_url })

/** The totals of the lists of payments and invoices. An employee who is named gets only the payments that they took. */
function figures(shop: Shop, { merchantid, unionStoreId, operatorId }: Fields): Fields {
  const today = formatDate(new Date())
  const periods = { today, week: getWeekStartDate(), month: getMonthStartDate(), quarter: getQuaterStartDate() }
  // Filtered once for all periods. A store or operator that isn't given doesn't restrict the
  // payments.
  const payments = shop.payments
    .of(merchantid)
    .filter((it) => (!unionStoreId || it.storeId === unionStoreId) && (!operatorId || it.operatorId === operatorId))
  const data: Fields = {
    order_today: ordersOf(shop, merchantid, unionStoreId).filter(({ orderTime }) => orderTime >= today).length,
  }
  // The period's name becomes part of the keys: "week" fills trans_week, invoice_week and
  // invoice_se_week, so renaming a period renames fields of the response.
  for (const [period, first] of Object.entries(periods)) {
    const invoices = countedInvoices(shop, { unionMerchantId: merchantid, unionStoreId, createTime_start: first })
    // Adds whole cents, because sums of decimal fractions drift: 0.1 + 0.2 isn't exactly 0.3. A
    // missing amount counts as 0.
    const sum = (field: string) => yuanOf(invoices.reduce((cents, it) => cents + centsOf(it[field] ?? 0), 0))
    data[`trans_${period}`] = yuanOf(takings(payments.filter(({ time }) => time >= first)))
    data[`invoice_${period}`] = sum('je')
    data[`invoice_se_${period}`] = sum('se')
  }
  return data
}

/** Today's figures for the home page and the reports. */
export const day: Subject = (shop) => ({
  '/api/bizApp/advert/query': () => ({
    code: 0,
    result: [banner('shop', 'https://shop.example/news?from=home'), banner('payment'), banner('invoice')],
  }),
  '/api/bizApp/statistic/panel': (asked) => ({ code: 0, data: figures(shop, asked) }),
})

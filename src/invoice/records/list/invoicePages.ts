import { PAGE_SIZE, type ReportQuery } from '@/reportList/reportList'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import type { Fields } from '@/services/backend/reply'
import { StatisticReport } from '@/services/operations/StatisticReport'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { getMerchantId } from '@/session/user'

export type InvoiceQuery = ReportQuery<'fplxdm' | 'status'>

/** One page of the merchant's invoices that match these fields. */
export const fetchInvoices = (
  fields: Fields,
  page: number,
  wanted?: () => boolean,
  list = StatisticReport.invoiceListView,
) =>
  ask(list({ page, pagesize: PAGE_SIZE, ...fields, unionMerchantId: getMerchantId() }), {
    wanted,
    read: ({ result }) => ({ rows: asList<InvoiceRecord>(result?.list), count: Number(result?.count) || 0 }),
  })

type SearchField = 'ghdwmc' | 'mhfpqqlsh' | 'fphm'

/** The field by which the first page of a search was found. */
const foundBy = new WeakMap<InvoiceQuery, SearchField>()

/** A text with a Chinese character is a buyer. Any other is a serial number or, if there is none, an invoice number. */
async function search(query: InvoiceQuery, page: number, wanted: () => boolean) {
  const { text, days } = query
  async function by(field: SearchField) {
    const fields = { createTime_start: days.startDate, createTime_end: days.endDate, [field]: text }
    const answer = await fetchInvoices(fields, page, wanted)
    if (answer.outcome === 'done' && answer.reply.count) foundBy.set(query, field)
    return answer
  }

  if (page > 1) return by(foundBy.get(query)!)
  if (/[\u4E00-\u9FA5]/.test(text)) return by('ghdwmc')
  const bySerial = await by('mhfpqqlsh')
  return bySerial.outcome === 'done' && !bySerial.reply.count ? by('fphm') : bySerial
}

export function fetchPage(query: InvoiceQuery, page: number, wanted: () => boolean) {
  if (query.kind === 'search') return search(query, page, wanted)
  const criteria = query.kind === 'filter' && { status: '', fplxdm: '', ...query.filter }
  return fetchInvoices({ order: { kprq: 'desc' }, ...query.bounds, ...criteria }, page, wanted)
}

/*
 * Filters, sorts and totals one merchant's invoices for the list pages. Both answers select
 * through the same filters, while the daily sums leave out invoices that do not count.
 */
import type { Fields } from '../fields.ts'
import { rowsOfPage } from '../paging.ts'
import type { Shop } from '../shop.ts'
import type { Answer } from '../subject.ts'
import { listTaxOfficeRecords } from '../taxOfficeRecords.ts'
import { invoicesOf, isIssued } from './issuing.ts'

/**
 * Compared as text, and only when the request gives a value.
 */
const EXACT = ['status', 'fplxdm', 'fphm', 'unionStoreId']

/** A day without a time counts as the whole day. */
const isWithin = (kprq: string, { createTime_start: from = '', createTime_end: to = '9' }: Fields) =>
  kprq >= from && kprq.slice(0, to.length) <= to

const matches = (invoice: Fields, asked: Fields) =>
  isWithin(invoice.kprq, asked) &&
  EXACT.every((name) => !asked[name] || String(invoice[name]) === asked[name]) &&
  invoice.fpqqlsh.includes(asked.mhfpqqlsh ?? '') &&
  (invoice.ghdwmc ?? '').includes(asked.ghdwmc ?? '')

function found({ taxDevices }: Shop, asked: Fields): Fields[] {
  // An unknown merchant has an empty list, not an error.
  const device = taxDevices.find({ unionMerchantId: asked.unionMerchantId })
  return device ? invoicesOf(device).filter((invoice) => matches(invoice, asked)) : []
}

/** The invoices that make up a total. */
export const countedInvoices = (shop: Shop, asked: Fields) =>
  found(shop, asked).filter((it) => isIssued(it) || it.status === '7')

/** The lists of a merchant's invoices, and their totals. */
export function lists(shop: Shop): Record<string, Answer> {
  return {
    '/api/invoice/listAll'({ page = 1, pagesize = 15, ...asked }) {
      if (asked.tax_mark) return listTaxOfficeRecords(shop.taxOfficeRecords, { ...asked, pagesize })
      // toSorted makes a copy, so the device keeps its own order. The count is taken before
      // paging.
      const all = found(shop, asked).toSorted((a, b) => b.kprq.localeCompare(a.kprq))
      const list = rowsOfPage(all, page, pagesize).map((it) => ({ ...it, invoiceDate: it.kprq }))
      return { code: 0, result: { count: all.length, list } }
    },
    /** One sum for each day. */
    '/api/invoice/posStatistic'(asked) {
      // Keyed by the first ten characters of the issue time. A sale of 172.00 and its reversal on
      // the same day add up to "0.00".
      const sums = new Map<string, number>()
      for (const { kprq, je } of countedInvoices(shop, asked))
        sums.set(kprq.slice(0, 10), (sums.get(kprq.slice(0, 10)) ?? 0) + Number(je))
      return { code: 0, result: { list: [...sums].map(([date, sum]) => ({ date, pay_count: sum.toFixed(2) })) } }
    },
  }
}

/*
 * Turns a stored invoice record into the texts, colours and table rows that represent it. Type and
 * status each have a full and a short wording, and the short one falls back on the record's own
 * text where its table has no entry. The functions keep no state and change nothing in the record,
 * so they can be called in any order.
 */
import { invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { REFINED_OIL, INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import type { InvoiceRecord, StoredLine } from '@/services/replies/invoices'
import { is, type Code } from '@/session/user'
import type { Tone } from '@/ui/AmountSummary.vue'
import type { Fact } from '@/ui/Facts.vue'
import type { GoodsTableRow } from './GoodsTable.vue'
import { buyerTaxId, hasStatus, isIssued, STATUS } from './invoiceRecord'

const SHORT_TYPES: Record<string, string | undefined> = {
  [INVOICE_TYPE.ordinary]: '平推普票',
  [INVOICE_TYPE.electronic]: '电子普票',
  [INVOICE_TYPE.roll]: '卷式发票',
  [INVOICE_TYPE.special]: '平推专票',
  [INVOICE_TYPE.electronicSpecial]: '电子专票',
}

const SHORT_STATUSES: Record<string, string | undefined> = {
  [STATUS.printed]: '开具成功，打印成功',
  [STATUS.selfServiceWaiting]: '自助开票，上传成功',
  [STATUS.selfServiceDone]: '自助开票，开票完成',
}

/**
 * The default covers only undefined; `??` also catches null, which would otherwise be joined on as
 * the word "null".
 */
const withKind = ({ tspz }: InvoiceRecord, type = '') => (tspz === REFINED_OIL ? '成品油' : '') + (type ?? '')

/**
 * `||` lets an empty `fplxdmstr` fall through to the dictionary too.
 */
export const typeText = (record: InvoiceRecord) =>
  withKind(record, record.fplxdmstr || invoiceDictionary.fplxdmMapNameByType(record.fplxdm))
export const shortTypeText = (record: InvoiceRecord) => withKind(record, SHORT_TYPES[record.fplxdm] ?? record.fplxdmstr)

export const statusText = (record: InvoiceRecord) =>
  hasStatus(record, STATUS.underWay) ? '开具中' : (record.statusstr ?? '')
export const shortStatusText = (record: InvoiceRecord) => SHORT_STATUSES[record.status] ?? statusText(record)

const { failed, queryTimedOut, rejected, voided, selfServiceExpired, preApplicationVoided } = STATUS

/**
 * The first match wins: an issued invoice stays 'good' whatever the later tests would say, and a
 * status that no test names ends as 'accent'.
 */
export function toneOf(record: InvoiceRecord): Tone {
  if (isIssued(record) || hasStatus(record, STATUS.selfServiceDone)) return 'good'
  if (hasStatus(record, failed, queryTimedOut, rejected)) return 'bad'
  return hasStatus(record, voided, selfServiceExpired, preApplicationVoided) ? 'soft' : 'accent'
}

/**
 * The tone becomes part of the variable's name, 'bad' giving `--app-bad`, so each tone needs a
 * style variable named after it.
 */
export const statusStyle = (record: InvoiceRecord) => ({ color: `var(--app-${toneOf(record)})` })

export function shortBuyer({ ghdwmc }: Pick<InvoiceRecord, 'ghdwmc'>): string {
  if (!ghdwmc) return '个人'
  // 19 characters stay whole, while 20 become 15 and the ellipsis.
  return ghdwmc.length < 20 ? ghdwmc : `${ghdwmc.slice(0, 15)}…`
}

export const goodsHeadings = (amount = '金额(含税)') => ['商品名称', '单价(含税)', '数量', amount]

/** A discount line shows no unit price. */
export function goodsRow({ spmcShow, spsl, fphxz }: StoredLine, price: Code, amount: Code): GoodsTableRow {
  const isDiscount = is(fphxz, '1')
  return { name: spmcShow, price: isDiscount ? '' : price, quantity: spsl, amount, isDiscount }
}

/** What the invoice has of its buyer. */
export const buyerFacts = (record: InvoiceRecord): Fact[] =>
  [
    { label: '购货方单位名称：', value: record.ghdwmc },
    { label: '购货方单位识别码：', value: buyerTaxId(record) },
    { label: '购货方单位地址、电话：', value: record.ghdwdzdh },
    { label: '购货方单位开户行及账号：', value: record.ghdwyhzh },
    { label: '联系方式：', value: record.sprsjh },
  ].filter(({ value }) => value)

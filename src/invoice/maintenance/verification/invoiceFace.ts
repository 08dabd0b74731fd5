/*
 * Lays out a verified invoice as a title, facts above the goods, a goods table and facts below.
 * `invoiceFace` reads the kind once and hands it to `tableOf`, while `factsOf` walks a label map
 * and keeps the fields that the record fills. Nothing is kept between calls, so the same record
 * gives the same face.
 */
import type { GoodsTableRow } from '@/invoice/stored/GoodsTable.vue'
import { asList } from '@/services/backend/asList'
import { parseFloat, toDecimal2 } from '@/ui/amounts'
import type { Fact } from '@/ui/Facts.vue'
import { textOf } from '@/ui/text'
import { CODE_TEXTS, FURTHER_ROWS, HEAD_ROWS, kplxMap, SHOWN_WHEN_EMPTY, TOTAL_ROWS } from './faceFields'

/** The tax office's record of an invoice. */
export type VerifiedInvoice = Record<string, any>

export interface LineTable {
  headings: string[]
  rows: GoodsTableRow[]
}

const [ROLL, TOLL] = ['11', '14']

const isShowSPBMList = (kind: string) => ['01', '04', ROLL, '10'].includes(kind)

function factsOf(invoice: VerifiedInvoice, labels: Record<string, string>): Fact[] {
  const textIn = (field: string) => textOf(invoice[field]).trim()
  const isPresent = (field: string) => invoice[field] !== undefined && invoice[field] !== null
  // Rows follow the order of the label map. A field of blanks is dropped after trimming, but an
  // `LSVBZ` of "" stays and is looked up under the empty key.
  return Object.entries(labels)
    .filter(([field]) => (SHOWN_WHEN_EMPTY.includes(field) ? isPresent(field) : textIn(field)))
    .map(([field, label]) => ({
      label,
      value: field in CODE_TEXTS ? CODE_TEXTS[field]![textIn(field)] : textIn(field),
      missing: '',
      strong: field === 'JSHJ',
    }))
}

/** Roll invoices print their amounts with tax. */
function grossAmount({ JE, SE }: VerifiedInvoice): string {
  // This `parseFloat` is the imported one, whose result can be "". If one amount is missing it
  // counts as 0, and just when both are missing does the cell stay empty. The outer `Number` drops
  // trailing zeros, so 100 and 13 give "113".
  const [amount, tax] = [parseFloat(JE), parseFloat(SE)]
  return amount === '' && tax === '' ? '' : String(Number(toDecimal2(Number(amount) + Number(tax))))
}

function tableOf(invoice: VerifiedInvoice, kind: string): LineTable | undefined {
  const table = (headings: string[], cells: (line: VerifiedInvoice) => unknown[]) => ({
    headings,
    rows: asList(invoice.DETAILLIST?.DETAIL).map((line) => {
      // The callbacks must list their cells as name, price, quantity and amount, because the
      // values are assigned by position.
      const [name = '', price, quantity, amount = ''] = cells(line).map(textOf)
      return { name, price, quantity, amount }
    }),
  })
  // A toll invoice puts other values into the same four columns.
  if (kind === TOLL) return table(['商品名称', '车牌号', '金额', '税额'], (it) => [it.HWMC, it.CPH, it.JE, it.SE])
  // Roll invoices also pass `isShowSPBMList`, so this check has to come before it. Otherwise they
  // would get the plain headings and `JE` without the tax.
  if (kind === ROLL)
    return table(['商品名称', '单价(含税)', '数量', '金额(含税)'], (it) => [it.HWMC, it.DJ, it.SL, grossAmount(it)])
  if (!isShowSPBMList(kind)) return undefined
  return table(['商品名称', '单价', '数量', '金额'], (it) => [it.HWMC, it.DJ, it.SL, it.JE])
}

/** The fields that the record carries decide the rows; its kind only chooses the title and the table. */
export function invoiceFace(invoice: VerifiedInvoice) {
  const kind = textOf(invoice.FPZL)
  return {
    title: kplxMap[kind] ?? '',
    head: factsOf(invoice, HEAD_ROWS),
    table: tableOf(invoice, kind),
    foot: factsOf(invoice, { ...TOTAL_ROWS, ...FURTHER_ROWS }),
  }
}

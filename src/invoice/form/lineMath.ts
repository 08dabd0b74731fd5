// There are two roundings, and the tax office's cent depends on which is used. `toDecimal2` and its like scale and round
// halves upward: 1.115 gives "1.12". `toFixed` rounds the exact double: "1.11".
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { amountText, centsOf, PercentValue, toDecimal2, toDecimal3, toDecimal6 } from '@/ui/amounts'
import { textOf } from '@/ui/text'
import { isEmpty } from '@/ui/values'
import type { Amount, InvoiceLine } from './invoiceForm'

/** A line as it is sent and stored: net of tax, or with `hsdj` and `hsje` on a roll invoice. */
export type IssuedLine = Record<string, any>

type Value = Amount | null | undefined

export const isRoll = (fplxdm: unknown) => fplxdm === INVOICE_TYPE.roll

/** Never gives minus zero. */
export const minus = (value: Value) => 0 - Number(value ?? 0)
export const sum = (...values: Value[]) => values.reduce<number>((total, value) => total + Number(value ?? 0), 0)

/** A unit price has 6 decimals, on a roll invoice 3. */
export const toPrice = (value: Value, fplxdm: string) => (isRoll(fplxdm) ? toDecimal3(value) : toDecimal6(value))

export const withTax = (net: Value, sl: Value) => Number(net) * (1 + Number(sl ?? 0))
const withoutTax = (gross: Value, sl: Value) => Number(gross) / (1 + Number(sl ?? 0))

export const amountOf = (dj: Value, spsl: Value) => toDecimal2(Number(dj) * Number(spsl))

/** The tax that an amount includes. */
export const taxOf = (je: Value, sl: Value) => toDecimal2(Number(je) - withoutTax(je, sl))

/** Amount and tax of a line's discount line. */
export function discountOf({ je, spzk, sl }: InvoiceLine) {
  const discount = minus(toDecimal2((Number(je) * Number(spzk)) / 100))
  return { je: discount, se: taxOf(discount, sl) }
}

/** The lines in the order of the invoice: each discount line behind its line. */
export function flatLines(lines: readonly InvoiceLine[]): InvoiceLine[] {
  const flat: InvoiceLine[] = []
  for (const line of lines) {
    flat.push(line)
    if (Number(line.fphxz) === 2 && line.zkelectgroodsobj) flat.push(line.zkelectgroodsobj)
  }
  return flat
}

export function totals(lines: readonly InvoiceLine[]) {
  const flat = flatLines(lines)
  const total = (field: 'je' | 'se') => toDecimal2(sum(...flat.map((line) => line[field])))
  return { hjje: total('je'), hjse: total('se') }
}

/** Older records hold the word "undefined" where there was no short name. */
export const shortName = (spbmjc: unknown) => (textOf(spbmjc) === 'undefined' ? '' : textOf(spbmjc))

/** The name as invoices print it: "*short name*name". */
export const lineName = ({ spbmjc, spmc }: { spbmjc?: unknown; spmc?: unknown }) =>
  (shortName(spbmjc) && `*${shortName(spbmjc)}*`) + textOf(spmc)

/** An empty rate is computed with as zero, and is shown so. */
export const toPercent = (sl: Value) => PercentValue(Number(sl) || 0)

export const unitOf = ({ jldw, dw }: InvoiceLine) => jldw || dw || ''

const NOT_SENT = 'zkelectgroodsobj fsdj fsje jldw jsbh nsrsbh kysl pid mrz _xh logid spsm sm jm'.split(' ')

function netLine(line: InvoiceLine, fplxdm: string): IssuedLine {
  const sent: IssuedLine = JSON.parse(JSON.stringify(line))
  const { dj = '', je, se, sl, spsl, fsdj, fsje } = line
  if (isRoll(fplxdm)) Object.assign(sent, { hsdj: dj, hsje: je })
  else {
    sent.dj = fsdj ?? (isEmpty(spsl) || isEmpty(dj) ? dj : withoutTax(dj, sl).toFixed(10))
    // Rounded each on its own, net amount and tax can come to a cent more than the amount.
    sent.je = fsje ?? amountText(centsOf(je) - centsOf(se))
  }
  if (line.jldw !== undefined) sent.dw = unitOf(line)
  if (Number(line.fphxz) === 1) Object.assign(sent, { dj: '', hsdj: '', dw: '', ggxh: '', spsl: '' })
  for (const field of NOT_SENT.concat(isRoll(fplxdm) ? ['dj', 'je'] : ['hsdj', 'hsje'])) delete sent[field]
  return sent
}

/** The lines of the issue request, as deep copies. */
export const netLines = (lines: readonly InvoiceLine[], fplxdm: string) =>
  flatLines(lines).map((line) => netLine(line, fplxdm))

const TICKET_WIDTH = 5

/** A longer name goes on in further rows, which hold no figures. */
export function ticketRows(lines: readonly IssuedLine[]): IssuedLine[] {
  const rows: IssuedLine[] = []
  for (const line of lines) {
    const name = textOf(line.spmc)
    const { dj, spsl, je, sl, se } = line
    const figures = name.length > TICKET_WIDTH ? { dj, spsl, je, sl, se } : line
    rows.push({ ...figures, spmc: name.slice(0, TICKET_WIDTH) })
    for (let at = TICKET_WIDTH; at < name.length; at += TICKET_WIDTH)
      rows.push({ spmc: name.slice(at, at + TICKET_WIDTH), dj: '', spsl: '', je: '' })
  }
  return rows
}

/** A ticket row made from a request line, with tax in its price and amount. */
export function grossTicketRow(row: IssuedLine): IssuedLine {
  const { dj, spsl, je, se, sl } = row
  return {
    ...row,
    ...(!isEmpty(spsl) && !isEmpty(dj) && { dj: toDecimal6(withTax(dj, sl)) }),
    ...(!isEmpty(je) && { je: toDecimal2(sum(je, se)) }),
  }
}

/** What the invoice detail shows of a stored line: its name, and its price and amount with tax. */
export function shownLine(line: IssuedLine, fplxdm: string): { spmcShow: string; djShow: Amount; jeShow: Amount } {
  const spmcShow = lineName(line)
  if (isRoll(fplxdm)) return { spmcShow, djShow: line.hsdj ?? '', jeShow: line.hsje ?? '' }
  const djShow = isEmpty(line.spsl) || isEmpty(line.dj) ? (line.dj ?? '') : toDecimal6(withTax(line.dj, line.sl))
  return { spmcShow, djShow, jeShow: toDecimal2(sum(line.je, line.se)) }
}

/** The same for an invoice that is held over the limit: the price has 3 decimals, and the amount is a number. */
export function shownHeldLine(line: IssuedLine, fplxdm: string): ReturnType<typeof shownLine> {
  const shown = shownLine(line, fplxdm)
  if (isRoll(fplxdm)) return shown
  return {
    ...shown,
    djShow: isEmpty(line.dj) ? '' : toDecimal3(withTax(line.dj, line.sl)),
    jeShow: Number(shown.jeShow),
  }
}

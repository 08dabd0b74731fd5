import { isNegativeForm, type Amount, type InvoiceForm, type InvoiceLine } from '@/invoice/form/invoiceForm'
import { amountOf, minus, taxOf, toPrice, unitOf } from '@/invoice/form/lineMath'
// The arithmetic of the line editor.
import { toDecimal2 } from '@/ui/amounts'
import { withDiscount } from './formLines'

/** What stands in the editor's fields. A negative line is edited without its signs. */
export type LineEdit = Record<NumberField | 'se' | 'sl' | 'ggxh' | 'dw', string>
export type NumberField = 'dj' | 'spsl' | 'spzk' | 'je'

const LONGEST_QUANTITY = 13

const isNumber = (value: Amount | undefined) => Number.isFinite(Number.parseFloat(String(value)))
const unsigned = (value: Amount | undefined) => (isNumber(value) ? String(Math.abs(Number(value))) : '')

export const editOf = (line: InvoiceLine): LineEdit => ({
  dj: unsigned(line.dj),
  spsl: unsigned(line.spsl),
  spzk: unsigned(line.spzk) || '0',
  je: toDecimal2(unsigned(line.je)),
  se: toDecimal2(unsigned(line.se)),
  sl: String(line.sl),
  ggxh: line.ggxh ?? '',
  dw: unitOf(line),
})

/** What stays of a typed text. A discount above 100 goes back to the whole part of the one before. */
export function acceptedText(edit: LineEdit, field: NumberField, typed: string): string {
  if (typed === edit[field]) return typed
  const text = typed.replace(/-/g, '')
  if (field === 'spzk' && Number(text) > 100) return String(Number.parseInt(edit.spzk, 10) || '')
  return field === 'spsl' ? text.slice(0, LONGEST_QUANTITY) : text
}

const withNewTax = (edit: LineEdit) => (isNumber(edit.je) ? { ...edit, se: taxOf(edit.je, edit.sl) } : edit)

/** The fields after one of them has changed. */
export function applyFieldChange(before: LineEdit, field: NumberField | 'sl', text: string, fplxdm: string): LineEdit {
  const edit = { ...before, [field]: text }
  if (field === 'spzk' || !isNumber(text)) return edit
  if (field === 'dj') edit.spsl ||= '1'
  if (field === 'dj' || field === 'spsl') {
    if (!isNumber(edit.dj) || !isNumber(edit.spsl)) return edit
    edit.je = amountOf(edit.dj, edit.spsl)
  }
  if (field === 'je' && isNumber(edit.spsl)) edit.dj = toPrice(Number(edit.je) / Number(edit.spsl), fplxdm)
  return withNewTax(edit)
}

/** "2." and ".5" are numbers to the keyboard, but not to the tax device. */
const tidy = (text: string) =>
  isNumber(text)
    ? text
        .replace(/\.$/, '')
        .replace(/^0*(?=\d)/, '')
        .replace(/^\./, '0.')
    : ''

/** A negative invoice has no discount lines: the discount goes into the price or the amount. */
function withSigns(line: InvoiceLine, fplxdm: string): InvoiceLine {
  const factor = 1 - Number(line.spzk) / 100
  const spsl = Number(line.spsl) ? `-${line.spsl}` : ''
  const dj = line.dj && toPrice(Number(line.dj) * factor, fplxdm)
  const je = dj ? amountOf(dj, spsl) : minus(toDecimal2(Number(line.je) * factor))
  return { ...line, spsl, dj, je, se: taxOf(je, line.sl), spzk: 0 }
}

function hasSameFigures(line: InvoiceLine, edit: LineEdit): boolean {
  const before = editOf(line)
  const figures = ['dj', 'spsl', 'je', 'spzk', 'sl'] as const
  return figures.every((field) => (Number(before[field]) || 0) === (Number(edit[field]) || 0))
}

/** The line that the fields make. Nothing when they were changed to hold only one of price and quantity. */
export function editedLine(
  line: InvoiceLine,
  edit: LineEdit,
  form: Pick<InvoiceForm, 'fplxdm' | 'kplx'>,
): InvoiceLine | undefined {
  const { fplxdm } = form
  const { sl, ggxh, dw } = edit

  // A line from a stored invoice keeps its amounts, which price × quantity needn't give again.
  if (Number(line.je) && hasSameFigures(line, edit)) {
    const { jldw: _, ...rest } = line
    return { ...rest, ggxh, dw }
  }

  const spsl = tidy(edit.spsl)
  const dj = toPrice(edit.dj, fplxdm)
  if (!spsl !== !dj) return undefined

  // The rounded price decides the amount, and the tax follows when that isn't the amount that was shown.
  const je = dj ? amountOf(dj, spsl) : toDecimal2(edit.je) || '0.00'
  const se = Number.parseFloat(edit.je) === Number(je) ? edit.se || '0.00' : taxOf(je, sl)
  const plain: InvoiceLine = { ...line, fphxz: 0, spsl, dj, je, se, spzk: tidy(edit.spzk) || 0, sl, ggxh, dw }
  for (const field of ['jldw', 'fsdj', 'fsje', 'zkelectgroodsobj'] as const) delete plain[field]

  if (isNegativeForm(form)) return withSigns(plain, fplxdm)
  return Number(plain.spzk) > 0 ? withDiscount(plain) : plain
}

import type { InvoiceForm, InvoiceLine } from '@/invoice/form/invoiceForm'
import { discountOf, totals } from '@/invoice/form/lineMath'
import type { EntryMode } from '../mode'

export const OIL_UNITS = ['升', '吨']
export const isOilUnit = (unit = '') => OIL_UNITS.includes(unit)

/** Refined oil is sold by the litre or the tonne: any other unit is cleared. */
function keepOilUnit(line: InvoiceLine): void {
  line.dw = [line.jldw, line.dw].find(isOilUnit) ?? ''
  delete line.jldw
}

/** The line with the discount line that its `spzk` makes. */
export function withDiscount(line: InvoiceLine): InvoiceLine {
  const { spmc, spbm, hsbz, yhzcbs, spbmjc, zxbm, lslbs, zzstsgl, sl } = line
  const goods = { spmc, spbm, hsbz, yhzcbs, spbmjc, zxbm, lslbs, zzstsgl, sl }
  return { ...line, fphxz: 2, zkelectgroodsobj: { fphxz: 1, ...goods, ...discountOf(line) } }
}

/**
 * Gives the form these lines and their totals. It computes no line anew: one from a stored invoice must keep its
 * amount to the cent, even where its rounded price times its quantity gives another.
 */
export function setLines(form: InvoiceForm, mode: Pick<EntryMode, 'isOil'>, lines: InvoiceLine[]): void {
  if (mode.isOil) lines.forEach(keepOilUnit)
  Object.assign(form, totals(lines), { groups: lines })
}

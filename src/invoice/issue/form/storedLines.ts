import { toDecimal2, toDecimal6 } from '@/ui/amounts'
// Turns the lines of an issued invoice, which are net of tax, back into lines of a form.
import { textOf } from '@/ui/text'
import type { Amount, InvoiceLine } from './invoiceForm'
import { amountOf, isEmpty, isRoll, minus, shortName, sum, taxOf, toPrice, withTax, type IssuedLine } from './lineMath'

type Build = (line: InvoiceLine, discount?: InvoiceLine) => InvoiceLine

/** A copy with plain names. A quantity of 0 counts as none. */
const copyOf = (line: IssuedLine, fphxz: InvoiceLine['fphxz']): InvoiceLine => ({
  ...JSON.parse(JSON.stringify(line)),
  fphxz,
  spmc: textOf(line.spmc),
  spbmjc: shortName(line.spbmjc),
  spsl: Number(line.spsl) ? line.spsl : '',
})

/** Builds one line from each normal line, and one from each discounted line with the discount line behind it. */
function rebuild(stored: readonly IssuedLine[], build: Build): InvoiceLine[] {
  const lines: InvoiceLine[] = []
  const kind = (at: number) => Number(stored[at]?.fphxz ?? 0)
  stored.forEach((line, at) => {
    if (kind(at) === 2 && kind(at + 1) === 1) lines.push(build(copyOf(line, 2), copyOf(stored[at + 1]!, 1)))
    else if (kind(at) !== 1) lines.push(build(copyOf(line, 0)))
  })
  return lines
}

const grossAmount = (line: InvoiceLine, roll: boolean) => (roll ? sum(line.hsje) : sum(line.je, line.se))
const grossPrice = ({ dj, sl }: InvoiceLine) => (isEmpty(dj) ? '' : toDecimal6(withTax(dj, sl)))

/** Without the noise that adding doubles leaves. */
const cents = (value: number) => Number(value.toFixed(2))

const negated = (value: Amount | undefined) => (isEmpty(value) ? '' : `-${value}`)
const perUnit = (amount: number, spsl: Amount | undefined, decimals: number) =>
  isEmpty(spsl) ? '' : (amount / Number(spsl)).toFixed(decimals)

/** Price, negative quantity and negative amount; `whole` is the amount of a line that lacks a price or a quantity. */
function reversed(line: InvoiceLine, dj: Amount, whole: number) {
  const spsl = negated(line.spsl)
  return { dj, spsl, je: isEmpty(dj) || isEmpty(spsl) ? minus(cents(whole)) : amountOf(dj, spsl) }
}

/** One negative line in place of a discounted line and its discount line, which come to `amount`. */
const merged = (line: InvoiceLine, discount: InvoiceLine, amount: number, decimals: number): InvoiceLine => ({
  ...line,
  ...reversed(line, perUnit(amount, line.spsl, decimals), amount),
  se: minus(toDecimal2(sum(line.se, discount.se))),
  fphxz: 0,
  spzk: '0',
})

/** The lines of a negative invoice, with tax. `fplxdm` is the type of the invoice that is reversed. */
export function negativeLines(stored: readonly IssuedLine[], fplxdm: string): InvoiceLine[] {
  const roll = isRoll(fplxdm)
  return rebuild(stored, (line, discount) => {
    if (!discount) {
      const dj = roll ? (line.hsdj ?? '') : isEmpty(line.spsl) ? '' : grossPrice(line)
      return { ...line, ...reversed(line, dj, grossAmount(line, roll)), se: minus(line.se) }
    }
    const net = sum(line.je, discount.je)
    return {
      ...merged(line, discount, grossAmount(line, roll) + grossAmount(discount, roll), roll ? 3 : 6),
      ...(!roll && { fsdj: perUnit(net, line.spsl, 10), fsje: minus(cents(net)) }),
    }
  })
}

/** The lines of a red-letter sheet: negative, and net of tax. */
export const sheetLines = (stored: readonly IssuedLine[]) =>
  rebuild(stored, (line, discount) =>
    discount
      ? merged(line, discount, sum(line.je, discount.je), 6)
      : { ...line, spsl: negated(line.spsl), je: negated(line.je), se: negated(line.se) },
  )

const copiedRollLine: Build = (line, discount) => {
  const orNone = (value: Amount | undefined) => (isEmpty(value) ? (discount ? '0.00' : '') : value)
  const copy = { ...line, dj: orNone(line.hsdj), je: orNone(line.hsje), se: orNone(line.se) }
  if (!discount) return copy
  const { hsdj: _, ...rest } = discount
  return { ...copy, zkelectgroodsobj: { ...rest, je: toDecimal2(discount.hsje) } }
}

const copiedLine: Build = (line, discount) => {
  const dj = !discount && isEmpty(line.spsl) ? '' : grossPrice(line)
  const je = isEmpty(dj) || isEmpty(line.spsl) ? sum(line.je, line.se).toFixed(2) : amountOf(dj, line.spsl)
  const copy = { ...line, dj, je, se: taxOf(je, line.sl) }
  if (!discount) return copy
  const { dj: _, ...rest } = discount
  return { ...copy, zkelectgroodsobj: { ...rest, je: toDecimal2(sum(discount.je, discount.se)) } }
}

/** The lines of a copy, an edit or a conversion: with tax, and with their discounts attached. */
export const copiedLines = (stored: readonly IssuedLine[], fplxdm: string) =>
  rebuild(stored, (line, discount) => {
    // A buyer's application has net values, also when the merchant chooses a roll invoice for it.
    if (isRoll(fplxdm) && (!isEmpty(line.hsje) || isEmpty(line.je))) return copiedRollLine(line, discount)
    const copy = copiedLine(line, discount)
    return { ...copy, dj: toPrice(copy.dj, fplxdm) }
  })

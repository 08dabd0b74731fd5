// Turns the lines of an issued invoice, which are net of tax, back into lines of a form.
import { amountText, centsOf, toDecimal2, toDecimal6 } from '@/ui/amounts'
import { textOf } from '@/ui/text'
import { isEmpty } from '@/ui/values'
import type { Amount, InvoiceLine } from './invoiceForm'
import { amountOf, isRoll, minus, shortName, sum, taxOf, toPrice, withTax, type IssuedLine } from './lineMath'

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

const grossPrice = ({ dj, sl }: InvoiceLine) => (isEmpty(dj) ? '' : toDecimal6(withTax(dj, sl)))

/** The stored cents of a line, less those of its discount line. Price × quantity can give another amount. */
function storedCents(roll: boolean, ...lines: (InvoiceLine | undefined)[]) {
  let [gross, tax] = [0, 0]
  for (const line of lines) {
    if (!line) continue
    gross += roll && !isEmpty(line.hsje) ? centsOf(line.hsje) : centsOf(line.je) + centsOf(line.se)
    tax += centsOf(line.se)
  }
  return { gross, tax, net: gross - tax }
}

/** Keeps the digits as they are written. */
const negated = (value: Amount | undefined) => (isEmpty(value) ? '' : `-${value}`.replace(/^--/, ''))

const perUnit = (cents: number, spsl: Amount | undefined, decimals: number) =>
  isEmpty(spsl) ? '' : (cents / 100 / Number(spsl)).toFixed(decimals)

/** Decimal text on a line with a price and a quantity, a plain number on any other. */
const amountFor = (cents: number, dj: Amount | undefined, spsl: Amount | undefined) =>
  isEmpty(dj) || isEmpty(spsl) ? cents / 100 : amountText(cents)

/** One line with exactly the stored amounts, in place of a line and its discount line. */
function exactLine(line: InvoiceLine, discount: InvoiceLine | undefined, roll: boolean): InvoiceLine {
  const { gross, tax, net } = storedCents(roll, line, discount)
  const hasQuantity = !isEmpty(line.spsl)
  const price = roll ? (line.hsdj ?? '') : hasQuantity ? grossPrice(line) : ''
  const netPrice = hasQuantity ? (line.dj ?? '') : ''
  const dj = discount ? perUnit(gross, line.spsl, roll ? 3 : 6) : price
  return {
    ...line,
    fphxz: 0,
    dj,
    je: amountFor(gross, dj, line.spsl),
    se: tax / 100,
    ...(discount && { spzk: '0' }),
    ...(!roll && { fsdj: discount ? perUnit(net, line.spsl, 10) : netPrice, fsje: net / 100 }),
  }
}

const withOppositeSigns = (line: InvoiceLine): InvoiceLine => ({
  ...line,
  spsl: negated(line.spsl),
  je: amountFor(centsOf(minus(line.je)), line.dj, line.spsl),
  se: minus(line.se),
  ...(line.fsje !== undefined && { fsje: minus(line.fsje) }),
})

/** A cent, and the noise of multiplying doubles. */
const PRICE_TOLERANCE = 0.01 + 1e-7

const isPriceOff = ({ dj, spsl, je }: InvoiceLine) =>
  !isEmpty(dj) && !isEmpty(spsl) && Math.abs(Number(dj) * Number(spsl) - Number(je)) > PRICE_TOLERANCE

/**
 * The lines of a negative invoice, with tax. `fplxdm` is the type of the invoice that is reversed. A roll line whose
 * amount no price of 3 decimals gives goes without price and quantity, unless it is refined oil, which needs them.
 * A line that was given away has nothing to reverse, and "下一步" would refuse it.
 */
export function negativeLines(stored: readonly IssuedLine[], fplxdm: string, isOil = false): InvoiceLine[] {
  const roll = isRoll(fplxdm)
  return rebuild(stored, (line, discount) => {
    const reversed = withOppositeSigns(exactLine(line, discount, roll))
    return roll && !isOil && isPriceOff(reversed) ? { ...reversed, dj: '', spsl: '' } : reversed
  }).filter(({ je, se }) => centsOf(je) || centsOf(se))
}

/** The lines of a negative pre-application that is edited: with tax, and with their stored signs and amounts. */
export const keptLines = (stored: readonly IssuedLine[], fplxdm: string) =>
  rebuild(stored, (line, discount) => exactLine(line, discount, isRoll(fplxdm)))

/** The lines of a red-letter sheet: negative, and net of tax. */
export const sheetLines = (stored: readonly IssuedLine[]) =>
  rebuild(stored, (line, discount) => {
    const roll = isEmpty(line.je)
    const spsl = negated(line.spsl)
    if (!discount && !roll) return { ...line, spsl, je: negated(line.je), se: negated(line.se) }
    const { net, tax } = storedCents(roll, line, discount)
    const dj = perUnit(net, line.spsl, 6)
    return { ...line, fphxz: 0, dj, spsl, je: amountFor(minus(net), dj, spsl), se: minus(tax / 100), spzk: '0' }
  })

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

/** An invoice from another program has the discount line, but not the percentage that the line editor works with. */
function withPercentage(line: InvoiceLine): InvoiceLine {
  const { spzk, je, zkelectgroodsobj: discount } = line
  return discount && !Number(spzk) ? { ...line, spzk: toDecimal6((100 * minus(discount.je)) / Number(je)) } : line
}

/** The lines of a copy, an edit or a conversion: with tax, and with their discounts attached. */
export const copiedLines = (stored: readonly IssuedLine[], fplxdm: string) =>
  rebuild(stored, (line, discount) => {
    // A buyer's application has net values, also when the merchant chooses a roll invoice for it.
    if (isRoll(fplxdm) && (!isEmpty(line.hsje) || isEmpty(line.je))) return copiedRollLine(line, discount)
    const copy = copiedLine(line, discount)
    return { ...copy, dj: toPrice(copy.dj, fplxdm) }
  }).map(withPercentage)

/** Yuan, as a number or its text, to the nearest cent. What is no number counts as 0. */
export function centsOf(yuan: unknown): number {
  const number = Number(yuan)
  if (!Number.isFinite(number)) return 0
  // Fewer digits than a double has, so that 1.005 isn't taken for 1.00499…
  const cents = Math.round(Number((Math.abs(number) * 100).toPrecision(15)))
  return number < 0 ? 0 - cents : cents
}

/** Yuan with two decimals. */
export const amountText = (cents: number) => (cents / 100).toFixed(2)

/** A value as replies have it, in whichever form. */
type Value = number | string | null | undefined

/** Rounds half upwards, also below zero. What isn't a number gives nothing. */
function toDecimal(value: Value, decimals: number): string {
  const number = Number.parseFloat(String(value))
  const unit = 10 ** decimals
  return Number.isFinite(number) ? (Math.round(number * unit) / unit).toFixed(decimals) : ''
}
export const toDecimal2 = (value: Value) => toDecimal(value, 2)
export const toDecimal3 = (value: Value) => toDecimal(value, 3)
export const toDecimal6 = (value: Value) => toDecimal(value, 6)

/** A rate as a percentage: 0.015 is "1.5%". What is no rate gives the text "undefined". */
export const PercentValue = (rate: Value) =>
  /^-?\d+(\.\d*)?$/.test(String(rate)) ? `${Math.round(Number(rate) * 10_000) / 100}%` : 'undefined'

/** The number that a text begins with, or nothing. */
export function parseFloat(text: Value): number | '' {
  const number = Number.parseFloat(String(text))
  return Number.isNaN(number) ? '' : number
}

/** What an amount field makes of a text: no third decimal, and one zero at most before the point. */
export const asAmount = (text: string) =>
  text
    .replace(/^0+(?=\d)/, '')
    .replace(/^\./, '0.')
    .replace(/(\.\d\d).+/, '$1')

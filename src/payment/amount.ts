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

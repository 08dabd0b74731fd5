/*
 * Checks that reversing an invoice gives the exact opposite of it, cent for cent in both gross and
 * tax. Lines are made through the editor and turned into stored lines; from those come the
 * red-letter sheet and three kinds of negative lines: fresh, confirmed in the editor without a
 * change, and sent and read back. reversals collects the sums of all of them, and every test
 * compares these with what the original requires. Fixed cases cover known roundings, and 500
 * generated invoices the rest.
 */
import { expect, test } from 'vitest'
import type { InvoiceLine } from '@/invoice/form/invoiceForm'
import { netLines, totals, type IssuedLine } from '@/invoice/form/lineMath'
import { copiedLines, keptLines, negativeLines, sheetLines } from '@/invoice/form/storedLines'
import { applyFieldChange, editedLine, editOf } from '@/invoice/issue/entry/lines/lineEdit'
import { centsOf } from '@/ui/amounts'

type Typed = Partial<Record<'dj' | 'spsl' | 'je' | 'spzk', string>> & { sl: string }

/** A line as the merchant makes it in the line editor. */
function entered({ sl, ...typed }: Typed, fplxdm: string): InvoiceLine {
  const line: InvoiceLine = { fphxz: 0, spmc: '茶', spbmjc: '', je: '', se: '', sl }
  let edit = editOf(line)
  for (const [field, text] of Object.entries(typed)) edit = applyFieldChange(edit, field as 'dj', text, fplxdm)
  // editedLine gives undefined for a price without a quantity or the reverse, so the typed fields
  // must hold both or neither.
  return editedLine(line, edit, { fplxdm, kplx: '0' })!
}

/** The cents of sent lines. */
function sentCents(lines: IssuedLine[]) {
  const total = (of: (line: IssuedLine) => number) => lines.reduce((sum, line) => sum + of(line), 0)
  const tax = total(({ se }) => centsOf(se))
  // Roll lines bring their amount with tax in hsje. Other lines have a net amount, to which the
  // tax is added first.
  return { gross: total(({ hsje, je, se }) => centsOf(hsje ?? Number(je) + Number(se))), tax }
}

/** Everything that is made of an invoice of these lines, beside what it has to be. */
function reversals(typed: Typed[], fplxdm: string, isOil = false) {
  const lines = typed.map((line) => entered(line, fplxdm))
  const stored = netLines(lines, fplxdm)
  const negative = negativeLines(stored, fplxdm, isOil)
  // Confirming a line unchanged must not move a cent, although the editor computes it again.
  const confirmed = negative.map((line) => editedLine(line, editOf(line), { fplxdm, kplx: '1' })!)
  const edited = keptLines(netLines(negative, fplxdm), fplxdm)
  const formCents = (of: InvoiceLine[]) => ({ gross: centsOf(totals(of).hjje), tax: centsOf(totals(of).hjse) })

  const original = formCents(lines)
  // Subtracting from 0 keeps a sum of zero at 0. A plain minus would make it -0, which toEqual
  // tells apart from 0.
  const reversed = { gross: 0 - original.gross, tax: 0 - original.tax }
  // Cut down to these two fields, so that sentCents takes the amount as net and adds the tax.
  const sheet = sheetLines(stored).map(({ je, se }) => ({ je, se }))
  // Each of the three kinds is counted twice, as the form shows it and as it would be sent, which
  // gives six sums.
  const made = [negative, confirmed, edited].flatMap((it) => [formCents(it), sentCents(netLines(it, fplxdm))])
  return {
    negative,
    found: [sentCents(stored), sentCents(sheet), ...made],
    wanted: [original, reversed, ...made.map(() => reversed)],
  }
}

test.each<[string, boolean, Typed, Partial<InvoiceLine>]>([
  ['026', false, { dj: '6.3', spsl: '3.55', sl: '0.13' }, { je: '-22.37', spsl: '-3.55', fsje: -19.8 }],
  ['007', false, { je: '0.65', sl: '0.04' }, { je: -0.65, se: -0.03, fsje: -0.62 }],
  ['004', false, { dj: '0.07', spsl: '90000', spzk: '3.33', sl: '0.09' }, { je: '-6090.21', fphxz: 0 }],
  ['025', false, { dj: '6.3', spsl: '3.55', sl: '0.13' }, { je: '-22.37', dj: '6.300', spsl: '-3.55' }],
  ['025', false, { dj: '2', spsl: '300', spzk: '0.166667', sl: '0.03' }, { je: '-599.00', dj: '', spsl: '' }],
  ['025', true, { dj: '2', spsl: '300', spzk: '0.166667', sl: '0.13' }, { je: '-599.00', dj: '1.997', spsl: '-300' }],
  ['025', false, { dj: '1', spsl: '30', spzk: '33.333333', sl: '0' }, { je: '-20.00', dj: '0.667', spsl: '-30' }],
])('reversed equals original: type %s, refined oil %s, %j', (fplxdm, isOil, typed, line) => {
  const { negative, found, wanted } = reversals([typed], fplxdm, isOil)
  expect(negative).toMatchObject([line])
  expect(found).toEqual(wanted)
})

test.each(['026', '025'])('a line with a discount of 100 %% is left out of a negative invoice of type %s', (fplxdm) => {
  // With the first line fully discounted, only the second one's 5 * 2 = 10.00 is left to reverse.
  const sold = { dj: '5', spsl: '2', sl: '0.13' }
  const { negative, found, wanted } = reversals([{ ...sold, spzk: '100' }, sold], fplxdm)
  expect(negative).toMatchObject([{ je: '-10.00' }])
  expect(found).toEqual(wanted)
})

test('a copied roll line with a discount and no quantity can be confirmed unchanged', () => {
  const [line] = copiedLines(netLines([entered({ je: '80', spzk: '10', sl: '0.03' }, '025')], '025'), '025')
  const confirmed = editedLine(line!, editOf(line!), { fplxdm: '025', kplx: '0' })
  expect(confirmed).toMatchObject({ je: '80.00', zkelectgroodsobj: { je: '-8.00' } })
})

test('reversed equals original for random invoices', () => {
  // The fixed seed makes every run produce the same invoices. The products stay far below 2^53 and
  // are therefore exact, and the result lies between 0 and 1 without reaching either, so oneOf
  // always finds a value.
  let seed = 19
  const random = () => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647
  const oneOf = <T>(...values: T[]) => values[Math.floor(random() * values.length)]!
  // Starts at 1, so that no price, quantity or amount is zero.
  const figure = (most: number, decimals: number) => (1 + random() * most).toFixed(decimals)
  const typedLine = (): Typed => ({
    sl: oneOf('0', '0.01', '0.015', '0.03', '0.04', '0.05', '0.06', '0.09', '0.13', '0.16'),
    ...oneOf<Partial<Typed>>(
      { dj: figure(oneOf(9, 9000), oneOf(0, 1, 2, 6)), spsl: figure(oneOf(9, 5000), oneOf(0, 2, 3)) },
      { spsl: figure(500, oneOf(0, 2)), je: figure(5000, 2) },
      { je: figure(5000, 2) },
    ),
    spzk: oneOf('0', figure(90, oneOf(0, 6))),
  })

  for (let count = 0; count < 500; count++) {
    const typed = Array.from({ length: oneOf(1, 2, 5) }, typedLine)
    // Type 025 is listed twice to be drawn twice as often as each of the others.
    const fplxdm = oneOf('004', '007', '025', '025', '026', '028')
    const { found, wanted } = reversals(typed, fplxdm, random() < 0.2)
    // The message holds the type and the typed fields, from which a failing invoice can be made
    // again.
    expect(found, JSON.stringify([fplxdm, typed])).toEqual(wanted)
  }
})

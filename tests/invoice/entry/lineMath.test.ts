/*
 * Checks the conversions between the form's lines, whose amounts include tax, and the lines that
 * are sent, stored, printed on a ticket or shown. netLines goes from the form to the request,
 * while negativeLines, copiedLines and sheetLines start from stored lines. Type 025, the roll
 * invoice, is the exception: its lines keep amounts with tax in fields of their own, so it has its
 * own rows in the tables.
 */
import { describe, expect, test } from 'vitest'
import type { InvoiceLine } from '@/invoice/form/invoiceForm'
import { grossTicketRow, netLines, shownHeldLine, shownLine, ticketRows } from '@/invoice/form/lineMath'
import { copiedLines, negativeLines, sheetLines } from '@/invoice/form/storedLines'

const tea = { spmc: '龙井茶', spbmjc: '茶', sl: '0.13' }
const line = (more: Partial<InvoiceLine>): InvoiceLine => ({ ...tea, fphxz: 0, je: '100.00', se: '11.50', ...more })

describe('the lines of the request', () => {
  const discount = line({ fphxz: 1, je: -10, se: '-1.15', ggxh: '250g' })
  const discounted = line({
    fphxz: 2,
    dj: '50.000000',
    spsl: 2,
    jldw: '盒',
    ...({ mrz: '1' } as object),
    zkelectgroodsobj: discount,
  })

  // At 13 % the 100.00 of the line becomes 100 / 1.13 = 88.50, and the price 50 becomes
  // 44.2477876106. The discount held inside the line turns into a second line of -10 / 1.13 =
  // -8.85. toEqual refuses extra fields, so mrz, jldw and zkelectgroodsobj must be gone.
  test('are net, with each discount behind its line and without working fields', () => {
    expect(netLines([discounted], '026')).toEqual([
      { ...tea, fphxz: 2, dj: '44.2477876106', spsl: 2, je: '88.50', se: '11.50', dw: '盒' },
      { ...tea, fphxz: 1, dj: '', spsl: '', je: '-8.85', se: '-1.15', dw: '', ggxh: '' },
    ])
    // netLines must build new lines: the one it was given still holds its amount with tax.
    expect(discounted.je).toBe('100.00')
  })

  test('stay gross on a roll invoice', () => {
    expect(netLines([discounted], '025')).toEqual([
      { ...tea, fphxz: 2, hsdj: '50.000000', spsl: 2, hsje: '100.00', se: '11.50', dw: '盒' },
      { ...tea, fphxz: 1, hsdj: '', spsl: '', hsje: -10, se: '-1.15', dw: '', ggxh: '' },
    ])
  })

  // In the last case 0.65 / 1.04 = 0.625 and its tax 0.025 would both round up, to 0.63 + 0.03 =
  // 0.66. The amount is therefore what the tax leaves over, 0.65 - 0.03 = 0.62.
  test.each([
    ['without a quantity', { dj: '', spsl: '' }, { dj: '', je: '88.50' }],
    ['reversed from a pair', { dj: '50', spsl: '-2', fsdj: '45.0', fsje: -90 }, { dj: '45.0', je: -90 }],
    ['whose net amount and tax would both round upward', { je: '0.65', se: '0.03', sl: '0.04' }, { je: '0.62' }],
  ])('a line %s', (_, given, sent) => {
    const [net] = netLines([line(given)], '007')
    expect(net).toMatchObject(sent)
    expect(net).not.toHaveProperty('fsje')
  })
})

const plain = { ...tea, fphxz: '0', dj: '88.4955752212', spsl: '1', je: '88.50', se: '11.50' }
/**
 * Together the two lines make 100 - 10 = 90 net and 13.00 - 1.30 = 11.70 tax, so 101.70. An empty
 * quantity empties the price too.
 */
const pair = (spsl: string) => [
  { ...tea, fphxz: '2', dj: spsl && '50', spsl, je: '100.00', se: '13.00' },
  { ...tea, fphxz: '1', dj: '', spsl: '', je: '-10.00', se: '-1.30' },
]
const roll = { ...tea, fphxz: 0, hsdj: '5.000', hsje: '10.00', se: '0.29', spsl: '2' }
const rollPair = [
  { ...roll, fphxz: 2, spsl: '3' },
  { ...tea, fphxz: 1, hsdj: '', hsje: '-2', se: '-0.06' },
]

// A line and its discount shrink to one line: 101.70 over 2 pieces is 50.85, and the roll pair
// gives (10 - 2) / 3 = 2.667. On type 026 a quantity of '' or '0' counts as none, and the price
// goes with it.
test.each([
  ['026', [plain], { dj: '100.000000', spsl: '-1', je: '-100.00', se: -11.5 }],
  ['026', [{ ...plain, spsl: '0' }], { dj: '', spsl: '', je: -100 }],
  ['026', [{ ...plain, dj: '' }], { dj: '', je: -100 }],
  ['026', pair('2'), { dj: '50.850000', spsl: '-2', je: '-101.70', se: -11.7, fsdj: '45.0000000000', fsje: -90 }],
  ['026', pair(''), { dj: '', spsl: '', je: -101.7, fsdj: '', fsje: -90, spzk: '0' }],
  ['026', pair('0'), { dj: '', spsl: '', je: -101.7 }],
  ['025', [roll], { dj: '5.000', spsl: '-2', je: '-10.00', se: -0.29 }],
  ['025', [{ ...roll, spsl: '' }], { spsl: '', je: -10 }],
  ['025', [plain], { dj: '', spsl: '-1', je: -100, se: -11.5 }],
  ['025', rollPair, { dj: '2.667', spsl: '-3', je: '-8.00', se: -0.23 }],
])('a negative line of type %s, case %#', (fplxdm, stored, expected) => {
  const lines = negativeLines(stored, fplxdm)
  expect(lines).toMatchObject([{ fphxz: 0, ...expected }])
  expect('fsje' in lines[0]!).toBe(fplxdm !== '025')
})

test.each([
  ['026', pair('2'), { fphxz: 2, dj: '56.500000', je: '113.00', se: '13.00', zkelectgroodsobj: { je: '-11.30' } }],
  ['007', [{ ...plain, spsl: '', je: '50.00', se: '6.50' }], { dj: '', je: '56.50', se: '6.50' }],
  ['007', [{ ...plain, spsl: '0' }], { dj: '', spsl: '', je: '100.00' }],
  ['007', [{ ...plain, spmc: { __cdata: '茶叶' }, spbmjc: 'undefined' }], { spmc: '茶叶', spbmjc: '' }],
  ['025', [{ ...roll, hsdj: '' }], { dj: '', je: '10.00', se: '0.29' }],
  ['025', [{ ...rollPair[0], hsdj: '' }, rollPair[1]!], { dj: '0.00', zkelectgroodsobj: { je: '-2.00' } }],
  ['025', [plain], { dj: '100.000', je: '100.00', se: '11.50' }],
])('a copied line of type %s, case %#', (fplxdm, stored, expected) => {
  expect(copiedLines(stored, fplxdm)).toMatchObject([expected])
})

test('the lines of a red-letter sheet stay net', () => {
  expect(sheetLines([...pair('1'), ...pair(''), plain])).toMatchObject([
    { fphxz: 0, dj: '90.000000', spsl: '-1', je: '-90.00', se: -11.7, spzk: '0' },
    { spsl: '', je: -90, se: -11.7 },
    { dj: '88.4955752212', spsl: '-1', je: '-88.50', se: '-11.50' },
  ])
})

test('a ticket cuts names into five characters, and only the first row has figures', () => {
  // Eleven characters take three rows of 5, 5 and 1. The discount comes after them as a row of its
  // own, with an amount but neither price nor quantity.
  const rows = ticketRows([{ ...plain, spmc: '一二三四五六七八九十末' }, pair('2')[1]!]).map(grossTicketRow)
  expect(rows.map(({ spmc, dj, spsl, je }) => [spmc, dj, spsl, je])).toEqual([
    ['一二三四五', '100.000000', '1', '100.00'],
    ['六七八九十', '', '', ''],
    ['末', '', '', ''],
    ['龙井茶', '', '', '-11.30'],
  ])
})

test('a record shows its lines with tax', () => {
  expect(shownLine(plain, '026')).toEqual({ spmcShow: '*茶*龙井茶', djShow: '100.000000', jeShow: '100.00' })
  // Without a quantity the stored price is shown as it is, not turned into one with tax.
  expect(shownLine({ ...plain, spsl: '' }, '026').djShow).toBe(plain.dj)
  expect(shownLine(roll, '025')).toMatchObject({ djShow: '5.000', jeShow: '10.00' })
  expect(shownHeldLine(plain, '026')).toMatchObject({ djShow: '100.000', jeShow: 100 })
})

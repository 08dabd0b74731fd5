/*
 * Checks as plain function calls, without a screen, which actions an invoice is offered and how
 * its goods lines are read. The buttons helper builds a small record, runs initButtons and joins
 * short names with blanks, so a comparison covers the order of the buttons as well as their
 * presence. Two tables give the expected text by type, status and special fields. canBeReversed is
 * then compared with the same helper, which ties both rules together, and the last tests feed the
 * line readers good and broken input.
 */
import { expect, test } from 'vitest'
import { initButtons, type ButtonName, type ButtonContext } from '@/invoice/records/detail/initButtons'
import { canBeReversed, linesOf, lineNames, readLines } from '@/invoice/stored/invoiceRecord'
import type { InvoiceRecord } from '@/services/replies/invoices'

/**
 * Keyed by ButtonName, so a name added to that union fails type checking until it has a short form
 * here.
 */
const SHORT: Record<ButtonName, string> = {
  PCPrint: 'pc',
  printSimkeyInvoiceData: 'ticket',
  printCodeInvoice: 'qr',
  reprintInvoice: 'print',
  cancellationInvoice: 'void',
  negativeInvoice: 'minus',
  reInvoice: 'again',
  copyInvoice: 'copy',
  editInvoice: 'edit',
  continueInvoice: 'continue',
}

/**
 * The overrides go into both arguments, so one object can set record fields such as je and context
 * flags such as isNBGXUser.
 */
const buttons = (fplxdm: string, status: string | number, more: Partial<InvoiceRecord & ButtonContext> = {}) =>
  initButtons(
    { fpqqlsh: '1', fplxdm, status, je: '113.00', syfpje: '113.00', ...more },
    { isNBGXUser: false, isVaziPlat: false, ...more },
  )
    .map((name) => SHORT[name])
    .join(' ')

// The four results belong to the types 007 and 025, 026, 004, and 028. With status 0, 026 lacks
// print and void, 004 lacks minus, and 028 keeps copy alone.
test.each([
  ['0 2 4 9 101 301', 'print void minus copy', 'minus copy', 'print void copy', 'copy'],
  ['1', 'again copy', 'again copy', 'again copy', 'again copy'],
  ['3 5', 'copy', 'copy', 'copy', 'copy'],
  ['6', 'qr print void copy', 'qr copy', 'qr print void copy', 'qr copy'],
  ['7', 'print void minus copy', 'minus copy', 'print void minus copy', 'minus copy'],
  ['8 200 202', 'print void copy', 'copy', 'print void copy', 'copy'],
  ['100', '', '', '', ''],
  ['102', 'print edit', 'edit', 'print edit', 'edit'],
  ['201', 'print void copy continue', 'copy continue', 'print void copy continue', 'copy continue'],
])('the buttons of an ordinary invoice with status %s', (statuses, paper, electronic, special, electronicSpecial) => {
  // A status may be text or a number: '3 5' runs as '3', '5', 3 and 5 with equal results.
  for (const status of [...statuses.split(' '), ...statuses.split(' ').map(Number)])
    expect(['007', '025', '026', '004', '028'].map((type) => buttons(type, status))).toEqual([
      paper,
      paper,
      electronic,
      special,
      electronicSpecial,
    ])
})

// An empty or zero syfpje removes minus while null and undefined leave it, so a missing amount
// must not be turned into 0. Status 7 offers minus even with a syfpje of 0 and a negative je.
test.each<[string, string, Partial<InvoiceRecord & ButtonContext>, string]>([
  ['007', '0', { je: '-1' }, 'print void'],
  ['004', '0', { je: '-1', isNBGXUser: true, xxdbh: '33' }, 'print void'],
  ['004', '1', { je: '-1' }, ''],
  ['004', '2', { isNBGXUser: true }, 'print void minus copy'],
  ['004', '4', { xxdbh: '33' }, 'print void minus copy'],
  ['004', '2', { xxdbh: '33' }, 'print void copy'],
  ['026', '0', { syfpje: '0.00' }, 'copy'],
  ['026', '0', { syfpje: '' }, 'copy'],
  ['026', '0', { syfpje: null }, 'minus copy'],
  ['026', '0', { syfpje: undefined }, 'minus copy'],
  ['026', '7', { syfpje: '0', je: '-1' }, 'minus'],
  ['007', '101', { is_apply: '1' }, 'copy edit'],
  ['028', '0', { is_apply: 1 }, 'void copy'],
  ['007', '1', { is_apply: '1' }, 'copy'],
  ['026', '1', { is_apply: '1' }, 'again copy'],
  ['007', '2', { is_apply: '2' }, 'pc void minus copy'],
  ['028', '0', { is_apply: '2', isVaziPlat: true }, 'print copy'],
  ['026', '0', { is_apply: '2', je: '-1' }, 'pc'],
  ['007', '0', { is_apply: '4' }, 'void minus copy'],
  ['026', '0', { id: 'SIMKY' }, 'ticket minus'],
  ['007', '0', { id: 'TIANJ' }, 'minus copy'],
  ['026', '0', { id: 'FIX', sblx: 0 }, 'print minus copy'],
  ['007', '0', { id: 'FIX12', sblx: '1' }, 'pc void minus copy'],
  ['007', '5', { id: 'FIX', sblx: '0' }, 'copy'],
  ['007', '5', { id: 'FIX', sblx: '1' }, 'copy'],
  ['007', '0', { id: 'FIX', sblx: '' }, 'print void minus copy'],
  ['007', '100', { id: 'FIX', sblx: '1' }, ''],
])('type %s with status %s and %j offers "%s"', (fplxdm, status, more, offered) => {
  expect(buttons(fplxdm, status, more)).toBe(offered)
})

test('an invoice can be reversed in the statuses in which the detail offers it', () => {
  // The status is passed to expect as its message, so a failure inside the loops names it.
  for (const status of '0 1 2 3 4 5 6 7 8 9 100 101 102 200 201 202'.split(' '))
    for (const is_apply of ['', '1'])
      expect(canBeReversed({ fpqqlsh: '1', fplxdm: '026', je: '1', status, is_apply }), status).toBe(
        buttons('026', status, { is_apply }).includes('minus'),
      )
})

// Status 7 ignores syfpje, but one entry in fsfp_ids is enough to block it.
test.each<[string, Partial<InvoiceRecord>, boolean]>([
  ['0', { syfpje: '0.01' }, true],
  ['0', { syfpje: null }, true],
  ['0', { syfpje: '' }, false],
  ['0', { syfpje: -0.1 }, false],
  ['0', { je: '-1' }, false],
  ['7', { syfpje: '0', fsfp_ids: [] }, true],
  ['7', { syfpje: '0', fsfp_ids: ['2'] }, false],
])('status %s with %j can be reversed: %s', (status, more, expected) => {
  expect(canBeReversed({ fpqqlsh: '1', fplxdm: '026', je: '1', status, ...more })).toBe(expected)
})

test('goods lines are read in every form, as copies', () => {
  const line = { spmc: '茶' }
  for (const groups of [JSON.stringify([line]), JSON.stringify(line), [line], line]) {
    expect(linesOf({ groups })).toEqual([line])
    // Matters for the last two forms, where the caller's own object goes in: changing a returned
    // line must not change the record.
    expect(linesOf({ groups })[0]).not.toBe(line)
  }
  // An empty list means that there are no lines, undefined that they can't be read. '"text"'
  // parses as JSON but holds no line.
  expect([null, undefined, '', '{', '"text"'].map((groups) => readLines({ groups }))).toEqual([
    [],
    [],
    [],
    undefined,
    undefined,
  ])
})

test('only the names of a repaired invoice are split', () => {
  // The id only has to begin with FIX. The part between the asterisks becomes spbmjc, and a
  // numeric id must not break the check.
  expect(lineNames({ id: 'FIX1' }, { spmc: '*茶*龙井' })).toEqual({ spbmjc: '茶', spmc: '龙井' })
  expect(lineNames({ id: 'FIX' }, { spmc: '龙井', spbmjc: '茶' })).toEqual({ spbmjc: '', spmc: '龙井' })
  expect(lineNames({ id: 7 }, { spmc: { __cdata: '3*4*5' } })).toEqual({ spbmjc: '', spmc: '3*4*5' })
})

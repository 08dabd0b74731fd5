/*
 * Checks how goods become a line of the form, how that line is edited, and what is refused before
 * issuing. Default or picked goods give a line with price, quantity and tax. The editor takes an
 * edit from such a line with editOf, changes it field by field with applyFieldChange and builds a
 * new line from it with editedLine. The last tables check contacts, lines and issuer names, where
 * undefined means that there is no problem.
 */
import { describe, expect, test } from 'vitest'
import type { GoodsRecord } from '@/invoice/config/goods/goods'
import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import { totals } from '@/invoice/form/lineMath'
import { isContact, issuersProblem, linesProblem } from '@/invoice/issue/entry/checks'
import { defaultLine, merchantDefaults, pickedLine, storeDefaults } from '@/invoice/issue/entry/goods/goodsLines'
import { acceptedText, applyFieldChange, editedLine, editOf, type LineEdit } from '@/invoice/issue/entry/lines/lineEdit'

const goods = (more: Partial<GoodsRecord> = {}) =>
  ({ spbm: '1', zxbm: '01', spmc: '茶', dj: '10', sl: '0.13', hsbz: 'Y', jldw: '盒', ...more }) as GoodsRecord

// The quantity is rounded up until it covers the amount, and a discount takes off the rest: for
// 100 at a price of 30, 4 pieces make 120 and the discount is 20, or 16.666667 %. Tax is rounded
// on each part, 13.81 - 2.30 = 11.51, although 100 alone would give 11.50. 2.1 / 0.3 is slightly
// above 7 in floating point and must still give 7 pieces, not 8. 1.115 must become 1.12, although
// its double lies just below the half cent.
test.each([
  ['007', '100', { dj: '30' }, { spsl: 4, spzk: '16.666667', je: '120.00', se: '13.81' }, ['100.00', '11.51']],
  ['026', '25', {}, { spsl: 3, fphxz: 2, zkelectgroodsobj: { je: -5, se: '-0.58' } }, ['25.00', '2.87']],
  ['026', '100', { dj: '25' }, { spsl: 4, fphxz: 0 }, ['100.00', '11.50']],
  ['026', '100', { dj: '' }, { dj: '100', spsl: 1, fphxz: 0 }, ['100.00', '11.50']],
  ['026', '2.1', { dj: '0.3' }, { spsl: 7, fphxz: 0 }, ['2.10', '0.24']],
  ['026', '', { hsbz: 'N' }, { dj: '11.300000', hsbz: 'Y' }, ['11.30', '1.30']],
  ['025', '', { hsbz: 'N' }, { dj: '11.300' }, ['11.30', '1.30']],
  ['026', '', { dj: '1.115', sl: '0' }, { je: '1.12' }, ['1.12', '0.00']],
])('default goods on type %s for the amount "%s", case %#', (fplxdm, kpje, more, expected, total) => {
  const line = defaultLine(goods(more), fplxdm, kpje)
  expect(line).toMatchObject(expected)
  expect(Object.values(totals([line]))).toEqual(total)
})

// The goods at 1 and 2 are marked as default by mrz. A store names its goods by spbm and zxbm
// joined, so '13' finds number 3 even though it is not marked. Where the store names nothing, or
// goods that are not in the list, a marked one is taken instead.
test("a store's default goods come before the merchant's", () => {
  const list = ['0', '1', '1', '0'].map((mrz, at) => goods({ mrz, zxbm: `${at}` }))
  const chosen = (found: GoodsRecord[]) => found.map(({ zxbm }) => zxbm).join()
  expect(chosen(merchantDefaults(list))).toBe('1,2')
  expect(chosen(merchantDefaults(list.slice(0, 1)))).toBe('0')
  expect(['13', undefined, 'gone'].map((bm) => chosen(storeDefaults(list, bm)))).toEqual(['3', '1', '2'])
})

// Picked goods start with one piece, or -1 on a negative invoice. A price without tax gets it
// added, 100 * 1.06 = 106.00, and is rounded to cents.
test.each([
  [{ dj: '100', sl: '0.06', hsbz: 'N' }, false, { dj: '106.00', hsbz: 'Y', spsl: 1, je: '106.00', se: '6.00' }],
  [{ dj: '1.239' }, false, { dj: '1.24', je: '1.24' }],
  [{ dj: '' }, false, { dj: '0.00', je: '0.00' }],
  [{ dj: '113' }, true, { spsl: '-1', je: '-113.00', se: '-13.00' }],
])('picked goods %o', (more, isNegative, expected) => {
  expect(pickedLine(goods(more), isNegative)).toMatchObject(expected)
})

describe('the line editor', () => {
  type Typed = Partial<Record<Parameters<typeof applyFieldChange>[1], string>>
  function edited(typed: Typed[], { fplxdm = '026', kplx = '0' }: Partial<InvoiceForm> = {}) {
    // fsdj and fsje are planted here so that the check below can tell whether the editor drops
    // them.
    const line = { ...pickedLine(goods(), kplx === '1'), fsdj: '1', fsje: -1 }
    let edit = editOf(line)
    // The fields are applied in the order they are written, as each change may recompute the
    // others.
    for (const [field, text] of typed.flatMap(Object.entries))
      edit = applyFieldChange(edit, field as 'dj', text, fplxdm)
    return editedLine(line, edit, { fplxdm, kplx })
  }

  // Price, quantity and amount follow each other: 10 / 3 gives the price 3.333333, or 3.333 on
  // type 025, and an emptied amount is computed again as 10 * 2 = 20.00. With kplx '1' the
  // discount is worked into the line instead of being held beside it: 2 pieces at 10 less 10 %
  // become -2 at 9.000000, so -18.00.
  test.each<[Typed[], Partial<InvoiceForm>, object]>([
    [
      [{ dj: '50', spsl: '2', spzk: '10' }],
      {},
      { je: '100.00', se: '11.50', zkelectgroodsobj: { je: -10, se: '-1.15' } },
    ],
    [[{ dj: '11.15', spzk: '10' }], {}, { je: '11.15', zkelectgroodsobj: { je: -1.12, se: '-0.13' } }],
    [[{ spsl: '', dj: '12.5' }], {}, { spsl: '1', je: '12.50', se: '1.44', fphxz: 0, dw: '盒' }],
    [[{ spsl: '3', je: '10' }], {}, { dj: '3.333333', je: '10.00' }],
    [[{ spsl: '3', je: '10' }], { fplxdm: '025' }, { dj: '3.333', je: '10.00' }],
    [[{ dj: '', spsl: '', je: '56.5' }], {}, { dj: '', spsl: '', je: '56.50', se: '6.50' }],
    [[{ je: '106', sl: '0.06' }], {}, { je: '106.00', se: '6.00' }],
    [[{ spsl: '.5' }], {}, { spsl: '0.5', je: '5.00' }],
    // The rounded price gives another amount, which tax and discount follow.
    [
      [{ spsl: '3000', je: '100', spzk: '50' }],
      { fplxdm: '025' },
      { dj: '0.033', je: '99.00', se: '11.39', zkelectgroodsobj: { je: -49.5 } },
    ],
    [[{ spsl: '2' }, { je: '' }], {}, { je: '20.00', se: '2.30' }],
    [
      [{ spsl: '2', spzk: '10' }],
      { kplx: '1' },
      { dj: '9.000000', spsl: '-2', je: '-18.00', se: '-2.07', spzk: 0, fphxz: 0 },
    ],
    [[{ dj: '', spsl: '', je: '100', spzk: '10' }], { kplx: '1' }, { dj: '', spsl: '', je: -90, se: '-10.35' }],
    [[{ spsl: '0' }], { kplx: '1' }, { spsl: '', je: '0.00' }],
  ])('%j on %j', (typed, form, expected) => {
    const line = edited(typed, form)!
    expect(line).toMatchObject(expected)
    expect(Object.keys(line).filter((field) => /^(fs|jldw)/.test(field))).toEqual([])
    // The key itself has to be missing when there is no discount, not merely undefined.
    expect('zkelectgroodsobj' in line).toBe('zkelectgroodsobj' in expected)
  })

  test('takes price and quantity both or neither', () => {
    expect(edited([{ dj: '' }])).toBeUndefined()
    expect(edited([{ spsl: '' }])).toBeUndefined()
  })

  // A percentage above 100 is refused and the whole part of the former text stays, 15 of '15.5'; a
  // former '0' leaves the field empty. A minus sign is dropped. The quantity of 14 digits loses
  // its last one, while 33.333333333333 passes as it is.
  test.each([
    ['spzk', '15.5', '155', '15'],
    ['spzk', '100.', '100.5', '100'],
    ['spzk', '0', '150', ''],
    ['spzk', '10', '100', '100'],
    ['dj', '', '-5', '5'],
    ['spsl', '', '12345678901234', '1234567890123'],
    ['spsl', '33.333333333333', '33.333333333333', '33.333333333333'],
  ] as const)('%s: from "%s", "%s" becomes "%s"', (field, before, typed, after) => {
    expect(acceptedText({ [field]: before } as LineEdit, field, typed)).toBe(after)
  })
})

// A mobile number counts only while SMS is open, a mail address also without it. The last address
// passes because it ends in the printer domain. With no such domain set, a bare printer name must
// not pass.
test.each([
  ['13800000000', true, true],
  ['13800000000', false, false],
  ['12800000000', true, false],
  ['a@b.cn', false, true],
  ['a@bcd', false, true],
  ['first.last@mail.shop.com.cn', false, true],
  ['a@b', true, false],
  ['a b@c.cn', true, false],
  ['一号机+1@print.test', false, true],
])('the contact %s, with SMS %s', (contact, isSmsOpen, passes) => {
  expect(isContact(contact, { isSmsOpen, printerDomain: 'print.test' })).toBe(passes)
  expect(isContact('一号机', { isSmsOpen, printerDomain: '' })).toBe(false)
})

// An ordinary line may lack both price and quantity, but a quantity of 0 is refused. Refined oil
// needs one of two units and a quantity as well.
test.each([
  [{ je: '0.00' }, false, '单个商品金额不能为0'],
  [{ spsl: '0' }, false, '单个商品金额不能为0'],
  [{ dj: '', spsl: '' }, false, undefined],
  [{ dw: '' }, true, '商品单位必须为"升"或"吨"'],
  [{ dw: '升', dj: '', spsl: '' }, true, '商品数量不能为空或0'],
  [{ dw: '吨' }, true, undefined],
])('a line with %o, refined oil %s', (more, isOil, problem) => {
  expect(linesProblem([{ ...pickedLine(goods(), false), ...more }], isOil)).toBe(problem)
})

// The names have different limits: 10 characters still pass for kpr and 8 for fhr. Blanks alone
// count as no name.
test.each([
  [{ kpr: '名'.repeat(10), fhr: '名'.repeat(8) }, false, undefined],
  [{ kpr: '名'.repeat(11) }, false, '开票人过长'],
  [{ fhr: '名'.repeat(9) }, false, '复核人过长'],
  [{ skr: '名'.repeat(7) }, true, '收款人过长'],
  [{ kpr: '  ' }, false, '开票人不能为空'],
])('the issuer names %o, in Ningbo %s', (names, isNingbo, problem) => {
  expect(issuersProblem({ kpr: '陈晨', fhr: '', skr: '', ...names } as InvoiceForm, isNingbo)).toBe(problem)
})

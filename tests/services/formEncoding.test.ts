/*
 * Pins down the form body that `encodeForm` writes for nested, empty and unusual values.
 */
import { expect, test } from 'vitest'
import { encodeForm } from '@/services/backend/formEncoding'

// Plain items share `a[]`, while a list that holds objects numbers its items. Empty lists and
// objects vanish, but null stays as an empty value. Half a surrogate pair becomes U+FFFD.
test.each([
  [{ a: [1, 2] }, 'a%5B%5D=1&a%5B%5D=2'],
  [{ b: { c: 'x y' } }, 'b%5Bc%5D=x+y'],
  [{ d: null, u: undefined }, 'd=&u='],
  [{ s: [{ p: 1 }, null, [2]] }, 's%5B0%5D%5Bp%5D=1&s%5B1%5D=&s%5B2%5D%5B%5D=2'],
  [{ 'order[transDate]': 'desc' }, 'order%5BtransDate%5D=desc'],
  [{ e: [], r: {}, after: true }, 'after=true'],
  [{ n: 12.5, plus: '1+1', code: '007', sign: "!*'()~" }, "n=12.5&plus=1%2B1&code=007&sign=!*'()~"],
  [{ name: '茶&<b>', cut: '😀\uD83D' }, 'name=%E8%8C%B6%26%3Cb%3E&cut=%F0%9F%98%80%EF%BF%BD'],
])('%j travels as %s', (fields, encoded) => expect(encodeForm(fields)).toBe(encoded))

/*
 * Pins where the password rules for merchants and employees part: `a1` with 18 letters (20
 * characters) passes both, 21 characters fail for employees, and 31 fail for both.
 */
import { expect, test } from 'vitest'
import { checkEmployeePsw, checkPsw } from '@/ui/forms/patterns'

test.each([
  ['abc123', true, true],
  ['a1中文字符', true, false],
  ['abcdef', false, true],
  ['123456', false, true],
  ['______', false, true],
  ['abc-123', true, false],
  ['abc12', false, false],
  [`a1${'x'.repeat(18)}`, true, true],
  [`a1${'x'.repeat(19)}`, true, false],
  [`a1${'x'.repeat(29)}`, false, false],
  ['', false, false],
])('the password %j: merchant %s, employee %s', (password, merchant, employee) => {
  expect([checkPsw(password), checkEmployeePsw(password)]).toEqual([merchant, employee])
})

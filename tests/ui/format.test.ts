/*
 * Pins down how dates and amounts become text, by tables of inputs and expected results. The date
 * tests freeze the clock, because those functions measure from today.
 */
import { describe, expect, test, vi } from 'vitest'
import { parseFloat, PercentValue, toDecimal2, toDecimal3, toDecimal6 } from '@/ui/amounts'
import { formatDate_new, formDate, getMonthStartDate, getQuaterStartDate, getWeekStartDate } from '@/ui/dates'
import { split } from '@/ui/text'

/**
 * With a T and no zone, a date and time is read as local time.
 */
const at = (text: string) => new Date(text.replace(' ', 'T'))

// Calendar days decide, not the hours passed: at 09:07 on 5 March, 00:00 of the 4th is 33 hours
// ago and still 昨天, while 23:59 of the 3rd already shows its date.
test.each([
  ['2024-03-05 00:00', '今天 00:00'],
  ['2024-03-06 08:00', '今天 08:00'],
  ['2024-03-04 23:59', '昨天 23:59'],
  ['2024-03-04 00:00', '昨天 00:00'],
  ['2024-03-03 23:59', '03-03 23:59'],
  ['2023-12-31 07:05', '12-31 07:05'],
])('on 5 March, %s reads %s', (date, text) => {
  vi.useFakeTimers({ now: at('2024-03-05 09:07:03') })
  expect(formatDate_new(at(date))).toBe(text)
})

// Weeks begin on Monday: 2 June 2024 is a Sunday and so belongs to the week of 27 May, which lies
// in the month before.
test.each([
  ['2024-06-02', '2024-05-27', '2024-06-01', '2024-04-01'],
  ['2024-05-27', '2024-05-27', '2024-05-01', '2024-04-01'],
  ['2025-01-01', '2024-12-30', '2025-01-01', '2025-01-01'],
  ['2024-12-31', '2024-12-30', '2024-12-01', '2024-10-01'],
])('the week of %s begins on %s, its month on %s, its quarter on %s', (today, week, month, quarter) => {
  vi.useFakeTimers({ now: at(`${today} 23:30`) })
  expect([getWeekStartDate(), getMonthStartDate(), getQuaterStartDate()]).toEqual([week, month, quarter])
})

describe('layout filters', () => {
  // This parseFloat is the one from amounts and hides the global one: it gives an empty text where
  // the global gives NaN.
  const filters = { toDecimal2, toDecimal3, toDecimal6, PercentValue, parseFloat, split, formDate }

  // Halves go up, towards the greater number: 0.125 becomes 0.13, but -0.125 becomes -0.12. 1.005
  // gives 1.00 because its binary value lies just below the half, and -0.004 loses its minus sign.
  test.each([
    ['toDecimal2', 2, '2.00'],
    ['toDecimal2', ' 1.1 ', '1.10'],
    ['toDecimal2', 1.005, '1.00'],
    ['toDecimal2', '-0.125', '-0.12'],
    ['toDecimal2', 0.125, '0.13'],
    ['toDecimal2', -0.004, '0.00'],
    ['toDecimal2', '', ''],
    ['toDecimal2', undefined, ''],
    ['toDecimal2', '未知', ''],
    ['toDecimal3', 3, '3.000'],
    ['toDecimal6', 0.0000005, '0.000001'],
    ['PercentValue', 0.13, '13%'],
    ['PercentValue', '0.015', '1.5%'],
    ['PercentValue', 0.0001, '0.01%'],
    ['PercentValue', '-0.05', '-5%'],
    ['PercentValue', '5.', '500%'],
    ['PercentValue', 0, '0%'],
    ['PercentValue', '13%', 'undefined'],
    ['PercentValue', '', 'undefined'],
    ['PercentValue', null, 'undefined'],
    ['PercentValue', 0.0000001, 'undefined'],
    ['parseFloat', '12.5元', 12.5],
    ['parseFloat', '元', ''],
    ['parseFloat', undefined, ''],
    ['split', '91330200MA2DEMO01X~~002', '002'],
    ['split', '661811300101', '661811300101'],
    ['split', undefined, ''],
    ['formDate', '20240305', '2024-03-05'],
    ['formDate', 20240305, '2024-03-05'],
    ['formDate', '', '--'],
    ['formDate', undefined, ''],
  ] as const)('%s of %j is %j', (filter, value, result) =>
    expect((filters[filter] as (value: unknown) => unknown)(value)).toBe(result),
  )
})

import { readDay } from './format'
import { ask } from './popups'

interface Days {
  title?: string
  first?: Date
  last?: Date
}

/** Asks for a day, beginning at one given as yyyy-MM-dd or yyyyMMdd, else at today. Nothing when the user gives up. */
export function askDate(defaultText?: unknown, days: Days = {}): Promise<Date | undefined> {
  const { title = '选择日期', first = new Date(1900, 0, 1), last = new Date(2099, 11, 31) } = days
  const start = (typeof defaultText === 'string' && readDay(defaultText)) || new Date()
  return ask('date', '', { title }, { days: { start, first, last } })
}

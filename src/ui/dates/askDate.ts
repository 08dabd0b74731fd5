import { askWith } from '../popups'
import { readDay } from './index'

interface Days {
  title?: string
  first?: Date
  last?: Date
}

let isAsking = false

/**
 * Asks for a day, beginning at one given as yyyy-MM-dd or yyyyMMdd, else at today. Nothing when the user gives up, or
 * tapped twice and is being asked already.
 */
export async function askDate(defaultText?: unknown, days: Days = {}): Promise<Date | undefined> {
  if (isAsking) return undefined
  isAsking = true
  try {
    const { default: DatePopup } = await import('./DatePopup.vue')
    const start = (typeof defaultText === 'string' && readDay(defaultText)) || new Date()
    return await askWith<Date>(DatePopup, { start, ...days })
  } catch {
    return undefined
  } finally {
    isAsking = false
  }
}

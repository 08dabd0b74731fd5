import { defineAsyncComponent } from 'vue'
import { readDay } from './format'
import { askWith } from './popups'

const DatePopup = defineAsyncComponent(() => import('./DatePopup.vue'))

interface Days {
  title?: string
  first?: Date
  last?: Date
}

/** Asks for a day, beginning at one given as yyyy-MM-dd or yyyyMMdd, else at today. Nothing when the user gives up. */
export function askDate(defaultText?: unknown, days: Days = {}): Promise<Date | undefined> {
  const start = (typeof defaultText === 'string' && readDay(defaultText)) || new Date()
  return askWith<Date>(DatePopup, { start, ...days })
}

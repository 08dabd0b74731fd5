import { shallowRef } from 'vue'
import { formatDate } from '@/ui/dates'

/** The day on which the app was last opened or returned to. What shows "today" reloads when it changes. */
export const currentDay = shallowRef(formatDate(new Date()))
export const renewCurrentDay = () => void (currentDay.value = formatDate(new Date()))

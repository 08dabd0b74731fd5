import { formatDate, getMonthStartDate, getQuaterStartDate, getWeekStartDate } from '@/ui/dates'
import type { DateRange } from '@/ui/dates/dateRange'

/** Today, this week, this month or, for invoices, this quarter. */
export type Period = 0 | 1 | 2 | 6

const FIRST_DAY = { 1: getWeekStartDate, 2: getMonthStartDate, 6: getQuaterStartDate }

/** Every period ends today. What names no period counts as today. */
export function daysOf(period?: Period): DateRange {
  const today = formatDate(new Date())
  return { startDate: (period && FIRST_DAY[period]?.()) || today, endDate: today }
}

/** Whole days, as the list requests name them. */
export const boundsOf = ({ startDate, endDate }: DateRange) => ({
  createTime_start: `${startDate} 00:00:00`,
  createTime_end: `${endDate} 23:59:59`,
})

import { reactive } from 'vue'
import { hideDialog, showDialog } from '../dialogs'
import { showAlert } from '../popups'
import { askDate } from './askDate'
import { CALENDAR, formatDate } from './index'

/** Two days as yyyy-MM-dd. */
export interface DateRange {
  startDate: string
  endDate: string
}

const NOT_CHOSEN = { startDate: '请选择开始时间', endDate: '请选择结束时间', flag: '5' }

/**
 * What the date-range sheet shows, shared by every list that has one. `flag` is 0 or 1 for the day that was last being
 * chosen and "5" when there's no range; a list sets a value of its own once its range is in force.
 */
export const reportDatePicker = reactive<DateRange & { flag: string | number }>({ ...NOT_CHOSEN })
export const resetDateRange = () => void Object.assign(reportDatePicker, NOT_CHOSEN)

/** Opens the sheet. `apply` gets the range when the user is done with it; the sheet is closed by then. */
export const askDateRange = (apply: (range: DateRange) => void) => void showDialog('reportDatePickModal', { apply })

/** Asks for the first day (0) or the last (1), today at the latest. */
export async function openReportDatePicker(flag: 0 | 1): Promise<void> {
  reportDatePicker.flag = flag
  const which = flag ? 'endDate' : 'startDate'
  const day = await askDate(reportDatePicker[which], { first: CALENDAR.first, last: new Date() })
  if (day) reportDatePicker[which] = formatDate(day)
}

/** A range that doesn't hold leaves the sheet open. */
export function finishReportDatePick(apply: (range: DateRange) => void): void {
  const { startDate, endDate } = reportDatePicker
  const missing = (['startDate', 'endDate'] as const).find((name) =>
    ['', NOT_CHOSEN[name]].includes(reportDatePicker[name]),
  )
  if (missing) return void showAlert(NOT_CHOSEN[missing])
  if (startDate > endDate) return void showAlert('开始时间不能大于结束时间')
  hideDialog('reportDatePickModal')
  apply({ startDate, endDate })
}

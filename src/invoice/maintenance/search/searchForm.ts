/*
 * Builds the reactive form with which a screen picks an invoice type and its days. The number of
 * labels decides the checks: one label asks for a day, two for a range. Screens call `passes`
 * before a request and then read `days` or `digits`.
 */
import { reactive } from 'vue'
import { invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { CALENDAR, formatDate } from '@/ui/dates'
import { askDate } from '@/ui/dates/askDate'
import { onEnter } from '@/ui/navigation'
import { showSearchAlert } from './alerts'

export const NO_TYPE = '请选择发票类型'
export const SEARCHING = '正在查询,请稍后...'
export const ISSUE_DAYS = ['开票起始日期', '开票终止日期']

interface Day {
  label: string
  /** yyyy-MM-dd, or empty. */
  value: string
}

function problemOf(fplxdm: string, [first, last]: Day[]): string | undefined {
  if (!fplxdm) return NO_TYPE
  if (!last) return first!.value ? undefined : `请选择${first!.label}`
  if (!first!.value || !last.value) return '起始日期或终止日期不能为空'
  // Text comparison works because yyyy-MM-dd sorts by date: '2024-02-01' comes before
  // '2024-03-01'. Equal days pass.
  return last.value < first!.value ? '终止时间不能小于起始时间' : undefined
}

/** An invoice type of the stored device, with one day or with a first and a last. For `<SearchFields>`. */
export function searchForm(dayLabels: string[]) {
  const names = invoiceDictionary.fplxDic('B')
  const form = reactive({
    device: storedDevice(),
    fplxdm: '',
    days: dayLabels.map((label): Day => ({ label, value: '' })),

    // The first option has the empty value that `problemOf` refuses, so a form left on it can't
    // pass.
    get types() {
      const codes: string[] = form.device.fplxes ?? []
      return [{ text: NO_TYPE, value: '' }, ...codes.map((value) => ({ text: names[value] ?? '', value }))]
    },
    /** The days as yyyyMMdd. */
    get digits(): string[] {
      return form.days.map(({ value }) => value.replace(/-/g, ''))
    },

    chooseType: (fplxdm: string | number): void => void (form.fplxdm = String(fplxdm)),
    async chooseDay(day: Day): Promise<void> {
      const chosen = await askDate(undefined, CALENDAR)
      if (chosen) day.value = formatDate(chosen)
    },
    /** Tells the user what is missing or wrong. */
    passes(): boolean {
      const problem = problemOf(form.fplxdm, form.days)
      if (problem) showSearchAlert(problem)
      return !problem
    },
  })
  // The stored device may differ on a later entry. `types` follows it, while the chosen type and
  // days stay.
  onEnter(() => (form.device = storedDevice()))
  return form
}

export type SearchForm = ReturnType<typeof searchForm>

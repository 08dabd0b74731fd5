/*
 * Holds the form that picks a device, an invoice type, a status and two days, and opens the
 * application list once it is complete. The device and type live in `choice`, the rest in `form`,
 * and the two meet in `applicationInvoiceListView`.
 */
import { reactive } from 'vue'
import { CALENDAR, formatDate, getMonthStartDate } from '@/ui/dates'
import { askDate } from '@/ui/dates/askDate'
import { passes } from '@/ui/forms/formRules'
import { go, onEnter } from '@/ui/navigation'
import { STATUS_NAMES } from '../applicationStatus'
import { deviceChoice } from '../deviceChoice'
import { noChoice } from '../shared'
import { ALL_STATUSES } from './applyManage'

/** The days are yyyy-MM-dd. */
const emptyForm = () => ({ startTimeStr: '', endTimeStr: '', slzt: ALL_STATUSES })

export function onlineApplyManageCtrl() {
  const choice = deviceChoice({
    label: '申领发票设备',
    loading: '检验中...',
    scene: 'onlineApplyManageCtrl',
    type: { label: '开票类型', logTitle: '申领发票管理岫联平台设备详情查询失败' },
  })
  const form = reactive(emptyForm())
  // Each entry starts with empty days and all statuses again.
  onEnter(() => Object.assign(form, emptyForm()))

  /** Asks for the first day (0) or the last (1). */
  async function openDatePicker1(flag: 0 | 1): Promise<void> {
    // The first day is proposed as the start of the month; neither may lie after today.
    const day = await askDate(flag ? undefined : getMonthStartDate(), { first: CALENDAR.first, last: new Date() })
    if (day) form[flag ? 'endTimeStr' : 'startTimeStr'] = formatDate(day)
  }

  function applicationInvoiceListView(): void {
    const { kpsb, fplx } = choice
    const { slzt } = form
    // Without dashes '2024-03-05' becomes '20240305', the form the query needs; with equal
    // lengths, comparing the strings compares the days.
    const starttime = form.startTimeStr.replace(/-/g, '')
    const endtime = form.endTimeStr.replace(/-/g, '')
    const isComplete = passes(
      [kpsb, '请选择开票设备'],
      [fplx, '请选择开票类型'],
      [slzt, '请选择申领状态'],
      [starttime, '请选择开始时间'],
      [endtime, '请选择结束时间'],
      [starttime <= endtime, '开始时间不能大于结束时间'],
    )
    if (!isComplete) return
    void go('applicationInvoiceListView', {
      startDate_applyForData: starttime,
      endDate_applyForData: endtime,
      applyManage: { kpsb, fplx, slzt, starttime, endtime },
    })
  }

  const statuses = [
    noChoice(),
    { text: '所有', value: ALL_STATUSES },
    ...Array.from(STATUS_NAMES, ([value, text]) => ({ text, value })),
  ]
  return { choice, form, statuses, openDatePicker1, applicationInvoiceListView }
}

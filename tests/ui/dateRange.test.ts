/*
 * Walks once through the sheet that asks for a date range: refused choices, a valid one, the back
 * button and the reset. The steps build on each other, because the chosen dates stay in
 * reportDatePicker after the sheet has closed.
 */
import { expect, test, vi } from 'vitest'
import { appears, phone, seen, settled, startApp, tap } from '../world'

test('the date-range sheet stays until the range holds, and its owner gets it', async () => {
  await startApp()
  const { askDateRange, reportDatePicker, resetDateRange } = await import('@/ui/dates/dateRange')
  const { isDialogShown } = await import('@/ui/dialogs')
  const isShown = () => isDialogShown('reportDatePickModal')
  const apply = vi.fn()
  askDateRange(apply)
  await appears('取消 选择时间 完成 请选择开始时间 至 请选择结束时间')

  const today = new Date()
  const day = `${today.getFullYear()}-${String(today.getMonth() + 1).padStart(2, '0')}-${String(today.getDate()).padStart(2, '0')}`
  const refusals: [() => unknown, string][] = [
    [() => {}, '请选择开始时间'],
    [() => (reportDatePicker.startDate = '2999-01-01'), '请选择结束时间'],
    [() => (reportDatePicker.endDate = day), '开始时间不能大于结束时间'],
  ]
  // The choices add up: in the third round the start is 2999-01-01 and the end is today, so their
  // order is refused.
  for (const [choose, refusal] of refusals) {
    choose()
    await tap('完成')
    expect(seen()).toContain(`温馨提示 ${refusal} 确定`)
    await tap('确定')
    expect(isShown()).toBe(true)
  }

  // Confirming the picker turns the start into today. Start and end are then equal, which is a
  // range that holds.
  await tap('2999-01-01')
  await appears('选择日期')
  expect(reportDatePicker.flag).toBe(0)
  await tap('确定')
  await tap('完成')
  expect(apply.mock.calls).toEqual([[{ startDate: day, endDate: day }]])
  expect(isShown()).toBe(false)

  askDateRange(apply)
  await settled()
  phone.pressBack()
  expect(isShown()).toBe(false)
  expect(apply).toHaveBeenCalledTimes(1)
  expect(reportDatePicker).toMatchObject({ startDate: day, endDate: day })
  resetDateRange()
  expect(reportDatePicker).toEqual({ startDate: '请选择开始时间', endDate: '请选择结束时间', flag: '5' })
})

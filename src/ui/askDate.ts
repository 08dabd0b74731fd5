import { dayText } from '@/platform/dayText'
import { askText } from './popups'

const read = (text: string) => new Date(`${text.trim()}T00:00:00`)

/** Asks for a day, beginning at the given one or at today. Gives nothing when the user gives up. */
export async function askDate(defaultText = ''): Promise<Date | undefined> {
  const text = await askText(
    '',
    {
      value: defaultText || dayText(new Date()),
      check: (value) => (Number.isNaN(read(value).getTime()) ? '请输入日期，例如 2024-03-05' : undefined),
    },
    { title: '选择日期' },
  )
  return text === undefined ? undefined : read(text)
}

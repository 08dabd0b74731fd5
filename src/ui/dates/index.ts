export const DAY_MS = 86_400_000

/** The days that the pickers of searches offer. */
export const CALENDAR = { first: new Date(1974, 1, 1), last: new Date(2099, 6, 1) }

const two = (part: number) => String(part).padStart(2, '0')
const monthAndDay = (date: Date) => `${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** yyyy-MM-dd */
export const formatDate = (date: Date) => `${date.getFullYear()}-${monthAndDay(date)}`

/** yyyyMMdd */
export const compactDate = (date: Date) => formatDate(date).replace(/-/g, '')

/** HH:mm, or HH:mm:ss. */
const formatTime = (date: Date, withSeconds = false) =>
  [date.getHours(), date.getMinutes(), ...(withSeconds ? [date.getSeconds()] : [])].map(two).join(':')

/** yyyy-MM-dd HH:mm:ss */
export const formatDateTime = (date: Date) => `${formatDate(date)} ${formatTime(date, true)}`

/** yyyyMMdd with hyphens. */
export const formDate = (day: string | number | null | undefined) =>
  day === undefined || day === null ? '' : String(day).replace(/^(.{0,4})(.{0,2})(.{0,2}).*/, '$1-$2-$3')

/** The day that a text begins with, as yyyy-MM-dd or yyyyMMdd. */
export function readDay(text: string): Date | undefined {
  const [, year, month, day] = /^(\d{4})-?(\d\d)-?(\d\d)/.exec(text) ?? []
  return year ? new Date(Number(year), Number(month) - 1, Number(day)) : undefined
}

/** yyyy-MM-dd HH:mm:ss as local time, which browsers parse in ways of their own. */
export function readDateTime(text: string): Date | undefined {
  const parts = /^(\d+)-(\d+)-(\d+) (\d+):(\d+):(\d+)/.exec(text)
  if (!parts) return undefined
  const [year, month, day, hour, minute, second] = parts.slice(1).map(Number) as [number, ...number[]]
  return new Date(year, month! - 1, day, hour, minute, second)
}

/** For lists of messages: "今天 09:05", "昨天 23:59", "03-05 12:00". */
export function formatDate_new(date: Date): string {
  const midnight = new Date().setHours(0, 0, 0, 0)
  const day = date.getTime() >= midnight ? '今天' : date.getTime() >= midnight - DAY_MS ? '昨天' : monthAndDay(date)
  return `${day} ${formatTime(date)}`
}

/** This week's Monday. */
export function getWeekStartDate(): string {
  const today = new Date()
  today.setDate(today.getDate() - ((today.getDay() + 6) % 7))
  return formatDate(today)
}

/** The first day of this month. */
export const getMonthStartDate = () => `${formatDate(new Date()).slice(0, 8)}01`

/** The first day of this quarter. */
export function getQuaterStartDate(): string {
  const today = new Date()
  return formatDate(new Date(today.getFullYear(), today.getMonth() - (today.getMonth() % 3), 1))
}

const two = (part: number) => String(part).padStart(2, '0')
const monthAndDay = (date: Date) => `${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** yyyy-MM-dd. Its namesake in `CommonTools` goes without the hyphens. */
export const formatDate = (date: Date) => `${date.getFullYear()}-${monthAndDay(date)}`

/** HH:mm, or HH:mm:ss. */
export const formatTime = (date: Date, withSeconds = false) =>
  [date.getHours(), date.getMinutes(), ...(withSeconds ? [date.getSeconds()] : [])].map(two).join(':')

/** The day that a text begins with, as yyyy-MM-dd or yyyyMMdd. */
export function readDay(text: string): Date | undefined {
  const [, year, month, day] = /^(\d{4})-?(\d\d)-?(\d\d)/.exec(text) ?? []
  return year ? new Date(Number(year), Number(month) - 1, Number(day)) : undefined
}

/** For lists of messages: "今天 09:05", "昨天 23:59", "03-05 12:00". */
export function formatDate_new(date: Date): string {
  const midnight = new Date().setHours(0, 0, 0, 0)
  const day = date.getTime() >= midnight ? '今天' : date.getTime() >= midnight - 86_400_000 ? '昨天' : monthAndDay(date)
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

/** A value as replies have it, in whichever form. */
type Value = number | string | null | undefined

/** Rounds half upwards, also below zero. What isn't a number gives nothing. */
function toDecimal(value: Value, decimals: number): string {
  const number = Number.parseFloat(String(value))
  const unit = 10 ** decimals
  return Number.isFinite(number) ? (Math.round(number * unit) / unit).toFixed(decimals) : ''
}
export const toDecimal2 = (value: Value) => toDecimal(value, 2)
export const toDecimal3 = (value: Value) => toDecimal(value, 3)
export const toDecimal6 = (value: Value) => toDecimal(value, 6)

/** A rate as a percentage: 0.015 is "1.5%". What is no rate gives the text "undefined". */
export const PercentValue = (rate: Value) =>
  /^-?\d+(\.\d*)?$/.test(String(rate)) ? `${Math.round(Number(rate) * 10_000) / 100}%` : 'undefined'

/** The number that a text begins with, or nothing. */
export function parseFloat(text: Value): number | '' {
  const number = Number.parseFloat(String(text))
  return Number.isNaN(number) ? '' : number
}

/** What stands behind "~~": of a device's number the billing point, without which the whole number is shown. */
export const split = (text: Value) => String(text ?? '').replace(/^.*?~~/, '')

/** yyyyMMdd with hyphens. */
export const formDate = (day: Value) =>
  day === undefined || day === null ? '' : String(day).replace(/^(.{0,4})(.{0,2})(.{0,2}).*/, '$1-$2-$3')

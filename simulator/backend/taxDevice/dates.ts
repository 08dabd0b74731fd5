const two = (number: number) => String(number).padStart(2, '0')

/** "20261001" */
export const day = (date = new Date()) => `${date.getFullYear()}${two(date.getMonth() + 1)}${two(date.getDate())}`

/** A day of this month, or of one some months away; day 0 is the last of the month before. */
export const dayOf = (months: number, date: number) => {
  const today = new Date()
  return day(new Date(today.getFullYear(), today.getMonth() + months, date))
}

/** "20261001083000" */
export const moment = (date = new Date()) =>
  day(date) + two(date.getHours()) + two(date.getMinutes()) + two(date.getSeconds())

/** "2026-10-01 08:30:00" */
export const written = (date = new Date()) =>
  moment(date).replace(/^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)$/, '$1-$2-$3 $4:$5:$6')

export const minutesAgo = (minutes: number) => written(new Date(Date.now() - minutes * 60_000))

const two = (part: number) => String(part).padStart(2, '0')

/** yyyy-MM-dd. */
export const formatDate = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** The first day of this month. */
export function getMonthStartDate(): string {
  const today = new Date()
  return formatDate(new Date(today.getFullYear(), today.getMonth(), 1))
}

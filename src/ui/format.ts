const twoDigits = (value: number) => String(value).padStart(2, '0')

/** When a message came, as lists show it: today, yesterday, or the day. */
export function formatDate_new(date: Date): string {
  const time = `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
  const midnight = new Date().setHours(0, 0, 0, 0)
  if (date.getTime() >= midnight) return `今天 ${time}`
  if (date.getTime() >= midnight - 24 * 60 * 60 * 1000) return `昨天 ${time}`
  return `${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())} ${time}`
}

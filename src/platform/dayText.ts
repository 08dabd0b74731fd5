/** A day of the phone's clock as yyyy-MM-dd, or with another separator, such as none. */
export const dayText = (day: Date, separator = '-') =>
  [day.getFullYear(), day.getMonth() + 1, day.getDate()].map((part) => String(part).padStart(2, '0')).join(separator)

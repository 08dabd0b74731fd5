/** A value of a response as text. It may be a CDATA section; null and the empty record stand for the empty text. */
export function textOf(value: unknown): string {
  const { __cdata, __text } = (value ?? {}) as Record<string, unknown>
  const text = typeof value === 'object' ? (__cdata ?? __text) : value
  return typeof text === 'string' || typeof text === 'number' ? String(text) : ''
}

/** What stands behind "~~": of a device's number the billing point, without which the whole number is shown. */
export const split = (text: unknown) => textOf(text).replace(/^.*?~~/, '')

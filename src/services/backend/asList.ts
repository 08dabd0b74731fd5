/**
 * A list of a response, in whichever form it came: absent, blank, a list, a record with numbers as keys (PHP writes
 * filtered lists so), or one record (XML has no list of one).
 */
export function asList<T>(value: readonly T[] | null | undefined): T[]
export function asList<T = Record<string, any>>(value: unknown): T[]
export function asList(value: unknown): unknown[] {
  if (typeof value !== 'object' || !value) return value && String(value).trim() ? [value] : []
  const isList = Array.isArray(value) || Object.keys(value).every((key) => /^\d+$/.test(key))
  return isList ? Object.values(value).filter((element) => element !== null && element !== undefined) : [value]
}

/** Absent or the empty text; 0 and false are values. */
export const isEmpty = (value: unknown): value is '' | null | undefined => (value ?? '') === ''

/** An object that is neither null nor a list. */
export const isRecord = (value: unknown): value is Record<string, any> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

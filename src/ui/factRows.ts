import type { Fact } from './Facts.vue'
import { textOf } from './text'

/** A row of `<Facts>` that shows its label even without a value. */
export const fact = (label: string, value: unknown, missing = ''): Fact => ({ label, value: textOf(value), missing })

/** Such rows for values by their labels. */
export const factsOf = (values: Record<string, unknown>, missing = ''): Fact[] =>
  Object.entries(values).map(([label, value]) => fact(label, value, missing))

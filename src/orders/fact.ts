import type { Fact } from '@/ui/Facts.vue'
import { textOf } from '@/ui/text'

/** A row that shows its label even without a value. */
export const fact = (label: string, value: unknown, missing = ''): Fact => ({ label, value: textOf(value), missing })

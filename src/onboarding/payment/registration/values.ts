import type { Fields } from '@/services/backend/reply'
import { textOf } from '@/ui/text'
import type { SchemaOption } from './schema'

/** The current choice of a search picker: the form shows its name, the request takes its id. Empty for none. */
export type PickRecord = Partial<SchemaOption>

/** Compares a value of a model, number or text, with a code. */
export const equalsCode = (value: unknown, code: string) => textOf(value) === code

/** A saved value as text. Older registrations hold the text "null" for none. */
export const savedText = (value: unknown) => (value === 'null' ? '' : textOf(value))

/** A saved choice, whose name follows when its list arrives. */
export const savedPick = (id: unknown): PickRecord => (savedText(id) ? { id: savedText(id) } : {})

export const withOptionName = (pick: PickRecord, options: SchemaOption[]) =>
  options.find(({ id }) => id === pick.id) ?? pick

/** Clears the members that the model has. It gains none: all of them go out in a request. */
export function clearMembers(model: Fields, ids: readonly string[]): void {
  for (const id of ids) if (id in model) model[id] = null
}

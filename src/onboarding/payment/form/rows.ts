import type { LookupLevel } from '../registration/lookups'
import type { GateWayField, SchemaOption } from '../registration/schema'

/** One line of a form. */
export type Row = { id: string; label: string; required: boolean } & (
  | { control: 'text'; placeholder?: string; locked?: boolean }
  /** `empty` is the caption of the first choice, which stands for no value; `level` the lookup behind the options. */
  | { control: 'choice'; options: SchemaOption[]; empty?: string; level?: LookupLevel }
  /** Opens the search picker. */
  | { control: 'search' }
  | { control: 'date'; longTerm?: boolean }
)

export interface Group {
  title: string
  rows: Row[]
}

/** The display order of a form: its groups, each with its field ids. */
export type Layout = [title: string, ids: string[]][]

/** The fields by group. Those that the layout doesn't name follow in their own order. */
export function groupFields(layout: Layout, fields: GateWayField[]): [title: string, fields: GateWayField[]][] {
  const known = flatten(layout.map(([, ids]) => ids))
  const inOrder = (ids: string[]) => flatten(ids.map((id) => fields.filter((field) => field.id === id)))
  return [
    ...layout.map(([title, ids]): [string, GateWayField[]] => [title, inOrder(ids)]),
    ['其他信息', fields.filter(({ id }) => !known.includes(id))],
  ]
}

export const groupsOf = (layout: Layout, fields: GateWayField[], rowsOf: (field: GateWayField) => Row[]): Group[] =>
  groupFields(layout, fields)
    .map(([title, members]) => ({ title, rows: flatten(members.map(rowsOf)) }))
    .filter(({ rows }) => rows.length)

export const flatten = <T>(lists: T[][]) => ([] as T[]).concat(...lists)

/** The row of a field under its own title. */
export const titledRow = ({ id, title, required }: GateWayField) => ({ id, label: title, required })

export const withUnit = ({ title, unit }: GateWayField) => (unit ? `${title}(${unit})` : title)

export const choiceControl = (options: SchemaOption[], empty = '请选择') =>
  ({ control: 'choice', options, empty }) as const

export const lookupControl = (level: LookupLevel | undefined, empty?: string) => ({
  ...choiceControl(level?.options ?? [], empty),
  level,
})

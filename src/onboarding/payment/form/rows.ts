import type { Level } from '../registration/lookups'
import type { GateWayField, Option } from '../registration/schema'

/** One line of a form. */
export type Row = { id: string; label: string; required: boolean } & (
  | { control: 'text'; placeholder?: string; locked?: boolean }
  /** `empty` is the caption of the first choice, which stands for no value; `level` the lookup behind the options. */
  | { control: 'choice'; options: Option[]; empty?: string; level?: Level }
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
export function arrange(layout: Layout, fields: GateWayField[]): [title: string, fields: GateWayField[]][] {
  const known = concat(layout.map(([, ids]) => ids))
  const inOrder = (ids: string[]) => concat(ids.map((id) => fields.filter((field) => field.id === id)))
  return [
    ...layout.map(([title, ids]): [string, GateWayField[]] => [title, inOrder(ids)]),
    ['其他信息', fields.filter(({ id }) => !known.includes(id))],
  ]
}

export const groupsOf = (layout: Layout, fields: GateWayField[], rowsOf: (field: GateWayField) => Row[]): Group[] =>
  arrange(layout, fields)
    .map(([title, members]) => ({ title, rows: concat(members.map(rowsOf)) }))
    .filter(({ rows }) => rows.length)

export const concat = <T>(lists: T[][]) => ([] as T[]).concat(...lists)

/** The row of a field under its own title. */
export const titled = ({ id, title, required }: GateWayField) => ({ id, label: title, required })

export const withUnit = ({ title, unit }: GateWayField) => (unit ? `${title}(${unit})` : title)

export const choice = (options: Option[], empty = '请选择') => ({ control: 'choice', options, empty }) as const

export const lookedUp = (level: Level | undefined, empty?: string) => ({
  ...choice(level?.options ?? [], empty),
  level,
})

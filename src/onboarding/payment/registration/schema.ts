import { required } from '@/services/backend/reply'
import type { GateWayFieldSchema, SchemaPart } from '@/services/operations/payRegister'
import { textOf } from '@/ui/text'

export interface SchemaOption {
  id: string
  name: string
}

export interface GateWayField {
  /** The member of the model that it fills. */
  id: string
  title: string
  type: string
  required: boolean
  unit: string
  options: SchemaOption[]
}

export type FieldSet = Partial<Record<string, GateWayField>>
export type PartName = 'basic' | 'images' | keyof GateWayFieldSchema['settlementinfo']
export type Schema = Record<PartName, FieldSet>

/** The members of a record in a response; anything else has none. */
export const membersOf = <T>(record: Record<string, T> | null | undefined) =>
  Object.entries(typeof record === 'object' && record ? record : {})

export const fieldsOf = (set: FieldSet) => Object.values(set).filter((field): field is GateWayField => !!field)

const isWholeNumber = ({ id }: SchemaOption) => /^(0|[1-9]\d*)$/.test(id)

/** Whole numbers first, rising, then the others in their order. A record sorts only keys below 2³² that way itself. */
export function optionsOf(captions: Record<string, unknown> | undefined): SchemaOption[] {
  const options = membersOf(captions).map(([id, name]) => ({ id, name: textOf(name) }))
  return [
    ...options.filter(isWholeNumber).sort((a, b) => a.id.length - b.id.length || (a.id < b.id ? -1 : 1)),
    ...options.filter((option) => !isWholeNumber(option)),
  ]
}

function readPart(part: SchemaPart | undefined): FieldSet {
  const fields: FieldSet = {}
  for (const [id, field] of membersOf(part))
    if (field)
      fields[id] = {
        id,
        title: textOf(field.title),
        type: textOf(field.type),
        required: String(field.required) === 'true',
        unit: textOf(field.unit),
        options: optionsOf(field.dataOption),
      }
  return fields
}

/** Throws without the part that a step is drawn from. */
export function readSchema({ basic, images, settlementinfo }: Partial<GateWayFieldSchema>, needed: PartName): Schema {
  const parts = { ...settlementinfo, basic, images }
  required(typeof parts[needed] === 'object' && parts[needed])
  return {
    basic: readPart(basic),
    images: readPart(images),
    wx: readPart(parts.wx),
    zfb: readPart(parts.zfb),
    yl_credit: readPart(parts.yl_credit),
    yl_debit: readPart(parts.yl_debit),
  }
}

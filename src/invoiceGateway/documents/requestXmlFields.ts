import type { OptionalFields, FieldName } from '@/services/backend/reply'
import { textOf } from '@/ui/text'
import { writeXml, type XmlElement } from './xml'

/** Takes the listed fields in their order, with defaults for missing ones. CDATA values from a response become text. */
export function pickFields<List extends string>(
  names: List,
  given: OptionalFields<List>,
  usual: OptionalFields<List> = {},
): XmlElement {
  const fields: XmlElement = {}
  for (const name of names.split(' ') as FieldName<List>[]) {
    const value = given[name] ?? usual[name]
    fields[name] = typeof value === 'object' ? textOf(value) : value
  }
  return fields
}

export const writeDocument = (id: string, body: XmlElement) => writeXml({ business: { _id: id, body } })

/** The builder of a document that holds nothing but the listed fields. */
export const documentBuilder =
  <List extends string>(id: string, names: List, usual?: OptionalFields<List>) =>
  (given: OptionalFields<List>) =>
    writeDocument(id, { input: pickFields(names, given, usual) })

/** For receivers that expect each field, and each tag around the fields, on a line of its own. */
export const withLineBreaks =
  <Fields>(build: (given: Fields) => string) =>
  (given: Fields) =>
    build(given).replace(/(<(\w+)><\/\2>|>)(?=<)/g, '$1\n')

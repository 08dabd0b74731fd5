import type { Given, Name } from '@/services/backend/reply'
import { textOf } from '@/ui/text'
import { writeXml, type Element } from './xml'

/**
 * Takes the listed fields in their order, with the usual value where the caller gives nothing. A name may come as an
 * answer held it.
 */
export function pick<List extends string>(names: List, given: Given<List>, usual: Given<List> = {}): Element {
  const fields: Element = {}
  for (const name of names.split(' ') as Name<List>[]) {
    const value = given[name] ?? usual[name]
    fields[name] = typeof value === 'object' ? textOf(value) : value
  }
  return fields
}

export const write = (id: string, body: Element) => writeXml({ business: { _id: id, body } })

/** The builder of a document that holds nothing but the listed fields. */
export const fields =
  <List extends string>(id: string, names: List, usual?: Given<List>) =>
  (given: Given<List>) =>
    write(id, { input: pick(names, given, usual) })

/** For receivers that expect each field, and each tag around the fields, on a line of its own. */
export const inLines =
  <Fields>(build: (given: Fields) => string) =>
  (given: Fields) =>
    build(given).replace(/(<(\w+)><\/\2>|>)(?=<)/g, '$1\n')

import { SaxesParser } from 'saxes'

const isOwn = (record: object, name: string) => Object.prototype.hasOwnProperty.call(record, name)

/**
 * Reads an answer into records: an element is a field of its parent, an attribute a field with an underscore before
 * its name, a repeated element a list. Text stays text, a CDATA section becomes `{ __cdata }`. Throws on what isn't XML.
 */
export function readXml(text: string): Record<string, any> {
  // The open elements from the root inwards. One that holds only text never gets a record.
  const open: (Record<string, any> | undefined)[] = [{}]
  let depth = 0
  let content = ''
  let inSection = false
  let isLeaf = false

  const parser = new SaxesParser({ position: false })
  parser.on('opentagstart', () => {
    open[++depth] = undefined
    content = ''
    inSection = false
    isLeaf = true
  })
  parser.on('attribute', ({ name, value }) => {
    const record = (open[depth] ??= {})
    record[`_${name}`] = value
  })
  parser.on('text', (part) => {
    content += part
  })
  parser.on('cdata', (part) => {
    content = inSection ? content + part : content.trim() + part
    inSection = true
  })
  parser.on('closetag', ({ name }) => {
    const record = open[depth--]
    let value: unknown = record ?? content
    if (isLeaf && inSection) value = { ...record, __cdata: content }
    else if (isLeaf && record && content) record.__text = content
    isLeaf = false

    const parent = (open[depth] ??= {})
    const before = parent[name]
    if (before === undefined) parent[name] = value
    else if (!isOwn(parent, name)) name !== '__proto__' && (parent[name] = value)
    else if (Array.isArray(before)) before.push(value)
    else parent[name] = [before, value]
  })
  parser.write(text).close()
  return open[0]!
}

/** What repeats in an answer, as a list: it may be absent, empty, one record or several. */
export function asList<T = Record<string, any>>(value: unknown): T[] {
  if (Array.isArray(value)) return value
  const isEmpty = value === undefined || value === null || (typeof value === 'string' && !value.trim())
  return isEmpty ? [] : [value as T]
}

/** The text of a value that may have come as plain text or as a CDATA section. */
export function textOf(value: unknown): string {
  const text = typeof value === 'object' && value ? ((value as any).__cdata ?? (value as any).__text) : value
  return typeof text === 'string' || typeof text === 'number' ? String(text) : ''
}

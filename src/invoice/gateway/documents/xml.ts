import { SaxesParser } from 'saxes'

/** An element's attributes, children and text. */
export type Element = Record<string, any>

/**
 * Reads an answer into records: an element is a field of its parent, an attribute a field with an underscore before
 * its name, a repeated element a list. Text stays text, a CDATA section becomes `{ __cdata }`. Throws on what isn't XML.
 */
export function readXml(text: string): Element {
  const root: Element = {}
  // Each name as it was first met: the engine finds a field much sooner by a text that it knows already.
  const names = new Map<string, string>()
  // From the root to the element being read. An element gets its record with its first attribute or child.
  const open: (Element | undefined)[] = [root]
  let depth = 0
  let content = ''
  let isSection = false
  let isLeaf = false

  const parser = new SaxesParser({ position: false })
  parser.on('opentagstart', () => {
    open[++depth] = undefined
    content = ''
    isSection = false
    isLeaf = true
  })
  parser.on('attribute', ({ name, value }) => {
    const record = (open[depth] ??= {})
    record[`_${name}`] = value
  })
  // Blanks beside a section, and all text behind an element, only lay the answer out.
  parser.on('text', (part) => {
    if (isLeaf && (!isSection || part.trim())) content += part
  })
  parser.on('cdata', (part) => {
    content = (isSection || content.trim() ? content : '') + part
    isSection = true
  })
  parser.on('closetag', (tag) => {
    let name = names.get(tag.name)
    if (name === undefined) names.set((name = tag.name), name)
    let value: Element | string = open[depth--] ?? content
    if (isLeaf && isSection) value = typeof value === 'string' ? { __cdata: content } : { ...value, __cdata: content }
    else if (isLeaf && typeof value !== 'string' && content) value.__text = content
    isLeaf = false
    if (name === '__proto__') return

    const parent = (open[depth] ??= {})
    const before = parent[name]
    if (before === undefined || !Object.prototype.hasOwnProperty.call(parent, name)) parent[name] = value
    else if (Array.isArray(before)) before.push(value)
    else parent[name] = [before, value]
  })
  parser.write(text).close()
  return root
}

/** What repeats in an answer, as a list: it may be absent, empty, one record or several. */
export function asList<T = Record<string, any>>(value: unknown): T[] {
  if (Array.isArray(value)) return value
  const isEmpty = value === undefined || value === null || (typeof value === 'string' && !value.trim())
  return isEmpty ? [] : [value as T]
}

/** The text of a value that may have come as plain text or as a CDATA section. */
export function textOf(value: unknown): string {
  const text = typeof value === 'object' && value ? ((value as Element).__cdata ?? (value as Element).__text) : value
  return typeof text === 'string' || typeof text === 'number' ? String(text) : ''
}

const MARKS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const NOT_IN_XML = /[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu

// Where there's no value, receivers expect the word "undefined".
const carried = (value: unknown) => String(value ?? undefined).replace(NOT_IN_XML, '')
const escaped = (value: unknown, marks = /[&<>]/g) => carried(value).replace(marks, (mark) => MARKS[mark]!)

/** Writes what `readXml` would read: nothing is left out, shortened or laid out. */
export const writeXml = (root: Element) => `<?xml version="1.0" encoding="utf-8"?>${contentOf(root)}`

const contentOf = (element: Element): string =>
  Object.keys(element)
    .map((name) => {
      const value = element[name]
      if (name === '__text') return escaped(value)
      if (name === '__cdata') return `<![CDATA[${carried(value).replace(/]]>/g, ']]]]><![CDATA[>')}]]>`
      if (name.startsWith('_')) return ''
      return (Array.isArray(value) ? value : [value]).map((one) => write(name, one)).join('')
    })
    .join('')

function write(name: string, value: unknown): string {
  if (typeof value !== 'object' || !value) return `<${name}>${escaped(value)}</${name}>`
  const attributes = Object.entries(value)
    .filter(([attribute]) => /^_[^_]/.test(attribute))
    .map(([attribute, text]) => ` ${attribute.slice(1)}="${escaped(text, /[&<>"]/g)}"`)
  return `<${name}${attributes.join('')}>${contentOf(value)}</${name}>`
}

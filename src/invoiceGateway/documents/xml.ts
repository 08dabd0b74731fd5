/** An element's attributes, children and text. */
export type XmlElement = Record<string, any>

const NAMED: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }
const REFERENCE = /&(?:#(\d+)|#x([\da-fA-F]+)|(amp|lt|gt|quot|apos));|&/g

/** Throws on a "&" that begins no reference. */
const resolved = (text: string) =>
  text.includes('&')
    ? text.replace(REFERENCE, (_, decimal, hex, name) =>
        name ? NAMED[name]! : String.fromCodePoint(decimal ? Number(decimal) : parseInt(hex, 16)),
      )
    : text

// Sticky patterns, matched at the current position. Most elements hold only text and are matched whole, after their
// "<".
const AROUND_ROOT = /(?:\s|<\?[^]*?\?>|<!--[^]*?-->)*/y
const TEXT_ELEMENT = /([^\s<>/=&"'!?]+)>([^<&]*)<\/\1>/y
const NAME = /[^\s<>/=&"'!?]+/y
const ATTRIBUTE = /\s+([^\s<>/=&"'!?]+)\s*=\s*(?:"([^"<]*)"|'([^'<]*)')/y
const TAG_END = /\s*(\/?)>/y

/**
 * Reads an answer into records: an element is a field of its parent, an attribute a field with an underscore before
 * its name, a repeated element a list. Text stays text, a CDATA section becomes `{ __cdata }`. Throws on what isn't XML.
 *
 * No library does it: lists of goods are long, terminals are slow, and a parser that reports every tag takes longer.
 */
export function readXml(text: string): XmlElement {
  let at = 0

  const fail = (): never => {
    throw new SyntaxError(`Not XML at character ${at}`)
  }
  function match(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = at
    const found = pattern.exec(text)
    if (found) at = pattern.lastIndex
    return found
  }
  /** Advances past the mark and returns the text before it. */
  function upTo(mark: string): string {
    const end = text.indexOf(mark, at)
    if (end < 0) fail()
    const before = text.slice(at, end)
    at = end + mark.length
    return before
  }

  function readElement(parent: XmlElement): void {
    const leaf = match(TEXT_ELEMENT)
    if (leaf) return add(parent, leaf[1]!, leaf[2]!)
    const [name] = match(NAME) ?? fail()
    let record: XmlElement | undefined
    for (let found; (found = match(ATTRIBUTE));) {
      record ??= {}
      record[`_${found[1]}`] = resolved(found[2] ?? found[3]!)
    }
    const [, isEmpty] = match(TAG_END) ?? fail()
    add(parent, name, isEmpty ? (record ?? '') : readContent(name, record))
  }

  function readContent(name: string, record: XmlElement | undefined): XmlElement | string {
    let content = ''
    let isSection = false
    let isLeaf = true
    for (;;) {
      const part = upTo('<')
      // Whitespace beside a CDATA section, and all text beside elements, is only formatting.
      if (isLeaf && (!isSection || part.trim())) content += resolved(part)
      const mark = text[at]
      if (mark === '/') break
      if (mark === '?') upTo('?>')
      else if (mark !== '!') {
        isLeaf = false
        readElement((record ??= {}))
      } else if (text.startsWith('!--', at)) {
        at += 3
        upTo('-->')
      } else if (text.startsWith('![CDATA[', at)) {
        at += 8
        content = (isSection || content.trim() ? content : '') + upTo(']]>')
        isSection = true
      } else fail()
    }
    at++
    if (upTo('>').trim() !== name) fail()
    if (isLeaf && isSection) return { ...record, __cdata: content }
    if (isLeaf && record && content) return { ...record, __text: content }
    return record ?? content
  }

  const root: XmlElement = {}
  match(AROUND_ROOT)
  if (text[at++] !== '<') fail()
  readElement(root)
  match(AROUND_ROOT)
  return at === text.length ? root : fail()
}

function add(parent: XmlElement, name: string, value: XmlElement | string): void {
  if (name === '__proto__') return
  const before = parent[name]
  if (before === undefined || !Object.prototype.hasOwnProperty.call(parent, name)) parent[name] = value
  else if (Array.isArray(before)) before.push(value)
  else parent[name] = [before, value]
}

const MARKS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const NOT_IN_XML = /[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu

// Where there's no value, receivers expect the word "undefined".
const carried = (value: unknown) => String(value ?? undefined).replace(NOT_IN_XML, '')
const escaped = (value: unknown, marks = /[&<>]/g) => carried(value).replace(marks, (mark) => MARKS[mark]!)

/** The inverse of `readXml`: nothing is omitted, shortened or indented. */
export const writeXml = (root: XmlElement) => `<?xml version="1.0" encoding="utf-8"?>${contentOf(root)}`

const contentOf = (element: XmlElement): string =>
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

import { readXml, writeXml } from '@/invoiceGateway/documents/xml'
import type { Fields } from '../fields.ts'
import type { Answer } from '../subject.ts'
import type { Ask } from './ask.ts'

/** The fields that devices send as CDATA sections. */
const SECTIONS = ['spmc', 'spbmjc', 'auth_url']
const inSections = (body: Fields): Fields =>
  JSON.parse(JSON.stringify(body, (name, value) => (SECTIONS.includes(name) ? { __cdata: value } : value)))

/** Relays a document to its device and returns the response. */
export const passby =
  (ask: Ask): Answer =>
  ({ xml }) => {
    let document: Fields
    try {
      document = readXml(xml)
    } catch {
      return { code: 500, errmsg: '报文格式错误' }
    }
    const { _id, body } = document.business
    const answer = ask(_id, body.input ?? body)
    return {
      code: 0,
      xml: writeXml({ business: { _id, body: inSections(_id === 'TERMINALMANAGE' ? { output: answer } : answer) } }),
    }
  }

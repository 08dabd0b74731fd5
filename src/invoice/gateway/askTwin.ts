import { isNBGXUser, isRiziUser, isVaziPlat, newInvoicePlat } from '@/account/user'
import { isDone, type Fields, type ServerReply } from '@/services/backend/RequestSrvData'
import { askBackEnd, type Answer } from './askBackEnd'
import { askDevice, type DeviceCall } from './askDevice'
import { requestXml } from './documents/requestXml'
import { InvoiceService } from './InvoiceService'
import { only } from './operation'

/** One question with two forms: a document for the tax device, or JSON for the back end that stands before it. */
interface Twin {
  /** Who asks in JSON. */
  json: () => boolean
  question: (fields: Fields) => Promise<ServerReply>
  /** What the JSON reply lacks, or calls otherwise, of the device's own answer. */
  body?: (reply: ServerReply, fields: Fields) => Fields
  /** Whether the back end's reasons in JSON are no words for the user. */
  wordless?: boolean
  /** Who doesn't ask the device, and so gets an empty answer. */
  never?: () => boolean
  document: (fields: Fields) => string
  /** How the document travels unless the caller says otherwise. */
  call?: () => DeviceCall
}

const goodsCode = only('bm pid jsbh')

const TWINS = {
  SPBM: {
    json: newInvoicePlat,
    question: ({ jsbh }) => InvoiceService.spbm_json({ jsbh }),
    body: ({ spbm }) => ({ spbm: { group: spbm } }),
    wordless: true,
    document: ({ jsbh }) => requestXml.SPBM({ jsbh, whbz: '1' }),
    call: () => ({ route: 'passby_spbm' }),
  },
  SPBMSZ: { json: newInvoicePlat, question: InvoiceService.spbmsz_json, document: requestXml.SPBMSZXml },
  SPBMSC: {
    json: newInvoicePlat,
    question: (fields) => InvoiceService.spbmsc_json(goodsCode(fields)),
    wordless: true,
    document: requestXml.SPBMSCXml,
    call: () => ({ route: 'passby_spbm' }),
  },
  SPBMMRZ: {
    json: newInvoicePlat,
    question: (fields) => InvoiceService.spbmmrz_json(goodsCode(fields)),
    wordless: true,
    document: requestXml.SPBMMRZxml,
  },
  SQYLJ: {
    json: newInvoicePlat,
    question: InvoiceService.sqylj_json,
    wordless: true,
    document: requestXml.SQYLJXml,
  },
  QYXXCX: {
    json: newInvoicePlat,
    question: InvoiceService.qyxxcx_json,
    body: ({ qyxx }) => ({ ...qyxx }),
    document: ({ jsbh }) => requestXml.QYXXCXXML(jsbh as string),
  },
  QYXXSZ: { json: newInvoicePlat, question: InvoiceService.qyxxsz_json, document: requestXml.QYXXSZXML },
  SQSLCX: {
    json: newInvoicePlat,
    question: InvoiceService.sqslcx_json,
    // These platforms name the rates with each goods code.
    body: () => ({ sqslxx: '' }),
    wordless: true,
    never: isRiziUser,
    document: requestXml.SQSLCX,
  },
  DQFPXX: {
    json: isVaziPlat,
    question: InvoiceService.dqfpxx,
    document: requestXml.DQFPXX,
    call: () => (isNBGXUser() ? {} : { orgid: '' }),
  },
  SKPXXCX: {
    json: isVaziPlat,
    question: ({ jsbh }) => InvoiceService.skpxxcx({ jsbh }),
    wordless: true,
    document: ({ jsbh }) => requestXml.SKPXXCX({ jsbh, fplxdm: '' }),
  },
  JKSJCX: {
    json: newInvoicePlat,
    question: InvoiceService.jksjcx_json,
    body: ({ returndata }, { fplxdm }) => ({ ...returndata, kpjzsj: returndata.kpjzrq, fplxdm }),
    document: requestXml.JKSJCXXml,
  },
} satisfies Record<string, Twin>

/**
 * Asks in the form that the signed-in merchant's invoice platform understands. The answer has the shape of the
 * device's own, whatever the form.
 */
export async function askTwin(name: keyof typeof TWINS, fields: Fields, call: DeviceCall = {}): Promise<Answer> {
  const { json, question, body, wordless, never, document, call: usual }: Twin = TWINS[name]
  if (json()) {
    const ask = async () => {
      const reply = await question(fields)
      return isDone(reply) ? { ...reply, ...body?.(reply, fields) } : reply
    }
    return askBackEnd(ask, fields, { wordless, ...call })
  }
  if (never?.()) return { outcome: 'done', body: {} }
  return askDevice(document(fields), { ...usual?.(), ...call })
}

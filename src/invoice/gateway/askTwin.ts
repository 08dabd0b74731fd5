import { isNBGXUser, isRiziUser, isVaziPlat, newInvoicePlat } from '@/account/user'
import { isDone, type Fields, type ServerReply } from '@/services/RequestSrvData'
import { askDevice, refusalOf, settle, type DeviceAnswer, type DeviceCall } from './askDevice'
import { InvoiceService } from './InvoiceService'
import { only } from './operation'
import { requestXml } from './requestXml'

/** One question with two forms: a document for the tax device, or JSON for the back end that stands before it. */
interface Twin {
  /** Who asks in JSON. */
  json: () => boolean
  /** Who asks in neither form, and so gets an empty answer. */
  never?: () => boolean
  question: (fields: Fields) => Promise<ServerReply>
  document: (fields: Fields) => string
  /** How the document travels unless the caller says otherwise. */
  call?: () => DeviceCall
  /** Puts the JSON reply into the shape that the document's answer has. */
  body?: (reply: ServerReply) => Fields
}

const goodsCode = only('bm pid jsbh')

const TWINS = {
  SPBM: {
    json: newInvoicePlat,
    question: ({ jsbh }) => InvoiceService.spbm_json({ jsbh }),
    document: ({ jsbh }) => requestXml.SPBM({ jsbh, whbz: '1' }),
    call: () => ({ route: 'passby_spbm' }),
    body: ({ spbm }) => ({ spbm: { group: spbm } }),
  },
  SPBMSZ: { json: newInvoicePlat, question: InvoiceService.spbmsz_json, document: requestXml.SPBMSZXml },
  SPBMSC: {
    json: newInvoicePlat,
    question: (fields) => InvoiceService.spbmsc_json(goodsCode(fields)),
    document: requestXml.SPBMSCXml,
    call: () => ({ route: 'passby_spbm' }),
  },
  SPBMMRZ: {
    json: newInvoicePlat,
    question: (fields) => InvoiceService.spbmmrz_json(goodsCode(fields)),
    document: requestXml.SPBMMRZxml,
  },
  SQYLJ: { json: newInvoicePlat, question: InvoiceService.sqylj_json, document: requestXml.SQYLJXml },
  QYXXCX: {
    json: newInvoicePlat,
    question: InvoiceService.qyxxcx_json,
    document: ({ jsbh }) => requestXml.QYXXCXXML(jsbh as string),
    body: ({ qyxx }) => ({ ...qyxx }),
  },
  QYXXSZ: { json: newInvoicePlat, question: InvoiceService.qyxxsz_json, document: requestXml.QYXXSZXML },
  /** The newer platforms name the rates with each goods code. */
  SQSLCX: {
    json: newInvoicePlat,
    never: isRiziUser,
    question: InvoiceService.sqslcx_json,
    document: requestXml.SQSLCX,
    body: () => ({}),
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
    document: ({ jsbh }) => requestXml.SKPXXCX({ jsbh, fplxdm: '' }),
  },
  JKSJCX: {
    json: newInvoicePlat,
    question: InvoiceService.jksjcx_json,
    document: requestXml.JKSJCXXml,
    body: ({ returndata }) => ({ ...returndata, kpjzsj: returndata.kpjzrq }),
  },
} satisfies Record<string, Twin>

/**
 * Asks in the form that the signed-in merchant's invoice platform understands. The answer has the shape of the
 * device's own, whatever the form.
 */
export async function askTwin(name: keyof typeof TWINS, fields: Fields, call: DeviceCall = {}): Promise<DeviceAnswer> {
  const twin: Twin = TWINS[name]
  if (twin.never?.()) return { outcome: 'done', body: {} }
  if (!twin.json()) return askDevice(twin.document(fields), { ...twin.call?.(), ...call })
  return settle(JSON.stringify(fields), call, async () => {
    const reply = await twin.question(fields)
    if (!isDone(reply)) return { outcome: 'refused', text: refusalOf(reply), body: reply }
    return { outcome: 'done', body: twin.body ? twin.body(reply) : reply }
  })
}

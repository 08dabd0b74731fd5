import type { Answer } from '@/services/ask'
import { isDone, type Fields, type ServerReply } from '@/services/backend/reply'
import { isNBGXUser, isRiziUser, isVaziPlat, newInvoicePlat } from '@/session/user'
import { askGateway, relayed } from './askBackEnd'
import { askDevice, type DeviceOptions } from './askDevice'
import { requestXml } from './documents/requestXml'
import type { Element } from './documents/xml'
import { InvoiceService } from './InvoiceService'
import { only } from './operation'

/** One request with two forms: a document for the tax device, or JSON for the back end that stands before it. */
interface Twin {
  /** Who asks in JSON. */
  json: () => boolean
  question: (fields: Fields) => Promise<ServerReply>
  /** What the JSON reply lacks, or calls otherwise, of the device's own answer. */
  body?: (reply: ServerReply, fields: Fields) => Fields
  /** Whether a refusal in JSON counts as a failed relay: its reason isn't meant for the user. */
  wordless?: boolean
  /** Who never sends the document: the answer is dropped. */
  never?: () => boolean
  document: (fields: Fields) => string
  /** How the document travels unless the caller says otherwise. */
  call?: () => Pick<DeviceOptions, 'route' | 'orgid'>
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
    question: ({ fpqqlsh, jshj, kprq }) => InvoiceService.sqylj_json({ fpqqlsh, jshj, kprq, source: 'app', type: '2' }),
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
    never: () => isRiziUser() || isVaziPlat(),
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
  HQSCBZYQBZ: {
    json: newInvoicePlat,
    question: ({ nsrsbh, fplxdm, cxtj }) => InvoiceService.hqscbzyqbz_json({ nsrsbh, fplxdm, cxfs: 1, cxtj }),
    document: requestXml.HQSCBZYQBZ,
  },
  TJXXCX: {
    json: newInvoicePlat,
    question: (fields) => InvoiceService.tjxxcx_json(only('jsbh fplxdm qsrq zzrq')(fields)),
    body: ({ data }) => ({ tjxx: { group: data?.[0] } }),
    document: requestXml.TJXXCX,
    call: () => ({ orgid: '' }),
  },
} satisfies Record<string, Twin>

export type TwinName = keyof typeof TWINS

export interface TwinOptions<Result = Element> extends DeviceOptions<Result> {
  /** Fixes the form, whatever the merchant's platform. */
  form?: 'json' | 'document'
}

/** The form in which the signed-in merchant's invoice platform is asked. */
export const formOf = (name: TwinName) => (TWINS[name].json() ? 'json' : 'document')

/** Asks the tax device in the form that fits the merchant. The reply has the shape of the device's, in either form. */
export async function askTwin<Result = Element>(
  name: TwinName,
  fields: Fields,
  { form = formOf(name), ...options }: TwinOptions<Result> = {},
): Promise<Answer<Result>> {
  const { question, body, wordless, never, document, call }: Twin = TWINS[name]
  if (form === 'document')
    return never?.() ? { outcome: 'dropped' } : askDevice(document(fields), { ...call?.(), ...options })
  const response = question(fields).then((reply): Element => {
    if (wordless) relayed(reply)
    return isDone(reply) ? { ...reply, ...body?.(reply, fields) } : reply
  })
  return askGateway(response, JSON.stringify(fields), options)
}

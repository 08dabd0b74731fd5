import type { AskResult } from '@/services/ask'
import {
  isDone,
  type Fields,
  type OptionalFields,
  type RequestFields,
  type ServerReply,
} from '@/services/backend/reply'
import { isNBGXUser, isRiziUser, isVaziPlat, newInvoicePlat } from '@/session/user'
import { askGateway, requireRelayed } from './askBackEnd'
import { askDevice, type DeviceOptions } from './askDevice'
import { requestXml } from './documents/requestXml'
import type { XmlElement } from './documents/xml'
import { InvoiceService, type GoodsSetting, type SellerSetting } from './InvoiceService'
import { onlyFields } from './operation'

/** One request with two forms: an XML document for the tax device, or JSON for the back end. */
interface Twin<Request> {
  /** Whether the signed-in merchant uses the JSON form. */
  json: () => boolean
  question: (fields: Request) => Promise<ServerReply>
  /** Converts the JSON reply to the shape of the device's. */
  body?: (reply: XmlElement, fields: Request) => Fields
  /** Whether a refusal in JSON counts as a failed relay: its reason isn't meant for the user. */
  wordless?: boolean
  /** Accounts that never send the document: their request is dropped. */
  never?: () => boolean
  document: (fields: Request) => string
  /** The default options for sending the document. */
  call?: () => Pick<DeviceOptions, 'route' | 'orgid'>
}

/** A repeated element of a document. Read it with `asList`. */
type Group = { group?: unknown }

type GoodsCode = RequestFields<'jsbh bm pid', 'whbz'>

/** Of each twin: the fields of its request, and those of its reply, which are read with `textOf`. */
interface TwinTypes {
  SPBM: [RequestFields<'jsbh'>, { spbm?: Group }]
  SPBMSZ: [GoodsSetting, {}]
  SPBMSC: [GoodsCode, {}]
  SPBMMRZ: [GoodsCode, {}]
  SQYLJ: [RequestFields<'fpqqlsh jshj kprq', 'source type'>, OptionalFields<'auth_url'>]
  QYXXCX: [RequestFields<'jsbh'>, OptionalFields<'dzdh yhzh'>]
  QYXXSZ: [SellerSetting, {}]
  SQSLCX: [RequestFields<'jsbh fplxdm'>, { sqslxx?: Group }]
  DQFPXX: [RequestFields<'jsbh fplxdm'>, OptionalFields<'dqfpdm dqfphm'>]
  SKPXXCX: [RequestFields<'jsbh'>, OptionalFields<'sksbbh nsrsbh nsrmc fplxdm'>]
  JKSJCX: [RequestFields<'sblx jsbh fplxdm'>, OptionalFields<'fplxdm jqbh kpjzsj bsqsrq bszzrq zxbsrq scjzrq dqsz'>]
  /** The two forms have little in common: `readUploadStatus` reads either. */
  HQSCBZYQBZ: [RequestFields<'nsrsbh fplxdm cxtj'>, Fields]
  TJXXCX: [RequestFields<'jsbh fplxdm qsrq zzrq'>, { tjxx?: Group }]
}

export type TwinName = keyof TwinTypes
export type TwinFields<Name extends TwinName> = TwinTypes[Name][0]
/** A document tells its result in `returncode`, JSON in `code`. */
export type TwinReply<Name extends TwinName = TwinName> = ServerReply<{ returncode: string; returnmsg: string }> &
  TwinTypes[Name][1]

const goodsCode = ({ bm, pid, jsbh }: GoodsCode) => ({ bm, pid, jsbh })

const TWINS: { [Name in TwinName]: Twin<TwinFields<Name>> } = {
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
    question: (fields) => InvoiceService.tjxxcx_json(onlyFields('jsbh fplxdm qsrq zzrq')(fields)),
    body: ({ data }) => ({ tjxx: { group: data?.[0] } }),
    document: requestXml.TJXXCX,
    call: () => ({ orgid: '' }),
  },
}

export interface TwinOptions<Result = TwinReply, Reply = Result> extends DeviceOptions<Result, Reply> {
  /** Fixes the form, whatever the merchant's platform. */
  form?: 'json' | 'document'
}

/** The form in which the signed-in merchant's invoice platform is asked. */
export const twinFormOf = (name: TwinName) => (TWINS[name].json() ? 'json' : 'document')

/** Asks the tax device in the form that fits the merchant. The reply has the shape of the device's, in either form. */
export async function askTwin<Name extends TwinName, Result = TwinReply<Name>>(
  name: Name,
  fields: TwinFields<Name>,
  { form = twinFormOf(name), ...options }: TwinOptions<Result, TwinReply<Name>> = {},
): Promise<AskResult<Result>> {
  const { question, body, wordless, never, document, call }: Twin<TwinFields<Name>> = TWINS[name]
  if (form === 'document')
    return never?.() ? { outcome: 'dropped' } : askDevice(document(fields), { ...call?.(), ...options })
  const response = question(fields).then((reply): TwinReply<Name> => {
    if (wordless) requireRelayed(reply)
    return isDone(reply) ? { ...reply, ...body?.(reply, fields) } : reply
  })
  return askGateway(response, JSON.stringify(fields), options)
}

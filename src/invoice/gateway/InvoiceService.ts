import {
  readable,
  withRules,
  type Fields,
  type Given,
  type Named,
  type Pending,
  type ServerReply,
} from '@/services/backend/reply'
import type { VoidRequest } from '@/services/operations/AccountCenter'
import type { BuyerInvoiceRequest, InvoiceRecord } from '@/services/replies/invoices'
import type { CancelReason } from '@/services/replies/orders'
import { isMerchant, isRiziUser, type Code } from '@/session/user'
import type { DeviceDetail } from './deviceDetail'
import type { getZNPrintParam } from './documents/requestXmlPrint'
import type { CentrePurchasesReply, PurchaseRecord } from './documents/stockReplies'
import { readXml } from './documents/xml'
import { decodeFplxdm, getFplxdeArr } from './invoiceDictionary'
import { TYPE } from './invoiceTypes'
import {
  api,
  form,
  get,
  getBaseUrl as withOrgid,
  getBaseUrlWithOutOrgid as withoutOrgid,
  getInvoiceSPBMUrl as tokenInBody,
  getKorvelMerchantCenterUrl as merchantCentre,
  httpPost,
  json,
  only,
  token,
} from './operation'

const GOODS_SETTING =
  'jsbh bm pid czlx mc spbmjc zzstsgl zzszcyj zzstsgldm xfsgl xfszcyj xfstsgldm gjz hzx kyzt yxbz prov by1 by2 by3 bb gdqjzsj qysj gxsj jm syyh yhlx mslx kysl sl ggxh jldw dj hsbz zzssl hgpm sypc czydm sysj cmbz sm gmtjdm'
const COUNTER = 'fplxdm spsl spmc spbm nsrsbh sksbbh kpzddm xhdwdzdh xhdwyhzh czsj byzd1 byzd2 byzd3 byzd4 byzd5'
const DISK = 'sksbbh nsrsbh nsrmc swjgdm swjgmc fplxdm qysj bbh kpjh qylx blxx qtkzxx unionMerchantId storeid'

/** What an invoice is issued with. A stored invoice is sent with all of its record. */
export type InvoiceRequest = Named<'fplxdm je groups', 'fpqqlsh ghdwmc order_no yfpdm yfphm kvSeq'>

/** The reply to it. The last three fields come with a self-service invoice only. */
export interface IssueReply {
  fpqqlsh?: string
  qrcode?: string
  kpjzsj?: string
  shbz?: string
}

/** The request that adds goods (`czlx` 1) or changes them (2). */
export type GoodsSetting = Given<typeof GOODS_SETTING | 'whbz'> & { czlx: 1 | 2 }

export type SellerSetting = Named<'jsbh dzdh yhzh dz dh yh zh'>

/** A self-service invoice's link, with the buyer's deadline and the merchant's remark. */
export interface SelfServiceLink {
  url: string
  kpjzsj: string
  shbz: string
}

/** The reply of the pass-through holds the device's document. */
type PassbyReply = Pending<ServerReply<{ xml: string }>>

/** What the back end checks and tells the merchant of when somebody else issues in his name. */
const byOthers = () => (isMerchant() ? {} : { checkQuato: 1, send_message: 1 })

const decide = (fpqqlsh: string, operation: 201 | 202) => ({ fpqqlsh, operation })

const bassby = (xml: string, orgid?: Code | null): PassbyReply =>
  httpPost(tokenInBody('/invoice/passby', orgid), { xml, token: token() })

const BY_RETURNCODE = { returncode: 0 }

/** Enters bought invoices into a terminal. The device's `returncode` decides, the centre's `code` only without it. */
function setWLGPLR(fields: Named<'nsrsbh jqbh fplxdm'> & { groups: PurchaseRecord[] }): Pending<ServerReply> {
  const address = merchantCentre('/vovudOru/invoiceCenterBusiness')
  const response = httpPost(address, { ...fields, id: 'WLGPLR' }, { success: { returncode: 0, code: 0 } }).then(
    (reply: ServerReply<Given<'returncode'>>) => {
      const returncode = (reply.returncode ?? '') === '' ? reply.code : reply.returncode
      return readable<ServerReply>({ ...reply, returncode }, BY_RETURNCODE)
    },
  )
  return withRules(response, { success: BY_RETURNCODE, words: { from: ['errmsg', 'errormsg', 'returnmsg'] } })
}

/** For replies that nobody reads: any JSON will do. */
const UNREAD = { success: {} }
const MSG_FIRST = { words: { from: ['msg', 'errmsg', 'errormsg'] } }

/**
 * The operations of the invoice back end. Their promises resolve with the response's body and reject without a readable
 * one; they show nothing and never retry. Wait for them with `askBackEnd` or `ask`.
 */
export const InvoiceService = {
  // Issuing and looking up
  invoice: form(withOrgid, '/invoice/issueWithoutPos', (request: InvoiceRequest) => ({
    ...request,
    ...byOthers(),
  })).replies<IssueReply & Given<'errmsg errormsg'>>(),
  query: get('/invoice/detail', (fpqqlsh: string) => ({ fpqqlsh })).replies<{ data: InvoiceRecord | null }>(),
  preIssueDelete: get('/invoice/pre_issue/delete', (fpqqlsh: string) => ({ fpqqlsh })),
  userInvoice: get('/invoice/userInvoice', (bizOrderNumber: string, useJsbh: string) => ({ bizOrderNumber, useJsbh })),
  invoiceQueryAction: form(withOrgid, '/invoice/queryAction'),
  /** Not asked but handed to the native side, which posts there itself. */
  invoice_add: () => api('PRO', '/invoice/add'),

  // Limits, and invoices that wait for the merchant's word
  queryLimit: form(withOrgid, '/invoice/limit/check').takes<Named<'unionMerchantId fplxdm je'>>(),
  updateInvoiceOperation: get('/invoice/operateExceeded', decide),
  invoiceOperate: get('/invoice/operateExceeded', decide),

  // Printing, links and sending again
  print: get('/invoice/print', (fpqqlsh: string) => ({ fpqqlsh })),
  invoiceznprint: json('/invoice/znprint').takes<ReturnType<typeof getZNPrintParam>>(),
  fpqddy: form(withoutOrgid, '/invoice/fpqddy').takes<Named<'jsbh fplxdm fpdm fphm'>>(),
  printInvoiceUrl: form(withOrgid, '/invoice/self_service/url').replies<SelfServiceLink>(),
  resendMessageForInvoice: form(withOrgid, '/invoice/message/resend', (fpqqlsh: string, toUser: string) => ({
    fpqqlsh,
    toUser,
  })),
  sqylj_json: form(withOrgid, '/invoice/sqylj'),

  // Voiding and deleting
  fpzf: form(withoutOrgid, '/invoice/fpzf').takes<VoidRequest>(),
  voidInvoiceDiscard: form(withOrgid, '/invoice/discard').takes<VoidRequest>(),
  invoiceDeleteUrl: form(withOrgid, '/invoice/delete').takes<Named<'fpqqlsh unionMerchantId'>>(),

  // Buyers
  queryNameNew: form(withoutOrgid, '/invoice/enterprise/title', (key: string) => ({ key })).replies<{
    /** 200 on success. Any other reply, also one without it, only means that there is nothing to suggest. */
    CODE?: Code
    ENTERPRISES: { ENTNAME: string; CREDITCODE: string }[]
  }>(UNREAD),
  invoiceRecentAccount: form(withOrgid, '/invoice/recent/account').replies<{ result: Given<'ghdwdzdh ghdwyhzh'>[] }>(),
  invoiceRecentMerchants: form(withOrgid, '/invoice/recent/merchants').replies<{ result: Given<'ghdwmc ghdwsbh'>[] }>(),
  decodeQrcode: get('/invoice/scantitle', (content: string) => ({ content })).replies<{
    data: Given<'title tax_no addr phone bank_type bank_no'>
  }>(),

  // Devices and terminals
  listDevices: form(withOrgid, '/posPlat/merchant/posdevics', (unionMerchantId: Code) => ({
    unionMerchantId,
    pageSize: 99999999,
  })),
  queryDeviceInfo: get('/posPlat/queryDeviceInfo', (jsbh: string, whbz?: Code) => ({
    jsbh,
    fplxdm: TYPE.electronic,
    whbz,
  })).replies<{ data: DeviceDetail }>(MSG_FIRST),
  skpxxcx: form(withoutOrgid, '/posPlat/queryDeviceInfo'),
  searchSKDevices_json: form(withoutOrgid, '/invoice/terminal/search').replies<{ list: unknown }>(),
  searchTerminals: form(withoutOrgid, '/bizApp/terminals').replies<{ terminals: unknown }>(),
  terminalmanage: form(withoutOrgid, '/invoice/terminalmanage'),
  SKPBind: form(tokenInBody, '/invoice/skp/bind', (device: Given<typeof DISK>) => ({
    token: token(),
    ...only(DISK)(device),
  })).replies(UNREAD),
  decodeFplxdm,
  getFplxdeArr,

  // Goods codes
  spbm_json: form(withoutOrgid, '/invoice/spbm').replies<{ spbm: unknown }>(),
  spbmsz_json: form(withoutOrgid, '/invoice/spbmsz', (goods: GoodsSetting) => ({
    ...only(GOODS_SETTING)(goods),
    kyzt: goods.kyzt || 'Y',
    yxbz: goods.yxbz || 'Y',
  })),
  spbmmrz_json: form(withoutOrgid, '/invoice/spbmmrz').takes<Named<'bm pid jsbh'>>(),
  spbmsc_json: form(withoutOrgid, '/invoice/spbmsc').takes<Named<'bm pid jsbh'>>(),
  getPreferentialpolicy: form(tokenInBody, '/invoice/preferentialpolicy/get', () => ({ token: token() })).replies<{
    data: unknown
  }>(),
  getCommodityCode: form(tokenInBody, '/invoice/commoditycode/get', (pid: string) => ({
    token: token(),
    pid,
  })).replies<{ data: unknown }>(),

  // The seller, and where the device stands
  qyxxcx_json: form(withOrgid, '/invoice/qyxxcx').replies<{ qyxx: Fields }>(),
  qyxxsz_json: form(withOrgid, '/invoice/qyxxsz').takes<SellerSetting>(),
  qyxxAdd: form(withoutOrgid, '/invoice/qyxx/add', only(COUNTER)).replies<{ qykpm: string }>(),
  dqfpxx_json: form(withOrgid, '/invoice/dqfpcx'),
  dqfpxx: form(withoutOrgid, '/invoice/dqfpxx'),
  sqslcx_json: form(withOrgid, '/invoice/sqslcx'),
  qyxz: form(withoutOrgid, '/microsrv/invoice/qyxz').replies<{ data: Fields }>(),
  issms: form(withoutOrgid, '/microsrv/invoice/issms').replies<{ data: { sms_on_off?: Code } }>(),

  // Statistics, reporting and repair
  tjxxcx_json: form(withOrgid, '/invoice/tjxxcx').replies<{ data: unknown[] }>(),
  gpxxcx_json: form(withOrgid, '/invoice/gpxxcx').replies<{ data: { zsyfs: Code } }>(),
  jksjcx_json: form(withOrgid, '/invoice/jksjcx').replies<{ returndata: Fields }>(),
  hqscbzyqbz_json: form(withOrgid, '/invoice/hqscbzyqbz'),
  chaobao: form(withoutOrgid, '/microsrv/invoice/chaobao'),
  fanxie: form(withoutOrgid, '/microsrv/invoice/fanxie'),
  invoiceRepair: form(withoutOrgid, '/invoice/patch')
    .takes<Named<'jsbh fplxdm xfrq unionMerchantId'>>()
    .replies<{ count: Code }>(),
  invoiceNBPatch: form(withoutOrgid, '/invoice/nb/patch').takes<
    Named<'jsbh fplxdm kprqStart kprqEnd unionMerchantId'>
  >(),

  // The merchant centre
  hasAppliedList: form(merchantCentre, '/invoice/apply/list').replies<{
    totalCount: Code
    data: BuyerInvoiceRequest[]
  }>(),
  deleteApplyInvoice: form(merchantCentre, '/invoice/apply/delete').takes<{ selectedRows: Code[] }>(),
  applyInvoiceStateSync: form(merchantCentre, '/invoice/issue/success/sync').takes<
    Named<'merchantId seq fpqqlsh_3rd'>
  >(),
  updateStoreInvoiceSetting: form(merchantCentre, '/invoice/updateStoreInvoiceSetting').takes<
    Named<'name storeId value'>
  >(),
  queryStoreInvoiceSetting: form(merchantCentre, '/invoice/queryStoreInvoiceSetting').replies<{
    result: { value?: string }
  }>(),
  getWLGPCX: form(merchantCentre, '/vovudOru/invoiceCenterBusiness', (fields: Fields) => ({
    ...fields,
    id: 'WLGPCX',
  })).replies<CentrePurchasesReply>({ success: BY_RETURNCODE }),
  setWLGPLR,

  // Same-city delivery
  queryAll: form(withOrgid, '/express/all').replies<{ result: { list: string } }>(),
  cancelExpress: form(withOrgid, '/express/cancel').takes<Named<'deliveryNo reasonId reason'>>(),
  reasonList: form(withOrgid, '/express/reason_list').replies<{ result: CancelReason[] }>(),
  reCreate: form(withOrgid, '/express/re_create').takes<Named<'deliveryNo'>>(),

  /** Asks the tax office's record of an invoice by its QR code. */
  invoiceFpcy: form(withOrgid, '/invoice/fpcy'),

  // Documents for a tax device or an invoice platform, which the back end passes on
  bassby,
  /** Goods codes of merchants on the partner's cloud platform have an address of their own. */
  passby_spbm: (xml: string, orgid?: Code | null): PassbyReply =>
    isRiziUser() ? httpPost(withOrgid('/invoice/xiulian/spbm'), { xml, token: token() }) : bassby(xml, orgid),
  accountPassby: (xml: string): PassbyReply =>
    httpPost(tokenInBody('/invoice/passby/account'), { xml, token: token() }),
  transformResponse: readXml,
}

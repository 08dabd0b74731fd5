import {
  requireReadable,
  withRules,
  type Fields,
  type OptionalFields,
  type RequestFields,
  type PendingRequest,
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
import { INVOICE_TYPE } from './invoiceTypes'
import {
  apiUrl,
  formPost,
  getRequest,
  getBaseUrl as withOrgid,
  getBaseUrlWithOutOrgid as withoutOrgid,
  getInvoiceSPBMUrl as tokenInBody,
  getKorvelMerchantCenterUrl as merchantCentre,
  httpPost,
  jsonPost,
  onlyFields,
  appToken,
} from './operation'

const GOODS_SETTING =
  'jsbh bm pid czlx mc spbmjc zzstsgl zzszcyj zzstsgldm xfsgl xfszcyj xfstsgldm gjz hzx kyzt yxbz prov by1 by2 by3 bb gdqjzsj qysj gxsj jm syyh yhlx mslx kysl sl ggxh jldw dj hsbz zzssl hgpm sypc czydm sysj cmbz sm gmtjdm'
const COUNTER = 'fplxdm spsl spmc spbm nsrsbh sksbbh kpzddm xhdwdzdh xhdwyhzh czsj byzd1 byzd2 byzd3 byzd4 byzd5'
const DISK = 'sksbbh nsrsbh nsrmc swjgdm swjgmc fplxdm qysj bbh kpjh qylx blxx qtkzxx unionMerchantId storeid'

/** What an invoice is issued with. A stored invoice is sent with all of its record. */
export type InvoiceRequest = RequestFields<'fplxdm je groups', 'fpqqlsh ghdwmc order_no yfpdm yfphm kvSeq'>

/** The reply to it. The last three fields come with a self-service invoice only. */
export interface IssueReply {
  fpqqlsh?: string
  qrcode?: string
  kpjzsj?: string
  shbz?: string
}

/** The request that adds goods (`czlx` 1) or changes them (2). */
export type GoodsSetting = OptionalFields<typeof GOODS_SETTING | 'whbz'> & { czlx: 1 | 2 }

export type SellerSetting = RequestFields<'jsbh dzdh yhzh dz dh yh zh'>

/** A self-service invoice's link, with the buyer's deadline and the merchant's remark. */
export interface SelfServiceLink {
  url: string
  kpjzsj: string
  shbz: string
}

/** The reply of the pass-through holds the device's document. */
type PassbyReply = PendingRequest<ServerReply<{ xml: string }>>

/**
 * The fields that the back end checks, and notifies the merchant of, when somebody else issues in the merchant's name.
 */
const byOthers = () => (isMerchant() ? {} : { checkQuato: 1, send_message: 1 })

const decide = (fpqqlsh: string, operation: 201 | 202) => ({ fpqqlsh, operation })

const bassby = (xml: string, orgid?: Code | null): PassbyReply =>
  httpPost(tokenInBody('/invoice/passby', orgid), { xml, token: appToken() })

const BY_RETURNCODE = { returncode: 0 }

/** Enters bought invoices into a terminal. The device's `returncode` decides, the centre's `code` only without it. */
function setWLGPLR(
  fields: RequestFields<'nsrsbh jqbh fplxdm'> & { groups: PurchaseRecord[] },
): PendingRequest<ServerReply> {
  const address = merchantCentre('/vovudOru/invoiceCenterBusiness')
  const response = httpPost(address, { ...fields, id: 'WLGPLR' }, { success: { returncode: 0, code: 0 } }).then(
    (reply: ServerReply<OptionalFields<'returncode'>>) => {
      const returncode = (reply.returncode ?? '') === '' ? reply.code : reply.returncode
      return requireReadable<ServerReply>({ ...reply, returncode }, BY_RETURNCODE)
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
  invoice: formPost(withOrgid, '/invoice/issueWithoutPos', (request: InvoiceRequest) => ({
    ...request,
    ...byOthers(),
  })).replies<IssueReply & OptionalFields<'errmsg errormsg'>>(),
  query: getRequest('/invoice/detail', (fpqqlsh: string) => ({ fpqqlsh })).replies<{ data: InvoiceRecord | null }>(),
  preIssueDelete: getRequest('/invoice/pre_issue/delete', (fpqqlsh: string) => ({ fpqqlsh })),
  userInvoice: getRequest('/invoice/userInvoice', (bizOrderNumber: string, useJsbh: string) => ({
    bizOrderNumber,
    useJsbh,
  })),
  invoiceQueryAction: formPost(withOrgid, '/invoice/queryAction'),
  /** Only an address: the native side posts to it itself. */
  invoice_add: () => apiUrl('PRO', '/invoice/add'),

  // Limits, and invoices that wait for approval
  queryLimit: formPost(withOrgid, '/invoice/limit/check').takes<RequestFields<'unionMerchantId fplxdm je'>>(),
  updateInvoiceOperation: getRequest('/invoice/operateExceeded', decide),
  invoiceOperate: getRequest('/invoice/operateExceeded', decide),

  // Printing, links and sending again
  print: getRequest('/invoice/print', (fpqqlsh: string) => ({ fpqqlsh })),
  invoiceznprint: jsonPost('/invoice/znprint').takes<ReturnType<typeof getZNPrintParam>>(),
  fpqddy: formPost(withoutOrgid, '/invoice/fpqddy').takes<RequestFields<'jsbh fplxdm fpdm fphm'>>(),
  printInvoiceUrl: formPost(withOrgid, '/invoice/self_service/url').replies<SelfServiceLink>(),
  resendMessageForInvoice: formPost(withOrgid, '/invoice/message/resend', (fpqqlsh: string, toUser: string) => ({
    fpqqlsh,
    toUser,
  })),
  sqylj_json: formPost(withOrgid, '/invoice/sqylj'),

  // Voiding and deleting
  fpzf: formPost(withoutOrgid, '/invoice/fpzf').takes<VoidRequest>(),
  voidInvoiceDiscard: formPost(withOrgid, '/invoice/discard').takes<VoidRequest>(),
  invoiceDeleteUrl: formPost(withOrgid, '/invoice/delete').takes<RequestFields<'fpqqlsh unionMerchantId'>>(),

  // Buyers
  queryNameNew: formPost(withoutOrgid, '/invoice/enterprise/title', (key: string) => ({ key })).replies<{
    /** 200 on success. Any other reply, also one without it, only means that there is nothing to suggest. */
    CODE?: Code
    ENTERPRISES: { ENTNAME: string; CREDITCODE: string }[]
  }>(UNREAD),
  invoiceRecentAccount: formPost(withOrgid, '/invoice/recent/account').replies<{
    result: OptionalFields<'ghdwdzdh ghdwyhzh'>[]
  }>(),
  invoiceRecentMerchants: formPost(withOrgid, '/invoice/recent/merchants').replies<{
    result: OptionalFields<'ghdwmc ghdwsbh'>[]
  }>(),
  decodeQrcode: getRequest('/invoice/scantitle', (content: string) => ({ content })).replies<{
    data: OptionalFields<'title tax_no addr phone bank_type bank_no'>
  }>(),

  // Devices and terminals
  listDevices: formPost(withOrgid, '/posPlat/merchant/posdevics', (unionMerchantId: Code) => ({
    unionMerchantId,
    pageSize: 99999999,
  })),
  queryDeviceInfo: getRequest('/posPlat/queryDeviceInfo', (jsbh: string, whbz?: Code) => ({
    jsbh,
    fplxdm: INVOICE_TYPE.electronic,
    whbz,
  })).replies<{ data: DeviceDetail }>(MSG_FIRST),
  skpxxcx: formPost(withoutOrgid, '/posPlat/queryDeviceInfo'),
  searchSKDevices_json: formPost(withoutOrgid, '/invoice/terminal/search').replies<{ list: unknown }>(),
  searchTerminals: formPost(withoutOrgid, '/bizApp/terminals').replies<{ terminals: unknown }>(),
  terminalmanage: formPost(withoutOrgid, '/invoice/terminalmanage'),
  SKPBind: formPost(tokenInBody, '/invoice/skp/bind', (device: OptionalFields<typeof DISK>) => ({
    token: appToken(),
    ...onlyFields(DISK)(device),
  })).replies(UNREAD),
  decodeFplxdm,
  getFplxdeArr,

  // Goods codes
  spbm_json: formPost(withoutOrgid, '/invoice/spbm').replies<{ spbm: unknown }>(),
  spbmsz_json: formPost(withoutOrgid, '/invoice/spbmsz', (goods: GoodsSetting) => ({
    ...onlyFields(GOODS_SETTING)(goods),
    kyzt: goods.kyzt || 'Y',
    yxbz: goods.yxbz || 'Y',
  })),
  spbmmrz_json: formPost(withoutOrgid, '/invoice/spbmmrz').takes<RequestFields<'bm pid jsbh'>>(),
  spbmsc_json: formPost(withoutOrgid, '/invoice/spbmsc').takes<RequestFields<'bm pid jsbh'>>(),
  getPreferentialpolicy: formPost(tokenInBody, '/invoice/preferentialpolicy/get', () => ({
    token: appToken(),
  })).replies<{
    data: unknown
  }>(),
  getCommodityCode: formPost(tokenInBody, '/invoice/commoditycode/get', (pid: string) => ({
    token: appToken(),
    pid,
  })).replies<{ data: unknown }>(),

  // Seller data and device status
  qyxxcx_json: formPost(withOrgid, '/invoice/qyxxcx').replies<{ qyxx: Fields }>(),
  qyxxsz_json: formPost(withOrgid, '/invoice/qyxxsz').takes<SellerSetting>(),
  qyxxAdd: formPost(withoutOrgid, '/invoice/qyxx/add', onlyFields(COUNTER)).replies<{ qykpm: string }>(),
  dqfpxx_json: formPost(withOrgid, '/invoice/dqfpcx'),
  dqfpxx: formPost(withoutOrgid, '/invoice/dqfpxx'),
  sqslcx_json: formPost(withOrgid, '/invoice/sqslcx'),
  qyxz: formPost(withoutOrgid, '/microsrv/invoice/qyxz').replies<{ data: Fields }>(),
  issms: formPost(withoutOrgid, '/microsrv/invoice/issms').replies<{ data: { sms_on_off?: Code } }>(),

  // Statistics, reporting and repair
  tjxxcx_json: formPost(withOrgid, '/invoice/tjxxcx').replies<{ data: unknown[] }>(),
  gpxxcx_json: formPost(withOrgid, '/invoice/gpxxcx').replies<{ data: { zsyfs: Code } }>(),
  jksjcx_json: formPost(withOrgid, '/invoice/jksjcx').replies<{ returndata: Fields }>(),
  hqscbzyqbz_json: formPost(withOrgid, '/invoice/hqscbzyqbz'),
  chaobao: formPost(withoutOrgid, '/microsrv/invoice/chaobao'),
  fanxie: formPost(withoutOrgid, '/microsrv/invoice/fanxie'),
  invoiceRepair: formPost(withoutOrgid, '/invoice/patch')
    .takes<RequestFields<'jsbh fplxdm xfrq unionMerchantId'>>()
    .replies<{ count: Code }>(),
  invoiceNBPatch: formPost(withoutOrgid, '/invoice/nb/patch').takes<
    RequestFields<'jsbh fplxdm kprqStart kprqEnd unionMerchantId'>
  >(),

  // The merchant centre
  hasAppliedList: formPost(merchantCentre, '/invoice/apply/list').replies<{
    totalCount: Code
    data: BuyerInvoiceRequest[]
  }>(),
  deleteApplyInvoice: formPost(merchantCentre, '/invoice/apply/delete').takes<{ selectedRows: Code[] }>(),
  applyInvoiceStateSync: formPost(merchantCentre, '/invoice/issue/success/sync').takes<
    RequestFields<'merchantId seq fpqqlsh_3rd'>
  >(),
  updateStoreInvoiceSetting: formPost(merchantCentre, '/invoice/updateStoreInvoiceSetting').takes<
    RequestFields<'name storeId value'>
  >(),
  queryStoreInvoiceSetting: formPost(merchantCentre, '/invoice/queryStoreInvoiceSetting').replies<{
    result: { value?: string }
  }>(),
  getWLGPCX: formPost(merchantCentre, '/vovudOru/invoiceCenterBusiness', (fields: Fields) => ({
    ...fields,
    id: 'WLGPCX',
  })).replies<CentrePurchasesReply>({ success: BY_RETURNCODE }),
  setWLGPLR,

  // Same-city delivery
  queryAll: formPost(withOrgid, '/express/all').replies<{ result: { list: string } }>(),
  cancelExpress: formPost(withOrgid, '/express/cancel').takes<RequestFields<'deliveryNo reasonId reason'>>(),
  reasonList: formPost(withOrgid, '/express/reason_list').replies<{ result: CancelReason[] }>(),
  reCreate: formPost(withOrgid, '/express/re_create').takes<RequestFields<'deliveryNo'>>(),

  /** Asks the tax office's record of an invoice by its QR code. */
  invoiceFpcy: formPost(withOrgid, '/invoice/fpcy'),

  // Documents for a tax device or an invoice platform, which the back end passes on
  bassby,
  /** Goods codes of merchants on the partner's cloud platform have an address of their own. */
  passby_spbm: (xml: string, orgid?: Code | null): PassbyReply =>
    isRiziUser() ? httpPost(withOrgid('/invoice/xiulian/spbm'), { xml, token: appToken() }) : bassby(xml, orgid),
  accountPassby: (xml: string): PassbyReply =>
    httpPost(tokenInBody('/invoice/passby/account'), { xml, token: appToken() }),
  transformResponse: readXml,
}

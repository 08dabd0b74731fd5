import { isMerchant, isRiziUser, type Code } from '@/account/user'
import type { Fields } from '@/services/backend/RequestSrvData'
import { decodeFplxdm, getFplxdeArr } from './invoiceDictionary'
import {
  api,
  form,
  get,
  getBaseUrl as A,
  getBaseUrlWithOutOrgid as B,
  getInvoiceSPBMUrl as C,
  getKorvelMerchantCenterUrl as D,
  httpPost,
  json,
  only,
  token,
} from './operation'
import { readXml } from '@/invoice/gateway/documents/xml'

const GOODS_SETTING =
  'jsbh bm pid czlx mc spbmjc zzstsgl zzszcyj zzstsgldm xfsgl xfszcyj xfstsgldm gjz hzx kyzt yxbz prov by1 by2 by3 bb ' +
  'gdqjzsj qysj gxsj jm syyh yhlx mslx kysl sl ggxh jldw dj hsbz zzssl hgpm sypc czydm sysj cmbz sm gmtjdm'
const COUNTER = 'fplxdm spsl spmc spbm nsrsbh sksbbh kpzddm xhdwdzdh xhdwyhzh czsj byzd1 byzd2 byzd3 byzd4 byzd5'
const DISK = 'sksbbh nsrsbh nsrmc swjgdm swjgmc fplxdm qysj bbh kpjh qylx blxx qtkzxx unionMerchantId storeid'

/** What the back end checks and tells the merchant of when somebody else issues in his name. */
const byOthers = () => (isMerchant() ? {} : { checkQuato: 1, send_message: 1 })

const decide = (fpqqlsh: string, operation: 201 | 202) => ({ fpqqlsh, operation })

const bassby = (xml: string, orgid?: Code | null) => httpPost(C('/invoice/passby', orgid), { xml, token: token() })

/**
 * The road to the invoice back end. Its promises resolve with the reply's body and reject when there's no answer;
 * it shows nothing and repeats nothing. The letters name the address: A with the organisation, B without, C for what
 * carries the token in its body, D the merchant centre.
 */
export const InvoiceService = {
  // Issuing and looking up
  invoice: form(A, '/invoice/issueWithoutPos', (request: Fields) => ({ ...request, ...byOthers() })),
  query: get('/invoice/detail', (fpqqlsh: string) => ({ fpqqlsh })),
  preIssueDelete: get('/invoice/pre_issue/delete', (fpqqlsh: string) => ({ fpqqlsh })),
  userInvoice: get('/invoice/userInvoice', (bizOrderNumber: string, useJsbh: string) => ({ bizOrderNumber, useJsbh })),
  invoiceQueryAction: form(A, '/invoice/queryAction'),
  /** Not asked but handed to the native side, which posts there itself. */
  invoice_add: () => api('PRO', '/invoice/add'),

  // Limits, and invoices that wait for the merchant's word
  queryLimit: form(A, '/invoice/limit/check'),
  updateInvoiceOperation: get('/invoice/operateExceeded', decide),
  invoiceOperate: get('/invoice/operateExceeded', decide),

  // Printing, links and sending again
  print: get('/invoice/print', (fpqqlsh: string) => ({ fpqqlsh })),
  invoiceznprint: json('/invoice/znprint'),
  fpqddy: form(B, '/invoice/fpqddy'),
  printInvoiceUrl: form(A, '/invoice/self_service/url'),
  resendMessageForInvoice: form(A, '/invoice/message/resend', (fpqqlsh: string, toUser: string) => ({
    fpqqlsh,
    toUser,
  })),
  sqylj_json: form(A, '/invoice/sqylj'),

  // Voiding and deleting
  fpzf: form(B, '/invoice/fpzf'),
  voidInvoiceDiscard: form(A, '/invoice/discard'),
  invoiceDeleteUrl: form(A, '/invoice/delete'),

  // Buyers
  queryNameNew: form(B, '/invoice/enterprise/title', (key: string) => ({ key })),
  invoiceRecentAccount: form(A, '/invoice/recent/account'),
  invoiceRecentMerchants: form(A, '/invoice/recent/merchants'),
  decodeQrcode: get('/invoice/scantitle', (content: string) => ({ content })),

  // Devices and terminals
  listDevices: form(A, '/posPlat/merchant/posdevics', (unionMerchantId: Code) => ({
    unionMerchantId,
    pageSize: 99999999,
  })),
  queryDeviceInfo: get('/posPlat/queryDeviceInfo', (jsbh: string, whbz?: Code) => ({ jsbh, fplxdm: '026', whbz })),
  skpxxcx: form(B, '/posPlat/queryDeviceInfo'),
  searchSKDevices_json: form(B, '/invoice/terminal/search'),
  searchTerminals: form(B, '/bizApp/terminals'),
  terminalmanage: form(B, '/invoice/terminalmanage'),
  SKPBind: form(C, '/invoice/skp/bind', (device: Fields) => ({ token: token(), ...only(DISK)(device) })),
  decodeFplxdm,
  getFplxdeArr,

  // Goods codes
  spbm_json: form(B, '/invoice/spbm'),
  spbmsz_json: form(B, '/invoice/spbmsz', (goods: Fields) => ({
    ...only(GOODS_SETTING)(goods),
    kyzt: goods.kyzt || 'Y',
    yxbz: goods.yxbz || 'Y',
  })),
  spbmmrz_json: form(B, '/invoice/spbmmrz'),
  spbmsc_json: form(B, '/invoice/spbmsc'),
  getPreferentialpolicy: form(C, '/invoice/preferentialpolicy/get', () => ({ token: token() })),
  getCommodityCode: form(C, '/invoice/commoditycode/get', (pid: string) => ({ token: token(), pid })),

  // The seller, and where the device stands
  qyxxcx_json: form(A, '/invoice/qyxxcx'),
  qyxxsz_json: form(A, '/invoice/qyxxsz'),
  qyxxAdd: form(B, '/invoice/qyxx/add', only(COUNTER)),
  dqfpxx_json: form(A, '/invoice/dqfpcx'),
  dqfpxx: form(B, '/invoice/dqfpxx'),
  sqslcx_json: form(A, '/invoice/sqslcx'),
  qyxz: form(B, '/microsrv/invoice/qyxz'),
  issms: form(B, '/microsrv/invoice/issms'),

  // Statistics, reporting and repair
  tjxxcx_json: form(A, '/invoice/tjxxcx'),
  gpxxcx_json: form(A, '/invoice/gpxxcx'),
  jksjcx_json: form(A, '/invoice/jksjcx'),
  hqscbzyqbz_json: form(A, '/invoice/hqscbzyqbz'),
  chaobao: form(B, '/microsrv/invoice/chaobao'),
  fanxie: form(B, '/microsrv/invoice/fanxie'),
  invoiceRepair: form(B, '/invoice/patch'),
  invoiceNBPatch: form(B, '/invoice/nb/patch'),

  // The merchant centre
  hasAppliedList: form(D, '/invoice/apply/list'),
  deleteApplyInvoice: form(D, '/invoice/apply/delete'),
  applyInvoiceStateSync: form(D, '/invoice/issue/success/sync'),
  updateStoreInvoiceSetting: form(D, '/invoice/updateStoreInvoiceSetting'),
  queryStoreInvoiceSetting: form(D, '/invoice/queryStoreInvoiceSetting'),
  getWLGPCX: form(D, '/vovudOru/invoiceCenterBusiness', (fields: Fields) => ({ ...fields, id: 'WLGPCX' })),
  setWLGPLR: form(D, '/vovudOru/invoiceCenterBusiness', (fields: Fields) => ({ ...fields, id: 'WLGPLR' })),

  // Same-city delivery
  queryAll: form(A, '/express/all'),
  cancelExpress: form(A, '/express/cancel'),
  reasonList: form(A, '/express/reason_list'),
  reCreate: form(A, '/express/re_create'),

  /** Asks the tax office's record of an invoice by its QR code. */
  invoiceFpcy: form(A, '/invoice/fpcy'),

  // Documents for a tax device or an invoice platform, which the back end passes on
  bassby,
  /** Goods codes of merchants on the partner's cloud platform have a road of their own. */
  passby_spbm: (xml: string, orgid?: Code | null) =>
    isRiziUser() ? httpPost(A('/invoice/xiulian/spbm'), { xml, token: token() }) : bassby(xml, orgid),
  accountPassby: (xml: string) => httpPost(C('/invoice/passby/account'), { xml, token: token() }),
  transformResponse: readXml,
}

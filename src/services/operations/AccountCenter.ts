import { edition } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { isSignedIn, type Code, type UserModel } from '@/session/user'
import { SLOW_MS } from '../backend/http'
import type { RequestFields } from '../backend/reply'
import type { InvoiceRecord } from '../replies/invoices'
import type { MessageCenterItem, ServiceStatuses, UserProperty } from '../replies/merchant'
import type { QDcontacts } from '../replies/onboarding'
import type * as Onboarding from '../replies/onboarding'
import type { DeliveryWays, OrderDetail, TakeOutConfig } from '../replies/orders'
import type { TransRecord } from '../replies/payments'
import type { PartnerEmployee } from '../replies/staff'
import type {
  ApplicationCopy,
  FeePayment,
  PayAgreementReply,
  PayAgreementRequest,
  TaxOfficeRecord,
} from '../replies/taxOffice'
import type { PosInfo } from '../terminal'
import { MERCHANT_ONLY, operation } from './operation'
import type { GateWayFieldSchema, LookupReply, PayRegisterDetail } from './payRegister'

/** Voids an invoice: `zflx` 0 a blank one, 1 an issued one. `zfr` names who does it. */
export type VoidRequest = RequestFields<'zflx zfr jsbh fplxdm fpdm fphm', 'hjje fpqqlsh unionMerchantId operatorId'>

type OrderDecision = RequestFields<'unionOrderId device_id unionMerchantId merchantInput operatorId'>
type OrderChange = RequestFields<'unionOrderId operatorId device_id'>

const ofEdition = () => ({ eventID: edition.eventID })

/** The message back end knows the app by names of its own, close to the stored ones but not the same. */
function forApp() {
  const app = { vovudOru: 'vovudoru', lumaTide: 'LumaTide' }[LocalStore.get('appName', '')]
  return app ? { app } : {}
}

export const AccountCenter = {
  // Take-out orders and delivery
  queryOrderDetailView: operation<OrderDetail>('queryOrderDetailView'),
  orderAccept: operation<{}, OrderDecision>('acceptOrder'),
  orderReject: operation<{}, OrderDecision>('rejectOrder'),
  deliverySelect: operation<{ data: DeliveryWays | null }>('selectDelivery'),
  deliveryDada: operation<
    { result: { distance: Code; fee: Code; deliveryNo: Code } },
    OrderChange & RequestFields<'deliveryWay'>
  >('DadaDelivery'),
  deliverySF: operation<{}, OrderChange & RequestFields<'deliveryWay'>>('SFDelivery'),
  deliveryConfirm: operation<{}, OrderChange & RequestFields<'deliveryNo deliveryWay'>>('confirmDelivery'),
  deliveryAddMoney: operation<{}, RequestFields<'unionOrderId amount'>>('AddMoneyDelivery'),
  orderAdjust: operation('adjustOrder'),
  receiveGoodsConfirm: operation<{ msg: string }, RequestFields<'unionOrderId'>>('confirmReceiveGoods'),
  failedAuditReceive: operation<{ msg: string }, OrderChange & RequestFields<'remark isAgreed'>>('receiveFailedAudit'),
  deliveryModifySeller: operation<{ msg: string }, OrderChange>('modifySellerDelivery'),
  dispatchingUrge: operation<{ msg: string }, OrderChange>('urgeDispatching'),
  orderDeliveryEnd: operation<{ msg: string }, OrderChange>('deliveryEndOrder'),
  cancelRefund: operation<{ msg: string }, OrderChange>('cancelAndRefund'),
  orderCancel: operation<{ msg: string }, OrderChange & RequestFields<'isAgreed'>>('orderCancelOperate'),
  backCharge: operation<{ result: string }, OrderChange & { reason?: string }>('chargeback'),
  updatePayStatusOrderPay: operation<
    {},
    RequestFields<'unionOrderId payStatus payWay unionStoreId unionMerchantId operatorId operatorName'>
  >('updatePayStatus'),
  fetchTakeOutConfig: operation<{ data: TakeOutConfig | null; res: DeliveryWays | null }>('fetchTakeOutConfig'),
  updateTakeOutConfig: operation<{}, RequestFields<'merchant_id name value'>>('updateTakeOutConfig'),
  getMerchantOrderDetail: operation('getMerchantOrderDetail'),
  getDadaConfig: operation<{ dadaconfig: Onboarding.DadaAccount | null }>('getDadaConfig', MERCHANT_ONLY),
  dadaBind: operation<{}, Onboarding.DadaRequest>('dadaBind', MERCHANT_ONLY),
  dadaModify: operation<{}, Onboarding.DadaRequest>('dadaModify', MERCHANT_ONLY),
  dadaCancel: operation<{}, RequestFields<'quendalStoreId'>>('dadaCancel', MERCHANT_ONLY),

  // Invoices, limits and tax-office records
  patchInvoicePrint: operation<{}, RequestFields<'fpqqlsh jsbh'>>('patchInvoicePrint', { timeoutMs: SLOW_MS }),
  obsoleteInvoiceDiscard: operation<{}, VoidRequest>('obsoleteInvoiceDiscard', { timeoutMs: SLOW_MS }),
  queryInvoiceDetailView: operation<{ data: InvoiceRecord | null }>('queryInvoiceDetailView'),
  queryTicketQuotaConfig: operation<{ result: { allInvoiceLimit: Code; quarterLimit: Code } }>(
    'queryTicketQuotaConfig',
  ),
  updateTicketQuotaConfig: operation<{}, RequestFields<'unionMerchantId quarterLimit allInvoiceLimit'>>(
    'updateTicketQuotaConfig',
  ),
  invoiceExcessDetail: operation<{ data: InvoiceRecord | null }>('invoiceExcessDetail'),
  invoiceOperate: operation('invoiceOperate'),
  getInvoiceLimit: operation<{ result: Partial<Onboarding.InvoiceLimits>[] }>('getInvoiceLimit'),
  updateInvoiceLimit: operation<{}, Onboarding.InvoiceLimits & RequestFields<'unionMerchantId'>>('updateInvoiceLimit'),
  addLimitInvoice: operation('addLimitInvoice'),
  invoiceRepair: operation('invoiceRepair'),
  createInvoiceRecode: operation<{}, RequestFields<'unionMerchantId token invoiceImg', 'status fpqqlsh'>>(
    'createInvoice',
  ),
  getMerchantAppRecord: operation<{ result: { list?: TaxOfficeRecord[]; count?: Code } }>('getMerchantRecord'),
  uploadApplyData: operation<{}, ApplicationCopy>('uploadApplyData'),
  searchSKDevices_json: operation('searchSKDevices_json'),

  // Payments and the terminal
  queryTransDetailView: operation<{ result: TransRecord }>('queryTransDetailView'),
  addCashPay: operation<{}, RequestFields<'bizOrderNumber srcAmt walletType unionMerchantId unionOrderId'>>('PAY_CASH'),
  getPosInfo: operation<PosInfo>('Pos_Info'),
  getDeviceInfo: operation<{ invoice_status: Code }>('getDeviceInfo'),
  aliPay: operation<
    { json: { payString?: string } },
    RequestFields<'merchantid walletType srcAmt unionStoreId source goods_desc unionMerchantId memo bizOrderNumber notifyUrl'>
  >('aliPay'),

  // Messages
  getSystemMsg: operation<{ totalCount: Code; result: MessageCenterItem[] }>('REQUEST_SYSTEM_MSG', {
    as: 'posts',
    when: isSignedIn,
    add: ofEdition,
  }),
  getMsgV2: operation<{ count: Code; msg_list: MessageCenterItem[] }>('REQUEST_SYSTEM_MSG_v2', {
    as: 'get',
    when: isSignedIn,
    add: forApp,
  }),
  delKeySystemMsg: operation('DELETE_SYSTEM_MSG', { as: 'posts', add: ofEdition }),
  reportPromote: operation('REPORTS_MSG'),
  queryMsgConfig: operation<{ data: { value?: Code } }>('PAYMENT_MSG', { when: isSignedIn }),
  updateMsgConfig: operation<{}, RequestFields<'merchant_id name value'>>('UPDATE_PAYMENT_MSG'),
  fetchAllMsg: operation('ALL_MESSAGE'),
  updateMsgStatus: operation('UPDATE_MESSAGE_STATUS'),
  getMerchantUnreceivedPromote: operation('getUnreceivedPromote'),

  // Merchant, stores, staff and service opening
  getProperty: operation<{ result: UserProperty }>('getProperty', { when: isSignedIn }),
  getMerchantServiceStatus: operation<{ result: ServiceStatuses }>('getMerchantServiceStatus'),
  getMerchantStatus: operation('getMerchantStatus'),
  getThirdStatus: operation('getThirdStatus'),
  getStore: operation('getStore'),
  getThirdStore: operation<{ result: { storeid: Code; storename: string }[] }>('getThirdStore'),
  getStores: operation<{ result: { list?: Onboarding.StoreBindings[] } }>('getStores', MERCHANT_ONLY),
  storesMng: operation<Onboarding.RowsPage<Onboarding.DeliveryStore>>('storesMng', MERCHANT_ONLY),
  qdEmployeeManage: operation<{ result: { group?: PartnerEmployee[] } }>('qdStaffManage'),
  getOperatorInfo: operation<Onboarding.SalesmanReply>('getOperatorInfo', MERCHANT_ONLY),
  getQuendalOperatorInfo: operation('getOperatorInfoQuendal'),
  getMerchantTags: operation('getTags'),
  merchantSearchRe: operation<{ result: UserModel['xml'] & { yyzzmc: string; tag?: string } }>('merchantSearch'),
  searchSwjgdm: operation('searchSwjgdm'),
  getMerchantInfo: operation<Onboarding.RowsPage<{ merchantid: Code; name: string }>>('Merchants'),
  appMerchantSwitchLogin: operation('appSwitchLogin'),
  getQDcontacts: operation<{ result: QDcontacts }>('getQDcontacts'),
  closebussiness: operation<{}, RequestFields<'merchantid status type'>>('closebussiness'),
  ticketBusiness: operation<{}, RequestFields<'nsrsbh merchantId', 'platform'>>('ticketBusiness'),
  updateNsrsbh: operation<{}, RequestFields<'taxpayerId merchantId', 'platform'>>('nsrsbhMng'),
  ticketBusinessApp: operation('ticketBusinessApp'),

  // Payment registration
  getMerchantByBd: operation('PayRegister_GetMerchant'),
  getPayRegister: operation<PayRegisterDetail>('PayRegister_DETAIL'),
  getGateWayFields: operation<GateWayFieldSchema>('PayRegisterFields'),
  getGateWay: operation('PayRegister_GATEWAYS'),
  fetchWXCategory: operation<LookupReply>('FetchWXCategory'),
  fetchZFBCategory: operation<LookupReply>('FetchZFBCategory'),
  unionUploadImages: operation('REGISTER_UPLOAD'),

  // POS terminals, value-added services, pay agreement and banners
  productList: operation<Onboarding.RowsPage<Onboarding.PosProduct>>('productQuery', MERCHANT_ONLY),
  posApplyUpdate: operation<{ settlementID: Code }, Onboarding.OrderRequest>('posApply', MERCHANT_ONLY),
  posApplyMng: operation<Onboarding.RowsPage<Onboarding.PosApplyRecord>>('applyMngForApp', MERCHANT_ONLY),
  getPayAgreeMerchantInfo: operation<PayAgreementReply>('getPayAgreeMerchantInfo'),
  signAutoPay: operation<{}, PayAgreementRequest>('signAutoPay'),
  getAutoPayTrans: operation<{ result: { rows?: FeePayment[] } }>('getAutoPayTrans'),
  getBannerUrl: operation('getBannerUrl'),
  getBannerWithPolicyUrl: operation('getBannerWithPolicyUrl'),
}

import type { Code, UserModel } from '@/session/user'
import type { Fields, RequestFields } from '../backend/reply'
import type { CommodityCodeItem } from '../replies/invoices'
import type { ListedProduct } from '../replies/merchant'
import type * as Onboarding from '../replies/onboarding'
import type { DeliveryRequest } from '../replies/orders'
import type { OwnEmployee } from '../replies/staff'
import { MERCHANT_ONLY, operation } from './operation'
import type { Applicant, LookupReply, SettlementRequest } from './payRegister'

type Employee = RequestFields<'operatorAccount operatorRoles storeSel phoneEmployee name symbol'>

/** Areas and branches count whatever the `code` beside them says. */
const AREAS = { success: { code: 0, data: true, areaCode: true } } as const

export const EventReport = {
  // Sign-in, lock-out and device
  IsKorvelMerchant: operation('IsKorvelMerchant'),
  checkFirstLogin: operation('CheckFirstLogin'),
  login: operation<{ result: Partial<UserModel> }>('EVENT_LOGIN'),
  login_qd: operation<{ result: Partial<UserModel>; xml: { body?: { output?: UserModel['xml'] } } }>('EVENT_LOGIN_QD'),
  login_tianjin: operation('EVENT_LOGIN_TIANJIN'),
  checkAccountLockout: operation('checkAccountLockout'),
  sendUnlockUserVerifyCode: operation('sendUnlockUserVerifyCode'),
  submitUnlockUser: operation('submitUnlockUser'),
  unlockQdUser: operation<{}, RequestFields<'email deviceId verifyCode'>>('unlockQdUser'),
  deleteLoginFailRecord: operation('deleteLoginFailRecord'),
  checkRegisteredAccount: operation('checkRegisteredAccount'),
  sendLoginVerifyCode: operation('sendLoginVerifyCode'),
  submitVerifyCodeLogin: operation('submitVerifyCodeLogin'),
  syncDevice: operation<{}, RequestFields<'deviceNo unionMerchantId terminalSymbol unionStoreId'>>('deviceSync'),

  // Passwords and verification codes
  updatePwd: operation('EVENT_UPDATE_PWD'),
  verifycodeForRegister: operation('EVENT_VERIFYCODE_REG'),
  modifyPassword: operation('modifyPassword'),
  forgetPsd: operation('EVENT_FORGET_PSD'),
  updatePsd: operation('LEDRO_UPDATE_PWD'),
  forgetPsd_qd: operation<{}, RequestFields<'email password captcha'>>('EVENT_FORGET_PSD_QD'),
  requestCode: operation('REQUEST_CODE'),
  requestCode_qd: operation('REQUEST_CODE_QD'),
  verifycodeForForgetPsw: operation('verifycodeForForgetPsw'),
  getQdCode: operation('getQdCaptcha'),

  // Merchant registration and merchant data
  detail: operation<{ result: Partial<UserModel> }>('EVENT_DETAIL'),
  merchant_detail: operation<{ result: Partial<UserModel> }>('MERCHANT_DETAIL'),
  modifyMerchantInfo: operation<{ merchant: [merchant: UserModel['merchant_info'], account: Partial<UserModel>] }>(
    'modifyMerchantInfo',
  ),
  registerTenant1: operation('REGISTER_TENANT'),
  merchant_register: operation<
    { result: { user?: Partial<UserModel> } },
    RequestFields<'operatorTel merchantTel type password province city smsToken verifycode'>
  >('merchant_register'),
  echoMerchantImages: operation('echoMerchantImages'),
  AppendInfo: operation<{
    result: { merchant_append?: Record<`${'exclusive' | 'agent' | 'platform'}SupportTel`, string | null> }
  }>('merchantAppendInfo'),
  checkQdBD: operation<{ result: { email?: string } }>('CHECKQDBD'),
  checkKorvelBD: operation<{ result: { id: Code; channelId: Code } }>('CHECKKVBD'),
  RegisterMerchantQD: operation<
    { msg: string },
    RequestFields<'username companyname nsrsbh servicenum', 'captcha merchantId'>
  >('RegisterQDMerchant'),
  korvelMerchantBind: operation<{}, RequestFields<'channelId merchantId operatorId type'>>('merchantBind'),
  qdMerchantMark: operation<{}, RequestFields<'merchantId operatorId'>>('MerchantMarkQd'),
  getArea: operation<{ list: { id: Code; provinceName: string; cityName: string }[] }>('REQUEST_AREA', {
    success: { list: true },
  }),
  invoiceInfoSetUpdate: operation('invoiceInfoSetUpdate'),
  getSimkeyMerchantDetail: operation('simkeyMerchantDetail'),

  // Payment registration
  registerInfor1: operation<{}, Applicant & Fields>('REGISTER_INFOR'),
  registerBank: operation<{}, SettlementRequest>('REGISTER_BANK'),
  commit: operation<{}, RequestFields<'gateWay unionMerchantId terminalType ext1'>>('COMMIT'),
  removeImg: operation<{}, RequestFields<'unionMerchantId fileName'>>('REMOVEIMG'),
  getArea_jinjian: operation<LookupReply>('REQUEST_AREA_JINJIAN', AREAS),
  getArea_jinjian_sheng: operation<LookupReply>('REQUEST_AREA_JINJIAN_SHENG', AREAS),
  getBranch_jinjian_sheng: operation<LookupReply>('REQUEST_BANK_JINJIAN_SHENG', AREAS),
  getAreaCode_sheng: operation<LookupReply>('REQUEST_AREACODE_SHENG', AREAS),

  // Service statuses and counts
  getQdInvoiceStatus: operation<{ result: { invoiceStatusValue: Code; invoiceStatusStr: string } }>(
    'getQdInvoiceStatus',
  ),
  getThirdOrderStatus: operation<{ result: { orderStatusValue: Code; orderStatusStr: string } }>(
    'getThirdOrderStatus',
    MERCHANT_ONLY,
  ),
  grantTransService: operation<{}, RequestFields<'unionMerchantId'>>('grantTransService'),
  getKorvelTransStatus: operation('getKorvelTransStatus'),
  getQdMerchantInvoiceStatus: operation('getQdMerchantInvoiceStatus'),
  getQdThirdOrderStatus: operation('getQdThirdOrderStatus'),
  getQdTransStatus: operation('getQdTransStatus'),
  getOrderCountByCircle: operation('getOrderCountByCircle'),
  getInvoiceCountByCircle: operation('getInvoiceCountByCircle'),
  getTransCountByCircle: operation('getTransCountByCircle'),

  // Staff
  getEmployee: operation<{ data: OwnEmployee[] }>('getEmployee'),
  getEmployee_QD: operation<{ result: { id: Code; name: string; storeId: Code }[] }>('getEmployee_QD'),
  KVswitchEmployee: operation<{}, RequestFields<'id isenable'>>('switchEmployee'),
  KVupdateEmployee: operation<{}, Employee & RequestFields<'employeeId'>>('updateEmployee'),
  KVaddEmployee: operation<{}, Employee & RequestFields<'merchantId password'>>('addEmployee'),

  // Value-added services, legal products and mall orders
  korvelGetVAS: operation<Onboarding.RowsPage<Onboarding.VasOffer>>('getVAS', MERCHANT_ONLY),
  korvelGetVASBalance: operation<Onboarding.RowsPage<Onboarding.VasBalance>>('getVASBalance', MERCHANT_ONLY),
  korvelGetVASLog: operation<Onboarding.RowsPage<Onboarding.VasPurchaseRecord>>('getVASLog', MERCHANT_ONLY),
  korvelAddVAS: operation<{}, RequestFields<'merchantid categoryID'>>('addVAS', MERCHANT_ONLY),
  korvelGetOrder: operation<{ settlementID: Code }, Onboarding.SettlementOrderRequest>('korvelGetOrder', MERCHANT_ONLY),
  getLegalProductList: operation<{ productInfo: ListedProduct[] }>('getLegalProduct'),
  querySettlements: operation('settlements'),

  // Commodity codes, express delivery and protocols
  CommoditySearch: operation('invoiceCommoditySearch'),
  CommodityZnfm: operation<{ data: CommodityCodeItem[] | Record<string, CommodityCodeItem> }>('invoiceCommodityznfm'),
  getCityCode: operation('getCityCode'),
  editDelivery: operation<{ result: { deliveryNo: Code } }, DeliveryRequest>('editDelivery'),
  getDeliveryFreight: operation<{ result: { fee?: { fee: Code; distance: Code } } }>('getDeliveryFreight'),
  createDelivery: operation<{}, RequestFields<'deliveryNo'>>('createDelivery'),
  getProtocolDetail: operation<{ rows: string }>('getProtocolDetail'),
  getHighestVersion: operation<{ result: string }>('getHighestVersion'),
}

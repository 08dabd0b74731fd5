import { SERVER_ENV } from '@/platform/configuration'

/** Every address of the back end by its url key, grouped by host key and path prefix. */
const ADDRESSES = {
  HOST: {
    '/api/app/': {
      merchantImageRegister: 'merchant/imageRegister',
    },
    '/api/bizApp/': {
      getBannerUrl: 'advert/detail',
      getBannerWithPolicyUrl: 'advert/query',
    },
    '/api/mall/': {
      APP_ENTRY_LIST: 'entry/list',
      APP_ENTRY_EDIT: 'entry/edit',
      settlements: 'query/settlements',
    },
    '/api/merchant/': {
      appSwitchLogin: 'appSwitchLogin',
      IsKorvelMerchant: 'isKorvelMerchant',
      CHECKKVBD: 'checkKorvelBD',
      getQdCaptcha: 'getQdCaptcha',
      RegisterQDMerchant: 'RegisterQDMerchant',
      EVENT_LOGIN: 'login',
      CheckFirstLogin: 'checkFirstLogin',
      EVENT_DETAIL: 'detail',
      merchant_register: 'merchantUserRegister',
      modifyMerchantInfo: 'modifyMerchantInfo',
      EVENT_FORGET_PSD: 'forgetpsd',
      LEDRO_UPDATE_PWD: 'updatepsd',
      MerchantMarkQd: 'qdMerchantMark',
      qdStaffManage: 'qdStaffManage',
      merchantSearch: 'merchantSearchRe',
      searchSwjgdm: 'searchSwjgdm',
      merchantAppendInfo: 'merchantAppendInfo',
      checkAccountLockout: 'checkAccountLockout',
      sendUnlockUserVerifyCode: 'sendUnlockUserVerifyCode',
      submitUnlockUser: 'submitUnlockUser',
      unlockQdUser: 'unlockQdUser',
      deleteLoginFailRecord: 'deleteLoginFailRecord',
      checkRegisteredAccount: 'checkRegisteredAccount',
      sendLoginVerifyCode: 'sendLoginVerifyCode',
      submitVerifyCodeLogin: 'submitVerifyCodeLogin',
      updateStatusAuthByPosPlat: 'updateAuthStatus',
      getMerchantUnAuth: 'getMerchantUnAuth',
      Merchants: 'operator/merchant',
      EVENT_LOGIN_TIANJIN: 'tianjin/login',
      MERCHANT_DETAIL: 'id/detail',
      getOperatorInfo: 'get/operator',
      getThirdOrderStatus: 'app/order/status',
      getKorvelTransStatus: 'app/korvel/trans/status',
      getQdInvoiceStatus: 'app/qd/invoice/status',
      echoMerchantImages: 'app/echo/images',
      getOrderCountByCircle: 'order/count',
      getTransCountByCircle: 'trans/count',
      getInvoiceCountByCircle: 'invoice/count',
      EVENT_VERIFYCODE_REG: 'tel/exists',
      REQUEST_CODE: 'tel/exists',
      CHECK_VERSION: 'check/version',
      addLimitInvoice: 'add/limit/invoice',
      modifyPassword: 'modify/limit/invoice',
      verifycodeForForgetPsw: 'verifycode/forget/psw',
      grantTransService: 'app/grantTransService',
      closebussiness: 'invoice/closebussiness',
      getEmployee: 'get/Employee',
      switchEmployee: 'switch/Employee',
      updateEmployee: 'update/Employee',
      addEmployee: 'add/Employee',
      merchantBind: 'channel/merchantBind',
      getVAS: 'get/VAS',
      getVASBalance: 'get/VASBalance',
      getVASLog: 'get/VASLog',
      addVAS: 'add/VAS',
      korvelGetOrder: 'get/order',
      getTags: 'get/tags',
      getUnreceivedPromote: 'get/unreceivedPromote',
      promoteReport: 'promote/report',
      getProtocolDetail: 'protocol/getProtocolDetail',
      getHighestVersion: 'protocol/getHighestVersion',
      getProperty: 'get/property',
      invoiceInfoSetUpdate: 'invoiceConfigManage/invoiceInfoSetUpdate',
    },
    '/api/payAgreement/': {
      getPayAgreeMerchantInfo: 'merchantInfo',
      signAutoPay: 'signAutoPay',
      getAutoPayTrans: 'autoPayTrans',
    },
    '/api/pos/': {
      simkeyMerchantDetail: 'simkey/merchantDetail',
      superviseTelConfig: 'simkey/superviseTelConfig',
    },
    '/api/user/': {
      PayRegister_GetMerchant: 'get/getMerchantByBd',
      REGISTER_TENANT: 'register',
      REQUEST_AREA: 'getArea',
      EVENT_UPDATE_PWD: 'update/password',
      ticketBusiness: 'update/merchant/nsrsbh',
      nsrsbhMng: 'invoiceBiz/updatemng',
      getQDcontacts: 'getQDcontacts',
      productQuery: 'product/list',
      storesMng: 'stores/mng',
      posApply: 'pos/apply/update',
      applyMngForApp: 'pos/applyMngForApp',
      getLegalProduct: 'product/legalValue',
    },
    '/durudovazudo/': {
      skuDetail: 'skuDetail/index.html',
    },
    '/operator/': {
      getMerchantOrderDetail: 'wmOrderBiz/mng',
    },
  },
  HOST2: {
    '/api/bizApp/': {
      getThirdStore: 'getThirdStore',
    },
    '/api/invoice/': {
      getMerchantRecord: 'listAll',
    },
    '/api/posPlat/': {
      createInvoice: 'createInvoice',
    },
  },
  HOST3: {
    '/api/bizApp/': {
      statisticPanel: 'statistic/panel',
      getMerchantServiceStatus: 'getMerchantStatus',
      getQdMerchantServiceStatus: 'getQdMerchantStatus',
      getStore: 'getStoreList',
      getDadaConfig: 'dada/getDadaConfig',
      dadaBind: 'dada/bind',
      dadaModify: 'dada/modify',
      dadaCancel: 'dada/cancel',
      getStores: 'merchant/stores',
    },
    '/api/commonData/': {
      REQUEST_AREA_JINJIAN: 'multiStep/fetchArea',
      REQUEST_AREA_JINJIAN_SHENG: 'shengPay/fetchArea',
      REQUEST_BANK_JINJIAN_SHENG: 'shengPay/fetchBankBranchInfo',
      FetchWXCategory: 'multiStep/fetchWXCategory',
      FetchZFBCategory: 'multiStep/fetchZFBCategory',
      REQUEST_AREACODE_SHENG: 'shengPay/wxToSheng',
    },
    '/api/delivery/': {
      selectDelivery: 'merchant/logistics',
      DadaDelivery: 'precreate',
      SFDelivery: 'create',
      confirmDelivery: 'confirm',
      AddMoneyDelivery: 'settip',
      confirmReceiveGoods: 'jdhome/confirmReceiveGoods',
      receiveFailedAudit: 'jdhome/receiveFailedAudit?XDEBUG_SESSION_START=',
      modifySellerDelivery: 'jdhome/modifySellerDelivery',
      urgeDispatching: 'jdhome/urgeDispatching',
      deliveryEndOrder: 'jdhome/deliveryEndOrder',
      cancelAndRefund: 'jdhome/cancelAndRefund',
    },
    '/api/express/': {
      getCityCode: 'city_list',
      editDelivery: 'add_edit',
      getDeliveryFreight: 'cal_fee',
      createDelivery: 'create',
    },
    '/api/invoice/': {
      INVOICE_STATISTIC: 'posStatistic',
      INVOICE_DETAIL: 'detail',
      INVOICE_INVALID: 'discard',
      INVOICE_REPORT: 'data/report',
      queryTicketQuotaConfig: 'limit/search',
      updateTicketQuotaConfig: 'limit/update',
      queryInvoiceDetailView: 'detail',
      obsoleteInvoiceDiscard: 'discard',
      patchInvoicePrint: 'print',
      uploadApplyData: 'data/apply',
      invoiceCommoditySearch: 'commodity/search',
      invoiceCommodityznfm: 'commodity/znfm',
      invoiceConstants: 'constants',
      invoiceRepair: 'patch',
    },
    '/api/invoiceBind/': {
      ticketBusinessApp: 'invoice/register/app',
    },
    '/api/vovudOru/': {
      getInvoiceLimit: 'invoice/limit/search',
      updateInvoiceLimit: 'invoice/limit/update',
    },
    '/api/misc/': {
      QR_EDIT: 'codecard/edit',
    },
    '/api/order/': {
      ORDER_LIST_VIEW: 'list',
      queryOrderDetailView: 'detail',
      acceptOrder: 'accept',
      rejectOrder: 'reject',
      adjustOrder: 'jdhome/adjustOrder?XDEBUG_SESSION_START=',
      orderCancelOperate: 'jdhome/orderCancelOperate',
      chargeback: 'chargeback',
      updatePayStatus: 'updatePayStatus',
      orderConstants: 'constants',
    },
    '/api/pay/': {
      aliPay: 'app',
    },
    '/api/payRegister/': {
      REGISTER_INFOR: 'basic',
      REGISTER_BANK: 'settlement',
      REGISTER_UPLOAD: 'images',
      COMMIT: 'commit',
      REMOVEIMG: 'deleteImages',
      PayRegister_DETAIL: 'detail',
      PayRegisterFields: 'fields',
      PayRegister_GATEWAYS: 'gateways',
    },
    '/api/pos/': {
      Merchant_Pubkey_Upload: 'key',
    },
    '/api/posPlat/': {
      updateTakeOutConfig: 'merchant/updateconfig',
      fetchTakeOutConfig: 'merchant/config',
      getThirdStatus: 'getStatus/getThirdStatus',
      Pos_Info: 'pos/info',
      PAYMENT_MSG: 'merchant/queryconfig',
      UPDATE_PAYMENT_MSG: 'merchant/updateconfig',
      getDeviceInfo: 'pos/info',
      deviceSync: 'syn/posdevice',
    },
    '/api/trans/': {
      TRANS_LIST_VIEW: 'listAll',
      TRANS_STATISTIC: 'statistic',
      PAY_CASH: 'add',
      refund_Operater: 'refund',
      detail_Operater: 'detail',
      queryTransDetailView: 'detail',
      transConstants: 'constants',
    },
  },
  HOST4: {
    '/api/vovudoru/': {
      CHECKQDBD: 'checkQdBD',
      EVENT_LOGIN_QD: 'login',
      getOperatorInfoQuendal: 'get/operator',
      getQdThirdOrderStatus: 'getQdMerchantOrderStatus',
      getQdTransStatus: 'getQdMerchantTransStatus',
      getQdMerchantInvoiceStatus: 'getQdMerchantInvoiceStatus',
      REQUEST_CODE_QD: 'send/verifycode',
      EVENT_FORGET_PSD_QD: 'forgetpsd',
      getEmployee_QD: 'get/employee',
    },
  },
  PRO: {
    '/api/invoice/': {
      EXCESS_INVOICE_LIST_VIEW: 'listAll',
      INVOICE_LIST_VIEW: 'listAll',
      invoiceExcessDetail: 'detail',
      invoiceOperate: 'operateExceeded',
    },
  },
  DEROZUZUR: {
    '/payment/': {
      PAY_UNION_URL: 'reverse',
      PAY_QUERY_URL: 'query',
      PAY_REFUND_URL: 'refund',
    },
    '/qrcode': {
      PAY_QR_CODE: '',
    },
  },
  PUSH: {
    '/api/push/': {
      REQUEST_SYSTEM_MSG: 'send?api=PushServiceForPOS&apiKey=getNotificationList',
      DELETE_SYSTEM_MSG: 'send?api=PushServiceForPOS&apiKey=deleteMsgByKeys',
    },
    '/api/v2/': {
      REQUEST_SYSTEM_MSG_v2: 'notifications',
      REPORTS_MSG: 'reports',
    },
  },
  OPENPLAT: {
    '/api/openplat/': {
      getMerchantAuth: 'getMerchantAuth',
      updateAtuhStatus: 'updateAuthStatus',
    },
  },
} as const

type Addresses = typeof ADDRESSES
type Known = {
  [Host in keyof Addresses]: { [Prefix in keyof Addresses[Host]]: keyof Addresses[Host][Prefix] }[keyof Addresses[Host]]
}[keyof Addresses]

/** Named by operations, but no address was ever given to them: they send nothing and fail like a lost connection. */
type Homeless = 'ALL_MESSAGE' | 'UPDATE_MESSAGE_STATUS' | 'getMerchantStatus' | 'searchSKDevices_json'

export type UrlKey = Known | Homeless

const paths = new Map<string, { host: string; path: string }>()
for (const [host, groups] of Object.entries(ADDRESSES))
  for (const [prefix, keys] of Object.entries(groups))
    for (const [key, path] of Object.entries(keys as Record<string, string>))
      paths.set(key, { host, path: prefix + path })

/** The full address of a url key, or nothing when there is none. */
export function addressOf(key: string): string | undefined {
  const entry = paths.get(key)
  const host = entry && SERVER_ENV.get(entry.host)
  return host && host + entry.path
}

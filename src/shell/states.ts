import type { AuthRecord } from '@/home/authorisations/authorisations'
import type { GoodsRecord } from '@/invoice/config/goods/goods'
import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import type { ApplyStatusRecord, PurchasedGroup } from '@/invoice/gateway/documents/stockReplies'
import type { ScannedCard } from '@/merchant/codeCard'
import type { Store } from '@/merchant/stores'
import type { ImageField } from '@/onboarding/payment/pictures/MerchantEletrInfoCtrl'
import type { PayItem } from '@/onboarding/purchase/AliPaySrv'
import type { ListedDelivery } from '@/orders/delivery/deliveryOrder'
import type { Period } from '@/reportList/period'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { ApplyManage } from '@/taxoffice/applications/applyManage'
import type { HandOff } from '@/taxoffice/apply/handOff'
import { param, screen } from '@/ui/navigation'

const text = param<string>()
const code = param<string | number>()
const record = param<object>()

const SALE = ['kpje', 'order_no', 'order_type', 'isCodeInvoice', 'isEditInvoice', 'isHZInvoice'] as const
const ENTRY_PATH = ':fplxdm/:kpje/:order_no/:order_type/:isCodeInvoice/:isEditInvoice/:isHZInvoice/:datestamp/:tspz'
const entryScreen = () => import('@/invoice/issue/entry/templates/invoiceJuan.vue')
const entry = {
  params: {
    invoiceDetailInfo: param<object | ''>(),
    copyInvoiceInfo: record,
    minuInvoiceInfo: record,
    fpdm: text,
    fphm: text,
  },
  optional: [...SALE, 'tspz' as const],
}

/** Every screen of the app. */
export const states = {
  'tab.dash': screen('/tab/dash', () => import('@/home/templates/homePage.vue'), { tab: true }),
  messageCenter: screen('/msgCenter', () => import('@/home/messages/templates/messageCenter.vue'), {
    params: { tabNo: 0 },
    keep: true,
  }),
  sysMsgList: screen('/sysMsgList', () => import('@/home/messages/templates/sysMsgListView_new.vue')),
  quaryThirdOrderMsg: screen('/quaryThirdOrderMsg', () => import('@/home/messages/templates/thirdOrderMsgView.vue')),
  queryVovudOruSystemMsg: screen(
    '/queryVovudOruSystemMsg',
    () => import('@/home/messages/templates/vovudOruSystemMsgView.vue'),
  ),
  quaryExcessInvoiceMsg: screen(
    '/quaryExcessInvoiceMsg',
    () => import('@/home/messages/templates/excessInvoiceMsgView.vue'),
  ),
  'tab.statistic': screen('/tab/statistic', () => import('@/home/reports/templates/tab-statistic.vue'), {
    keep: true,
    tab: true,
  }),
  orderListView: screen('/orderListView', () => import('@/orders/takeOut/templates/tab-orderListView.vue'), {
    params: { queryType: param<Period>() },
  }),
  invoiceListView: screen(
    '/invoiceListView',
    () => import('@/invoice/records/list/templates/tab-invoiceListView.vue'),
    { params: { queryType: param<Period>() }, keep: true },
  ),
  transListView: screen('/transListView', () => import('@/payment/records/templates/transListView.vue'), {
    params: { queryType: param<Period>() },
  }),
  transDetailsView: screen('/transDetailsView', () => import('@/payment/records/templates/transDetailsView.vue'), {
    params: { bizOrderNumber: text },
  }),
  orderDetailsView: screen('/orderDetailsView', () => import('@/orders/takeOut/templates/tab-orderDetailsView.vue'), {
    params: { unionOrderId: text },
  }),
  invoiceDetailsView: screen(
    '/invoiceDetailsView/:fpqqlsh',
    () => import('@/invoice/records/detail/templates/tab-invoiceDetailsView.vue'),
    {
      params: { fphm: text, fpdm: text, order_no: text, order_type: code, xxdbh: text, record: param<InvoiceRecord>() },
    },
  ),
  'tab.management': screen('/tab/management', () => import('@/home/templates/tab-management.vue'), {
    keep: true,
    tab: true,
  }),
  naviInvoice: screen('/naviInvoice', () => import('@/invoice/home/templates/naviInvoice.vue'), {
    params: { item: code, order_no: text, order_type: code, invoiceDetailInfo: param<object | ''>() },
  }),
  expressConfig: screen('/tab/expressConfig', () => import('@/orders/settings/templates/expressConfig.vue')),
  expressManage: screen('/expressManage', () => import('@/orders/delivery/templates/expressManage.vue')),
  expressDetail: screen('/expressDetail', () => import('@/orders/delivery/templates/expressDetailsView.vue'), {
    params: { expressInfo: param<ListedDelivery>() },
  }),
  settingMng: screen('/settingMng', () => import('@/home/templates/settingMng.vue'), { keep: true }),
  merchantSettingMng: screen('/merchantSettingMng', () => import('@/home/management/templates/merchantSettingMng.vue')),
  EmployeeMng: screen('/EmployeeMng', () => import('@/home/management/templates/employeeMng.vue'), { keep: true }),
  EmployeeMngAdd: screen('/EmployeeMngAdd', () => import('@/home/management/templates/employeeMngAdd.vue'), {
    params: { staffid: code },
  }),
  aboutVovudoru: screen('/aboutVovudoru', () => import('./about/templates/about.vue'), { keep: true }),
  authList: screen('/authList', () => import('@/home/authorisations/templates/AuthList.vue'), { keep: true }),
  authDetail: screen('/authDetail', () => import('@/home/authorisations/templates/AuthDetail.vue'), {
    params: { item: param<Partial<AuthRecord>>({}) },
    keep: true,
  }),
  bluetoothMng: screen('/bluetoothMng', () => import('@/payment/printer/templates/bluetoothMng.vue'), {
    params: { printSimkeyInvoice: false, printCodeInvoice: false },
  }),
  takeOutConfig: screen('/tab/takeOutConfig', () => import('@/orders/settings/templates/takeOutConfig.vue'), {
    keep: true,
  }),
  msgConfig: screen('/msgConfig', () => import('@/home/messages/templates/msgConfig.vue'), { keep: true }),
  updatePassWord: screen('/updatePassWord', () => import('@/account/recovery/templates/merchanteUpdatePsd.vue')),
  merchantRegisterThird: screen(
    '/merchantRegisterThird',
    () => import('@/account/registration/templates/merchantRegisterThird_new.vue'),
    { params: { isLogined: false } },
  ),
  customerService: screen('/customerService', () => import('./about/templates/customerService.vue'), { keep: true }),
  invoiceConfig: screen('/invoiceConfig', () => import('@/invoice/config/device/templates/invoiceConfig.vue'), {
    keep: true,
  }),
  invoiceJuan: screen(`/invoiceJuan/${ENTRY_PATH}`, entryScreen, entry),
  invoicingNew: screen(
    '/invoicingDetail/:isCodeInvoice/:isEditInvoice/:datestamp',
    () => import('@/invoice/issue/confirm/templates/invoicing_new.vue'),
    {
      params: { invoiceParams: param<InvoiceForm>() },
      optional: ['isCodeInvoice', 'isEditInvoice'],
    },
  ),
  invoiceIssued: screen(`/invoiceIssued/${ENTRY_PATH}`, entryScreen, entry),
  HZInvoiceZhuang: screen(
    '/HZInvoiceZhuang/:fplxdm/:kpje/:order_no/:order_type/:isCodeInvoice/:isEditInvoice/:isHZInvoice',
    () => import('@/invoice/issue/redLetter/templates/HZInvoiceZhuang.vue'),
    { params: { copyInvoiceInfo: record, minuInvoiceInfo: record }, optional: [...SALE] },
  ),
  functionCheckView: screen(
    '/functionCheckView',
    () => import('@/invoice/maintenance/deviceCheck/templates/tab-functionCheck.vue'),
    { params: { queryType: param<Period>() } },
  ),
  invoiceQuotaConfig: screen(
    '/invoiceQuotaConfig',
    () => import('@/invoice/records/quota/templates/invoiceQuotaConfig.vue'),
    { keep: true },
  ),
  invoiceSPBMConfig: screen(
    '/invoiceSPBMConfig',
    () => import('@/invoice/config/goods/list/templates/invoiceSPBMConfig.vue'),
  ),
  invoiceSPBMDetail: screen(
    '/invoiceSPBMDetail',
    () => import('@/invoice/config/goods/form/templates/invoiceSPBMDetail.vue'),
    { params: { goods: param<GoodsRecord>() } },
  ),
  addInvoiceSPBMDetail: screen(
    '/addInvoiceSPBMDetail/:fplxdm',
    () => import('@/invoice/config/goods/form/templates/addInvoiceSPBMDetail.vue'),
    { optional: ['fplxdm'], keep: true },
  ),
  invoiceSPBMList: screen(
    '/invoiceSPBMList/:pid',
    () => import('@/invoice/config/goods/codes/templates/invoiceSPBMList.vue'),
    { params: { depth: 1 }, keep: true },
  ),
  onlineApply: screen('/onlineApply', () => import('@/taxoffice/menu/templates/onlineApply.vue'), { keep: true }),
  onlineApplyVerify: screen('/onlineApplyVerify', () => import('@/taxoffice/apply/templates/onlineApplyVerify.vue'), {
    keep: true,
  }),
  onlineApplyDetail: screen('/onlineApplyDetail', () => import('@/taxoffice/apply/templates/onlineApplyDetail.vue'), {
    params: { fpslobj: param<HandOff>() },
    keep: true,
  }),
  onlineApplyManage: screen(
    '/onlineApplyManage',
    () => import('@/taxoffice/applications/templates/onlineApplyManage.vue'),
    { keep: true },
  ),
  applicationInvoiceListView: screen(
    '/applicationInvoiceListView',
    () => import('@/taxoffice/applications/templates/tab-applicationInvoiceListView.vue'),
    {
      params: { startDate_applyForData: text, endDate_applyForData: text, applyManage: param<ApplyManage>() },
    },
  ),
  applicationInvoiceDetail: screen(
    '/applicationInvoiceDetail',
    () => import('@/taxoffice/applications/templates/tab-applicationInvoiceDetailsView.vue'),
    { params: { item: param<ApplyStatusRecord>() } },
  ),
  onlineApplyLGTBCX: screen(
    '/onlineApplyLGTBCX',
    () => import('@/taxoffice/purchases/templates/onlineApplyLGTBCX.vue'),
    { keep: true },
  ),
  onlineApplySynch: screen('/onlineApplySynch', () => import('@/taxoffice/purchases/templates/onlineApplySynch.vue'), {
    params: { jsbh: text },
  }),
  onlineApplyGPLRDetail: screen(
    '/onlineApplyGPLRDetail',
    () => import('@/taxoffice/purchases/templates/onlineApplyGPLRDetail.vue'),
    { params: { item: param<PurchasedGroup>(), jsbh: text } },
  ),
  buyInvoiceIntoDevice: screen(
    '/buyInvoiceIntoDevice',
    () => import('@/taxoffice/purchases/templates/buyInvoiceIntoDevice.vue'),
    { keep: true },
  ),
  invoiceInfoConfig: screen(
    '/invoiceInfoConfig',
    () => import('@/invoice/config/seller/templates/invoiceInfoConfig.vue'),
  ),
  voidInvoiceInvalid: screen(
    '/voidInvoiceInvalid',
    () => import('@/taxoffice/blankInvoice/templates/voidInvoiceInvalid.vue'),
  ),
  fpcyResult: screen('/fpcyResult', () => import('@/invoice/maintenance/verification/templates/fpcyResult.vue'), {
    params: { fpcyResultParams: record },
  }),
  invoicePatch: screen('/invoicePatch', () => import('@/invoice/maintenance/repair/templates/invoicePatch.vue'), {
    keep: true,
  }),
  invoiceRepair: screen('/invoiceRepair', () => import('@/invoice/maintenance/repair/templates/invoiceRepair.vue'), {
    keep: true,
  }),
  invoiceUploadAndCheck: screen(
    '/invoiceUploadAndCheck',
    () => import('@/invoice/maintenance/uploadStatus/templates/invoiceUploadAndCheck.vue'),
    { keep: true },
  ),
  uploadAndCheckDetail: screen(
    '/uploadAndCheckDetail',
    () => import('@/invoice/records/excess/templates/tab-uploadAndCheckDetailView.vue'),
    { params: { record: param<InvoiceRecord>() } },
  ),
  invoiceQueryCount: screen(
    '/invoiceQueryCount',
    () => import('@/invoice/maintenance/statistics/templates/invoiceQueryCount.vue'),
    { keep: true },
  ),
  invoiceCB: screen('/invoiceCB', () => import('@/invoice/maintenance/reporting/templates/invoiceCB.vue'), {
    keep: true,
  }),
  quaryExcessInvoice: screen(
    '/quaryExcessInvoice',
    () => import('@/invoice/records/excess/templates/excessInvoiceQueryView.vue'),
    { params: { status: code } },
  ),
  serviceApply: screen('/serviceApply', () => import('@/onboarding/serviceApply/templates/tab-serviceApply.vue')),
  orderBusiness: screen('/orderBusiness', () => import('@/onboarding/takeOut/templates/orderBusiness.vue')),
  'order-selectStore': screen(
    '/order-selectStore',
    () => import('@/onboarding/takeOut/templates/order-selectStore.vue'),
    { params: { storeList: param<Store[]>() }, keep: true },
  ),
  'order-platform': screen('/order-platform', () => import('@/onboarding/takeOut/templates/order-platform.vue'), {
    params: { store: param<Store>() },
  }),
  'order-dada': screen('/order-dada', () => import('@/onboarding/takeOut/templates/order-dada.vue'), {
    params: { storeId: code },
  }),
  'order-success': screen('/order-success', () => import('@/onboarding/takeOut/templates/order-success.vue')),
  applyForBusinessStatusPosition: screen(
    '/applyForBusinessStatusPosition',
    () => import('@/onboarding/takeOut/templates/applyForBusinessStatusPosition.vue'),
  ),
  posMng: screen('/posMng', () => import('@/onboarding/pos/templates/posMng.vue')),
  productList: screen('/productList', () => import('@/onboarding/pos/templates/productList.vue')),
  posApplyQuery: screen('/posApplyQuery', () => import('@/onboarding/pos/templates/posApplyQuery.vue')),
  accountCenter: screen('/accountCenter', () => import('@/onboarding/valueAdded/templates/accountCenter.vue')),
  valueAddedService: screen(
    '/valueAddedService',
    () => import('@/onboarding/valueAdded/templates/valueAddedService.vue'),
  ),
  purchaseValueAddedService: screen(
    '/purchaseValueAddedService',
    () => import('@/onboarding/valueAdded/templates/purchaseValueAddedService.vue'),
  ),
  logValueAddedService: screen(
    '/logValueAddedService',
    () => import('@/onboarding/valueAdded/templates/logValueAddedService.vue'),
  ),
  uniPay: screen('/uniPay', () => import('@/onboarding/purchase/templates/uniPay.vue'), {
    params: { item: param<PayItem>() },
  }),
  bindQR: screen('/bindQR', () => import('@/onboarding/codeCard/templates/bindQR_new.vue'), {
    params: { card: param<ScannedCard>() },
  }),
  bindQRSuccess: screen('/bindQRSuccess', () => import('@/onboarding/codeCard/templates/bindQRSuccess_new.vue')),
  myMerchant: screen('/myMerchant', () => import('@/onboarding/salesman/templates/taxOfficeMerchants.vue')),
  merchantauthority: screen(
    '/merchantauthority',
    () => import('@/onboarding/invoiceLimits/templates/merchantauthority.vue'),
  ),
  ticketBusiness: screen('/ticketBusiness', () => import('@/onboarding/invoiceService/templates/ticketBusiness.vue')),
  ticketApply: screen('/ticketApply', () => import('@/onboarding/invoiceService/templates/ticketApply.vue'), {
    params: { isModify: param<boolean>() },
  }),
  gateWayList: screen('/gateWayList', () => import('@/onboarding/payment/templates/gateWayList.vue')),
  merchantBaseInfo: screen(
    '/merchantBaseInfo',
    () => import('@/onboarding/payment/baseInfo/templates/tab-merchantBaseInfo.vue'),
    { params: { gateWayId: text, paymentWay: text } },
  ),
  registerBank: screen(
    '/registerBank',
    () => import('@/onboarding/payment/account/templates/tab-merchantAccountInfo.vue'),
    { params: { hasCert: text, legalPerson: text, name: text } },
  ),
  registerPic: screen(
    '/registerPic',
    () => import('@/onboarding/payment/pictures/templates/tab-merchantElectrInfo.vue'),
    { params: { hasCert: text } },
  ),
  registerPicCarousel: screen(
    '/registerPicCarousel',
    () => import('@/onboarding/payment/pictures/templates/tab-MerchantPicCarousel.vue'),
    { params: { imageField: param<ImageField>() } },
  ),
  infomationGivenIn: screen(
    '/infomationGivenIn',
    () => import('@/onboarding/payment/templates/tab-serviceApplySubmit.vue'),
    { params: { response: text } },
  ),
  transService: screen('/transService', () => import('@/onboarding/payment/templates/tab-transService.vue')),
  legalValueAdd: screen('/legalValueAdd', () => import('@/home/legal/templates/valueAdd.vue'), { keep: true }),
  invoiceApplyReview: screen(
    '/invoiceApplyReview',
    () => import('@/invoice/maintenance/applications/templates/invoiceApplyReview.vue'),
    { keep: true },
  ),
  QYXXSZ: screen('/QYXXSZ', () => import('@/invoice/config/seller/templates/QYXXSZ.vue')),
  HZXXBCX: screen('/HZXXBCX', () => import('@/invoice/issue/redLetter/templates/HZXXBCX.vue'), { keep: true }),
  saoMaTai: screen('/saoMaTai', () => import('@/payment/devices/templates/saoMaTai.vue')),
  saoMaTaiWifi: screen('/saoMaTaiWifi', () => import('@/payment/devices/templates/saoMaTaiWifi.vue')),
  createNewOrder: screen('/createNewOrder', () => import('@/orders/delivery/templates/createNewOrder.vue'), {
    params: { expressInfo: param<ListedDelivery>() },
  }),
  queryInvoiceList: screen('/queryInvoiceList', () => import('@/taxoffice/records/templates/taxOfficeApplyList.vue'), {
    keep: true,
  }),
  queryInvoice: screen('/queryInvoice', () => import('@/taxoffice/records/templates/taxOfficeApplyDetail.vue'), {
    params: { fpqqlsh: text },
  }),
  taxServiceFee: screen('/taxServiceFee', () => import('@/taxoffice/serviceFee/templates/taxServiceFee.vue')),
  taxServiceFeeAgree: screen(
    '/taxServiceFeeAgree',
    () => import('@/taxoffice/serviceFee/templates/taxServiceFeeAgree.vue'),
  ),
  taxServiceFeeDeduct: screen(
    '/taxServiceFeeDeduct',
    () => import('@/taxoffice/serviceFee/templates/taxServiceFeeDeduct.vue'),
  ),
  taxServiceFeeTotal: screen(
    '/taxServiceFeeTotal',
    () => import('@/taxoffice/serviceFee/templates/taxServiceFeeMerchantPayList.vue'),
  ),
  cloudspeakersConfig: screen(
    '/cloudspeakersConfig',
    () => import('@/payment/devices/templates/cloudspeakersConfig.vue'),
  ),
}

type StateTable = typeof states
declare module '@/ui/navigation' {
  interface Screens extends StateTable {}
}

/*
 * Registers the screens for applying for services: take-out platforms, POS devices, value-added
 * services, code cards, invoice service and payment. No path here has a `:name` segment, so
 * whatever a screen needs is declared under `params`, often as a whole object such as a `Store` or
 * a `PayItem`. The type imports vanish when compiled, so naming a type from a controller, as with
 * `ImageField`, doesn't load that controller's module along with this table.
 */
import type { ScannedCard } from '@/merchant/codeCard'
import type { Store } from '@/merchant/stores'
import type { ImageField } from '@/onboarding/payment/pictures/MerchantEletrInfoCtrl'
import type { PayItem } from '@/onboarding/purchase/AliPaySrv'
import { param, screen } from '@/ui/navigation'
import { code, text } from './params'

/**
 * Each path is a slash and the key, so a rename touches both, and the spelling of a key such as
 * `infomationGivenIn` is part of its name. Template names follow no such rule: `myMerchant` opens
 * `taxOfficeMerchants.vue`. None of the parameters has a starting value here. Mind their types:
 * `hasCert` is text in `registerBank` and `registerPic`, so a string 'false' would count as true
 * in a bare condition, while `isModify` is a real boolean. `storeId` may be a string or a number,
 * and 5 is not strictly equal to '5'.
 */
export const onboardingStates = {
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
}

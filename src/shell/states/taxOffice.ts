/*
 * Registers the tax office screens: applying for invoices, following applications, purchases,
 * blank invoices, records and service fees. The application screens form a chain:
 * `onlineApplyManage` checks a query form, `applicationInvoiceListView` runs the query, and
 * `applicationInvoiceDetail` shows one row of the result. The parameter names below must match
 * what the controllers take apart, since both sides refer to them by name.
 */
import type { ApplyStatusRecord, PurchasedGroup } from '@/invoiceGateway/documents/stockReplies'
import type { ApplyManage } from '@/taxoffice/applications/applyManage'
import type { HandOff } from '@/taxoffice/apply/handOff'
import { param, screen } from '@/ui/navigation'
import { text } from './params'

/**
 * `onlineApplyDetail` declares `fpslobj`, the name under which `onlineApplySubmitCtrl` takes the
 * `HandOff`. Two screens have a parameter called `item` with different records behind it: an
 * `ApplyStatusRecord` for `applicationInvoiceDetail` and a `PurchasedGroup` for
 * `onlineApplyGPLRDetail`. The parameters have no starting values, so a controller must cope with
 * their absence, as the application list does by staying empty without `applyManage`.
 */
export const taxOfficeStates = {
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
  voidInvoiceInvalid: screen(
    '/voidInvoiceInvalid',
    () => import('@/taxoffice/blankInvoice/templates/voidInvoiceInvalid.vue'),
  ),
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
}

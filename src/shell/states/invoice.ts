/*
 * Registers the invoice screens: issuing, records, goods codes, device upkeep and red-letter
 * invoices. Values reach a screen in two ways, as `:name` segments of its path or as `params`
 * beside it, and no entry here uses one name for both. The two entry states share one path tail,
 * one template and one set of options, so that they differ only in their key and the first part of
 * their path.
 */
import type { GoodsRecord } from '@/invoice/config/goods/goods'
import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import type { Period } from '@/reportList/period'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { param, screen } from '@/ui/navigation'
import { code, record, text } from './params'

/**
 * Path segments that a caller may leave out, shared by `invoiceJuan`, `invoiceIssued` and
 * `HZInvoiceZhuang`. `as const` keeps the literal names, where a plain array would widen to
 * `string[]`. Each name must also stand as a segment in the paths of those three states.
 */
const SALE = ['kpje', 'order_no', 'order_type', 'isCodeInvoice', 'isEditInvoice', 'isHZInvoice'] as const
/**
 * Has no leading slash because the states put their own prefix before it: `/invoiceJuan/` gives
 * `/invoiceJuan/:fplxdm/:kpje/…`. Of its nine segments seven are optional through `entry`;
 * `fplxdm` and `datestamp` are not. The order of the segments is part of the address.
 */
const ENTRY_PATH = ':fplxdm/:kpje/:order_no/:order_type/:isCodeInvoice/:isEditInvoice/:isHZInvoice/:datestamp/:tspz'
/**
 * One import function for both entry states, so a change of template here reaches `invoiceJuan`
 * and `invoiceIssued` alike.
 */
const entryScreen = () => import('@/invoice/issue/entry/templates/invoiceJuan.vue')
/**
 * Both entry states receive this same object, so an edit changes the two together. The constant
 * has no type to guide inference, hence `'tspz' as const`: without it the whole `optional` list
 * would widen to strings. `invoiceDetailInfo` admits an empty string besides an object, so its
 * reader has to tell the two apart before using fields.
 */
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

/**
 * Each name under `optional` is also a segment of that entry's path, and a renamed segment has to
 * be renamed in both places. `HZInvoiceZhuang` writes out the first seven segments of `ENTRY_PATH`
 * itself, without `datestamp` and `tspz`, so a change to the shared tail doesn't reach it. `depth`
 * starts at 1, while `pid` of the same screen comes from the path.
 */
export const invoiceStates = {
  invoiceListView: screen(
    '/invoiceListView',
    () => import('@/invoice/records/list/templates/tab-invoiceListView.vue'),
    { params: { queryType: param<Period>() }, keep: true },
  ),
  invoiceDetailsView: screen(
    '/invoiceDetailsView/:fpqqlsh',
    () => import('@/invoice/records/detail/templates/tab-invoiceDetailsView.vue'),
    {
      params: { fphm: text, fpdm: text, order_no: text, order_type: code, xxdbh: text, record: param<InvoiceRecord>() },
    },
  ),
  naviInvoice: screen('/naviInvoice', () => import('@/invoice/home/templates/naviInvoice.vue'), {
    params: { item: code, order_no: text, order_type: code, invoiceDetailInfo: param<object | ''>() },
  }),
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
  invoiceInfoConfig: screen(
    '/invoiceInfoConfig',
    () => import('@/invoice/config/seller/templates/invoiceInfoConfig.vue'),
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
  invoiceApplyReview: screen(
    '/invoiceApplyReview',
    () => import('@/invoice/maintenance/applications/templates/invoiceApplyReview.vue'),
    { keep: true },
  ),
  QYXXSZ: screen('/QYXXSZ', () => import('@/invoice/config/seller/templates/QYXXSZ.vue')),
  HZXXBCX: screen('/HZXXBCX', () => import('@/invoice/issue/redLetter/templates/HZXXBCX.vue'), { keep: true }),
}

import { checkEmployeeJurisdiction, checklogin, checkMerchant } from '@/guards/access'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { LocalStore } from '@/platform/LocalStore'
import type { Period } from '@/reportList/period'
import { thisSession } from '@/session/session'
import type { Right } from '@/session/user'
import { clickGatheringShowCashierModalModal, hiddenCashierModalModal } from '@/state/cashier'
import { reportLoadFailure } from '@/ui/loadFailure'
import { go, top } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { delay } from '@/ui/waiting'

const INVOICES = 1
const PAYMENTS = 2
const ORDERS = 3

/**
 * Wraps an action in a login check and, if given, a check of the employee's right. The action isn't resumed after
 * signing in.
 */
const guarded =
  <Args extends unknown[]>(open: (...args: Args) => unknown, right?: Right) =>
  (...args: Args): void =>
    checklogin(true, () => {
      if (right) checkEmployeeJurisdiction(right, () => open(...args))
      else open(...args)
    })

export const transListView = guarded((queryType?: Period) => go('transListView', { queryType }), PAYMENTS)
export const invoiceListView = guarded((queryType?: Period) => go('invoiceListView', { queryType }), INVOICES)
export const orderListView = guarded((queryType?: Period) => go('orderListView', { queryType }), ORDERS)
export const functionCheckView = guarded((queryType?: Period) => go('functionCheckView', { queryType }), INVOICES)

/** The service may have been opened elsewhere. Lazy-loaded, to keep it out of the start bundle. */
const renewServices = () =>
  import('@/account/login/renewServices').then(
    (module) => module.renewServices(),
    (error) => reportLoadFailure('renewServices', error),
  )

const RENEWAL_MS = 5000

/** The invoice home, or the application for the service while it isn't opened. */
export const NaviInvoice = guarded(async () => {
  hiddenCashierModalModal()
  const isOpened = () => !['98', '99'].includes(LocalStore.get('MERCHANT_INVOICE_STATUS', ''))
  const [same, view] = [thisSession(), top.value]
  if (!isOpened()) await withLoading('', () => Promise.race([renewServices(), delay(RENEWAL_MS)]))
  if (same() && top.value === view) void (isOpened() ? go('naviInvoice') : go('ticketApply', { isModify: false }))
}, INVOICES)

export const showCashierModalModal = guarded(() => clickGatheringShowCashierModalModal(), PAYMENTS)

export const goMerchantSettingMng = guarded(() => go('msgConfig'))
export const goExpressConfig = guarded(() => go('expressConfig'))
export const goExpressManage = guarded(() => go('expressManage'))
export const legalValueAdd = guarded(() => go('legalValueAdd'))
export const messageCenter = guarded((tabNo?: number) => go('messageCenter', { tabNo }))

export const applyForOrderBusiness = guarded(() => checkMerchant(() => go('orderBusiness')))
export const applyForTransService = guarded(() => checkMerchant(() => go('gateWayList')))

/** Lazy-loaded at the tap, to keep it out of the start bundle. */
export const bindQR = guarded(
  () =>
    import('@/merchant/codeCard').then(
      (module) => module.bindQR(),
      (error) => reportLoadFailure('bindQR', error),
    ),
  PAYMENTS,
)

// The message lists of one kind each.
export const systemMessageFun = guarded(() => go('sysMsgList'), PAYMENTS)
export const quaryThirdOrderMsg = guarded(() => go('quaryThirdOrderMsg'), ORDERS)
export const quaryExcessInvoiceMsg = guarded(() => go('quaryExcessInvoiceMsg'))
export const queryVovudOruSystemMsg = guarded(() => go('queryVovudOruSystemMsg'))

export const goInvoiceCB = guarded(() => go('invoiceCB'), INVOICES)
export const invoiceApprove = guarded(() => go('invoiceApplyReview'), INVOICES)
export const applyForInvoiceBusiness = guarded(() => go('ticketBusiness'), INVOICES)
export const goCloudspeakersConfig = guarded(() => go('cloudspeakersConfig'))

/** An electronic ordinary invoice that the buyer fills in behind a QR code. */
export const goInvoiceSelfService = guarded(
  () =>
    go('invoiceJuan', {
      fplxdm: INVOICE_TYPE.electronic,
      kpje: '',
      order_no: '',
      order_type: '',
      isCodeInvoice: true,
      invoiceDetailInfo: '',
      datestamp: Date.now(),
    }),
  INVOICES,
)

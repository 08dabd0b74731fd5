/*
 * Maps the names that the back end puts into an entry's link to what they do in the app: open a
 * guarded screen, show or hide a dialog, or load a module and call it. The tap handler drops the
 * first six characters of a link that starts with 'local' and looks up the rest, so 'local:bindQR'
 * finds `bindQR`; an unknown name does nothing. As a Map it has no inherited names that a link
 * could hit.
 */
import {
  applyForInvoiceBusiness,
  applyForOrderBusiness,
  applyForTransService,
  bindQR,
  functionCheckView,
  goCloudspeakersConfig,
  goExpressConfig,
  goExpressManage,
  goInvoiceCB,
  goInvoiceSelfService,
  goMerchantSettingMng,
  invoiceApprove,
  invoiceListView,
  legalValueAdd,
  messageCenter,
  NaviInvoice,
  orderListView,
  showCashierModalModal,
  transListView,
} from '@/guards/guardedScreens'
import { onClickEditAppEntry } from '@/merchant/appEntries'
import { queryBluetoothConfig } from '@/services/printer'
import { hideDialog, showDialog } from '@/ui/dialogs'
import { reportLoadFailure } from '@/ui/loadFailure'
import { back, go } from '@/ui/navigation'

/**
 * A failed load is reported here and doesn't reject, since the tap handler awaits nothing. The
 * callers then may have no module, hence their `?.`.
 */
const supportLines = () => import('@/merchant/supportLines').catch((error) => reportLoadFailure('supportLines', error))

/** All that an entry sent by the back end can open by name. */
export const localEntries = new Map<string, () => unknown>(
  Object.entries({
    openCash: showCashierModalModal,
    openOrder: orderListView,
    openInvoice: NaviInvoice,
    openCheck: functionCheckView,
    expressManage: goExpressManage,
    invoiceSelfService: goInvoiceSelfService,

    applyForInvoiceBusiness,
    applyForOrderBusiness,
    applyForTransService,
    bindQR,
    functionCheckView,
    goCloudspeakersConfig,
    goExpressConfig,
    goExpressManage,
    goInvoiceCB,
    goInvoiceSelfService,
    goMerchantSettingMng,
    invoiceApprove,
    invoiceListView,
    legalValueAdd,
    messageCenter,
    NaviInvoice,
    orderListView,
    showCashierModalModal,
    transListView,

    jumpToStatistic: () => go('tab.statistic'),
    goBackHandler: () => back(),
    // Only closes the login dialog; no next screen is opened from here.
    nextStep: () => hideDialog('loginmodal'),
    showGrantRightAgreement: () => showDialog('grantModal'),
    showInvoiceAgreement: () => showDialog('InvoiceAgreementModal'),
    showhelpDoc: () => showDialog('helpDocModal'),
    onClickEditAppEntry,
    queryBluetoothConfig,
    // Lazy-loaded at the tap, to keep them out of the start bundle.
    suspend_call: () => supportLines().then((module) => module?.suspend_call()),
    goTXVedioService: () => supportLines().then((module) => module?.goTXVedioService()),
    // The error handler is the second argument of `then` and not a `catch`, so it reports a failed
    // load only. An error thrown by `Fpcy` itself isn't mistaken for one.
    Fpcy: () =>
      import('@/invoiceGateway/verification').then(
        ({ Fpcy }) => Fpcy(),
        (error) => reportLoadFailure('Fpcy', error),
      ),
  }),
)

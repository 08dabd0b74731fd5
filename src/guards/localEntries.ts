/*
 * Maps names to the actions that home page entries start. Several names may lead to one action:
 * openOrder and orderListView both open the order list. The shorthand keys are the identifiers
 * themselves, so renaming such a function also changes the name that an entry has to send. Being a
 * Map, it gives undefined for a name it lacks, even for one like "toString", which a plain object
 * would inherit.
 */
import { queryBluetoothConfig } from '@/services/printer'
import { go } from '@/ui/navigation'
import { onClickEditAppEntry } from './entries'
import {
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
} from './navigation'

/** All that an entry sent by the back end can open by name. */
export const localEntries = new Map<string, () => unknown>(
  Object.entries({
    openCash: showCashierModalModal,
    openOrder: orderListView,
    openInvoice: NaviInvoice,
    openCheck: functionCheckView,
    expressManage: goExpressManage,
    invoiceSelfService: goInvoiceSelfService,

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

    applyForInvoiceBusiness: () => go('ticketBusiness'),
    jumpToStatistic: () => go('tab.statistic'),
    onClickEditAppEntry,
    queryBluetoothConfig,
    // Loaded only when it is tapped: the first picture does without it.
    Fpcy: () =>
      import('@/invoice/gateway/verification').then(
        ({ Fpcy }) => Fpcy(),
        () => {},
      ),
  }),
)

/*
 * Feeds the invoice list: it gives the generic report list its pages, its total and its filter
 * choices, and handles opening a row and leaving the screen. `fetchPage` does the paging and
 * searching, while the total is a request of its own. Serial numbers of opened invoices are stored
 * on the phone, so `isOpened` still knows them at a later visit.
 */
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { invoiceConstantsDic } from '@/merchant/dictionaries'
import type { Period } from '@/reportList/period'
import { reportList } from '@/reportList/reportList'
import { reportTotal } from '@/reportList/total'
import { ask } from '@/services/ask'
import { StatisticReport } from '@/services/operations/StatisticReport'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { getMerchantId } from '@/session/user'
import { statisticSelected } from '@/state/statisticSelected'
import { resetDateRange } from '@/ui/dates/dateRange'
import { withIcons } from '@/ui/lists/filter'
import { back, go, screens } from '@/ui/navigation'
import { fetchPage, type InvoiceQuery } from './invoicePages'
import { openedMarks } from './openedMarks'

const TYPE_ICONS: Record<string, string | undefined> = {
  [INVOICE_TYPE.electronic]: 'envelop-o',
  [INVOICE_TYPE.roll]: 'bill-o',
  [INVOICE_TYPE.ordinary]: 'orders-o',
  [INVOICE_TYPE.special]: 'certificate',
  [INVOICE_TYPE.electronicSpecial]: 'certificate',
}

async function fetchFilter() {
  const groups = await invoiceConstantsDic.filterGroups({ fplxdm: '发票类型', status: '发票状态' })
  // The group keys `fplxdm` and `status` are also the request fields into which `fetchPage`
  // spreads the chosen filter, so they must keep these names. A type without an entry in
  // `TYPE_ICONS` gets no icon.
  return withIcons(groups, 'fplxdm', (type) => ({ icon: TYPE_ICONS[type] }))
}

const fetchTotal = ({ bounds }: InvoiceQuery) =>
  ask(StatisticReport.invoiceStatistic({ ...bounds, statistics: 1, unionMerchantId: getMerchantId() }), {
    read: reportTotal,
  })

export function InvoiceListViewCtrl(queryType?: Period) {
  // Sets the default only if no store was selected before.
  statisticSelected.value ??= { storeName: '所有门店' }
  const { isOpened, saveFpqqlsh } = openedMarks()

  return {
    report: reportList({
      period: queryType,
      key: ({ fpqqlsh }: InvoiceRecord) => fpqqlsh,
      fetchPage,
      fetchTotal,
      fetchFilter,
    }),
    isOpened,
    invoiceDetails({ fpqqlsh }: InvoiceRecord): void {
      void go('invoiceDetailsView', { fpqqlsh })
      // Does nothing for a serial number that is already stored. When 100 are stored, the oldest
      // 50 are dropped first, which leaves 51 with the new one.
      saveFpqqlsh(fpqqlsh)
    },
    historyBack(): void {
      resetDateRange()
      screens.dropKept()
      void back()
    },
  }
}

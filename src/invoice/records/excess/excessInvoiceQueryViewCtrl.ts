/*
 * Runs a screen that lists this month's invoices in three tabs: held, approved and rejected ones.
 * Each tab owns its paged list and the number of the last page it got, and both outlive a switch
 * to another tab. Choosing a tab sets the status first, since that decides which tab `shown`
 * gives, and then queries that tab. Opening a row fetches the invoice anew by its serial number
 * instead of passing on the row.
 */
import { computed, shallowRef } from 'vue'
import { hasStatus, STATUS } from '@/invoice/stored/invoiceRecord'
import { openHeldInvoice } from '@/invoice/stored/openInvoice'
import { boundsOf, daysOf } from '@/reportList/period'
import { PAGE_SIZE } from '@/reportList/reportList'
import { StatisticReport } from '@/services/operations/StatisticReport'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { Fact } from '@/ui/Facts.vue'
import { pagedList } from '@/ui/lists/pagedList'
import { onEnter } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { fetchInvoices } from '../list/invoicePages'

const THIS_MONTH = 2

/** One tab: this month's invoices of one status. It keeps its rows while another tab is shown. */
function tab(status: string, title: string) {
  let lastPage = 1
  const fetch = (page: number, wanted?: () => boolean) =>
    fetchInvoices({ ...boundsOf(daysOf(THIS_MONTH)), status }, page, wanted, StatisticReport.invoicesOfAllStores)

  const list = pagedList(
    async (page, wanted) => {
      const answer = await fetch(page, wanted)
      // Moves only with a page that arrived, so that after a failed load `renewCount` doesn't ask
      // for a page that the list lacks.
      if (answer.outcome === 'done') lastPage = page
      return answer
    },
    { size: PAGE_SIZE, key: ({ fpqqlsh }) => fpqqlsh, pauseMs: 1000 },
  )

  // Fetches the last loaded page again but takes only its count, so the rows stay as they are.
  // With two pages loaded and a page size of 10, a new count of 25 leaves more to load (20 < 25),
  // and a count of 20 ends the list.
  async function renewCount(): Promise<void> {
    const answer = await fetch(lastPage)
    if (answer.outcome !== 'done') return
    list.count = answer.reply.count
    list.hasMore = lastPage * PAGE_SIZE < list.count
  }

  // A tab that holds no rows, be it new or empty at its last load, loads instead of renewing its
  // count.
  return { status, title, list, query: () => withLoading('', list.rows.length ? renewCount : list.load) }
}

const factsOf = (row: InvoiceRecord): Fact[] => [
  { label: '发票流水号:', value: row.fpqqlsh, missing: '' },
  { label: '开票金额:', value: row.je, missing: '', strong: true },
  { label: '发票类型:', value: row.fplxdmstr, missing: '' },
  { label: '发票时间:', value: row.invoiceDate, missing: '' },
  { label: '发票状态:', value: row.statusstr, missing: '' },
]

export function excessInvoiceQueryViewCtrl() {
  const tabs = [tab(STATUS.held, '待审批'), tab(STATUS.approved, '审批通过'), tab(STATUS.rejected, '审批驳回')]
  const status = shallowRef<string>(STATUS.held)
  const shown = computed(() => tabs.find((tab) => tab.status === status.value)!)

  function queryExcessInvoices(code: string): Promise<void> {
    status.value = code
    return shown.value.query()
  }
  onEnter(() => queryExcessInvoices(STATUS.held))

  return {
    tabs,
    shown,
    queryExcessInvoices,
    factsOf,
    awaitsApproval: (row: InvoiceRecord) => hasStatus(row, STATUS.held),
    excessInvoiceActionSheet: ({ fpqqlsh }: InvoiceRecord) => openHeldInvoice(fpqqlsh),
    excessInvoiceDetails: ({ fpqqlsh }: InvoiceRecord) =>
      openHeldInvoice(fpqqlsh, {
        service: 2,
        title: '超额发票详情查询失败',
        description: '网络请求失败',
        scene: 'excessInvoiceQueryViewCtrl',
        refer: { fpqqlsh },
      }),
  }
}

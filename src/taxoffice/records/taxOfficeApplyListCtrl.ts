import { computed, shallowRef } from 'vue'
import type { AskResult } from '@/services/ask'
import type { TaxOfficeRecord } from '@/services/replies/taxOffice'
import { user } from '@/session/user'
import { formatDate } from '@/ui/dates'
import { askDateRange, type DateRange } from '@/ui/dates/dateRange'
import { pagedList, type Page } from '@/ui/lists/pagedList'
import { go, onEnter } from '@/ui/navigation'
import { textOf } from '@/ui/text'
import { askForLogin, askRecords, hasFailed, isRejected, listedStatus, matchesSearch } from './taxOfficeRecord'

const STEP = 10

export function taxOfficeApplyListCtrl() {
  const today = formatDate(new Date())
  const searchDate = shallowRef<DateRange>({ startDate: today, endDate: today })
  const searchText = shallowRef('')
  let getNum = STEP

  /** The back end knows no page number here: more records are asked for by a greater page size. */
  async function returnMerchantList(page: number, wanted: () => boolean): Promise<AskResult<Page<TaxOfficeRecord>>> {
    const unionMerchantId = user().merchant_info?.merchantid
    if (!unionMerchantId) return { outcome: 'done', reply: { rows: [], count: 0 } }
    const { startDate, endDate } = searchDate.value
    const pagesize = page === 1 ? getNum : getNum + STEP
    const fields = { unionMerchantId, createTime_start: startDate, createTime_end: endDate, pagesize }
    const answer = await askRecords(fields, wanted)
    if (answer.outcome !== 'done') return answer
    const { rows, count } = answer.reply
    getNum = count > pagesize ? pagesize : STEP
    return { outcome: 'done', reply: { rows, count, hasMore: count > pagesize } }
  }

  const list = pagedList(returnMerchantList, { size: STEP, replaces: true })

  function finishModal(range: DateRange): void {
    searchDate.value = range
    void list.load()
  }

  askForLogin()
  onEnter(list.refresh)

  return {
    list,
    searchDate,
    searchText,
    shown: computed(() => list.rows.filter((record) => matchesSearch(record, searchText.value))),
    totalInvoice: computed(() => (list.state === 'done' || list.rows.length ? list.count : '--')),
    listedStatus,
    isBad: (record: TaxOfficeRecord) => isRejected(record) || hasFailed(record),
    showReportDatePick: () => askDateRange(finishModal),
    invoiceDetailMsg: ({ fpqqlsh }: TaxOfficeRecord) => go('queryInvoice', { fpqqlsh: textOf(fpqqlsh) }),
  }
}

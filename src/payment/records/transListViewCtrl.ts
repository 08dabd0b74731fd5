/*
 * Feeds the payment list, its total and its filter to the shared `reportList`. The query's kind
 * decides which fields go to the back end: a period, a chosen filter or a searched order number.
 * Rows and total are fetched separately but for the same merchant, and opening a row leads to its
 * detail screen.
 */
import { transConstantsDic } from '@/merchant/dictionaries'
import type { Period } from '@/reportList/period'
import { PAGE_SIZE, reportList, type ReportQuery } from '@/reportList/reportList'
import { reportTotal } from '@/reportList/total'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { StatisticReport } from '@/services/operations/StatisticReport'
import type { TransRecord } from '@/services/replies/payments'
import { getMerchantId } from '@/session/user'
import { withIcons } from '@/ui/lists/filter'
import { go } from '@/ui/navigation'
import { LISTED_STATUSES, walletIconOf } from '../transRecord'

type FilterName = 'walletType' | 'status'
type Query = ReportQuery<FilterName>

const NEWEST_FIRST = { order: { transDate: 'desc', transTime: 'desc' } }

/**
 * A period lists the usual statuses. A filter sends its own choices, with an empty text for each
 * one left open. What remains is a search, which matches `text` as the order number.
 */
function listFields({ kind, days, bounds, text, filter }: Query) {
  if (kind === 'period') return { ...NEWEST_FIRST, ...bounds, ysStatus: LISTED_STATUSES }
  if (kind === 'filter')
    return { ...NEWEST_FIRST, ...bounds, ysStatus: filter.status ?? '', walletType: filter.walletType ?? '' }
  // A search sends the plain days instead of `bounds`, and no sort order.
  const bareDays = { createTime_start: days.startDate, createTime_end: days.endDate }
  return { ...bareDays, ysStatus: LISTED_STATUSES, bizOrderNumber: text }
}

/**
 * No status is sent, so the total can't follow a status filter; `showsTotal` allows for that.
 */
const totalFields = ({ kind, bounds, filter }: Query) => ({
  ...bounds,
  statistics: 1,
  ...(kind === 'filter' && { walletType: filter.walletType ?? '' }),
})

async function fetchFilter() {
  const groups = await transConstantsDic.filterGroups({ walletType: '支付类型', status: '支付状态' })
  return withIcons(groups, 'walletType', walletIconOf)
}

export function transListViewCtrl({ queryType }: { queryType?: Period }) {
  const unionMerchantId = getMerchantId()
  // Only the numbers 1 and 2 are taken over as the period. Everything else, a missing `queryType`
  // included, becomes 0.
  const report = reportList<TransRecord, FilterName>({
    period: queryType === 1 || queryType === 2 ? queryType : 0,
    key: ({ bizOrderNumber }) => bizOrderNumber,
    fetchPage: (query, page, wanted) =>
      ask(StatisticReport.transListView({ page, pagesize: PAGE_SIZE, ...listFields(query), unionMerchantId }), {
        wanted,
        read: ({ result }) => ({ rows: asList(required(result).list), count: Number(required(result).count) }),
      }),
    fetchTotal: (query) =>
      ask(StatisticReport.transStatistic({ ...totalFields(query), unionMerchantId }), { read: reportTotal }),
    // The total is shown without a status filter or with 's'. Beside a list of another status it
    // would not match the rows.
    showsTotal: ({ filter }) => !filter.status || filter.status === 's',
    fetchFilter,
  })
  return { report, open: ({ bizOrderNumber }: TransRecord) => go('transDetailsView', { bizOrderNumber }) }
}

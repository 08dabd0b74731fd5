import { orderConstantsDic } from '@/merchant/dictionaries'
import type { Period } from '@/reportList/period'
import { PAGE_SIZE, reportList, type ReportQuery } from '@/reportList/reportList'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { StatisticReport } from '@/services/operations/StatisticReport'
import type { OrderRecord } from '@/services/replies/orders'
import { getMerchantId } from '@/session/user'
import { resetDateRange } from '@/ui/dates/dateRange'
import { withIcons } from '@/ui/lists/filter'
import { back, go } from '@/ui/navigation'
import { textOf } from '@/ui/text'
import { sourceIconOf } from './sourceIcon'

type FilterName = 'orderSource' | 'status'

function listFields({ kind, bounds, text, filter }: ReportQuery<FilterName>, page: number) {
  const paging = { page, pagesize: PAGE_SIZE }
  const unionMerchantId = getMerchantId()
  if (kind === 'search')
    return { createTime_start: '', createTime_end: '', ...paging, unionOrderId: text, unionMerchantId }
  const dated = { ...paging, order: { orderTime: 'desc' }, ...bounds, unionMerchantId }
  return kind === 'filter'
    ? { ...dated, orderStatus: filter.status ?? '', orderSource: filter.orderSource ?? '' }
    : dated
}

async function fetchFilter() {
  const groups = await orderConstantsDic.filterGroups({ orderSource: '支付类型', status: '支付状态' })
  return withIcons(groups, 'orderSource', sourceIconOf)
}

export const orderRow = ({ statusstr, orderTime, paywaystr }: OrderRecord) => ({
  title: textOf(statusstr),
  note: textOf(orderTime).slice(0, 16).slice(-14),
  status: textOf(paywaystr),
})

export function OrderListViewCtrl({ queryType }: { queryType?: Period }) {
  const report = reportList<OrderRecord, FilterName>({
    period: queryType === 1 || queryType === 2 ? queryType : 0,
    key: ({ unionOrderId }) => unionOrderId,
    fetchPage: (query, page, wanted) =>
      ask(StatisticReport.orderListView(listFields(query, page)), {
        wanted,
        read: ({ result }) => ({ rows: asList(required(result).list), count: Number(required(result).order_count) }),
      }),
    fetchTotal: ({ bounds }) =>
      ask(StatisticReport.orderListView({ ...bounds, unionMerchantId: getMerchantId() }), {
        read: ({ result }) => required(textOf(result?.order_count)),
      }),
    fetchFilter,
  })
  return {
    report,
    ordersDetails: ({ unionOrderId }: OrderRecord) => go('orderDetailsView', { unionOrderId: textOf(unionOrderId) }),
    historyBack(): void {
      resetDateRange()
      void back()
    },
  }
}

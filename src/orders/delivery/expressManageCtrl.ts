import { computed, shallowRef } from 'vue'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { reasonFirstIn, required } from '@/services/backend/reply'
import type { Cargo, DeliveryOrder } from '@/services/replies/orders'
import { platformMerchantId } from '@/session/user'
import { askDateRange } from '@/ui/dates/dateRange'
import { fact } from '@/ui/factRows'
import { askFilter, type Filter } from '@/ui/lists/filter'
import { wholeList } from '@/ui/lists/pagedList'
import { go, onEnter, whileOpen } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { NOTICE } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { readList } from '../responses'
import { changeCount } from './deliveryChanges'
import { cargoOf, STATUS_CHOICES, type ListedDelivery } from './deliveryOrder'

/** A query has one of these at most: the keyword, the status or the two days. */
interface Condition {
  keyWord?: string
  status?: string
  begin_time?: string
  end_time?: string
}

function fetchOrders(condition: Condition, wanted: () => boolean) {
  const readAt = changeCount()
  const fields = { unionMerchantId: platformMerchantId(), ...condition, page: 1, pageSize: 100 }
  return askBackEnd(InvoiceService.queryAll, fields, {
    alert: NOTICE,
    words: { from: reasonFirstIn('msg') },
    wanted,
    read: ({ result }) =>
      required(readList<DeliveryOrder>(result?.list)).map((order): ListedDelivery => ({
        ...order,
        cargos: readList<Cargo>(order.cargos) ?? [],
        readAt,
      })),
  })
}

export const deliveryFacts = (order: ListedDelivery) => [
  fact('单号', order.deliveryNo),
  { ...fact('状态', order.status_text), strong: true },
  fact('商品类型', cargoOf(order).name),
  fact('数量', cargoOf(order).count),
  fact('总价', cargoOf(order).amount),
  fact('运费', order.fee),
  fact('来源', '达达'),
  fact('描述', order.bz),
]

const statusGroups = async () => [{ name: 'status' as const, title: '配送状态', choices: STATUS_CHOICES }]

export function expressManageCtrl() {
  const condition = shallowRef<Condition>({})
  const searchText = shallowRef('')
  /** The chip stays chosen when a search or a range replaces its condition. */
  let filterExpressCondition: Filter<'status'> = {}
  const isOpen = whileOpen()
  const expressList = wholeList((wanted) => fetchOrders(condition.value, () => wanted() && isOpen()))

  /** The rows stay until the response has come, and after a failure. */
  function query(next: Condition): Promise<void> {
    condition.value = next
    return expressList.refresh()
  }

  function resetExpressFilter(): void {
    filterExpressCondition = {}
    void query({})
  }

  onEnter(() => withLoading('检验中...', () => query({})))

  return {
    expressList,
    searchText,
    /** Tells which of the conditions is in force. */
    caption: computed(() => {
      const { keyWord, status, begin_time, end_time } = condition.value
      if (begin_time) return `${begin_time} 至 ${end_time}`
      return keyWord ? `“${keyWord}”` : STATUS_CHOICES.find(({ value }) => value === status)?.text
    }),
    searchExpress() {
      const keyWord = searchText.value.trim()
      return query(keyWord ? { keyWord } : {})
    },
    /** For the ✕ of the search box: leaves every other condition as it is. */
    endSearch: () => condition.value.keyWord && query({}),
    chooseRange: () => askDateRange(({ startDate, endDate }) => query({ begin_time: startDate, end_time: endDate })),
    openExpressFilter: once(async () => {
      const chosen = await askFilter(statusGroups, filterExpressCondition, {
        reset: resetExpressFilter,
        keepsChoice: true,
      })
      if (!chosen?.status) return
      filterExpressCondition = chosen
      void query(chosen.status === 'all' ? {} : { status: chosen.status })
    }),
    goOrderService: () => go('createNewOrder'),
    expressDetails: (expressInfo: ListedDelivery) => go('expressDetail', { expressInfo }),
  }
}

import { phoneFeatures } from '@/platform/configuration'
import { getOperatorId, isEmployee, isMerchant, isSignedIn, isStoreManager, type Code } from '@/session/user'
import { statisticSelected } from '@/state/statisticSelected'
import { SLOW_MS } from '../backend/http'
import type { RequestFields } from '../backend/reply'
import type { InvoiceRecord } from '../replies/invoices'
import type { OrderRecord } from '../replies/orders'
import type { Totals, TransRecord } from '../replies/payments'
import type { VoidRequest } from './AccountCenter'
import { operation } from './operation'

/** The store chosen on the report screens narrows their lists; an employee's own store still replaces it. */
function selectedStore() {
  const unionStoreId = statisticSelected.value?.unionStoreId
  return unionStoreId && unionStoreId !== 'null' ? { unionStoreId } : {}
}

const ownPayments = () => ({ departID: 101, empid: getOperatorId() })
const employeesOwn = () => (isEmployee() && !isStoreManager() ? ownPayments() : {})

type OrderList = { result: { order_count: Code; list: OrderRecord[] } }
type TransList = { result: { count: Code; list: TransRecord[] } }
type InvoiceList = { result: { count: Code; list: InvoiceRecord[] } }

/** Lists of codes with their texts, by the list's name. */
export interface DictionaryReply {
  result: Record<string, Record<string, string> | null>
}

export const StatisticReport = {
  refundOperater: operation<
    {},
    RequestFields<'device_id unionMerchantId bizOrderNumber merchantInput srcAmt source', 'walletType'>
  >('refund_Operater', { timeoutMs: SLOW_MS }),
  detailOperator: operation('detail_Operater'),
  orderListView: operation<OrderList>('ORDER_LIST_VIEW', { add: selectedStore }),
  transListView: operation<TransList>('TRANS_LIST_VIEW', { add: () => ({ ...selectedStore(), ...employeesOwn() }) }),
  transStatistic: operation<Totals>('TRANS_STATISTIC', {
    add: () => ({ ...selectedStore(), ...(!isMerchant() && !isStoreManager() && ownPayments()) }),
  }),
  invoiceListView: operation<InvoiceList>('INVOICE_LIST_VIEW', { add: selectedStore }),
  invoiceStatistic: operation<Totals>('INVOICE_STATISTIC', { add: selectedStore }),
  // The same lists for screens that don't name the chosen store.
  ordersOfAllStores: operation<OrderList>('ORDER_LIST_VIEW'),
  transOfAllStores: operation<TransList>('TRANS_LIST_VIEW', { add: employeesOwn }),
  invoicesOfAllStores: operation<InvoiceList>('INVOICE_LIST_VIEW'),
  invoiceDetail: operation<{ data: InvoiceRecord | null }>('INVOICE_DETAIL'),
  invoiceInvalid: operation<{ data: InvoiceRecord | null }, VoidRequest>('INVOICE_INVALID', { timeoutMs: SLOW_MS }),
  invoiceReport: operation('INVOICE_REPORT', { timeoutMs: SLOW_MS }),
  statisticPanel: operation<{ data: Record<string, Code> }>('statisticPanel', { when: isSignedIn }),
  constantsTrans: operation<DictionaryReply>('transConstants', { when: () => phoneFeatures.intactMode }),
  constantsInvoice: operation<DictionaryReply>('invoiceConstants'),
  constantsOrder: operation<DictionaryReply>('orderConstants', { when: () => phoneFeatures.intactMode }),
}

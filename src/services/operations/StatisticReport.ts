import { getOperatorId, isEmployee, isMerchant, isSignedIn, isStoreManager } from '@/account/user'
import { device } from '../configuration'
import { statisticSelected } from '../statisticSelected'
import { operation } from './operation'

/** The store chosen on the report screens narrows every list; an employee's own store still replaces it. */
function selectedStore() {
  const unionStoreId = statisticSelected.value?.unionStoreId
  return unionStoreId && unionStoreId !== 'null' ? { unionStoreId } : {}
}

const ownPayments = () => ({ departID: 101, empid: getOperatorId() })

export const StatisticReport = {
  refundOperater: operation('refund_Operater'),
  detailOperator: operation('detail_Operater'),
  orderListView: operation('ORDER_LIST_VIEW', { add: selectedStore }),
  transListView: operation('TRANS_LIST_VIEW', {
    add: () => ({ ...selectedStore(), ...(isEmployee() && !isStoreManager() && ownPayments()) }),
  }),
  transStatistic: operation('TRANS_STATISTIC', {
    add: () => ({ ...selectedStore(), ...(!isMerchant() && !isStoreManager() && ownPayments()) }),
  }),
  invoiceListView: operation('INVOICE_LIST_VIEW', { add: selectedStore }),
  invoiceStatistic: operation('INVOICE_STATISTIC', { add: selectedStore }),
  invoiceDetail: operation('INVOICE_DETAIL'),
  invoiceInvalid: operation('INVOICE_INVALID'),
  invoiceReport: operation('INVOICE_REPORT'),
  statisticPanel: operation('statisticPanel', { when: isSignedIn }),
  constantsTrans: operation('transConstants', { when: () => device.intactMode }),
  constantsInvoice: operation('invoiceConstants'),
  constantsOrder: operation('orderConstants', { when: () => device.intactMode }),
}

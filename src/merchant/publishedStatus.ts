import { reactive } from 'vue'
import { LocalStore } from '@/platform/LocalStore'
import { onNewSession } from '@/session/session'
import { isSignedIn, unionMerchantId } from '@/session/user'
import { getServiceStatus, lacksServiceStatus } from './serviceStatus'

const stored = () => ({
  transStatusValue: LocalStore.get('MERCHANT_TRANS_STATUS'),
  transStatusStr: LocalStore.get('MERCHANT_TRANS_STATUS_STR'),
  invoiceStatusValue: LocalStore.get('MERCHANT_INVOICE_STATUS'),
  invoiceStatusStr: LocalStore.get('MERCHANT_INVOICE_STATUS_STR'),
  orderStatusValue: LocalStore.get('MERCHANT_ORDER_STATUS'),
  orderStatusStr: LocalStore.get('MERCHANT_ORDER_STATUS_STR'),
})

/** The statuses of the three services with their captions, for the service pages. */
export const publishedStatus = reactive(stored())

/** Publishes what is stored. */
export const getStatisticStatus = () => void Object.assign(publishedStatus, stored())
onNewSession(getStatisticStatus)

/** Asks again for statuses that are missing or didn't arrive, and publishes them. */
export async function queryStatisticStatus(): Promise<void> {
  if (!isSignedIn()) return
  getStatisticStatus()
  if (!lacksServiceStatus()) return
  await getServiceStatus(unionMerchantId() ?? '', { silent: true })
  getStatisticStatus()
}

import { getStatisticStatus } from '@/merchant/publishedStatus'
import { getServiceStatus } from '@/merchant/serviceStatus'
import { ask } from '@/services/ask'
import { required } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import { getMerchantId, isOwnPlatform, seller, sendUserinfo, storeUser, user } from '@/session/user'
import { textOf } from '@/ui/text'
import { fetchMerchantRecord } from './accountData'

// What other phones and the back end change while this account stays signed in. Without an answer it stays as stored.

/** Invoices take the seller's taxpayer number from the stored account. */
export function storeNsrsbh(nsrsbh: string): void {
  if (!isOwnPlatform()) return
  storeUser({ ...user(), merchant_info: { ...user().merchant_info!, nsrsbh } })
  sendUserinfo()
}

/** Renews the seller's taxpayer number. False without an answer, and after a refusal while no number is stored. */
export async function renewNsrsbh(): Promise<boolean> {
  // The id of a merchant of the partner's platform may be another merchant's here.
  if (!isOwnPlatform()) return true
  const before = seller().xsfnsrsbh
  const answer = await ask(EventReport.merchant_detail({ merchantId: getMerchantId() }), {
    read: ({ result }) => textOf(required(result?.merchant_info).nsrsbh),
  })
  if (answer.outcome !== 'done') return answer.outcome === 'refused' && !!seller().xsfnsrsbh
  // A number that was entered on this phone meanwhile is newer.
  if (answer.reply && answer.reply !== before && seller().xsfnsrsbh === before) storeNsrsbh(answer.reply)
  return true
}

/**
 * Renews which services are open. An invoice service that has opened needs the taxpayer number and its platform first,
 * and the platform in Ningbo is asked about the number.
 */
export async function renewServices(): Promise<void> {
  const merchantId = getMerchantId()
  if (!merchantId) return
  if ((await renewNsrsbh()) && (await fetchMerchantRecord(merchantId)))
    await getServiceStatus(merchantId, { silent: true })
  getStatisticStatus()
}

import { thisSession } from '@/account/session'
import { getMerchantId } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { isDone } from '@/services/backend/RequestSrvData'
import { AccountCenter } from '@/services/operations/AccountCenter'

/** Fetches how much the merchant may invoice in a month and a quarter. */
export async function getLimitSearch(): Promise<void> {
  const same = thisSession()
  const reply = await AccountCenter.queryTicketQuotaConfig({ unionMerchantId: getMerchantId() })
  if (!same() || !isDone(reply)) return
  const { allInvoiceLimit, quarterLimit } = reply.result ?? {}
  LocalStore.setObject('invoiceQuota', { sum_invoice_quota: allInvoiceLimit, season_invoice_quota: quarterLimit })
}

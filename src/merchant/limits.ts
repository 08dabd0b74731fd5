import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { getMerchantId } from '@/session/user'

/** Fetches how much the merchant may invoice in a month and a quarter. */
export async function getLimitSearch(): Promise<void> {
  const answer = await ask(AccountCenter.queryTicketQuotaConfig({ unionMerchantId: getMerchantId() }))
  if (answer.outcome !== 'done') return
  const { allInvoiceLimit, quarterLimit } = answer.reply.result ?? {}
  LocalStore.setObject('invoiceQuota', { sum_invoice_quota: allInvoiceLimit, season_invoice_quota: quarterLimit })
}

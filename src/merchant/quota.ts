import { LocalStore } from '@/platform/LocalStore'
import { ask, type AskOptions } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { getMerchantId, platformMerchantId, type Code } from '@/session/user'

/** How much the merchant may invoice in a month and in a quarter, in yuan. 0 is no limit. */
export interface Quota {
  sum_invoice_quota?: Code
  season_invoice_quota?: Code
}

export const NO_QUOTA: Quota = { sum_invoice_quota: 0, season_invoice_quota: 0 }

const KEY = 'invoiceQuota'

/** The limits as they were last fetched at a login or start, or last saved. */
export const invoiceQuota = (): Quota => LocalStore.getObject<Quota>(KEY)

/** Asks for the limits without changing the cached copy. */
export const fetchQuota = (unionMerchantId = platformMerchantId()) =>
  ask(AccountCenter.queryTicketQuotaConfig({ unionMerchantId }), {
    read: ({ result }): Quota => ({
      sum_invoice_quota: result?.allInvoiceLimit,
      season_invoice_quota: result?.quarterLimit,
    }),
  })

/** Refreshes the cached copy. */
export async function getLimitSearch(): Promise<void> {
  const answer = await fetchQuota(getMerchantId())
  if (answer.outcome === 'done') LocalStore.setObject(KEY, answer.reply)
}

/** Saves the limits and caches them. {@link NO_QUOTA} cancels them. */
export async function saveQuota(quota: Quota, options: AskOptions<{}> = {}) {
  const { sum_invoice_quota: allInvoiceLimit, season_invoice_quota: quarterLimit } = quota
  const fields = { unionMerchantId: platformMerchantId(), quarterLimit, allInvoiceLimit }
  const answer = await ask(AccountCenter.updateTicketQuotaConfig(fields), options)
  if (answer.outcome === 'done') LocalStore.setObject(KEY, quota)
  return answer
}

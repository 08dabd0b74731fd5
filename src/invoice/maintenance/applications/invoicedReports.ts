import { askBackEnd } from '@/invoice/gateway/askBackEnd'
import { InvoiceService } from '@/invoice/gateway/InvoiceService'
import { always } from '@/services/ask'
import { ownRecord } from '@/session/ownRecord'
import { getMerchantId, isOtherMerchant, type Code } from '@/session/user'

/** Tells the merchant centre which invoice settled a buyer's application. */
export interface InvoicedReport {
  merchantId: Code | undefined
  seq: Code | undefined
  fpqqlsh_3rd: string | undefined
}

/** The list of applications waits for a retry, so it is given up sooner than other requests. */
const TIMEOUT_MS = 10_000

/** The reports that the merchant centre hasn't answered, by `seq`. */
const unanswered = ownRecord<Record<string, InvoicedReport>>('unsentApplyStateSync')
const underWay = new Map<string, Promise<void>>()

function send(report: InvoicedReport, owner: Code | undefined): Promise<void> {
  const seq = String(report.seq)
  const key = `${owner} ${seq}`
  const request =
    underWay.get(key) ??
    askBackEnd(InvoiceService.applyInvoiceStateSync, { ...report }, { wanted: always, timeout: TIMEOUT_MS }).then(
      ({ outcome }) => {
        underWay.delete(key)
        if (outcome === 'lost') return
        const rest = unanswered.get(owner)
        delete rest[seq]
        unanswered.set(rest, owner)
      },
    )
  underWay.set(key, request)
  return request
}

/**
 * Marks an application as invoiced. The report is stored until it is answered. `owner` is the `getMerchantId()` of
 * the account that issued, which may have signed out since: under another merchant the report waits for its return.
 */
export async function reportInvoiced(report: InvoicedReport, owner = getMerchantId()): Promise<void> {
  unanswered.set({ ...unanswered.get(owner), [String(report.seq)]: report }, owner)
  if (!isOtherMerchant(owner)) await send(report, owner)
}

/** Retries the signed-in merchant's reports that were lost. */
export async function resendInvoicedReports(): Promise<void> {
  await Promise.all(Object.values(unanswered.get()).map((report) => send(report!, getMerchantId())))
}

/** Whether an application is invoiced although the merchant centre may still list it. */
export const isInvoiced = (seq: Code) => String(seq) in unanswered.get()

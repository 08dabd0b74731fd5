import { QUERY_FAILED } from '@/merchant/serviceStatus'
import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import type { Code } from '@/session/user'
import { applicant } from './applicant'

export interface InvoiceStatus {
  status: Code
  caption: string
}

export const OPENED = '2'
export const CLOSED = '3'
export const NOT_APPLIED = ['98', '99']

const askStatus = (loading: boolean) =>
  ask(EventReport.getQdInvoiceStatus({ merchantArr: [applicant().merchantId] }), {
    loading,
    read: ({ result }): InvoiceStatus => ({ status: result!.invoiceStatusValue, caption: result!.invoiceStatusStr }),
  })

function store(found: InvoiceStatus): InvoiceStatus {
  LocalStore.set('MERCHANT_INVOICE_STATUS', found.status)
  LocalStore.set('MERCHANT_INVOICE_STATUS_STR', found.caption)
  return found
}

/** Fetches and stores the status of the invoice service. A failure is stored as a status of its own. */
export async function queryInvoiceStatus(): Promise<InvoiceStatus | undefined> {
  const answer = await askStatus(true)
  return answer.outcome === 'dropped' ? undefined : store(answer.outcome === 'done' ? answer.reply : QUERY_FAILED)
}

/** Fetches and stores the status after a change, in the background. A failure changes nothing and gives nothing. */
export async function updateInvoiceStatus(): Promise<InvoiceStatus | undefined> {
  const answer = await askStatus(false)
  return answer.outcome === 'done' ? store(answer.reply) : undefined
}

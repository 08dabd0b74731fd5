import { shallowReactive } from 'vue'
import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import { LocalStore } from '@/platform/LocalStore'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { isRiziUser } from '@/session/user'
import type { CodeInvoiceParam } from '../print/ticket'
import { buildIssueRequest, type IssueRequest } from './issueRequest'

/** The state of one visit to the confirmation screen. */
export interface Confirmation {
  readonly form: InvoiceForm
  readonly request: IssueRequest
  readonly isCodeInvoice: boolean
  /** A pre-application is edited, and hasn't been deleted yet. */
  isEditInvoice: boolean
  /** The last request was sent right after the pre-application had been deleted. */
  afterDeletion: boolean
  /** The footer has changed from the issue button to the buttons that follow. */
  hasEnded: boolean
  /** The issued invoice, and what its links offer. */
  invoiceObj?: InvoiceRecord
  offers?: 'card' | 'terminals'
  /** The ticket of this self-service invoice. */
  ticket?: CodeInvoiceParam
}

// The screen is built anew when the user returns from a screen above it, and must not offer to issue again then.
const confirmations = new WeakMap<object, Confirmation>()

export function confirmationOf(
  visit: object,
  form: InvoiceForm,
  mode: Pick<Confirmation, 'isCodeInvoice' | 'isEditInvoice'>,
): Confirmation {
  if (!confirmations.has(visit)) {
    form.ghdwmc ||= '个人'
    const request = buildIssueRequest(form, { isRizi: isRiziUser(), deviceId: LocalStore.get('uuid') })
    confirmations.set(visit, shallowReactive({ form, request, ...mode, afterDeletion: false, hasEnded: false }))
  }
  return confirmations.get(visit)!
}

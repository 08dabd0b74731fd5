import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import { hasStatus, STATUS, STATUS_TEXTS } from '@/invoice/stored/invoiceRecord'
import { queryInvoice } from '@/invoice/stored/issueStatus'
import { showInvoiceNotice } from '@/invoice/stored/notices'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { isFailure, showFailure } from '@/services/ask'
import { NOTICE } from '@/ui/popups'

/** By form, since the user may return to the entry screen between two tries. `unknown`: the answer was lost. */
const deletions = new WeakMap<InvoiceForm, 'unknown' | 'deleted'>()

export const isDeleted = (form: InvoiceForm) => deletions.get(form) === 'deleted'

/** Deletes the pre-application that the form replaces, and tells whether it is gone. Failures are shown. */
export async function deletePreApplication(form: InvoiceForm, serial: string, loading: string): Promise<boolean> {
  const state = deletions.has(form) ? await stateOf(serial, loading) : 'saved'
  if (state === 'gone') deletions.set(form, 'deleted')
  if (state !== 'saved') return state === 'gone'

  const answer = await askBackEnd(InvoiceService.preIssueDelete, serial, { loading, alert: NOTICE })
  if (answer.outcome === 'done') deletions.set(form, 'deleted')
  if (answer.outcome === 'lost') deletions.set(form, 'unknown')
  return answer.outcome === 'done'
}

/** Nothing when there's no answer, or when the pre-application has become something else, such as an invoice. */
async function stateOf(serial: string, loading: string): Promise<'saved' | 'gone' | undefined> {
  const answer = await queryInvoice(serial, loading)
  if (isFailure(answer)) void showFailure(answer, NOTICE)
  if (answer.outcome !== 'done') return undefined
  const record = answer.reply
  if (!record || hasStatus(record, STATUS.preApplicationVoided)) return 'gone'
  if (hasStatus(record, STATUS.preApplied)) return 'saved'
  const status = record.statusstr || STATUS_TEXTS[record.status] || record.status
  void showInvoiceNotice(`该预申请的状态已变为“${status}”，无法保存，请在“发票查询”中核对`)
  return undefined
}

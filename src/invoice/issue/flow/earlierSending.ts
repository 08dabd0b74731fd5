/*
 * Settles what a tap on an issuing button may do while earlier requests are still remembered.
 * `nextStep` takes them one by one, and `stepAfter` queries each and judges it by its record, by
 * the form it came from and, where needed, by the user's answer. The first one that doesn't clear
 * the way decides the step, and those after it aren't looked at.
 */
import { hasStatus, isIssued, isUnderWay, STATUS } from '@/invoice/stored/invoiceRecord'
import { hasResult, isDead, MAYBE_ISSUED, queryInvoice } from '@/invoice/stored/issueStatus'
import { askInvoiceConfirm, showInvoiceNotice } from '@/invoice/stored/notices'
import { isFailure } from '@/services/ask'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { IssueJob } from './issueJob'
import type { Sending, Sendings } from './sendings'

/** The next step of a tap. `follow` continues with the earlier invoice, from its record if there is one. */
export type IssueStep =
  | { action: 'issue' | 'stop' }
  | { action: 'follow'; earlier: Sending; record?: InvoiceRecord }
  | { action: 'approve' | 'resend'; earlier: Sending }

/**
 * `nextStep` compares with this very object, so a clearing step must return `ISSUE` itself; an
 * equal new object would end the loop with later sendings unchecked.
 */
const ISSUE: IssueStep = { action: 'issue' }
const STOP: IssueStep = { action: 'stop' }

const UNKNOWN = '上次开票结果未知，发票可能已开具，请先在“发票查询”中核对。是否仍要开票？'

/** Decides the next step from the related earlier requests. */
export async function nextStep(job: IssueJob, sendings: Sendings): Promise<IssueStep> {
  for (const earlier of sendings.earlier()) {
    const step = await stepAfter(earlier, job, sendings)
    if (step !== ISSUE) return step
    // Reached only when this sending no longer stands in the way of a new invoice.
    sendings.dismiss(earlier)
  }
  return ISSUE
}

/** Queries the result of the earlier request, and asks the user if it is still unknown. */
async function stepAfter(earlier: Sending, job: IssueJob, sendings: Sendings): Promise<IssueStep> {
  const { serial = '' } = earlier
  const { overlay, resendsAt } = job.rules()
  // Without a serial number there is nothing to query, and the result counts as unknown.
  const answer = serial ? await queryInvoice(serial, overlay) : undefined
  if (answer?.outcome === 'dropped') return STOP
  const record = answer?.outcome === 'done' ? answer.reply : undefined

  if (resendsAt) {
    // With `resendsAt`, a sending that can't be queried stops the tap; the user isn't offered to
    // issue anyway.
    if (answer && !isFailure(answer)) return stepOfStored(earlier, record, resendsAt)
    void showInvoiceNotice(MAYBE_ISSUED)
    return STOP
  }
  // Another form's sending says nothing about this form's serial number.
  const dropSerial = () => earlier.visit && job.dropSerial?.()
  // A dead record clears the way without a question. With the status `failed` or
  // `preApplicationVoided` the form keeps its serial number, otherwise it drops it.
  if (record && isDead(record)) {
    sendings.forget(earlier)
    if (!hasStatus(record, STATUS.failed, STATUS.preApplicationVoided)) dropSerial()
    return ISSUE
  }
  // An invoice of another form is never followed from here: the user either issues this one as
  // well or stops.
  if (earlier.visit !== job.visit) {
    if (!(await askInvoiceConfirm(anotherSaleQuestion(earlier, record)))) return STOP
    dropSerial()
    return ISSUE
  }
  if (record && (hasResult(record) || isUnderWay(record))) return { action: 'follow', earlier, record }
  if (record && hasStatus(record, STATUS.held)) return { action: 'approve', earlier }
  if (record && hasStatus(record, STATUS.approved)) return { action: 'resend', earlier }
  // Left for a record that fits no case above, or for none at all.
  return (await askInvoiceConfirm(UNKNOWN)) ? ISSUE : STOP
}

function stepOfStored(earlier: Sending, record: InvoiceRecord | undefined, resendsAt: string[]): IssueStep {
  // Goes before the check for `held`, so a status listed in `resendsAt` is sent again even if it
  // is that one.
  if (record && hasStatus(record, ...resendsAt)) return { action: 'resend', earlier }
  if (record && hasStatus(record, STATUS.held)) return { action: 'approve', earlier }
  return { action: 'follow', earlier, record }
}

function anotherSaleQuestion({ buyer, amount }: Sending, record: InvoiceRecord | undefined): string {
  return `上一张发票（购方：${buyer}，合计：${amount}元）${stateOf(record)}。是否仍要开具这一张？`
}

/**
 * The first match wins, so a record that fits several cases gets the earliest text.
 */
function stateOf(record: InvoiceRecord | undefined): string {
  if (record && isIssued(record)) return '已开具'
  if (record && hasResult(record)) return '已提交'
  if (record && isUnderWay(record)) return '正在开具'
  if (record && hasStatus(record, STATUS.held)) return '正在等待审批'
  if (record && hasStatus(record, STATUS.approved)) return '已审批，尚未开具'
  return '可能已开具，请先在“发票查询”中核对'
}

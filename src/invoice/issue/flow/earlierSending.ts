import { hasStatus, isIssued, isUnderWay, STATUS, type InvoiceRecord } from '@/invoice/records/invoiceRecord'
import { isFailure } from '@/services/ask'
import type { IssueJob } from './issueJob'
import { hasResult, isDead, MAYBE_ISSUED, queryInvoice } from './issueStatus'
import { confirm, notify } from './notices'
import { forgetSending, type Sending } from './sendings'

/** What a tap does. `follow` goes on with the earlier invoice, from its record if there is one. */
export type Step =
  | { action: 'issue' | 'stop' }
  | { action: 'follow'; serial: string; record?: InvoiceRecord }
  | { action: 'approve' | 'resend'; serial: string }

const ISSUE: Step = { action: 'issue' }
const STOP: Step = { action: 'stop' }

const UNKNOWN = '上次开票结果未知，发票可能已开具，请先在“发票查询”中核对。是否仍要开票？'

/** Asks the back end what became of the earlier request, and the user where that doesn't settle it. */
export async function stepAfter(earlier: Sending, job: IssueJob): Promise<Step> {
  const { serial = '' } = earlier
  const { overlay, resendsAt } = job.rules()
  const answer = serial ? await queryInvoice(serial, overlay) : undefined
  if (answer?.outcome === 'dropped') return STOP
  const record = answer?.outcome === 'done' ? answer.reply : undefined

  if (resendsAt) {
    if (answer && !isFailure(answer)) return stepOfStored(serial, record, resendsAt)
    void notify(MAYBE_ISSUED)
    return STOP
  }
  if (record && isDead(record)) {
    forgetSending(job)
    if (!hasStatus(record, STATUS.failed, STATUS.preApplicationVoided)) job.dropSerial?.()
    return ISSUE
  }
  if (earlier.visit !== job.visit) {
    if (!(await confirm(anotherSaleQuestion(earlier, record)))) return STOP
    job.dropSerial?.()
    return ISSUE
  }
  if (record && (hasResult(record) || isUnderWay(record))) return { action: 'follow', serial, record }
  if (record && hasStatus(record, STATUS.held)) return { action: 'approve', serial }
  if (record && hasStatus(record, STATUS.approved)) return { action: 'resend', serial }
  return (await confirm(UNKNOWN)) ? ISSUE : STOP
}

function stepOfStored(serial: string, record: InvoiceRecord | undefined, resendsAt: string[]): Step {
  if (record && hasStatus(record, ...resendsAt)) return { action: 'resend', serial }
  if (record && hasStatus(record, STATUS.held)) return { action: 'approve', serial }
  return { action: 'follow', serial, record }
}

function anotherSaleQuestion({ buyer, total }: Sending, record: InvoiceRecord | undefined): string {
  return `上一张发票（购方：${buyer}，合计：${total}元）${stateOf(record)}。是否仍要开具这一张？`
}

function stateOf(record: InvoiceRecord | undefined): string {
  if (record && isIssued(record)) return '已开具'
  if (record && hasResult(record)) return '已提交'
  if (record && isUnderWay(record)) return '正在开具'
  if (record && hasStatus(record, STATUS.held)) return '正在等待审批'
  if (record && hasStatus(record, STATUS.approved)) return '已审批，尚未开具'
  return '可能已开具，请先在“发票查询”中核对'
}

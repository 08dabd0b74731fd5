import { askBackEnd } from '@/invoice/gateway/askBackEnd'
import { InvoiceService } from '@/invoice/gateway/InvoiceService'
import { UNDER_WAY_NOTICE, type InvoiceRecord } from '@/invoice/records/invoiceRecord'
import { deleteMessages } from '@/push/deleteMessages'
import { always, ask, type Failure } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { thisSession } from '@/session/session'
import { is, isMerchant } from '@/session/user'
import { withLoading } from '@/ui/overlay'
import { delay, once } from '@/ui/waiting'
import { stepAfter } from './earlierSending'
import type { IssueJob, IssueReply, RecordOutcome } from './issueJob'
import { issueLog } from './issueLog'
import { hasResult, isDead, MAYBE_ISSUED, outcomeOf, queryInvoice } from './issueStatus'
import { confirm, notify } from './notices'
import { forgetSending, lastSending, rememberSending, type Sending } from './sendings'

const POLL_MS = 2000

/** The reply code of an invoice that is held over the monthly limit. */
const HELD = '200'
/** A refusal with this beginning says only that the device didn't answer in time: it may have issued. */
const NO_RESULT = '获取操作结果失败'

/**
 * One tap on a button that issues: sends the request, has an invoice over the limit approved, and polls for the result.
 * Every sending is remembered until its result was shown, so that the next tap follows it up and makes no second invoice.
 */
export const issueFlow = once(run, ({ subject }: IssueJob) => `issue ${typeof subject === 'string' ? subject : 'form'}`)

async function run(job: IssueJob): Promise<void> {
  const sameSession = thisSession()
  const earlier = lastSending(job)
  const step = earlier ? await stepAfter(earlier, job) : ({ action: 'issue' } as const)
  if (!sameSession()) return
  switch (step.action) {
    case 'issue':
      if ((!job.prepare || (await job.prepare())) && sameSession()) await send(job)
      return
    case 'resend':
      job.request.fpqqlsh = step.serial
      return send(job)
    case 'approve':
      return approve(job, step.serial)
    case 'follow':
      return poll(job, step.serial, earlier!, job.rules().overlay, step.record)
  }
}

async function send(job: IssueJob, ownOverlay?: string): Promise<void> {
  const { request } = job
  const sameSession = thisSession()
  job.beforeSend?.()
  const overlay = ownOverlay ?? job.rules().overlay
  const earlier = lastSending(job)
  const sending: Sending = {
    serial: textOf(request.fpqqlsh),
    buyer: String(request.ghdwmc),
    total: String(request.je),
    visit: job.visit,
  }
  rememberSending(job, sending)

  const answer = await askBackEnd(InvoiceService.invoice, request, { loading: overlay, wanted: always })
  if (answer.outcome === 'dropped') return
  if (answer.outcome === 'lost') return tellFailure(job, answer, sending.serial)

  const { code, fpqqlsh, errmsg, errormsg } = answer.reply
  const isHeld = is(code, HELD)
  if (answer.outcome === 'refused' && !isHeld) {
    const isUnknown = answer.reason.startsWith(NO_RESULT)
    if (isUnknown) sending.serial ??= textOf(fpqqlsh)
    // Nothing came of this request, so the one before it is the open question again.
    else rememberSending(job, earlier)
    return tellFailure(job, answer, sending.serial, { isUnknown })
  }

  sending.serial = textOf(isHeld ? errmsg || errormsg : fpqqlsh) ?? sending.serial
  if (answer.outcome === 'done') accept(job, sending, answer.reply as IssueReply)
  if (!sending.serial) return tellFailure(job, { outcome: 'lost', text: '' }, undefined)
  if (!sameSession()) return
  return isHeld ? approve(job, sending.serial, textOf(errormsg)) : poll(job, sending.serial, sending, overlay)
}

function accept(job: IssueJob, sending: Sending, reply: IssueReply): void {
  sending.reply = reply
  job.onAccepted?.()
}

async function approve(job: IssueJob, serial: string, shownSerial = serial): Promise<void> {
  const rules = job.rules()
  if (!rules.everyoneApproves && !isMerchant()) {
    void notify(`开票超出限额,发票请求流水号为:${shownSerial}`)
    return job.onResult({ outcome: 'held' })
  }
  if (!(await confirm('已超出该商户配置的发票月开票限额，请确认是否开票?'))) return

  const answer = await ask(InvoiceService.updateInvoiceOperation(serial, 201), { loading: '开票中...' })
  if (answer.outcome === 'lost') CommonTools.showPopup(answer.text)
  if (answer.outcome === 'refused') {
    issueLog(rules, serial).refusedApproval()
    CommonTools.showPopup(serial)
  }
  if (answer.outcome !== 'done') return
  job.request.fpqqlsh = serial
  return send(job, rules.overlayAfterApproval)
}

/** `known` is the invoice's record where it has just been asked for. */
function poll(job: IssueJob, serial: string, sending: Sending, overlay: string, known?: InvoiceRecord): Promise<void> {
  const rules = job.rules()
  const sameSession = thisSession()

  function ends(record: InvoiceRecord | undefined): boolean {
    const outcome = record && outcomeOf(record, String(job.request.fplxdm), rules.selfService)
    if (!record || !outcome) return false
    if (!sending.reply && outcome !== 'failed') accept(job, sending, {})
    if (hasResult(record) || isDead(record)) forgetSending(job)
    tellOutcome(job, outcome, record)
    job.onResult({ outcome, record, serial, reply: sending.reply })
    return true
  }

  return withLoading(overlay, async () => {
    if (ends(known)) return
    for (let counter = rules.counter - 1; counter > 0; counter--) {
      await delay(POLL_MS)
      if (!sameSession()) return
      const answer = await queryInvoice(serial)
      if (answer.outcome === 'dropped') return
      if (answer.outcome !== 'done') return tellFailure(job, answer, serial, { description: rules.log.refusedQuery })
      if (ends(answer.reply)) return
    }
    job.onResult({ outcome: 'timeout' })
  })
}

function tellOutcome({ request, rules: currentRules }: IssueJob, outcome: RecordOutcome, record: InvoiceRecord): void {
  const rules = currentRules()
  if (request.order_no && rules.deletesMessagesAt.includes(outcome))
    void deleteMessages({ keys: String(request.order_no) })
  if (outcome === 'accepted') void notify(`发票开具中，${UNDER_WAY_NOTICE}，稍后请去开票详情中查看开票结果`)
  if (outcome !== 'failed') return
  issueLog(rules, record.fpqqlsh).failedStatus(rules.log.failedDescription(record, request))
  CommonTools.showPopup(rules.failedText(record) || record.statusstr || '开票失败')
}

function tellFailure(
  job: IssueJob,
  failure: Failure,
  serial: string | undefined,
  { isUnknown = false, description }: { isUnknown?: boolean; description?: string } = {},
): void {
  const rules = job.rules()
  issueLog(rules, serial).failedRequest(failure, description)
  CommonTools.showPopup(failure.outcome === 'lost' || isUnknown ? MAYBE_ISSUED : rules.refusedText(failure))
}

const textOf = (value: unknown) => (value && /^(string|number)$/.test(typeof value) ? String(value) : undefined)

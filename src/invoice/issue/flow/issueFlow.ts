/*
 * Carries one issuing request from the tap to its result. `run` asks `nextStep` what to do about
 * earlier sendings and then sends, approves or polls. `send` goes on to `approve` when the invoice
 * is held and to `poll` otherwise, and `approve` sends again under the same serial number. The
 * `sending` object links these steps: it carries the serial number and the reply, and stays
 * remembered wherever the outcome is unclear. After most waits the session is compared with the
 * one at the start.
 */
import { UNDER_WAY_NOTICE } from '@/invoice/stored/invoiceRecord'
import {
  hasResult,
  isDead,
  MAYBE_ISSUED,
  outcomeOf,
  queryInvoice,
  type RecordOutcome,
} from '@/invoice/stored/issueStatus'
import { noteSavedReversal } from '@/invoice/stored/localReversals'
import { askInvoiceConfirm, showInvoiceNotice } from '@/invoice/stored/notices'
import { mayInvoice } from '@/invoice/stored/saleBalance'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService, type IssueReply } from '@/invoiceGateway/InvoiceService'
import { hasNoResultYet } from '@/invoiceGateway/returnCode'
import { deleteMessages } from '@/push/deleteMessages'
import { always, ask, type Failure } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { sessionNumber, thisSession } from '@/session/session'
import { getMerchantId, is, isMerchant, isOtherMerchant } from '@/session/user'
import { doRefreshMsg } from '@/state/messageCenter'
import { withLoading } from '@/ui/overlay'
import { textOf } from '@/ui/text'
import { delay, once } from '@/ui/waiting'
import { nextStep } from './earlierSending'
import type { IssueJob } from './issueJob'
import { issueLog } from './issueLog'
import { sendingsOf, type Sending, type Sendings } from './sendings'

const POLL_MS = 2000

/** The reply code of an invoice that is held over the monthly limit. */
const HELD = '200'

/**
 * One tap on a button that issues: sends the request, has an invoice over the limit approved, and polls for the result.
 * Every sending is remembered until its result was shown, so that the next tap follows it up and makes no second invoice.
 */
export const issueFlow = once(
  (job: IssueJob) => run({ ...job, sendings: sendingsOf(job) }),
  ({ subject }) => (typeof subject === 'string' ? `issue ${subject}` : `issue form of session ${sessionNumber()}`),
)

type Job = IssueJob & { sendings: Sendings }

async function run(job: Job): Promise<void> {
  const sameSession = thisSession()
  const step = await nextStep(job, job.sendings)
  if (!sameSession() || step.action === 'stop') return
  const { overlay } = job.rules()
  // Following comes before `mayInvoice`, as it requests no further invoice.
  if (step.action === 'follow') return poll(job, step.earlier, overlay, step.record)
  // An `issue` step has no earlier sending, so the balance is checked without a serial number.
  const serial = 'earlier' in step ? step.earlier.serial : undefined
  if (!(await mayInvoice(job.request, overlay, serial)) || !sameSession()) return
  switch (step.action) {
    case 'issue':
      // A `prepare` that resolves to false ends the tap with nothing sent.
      if ((!job.prepare || (await job.prepare())) && sameSession()) await send(job)
      return
    case 'resend':
      // The request carries the earlier serial number, so it goes out as that same invoice. This
      // writes to the caller's own request object.
      job.request.fpqqlsh = step.earlier.serial
      return send(job)
    case 'approve':
      job.onHeld?.(step.earlier.serial!)
      return approve(job, step.earlier)
  }
}

async function send(job: Job, ownOverlay?: string): Promise<void> {
  const { request, sendings } = job
  // Both are taken before the request, because the user may have changed when the answer comes; a
  // failure is then not logged under another merchant.
  const [sameSession, owner] = [thisSession(), getMerchantId()]
  job.beforeSend?.()
  const overlay = ownOverlay ?? job.rules().overlay
  // Remembered before the request leaves. If the answer gets lost, the next tap still finds this
  // sending.
  const { sending, undo } = sendings.remember()
  const fail = (failure: Failure, isUnknown = false) =>
    tellFailure(job, failure, sending.serial, { isUnknown, logs: !isOtherMerchant(owner) })

  // `always` keeps the answer wanted even after the screen was left, since its serial number must
  // still be stored.
  const answer = await askBackEnd(InvoiceService.invoice, request, { loading: overlay, wanted: always })
  if (answer.outcome === 'dropped') return undo()
  // No `undo` here: the invoice may have been issued although no answer arrived.
  if (answer.outcome === 'lost') return fail(answer)

  const { code, fpqqlsh, errmsg, errormsg } = answer.reply
  const isHeld = is(code, HELD)
  if (answer.outcome === 'refused' && !isHeld) {
    const isUnknown = hasNoResultYet(answer.reason)
    // A definite refusal made no invoice, so the sending is taken back. With a reason that means
    // no result yet it stays, and gets the reply's serial number if it had none.
    if (!isUnknown) undo()
    else if (!sending.serial) sendings.setSerial(sending, textOf(fpqqlsh))
    return fail(answer, isUnknown)
  }

  // A held invoice has its serial number in `errmsg`, or in `errormsg` when that is empty;
  // otherwise it is in `fpqqlsh`.
  sendings.setSerial(sending, textOf(isHeld ? errmsg || errormsg : fpqqlsh))
  if (answer.outcome === 'done') accept(job, sending, answer.reply)
  // Without a serial number nothing can be polled or approved, so the user is told that the
  // invoice may have been issued.
  if (!sending.serial) return fail({ outcome: 'lost', text: '' })
  // Comes before the session check, so the caller learns of the held invoice even after a change
  // of user.
  if (isHeld) job.onHeld?.(sending.serial)
  if (!sameSession()) return
  return isHeld ? approve(job, sending, textOf(errormsg)) : poll(job, sending, overlay)
}

function accept(job: Job, sending: Sending, reply: IssueReply): void {
  sending.reply = reply
  job.onAccepted?.()
}

async function approve(job: Job, sending: Sending, shownSerial?: string): Promise<void> {
  // Present on both ways in: `send` returns earlier without one, and an `approve` step needs a
  // record, which is queried by it.
  const serial = sending.serial!
  const rules = job.rules()
  job.sendings.toldAsPending(sending)
  // Users who may not approve get the serial number to pass on, and the flow ends as `held`.
  if (!rules.everyoneApproves && !isMerchant()) {
    void showInvoiceNotice(`开票超出限额,发票请求流水号为:${shownSerial || serial}`)
    return job.onResult({ outcome: 'held' })
  }
  // Declining ends the flow without a call of `onResult`.
  if (!(await askInvoiceConfirm('已超出该商户配置的发票月开票限额，请确认是否开票?'))) return

  const answer = await ask(InvoiceService.updateInvoiceOperation(serial, 201), { loading: '开票中...' })
  if (answer.outcome === 'lost') CommonTools.showPopup(answer.text)
  if (answer.outcome === 'refused') {
    issueLog(rules, serial).refusedApproval()
    CommonTools.showPopup(serial)
  }
  if (answer.outcome !== 'done') return
  // The approved invoice is sent under its own serial number; a new one would ask for a second
  // invoice. If that reply is held again, `send` comes back here.
  job.request.fpqqlsh = serial
  return send(job, rules.overlayAfterApproval)
}

/** `known` is the invoice's record where it has just been asked for. */
function poll(job: Job, sending: Sending, overlay: string, known?: InvoiceRecord): Promise<void> {
  const serial = sending.serial!
  const rules = job.rules()
  const sameSession = thisSession()

  // Handles a record that has an outcome and returns true, which stops the polling; without one it
  // changes nothing.
  function ends(record: InvoiceRecord | undefined): boolean {
    const outcome = record && outcomeOf(record, String(job.request.fplxdm), rules.selfService)
    if (!record || !outcome) return false
    // A sending picked up from an earlier tap may have no reply yet, so `onAccepted` is made up
    // for here. The empty reply also keeps it from running twice.
    if (!sending.reply && outcome !== 'failed') accept(job, sending, {})
    noteSavedReversal({ ...job.request, ...record, fpqqlsh: serial })
    // A sending without a final result stays remembered, so that the next tap can follow it.
    if (hasResult(record) || isDead(record)) job.sendings.forget(sending)
    if (outcome === 'accepted') job.sendings.toldAsPending(sending)
    tellOutcome(job, outcome, record)
    job.onResult({ outcome, record, serial, reply: sending.reply })
    return true
  }

  return withLoading(overlay, async () => {
    if (ends(known)) return
    // A `counter` of 5 gives four queries, each after a pause of 2 seconds, so at least 8 seconds
    // pass before the timeout.
    for (let counter = rules.counter - 1; counter > 0; counter--) {
      await delay(POLL_MS)
      if (!sameSession()) return
      const answer = await queryInvoice(serial)
      if (answer.outcome === 'dropped') return
      // One failed query ends the polling. `onResult` isn't called, and the sending stays
      // remembered.
      if (answer.outcome !== 'done')
        return tellFailure(job, answer, serial, { isUnknown: true, description: rules.log.refusedQuery })
      if (ends(answer.reply)) return
    }
    // A timeout says nothing about the invoice: the sending isn't forgotten.
    job.onResult({ outcome: 'timeout' })
  })
}

function tellOutcome({ request, rules: currentRules }: IssueJob, outcome: RecordOutcome, record: InvoiceRecord): void {
  const rules = currentRules()
  // Not awaited, so the outcome is shown without waiting for the deletion.
  if (request.order_no && rules.deletesMessagesAt.includes(outcome))
    void deleteMessages({ keys: String(request.order_no) }).then(doRefreshMsg)
  if (outcome === 'accepted') void showInvoiceNotice(`发票开具中，${UNDER_WAY_NOTICE}，稍后请去开票详情中查看开票结果`)
  if (outcome !== 'failed') return
  issueLog(rules, record.fpqqlsh).failedStatus(rules.log.failedDescription(record, request))
  // The text from the rules comes first, then the record's own `statusstr`, then a general one.
  CommonTools.showPopup(rules.failedText(record) || record.statusstr || '开票失败')
}

function tellFailure(
  job: IssueJob,
  failure: Failure,
  serial: string | undefined,
  { isUnknown = false, logs = true, description }: { isUnknown?: boolean; logs?: boolean; description?: string } = {},
): void {
  const rules = job.rules()
  if (logs) issueLog(rules, serial).failedRequest(failure, description)
  // A lost or unknown result must not read as a refusal, or the user might issue the invoice a
  // second time.
  CommonTools.showPopup(failure.outcome === 'lost' || isUnknown ? MAYBE_ISSUED : rules.refusedText(failure))
}

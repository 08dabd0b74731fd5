import { hasResult, isDead } from '@/invoice/stored/issueStatus'
import { noteSavedReversal } from '@/invoice/stored/localReversals'
import type { IssueReply } from '@/invoiceGateway/InvoiceService'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { newUnsettled, unsettledRequests, type Unsettled } from '@/session/unsettled'
import { textOf } from '@/ui/text'
import type { IssueJob } from './issueJob'

/** An issue request that was sent, and whose result the user hasn't seen. `serial` is unknown without a reply. */
export interface Sending extends Unsettled {
  /** Set once the back end has accepted the request. */
  reply?: IssueReply
  /** The visit to the confirmation that sent it. Only the form that sent it knows this. */
  visit?: object
}

/** The `subject` of an invoice without a serial number, application, original invoice or order. */
const FORM_ONLY = 'invoice'

function subjectOf({ subject, request: { kvSeq, yfpdm, yfphm, order_no } }: IssueJob): string {
  if (typeof subject === 'string') return `invoice ${subject}`
  if (textOf(kvSeq)) return `invoice for application ${kvSeq}`
  if (textOf(yfpdm) || textOf(yfphm)) return `invoice for original ${textOf(yfpdm)} ${textOf(yfphm)}`
  return textOf(order_no) ? `invoice for order ${order_no}` : FORM_ONLY
}

/** A form keeps its last request after the stored one is removed, since it would send the same invoice again. */
const byForm = new WeakMap<object, Sending | undefined>()

/** The sendings that concern a job, of the merchant who is signed in now. */
export function sendingsOf(job: IssueJob) {
  const store = unsettledRequests()
  const subject = subjectOf(job)
  const form = typeof job.subject === 'string' ? undefined : job.subject
  const own = () => form && byForm.get(form)
  const setOwn = (sending?: Sending) => form && byForm.set(form, sending)
  const unstore = ({ id }: Sending) => store.remove((request) => request.id === id)

  return {
    /** In this order: the form's own request, one with the same subject, one without a subject. */
    earlier(): Sending[] {
      const mine = own()
      const ofOtherForms = form && subject !== FORM_ONLY ? store.about(FORM_ONLY) : []
      const stored = [...store.about(subject), ...ofOtherForms].filter(({ id }) => id !== mine?.id)
      return mine ? [mine, ...stored] : stored
    },

    /** Stores the job's request. `undo` restores the previous one. */
    remember(): { sending: Sending; undo: () => void } {
      const { fpqqlsh, ghdwmc, je } = job.request
      const [ownBefore, storedBefore] = [own(), store.about(subject)]
      const facts = { subject, serial: textOf(fpqqlsh) || undefined, buyer: textOf(ghdwmc), amount: textOf(je) }
      const request = newUnsettled(facts)
      const sending = { ...request, visit: job.visit }
      store.remove((other) => other.subject === subject)
      store.add(request)
      setOwn(sending)
      function undo(): void {
        unstore(sending)
        store.add(...storedBefore)
        setOwn(ownBefore)
      }
      return { sending, undo }
    },

    setSerial(sending: Sending, serial: string): void {
      if (serial) store.setSerial(sending.id, (sending.serial = serial))
    },

    /** The user issues despite the warning. */
    dismiss: unstore,

    /** The user knows that the invoice is accepted or held. Another sale needs no warning of it, the same one does. */
    toldAsPending: (sending: Sending) => void (sending.subject === FORM_ONLY && unstore(sending)),

    /** The user has seen the result, or no invoice was issued. */
    forget({ id, serial }: Sending): void {
      store.remove((request) => request.id === id || (!!serial && request.serial === serial))
      if (own()?.id === id) setOwn(undefined)
    },
  }
}

export type Sendings = ReturnType<typeof sendingsOf>

/** A screen shows this invoice: if it has ended, its result has been seen. */
export function markAsSeen(record: InvoiceRecord): void {
  noteSavedReversal(record)
  if (record.fpqqlsh && (hasResult(record) || isDead(record)))
    unsettledRequests().remove(({ serial }) => serial === String(record.fpqqlsh))
}

import type { RecordOutcome } from '@/invoice/stored/issueStatus'
import type { InvoiceRequest, IssueReply } from '@/invoiceGateway/InvoiceService'
import type { LogLevel } from '@/services/AliLogSrv'
import type { Refused } from '@/services/ask'
import type { InvoiceRecord } from '@/services/replies/invoices'

export type IssueResult =
  | { outcome: RecordOutcome; record: InvoiceRecord; serial: string; reply?: IssueReply }
  /** `held`: the invoice is over the limit and waits for the merchant's approval. */
  | { outcome: 'timeout' | 'held' }

/** What differs between the screens that issue. */
export interface IssueRules {
  overlay: string
  /** The overlay of the request that follows an approval, where it isn't `overlay`. */
  overlayAfterApproval?: string
  /** Polling sends one query fewer. */
  counter: number
  /** Whether an employee may approve an invoice over the limit, too. */
  everyoneApproves: boolean
  /** Whether status 6 is a result. Otherwise it is a failure. */
  selfService: boolean
  /** The outcomes at which the messages of the invoice's order are deleted. */
  deletesMessagesAt: RecordOutcome[]
  /** For a stored invoice: the only statuses in which it is sent again after an unknown result. */
  resendsAt?: string[]
  /** The alert for a refused issue request. */
  refusedText: (refused: Refused) => string
  /** The alert for a record with a failed status. */
  failedText: (record: InvoiceRecord) => string
  log: {
    scene: string
    title: string
    approvalTitle: string
    level: (message: string) => LogLevel
    failedDescription: (record: InvoiceRecord, request: InvoiceRequest) => string
    /** The description of a refused query, where it isn't the reason. */
    refusedQuery?: string
    /** Refusals that aren't logged. */
    skips?: (refused: Refused) => boolean
    withSerial: boolean
  }
}

/** One invoice to be issued. */
export interface IssueJob {
  /** Read at each step. */
  rules: () => IssueRules
  /** The form, or the serial number of a stored invoice. */
  subject: object | string
  /** Tells the visits to the confirmation apart: between two of them the form may have changed. */
  visit?: object
  /** An approval writes the held invoice's serial number into it. */
  request: InvoiceRequest
  /** Runs before a new invoice is sent, but not when an earlier one is followed up. False sends nothing. */
  prepare?: () => Promise<boolean>
  beforeSend?: () => void
  /** The request's serial number belongs to another invoice by now, and must not be sent again. */
  dropSerial?: () => void
  /** Called once for each request that the back end accepted. */
  onAccepted?: () => void
  /** Called when the invoice turns out to be held over the limit, before anybody is asked to approve it. */
  onHeld?: (serial: string) => void
  /** Failures, `accepted` and `held` have been told to the user by then; the other outcomes haven't. */
  onResult: (result: IssueResult) => void
}

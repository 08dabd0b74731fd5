/*
 * Issues an invoice that is already stored, either after a failure or after it was held over the
 * limit. Both exported functions go through issueStored, which hands one fixed set of rules to
 * issueFlow and turns the flow's result into what the user sees. The caller's `show` gets the
 * record first; then comes a notice, or an offer to print or to save the card.
 */
import { STATUS } from '@/invoice/stored/invoiceRecord'
import { MAYBE_ISSUED, mayBeIssued } from '@/invoice/stored/issueStatus'
import { showInvoiceNotice, PRE_APPLICATION_SAVED } from '@/invoice/stored/notices'
import type { InvoiceRequest } from '@/invoiceGateway/InvoiceService'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { returnCode } from '@/invoiceGateway/returnCode'
import type { Refused } from '@/services/ask'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { is } from '@/session/user'
import { textOf } from '@/ui/text'
import { showWeixinQRcode } from '../print/cardCode'
import { printInvoice } from '../print/paperPrint'
import { issueFlow } from './issueFlow'
import type { IssueResult, IssueRules } from './issueJob'
import { offerCard, offerPrint, showIssuedNotice, waitsForPrinting } from './offers'

/** Gets the invoice as it is after an attempt to issue it, whether that succeeded or not. */
type Show = (record: InvoiceRecord) => void

const STORED_INVOICE = { counter: 30, everyoneApproves: true, selfService: false }

/**
 * Keeps the comma when a part is missing: a record with only the errmsg "x" gives ",x".
 */
const withReason = ({ statusstr, errmsg }: InvoiceRecord) => `${statusstr ?? ''},${errmsg ?? ''}`
const reasonOf = ({ errmsg }: InvoiceRecord) => textOf(errmsg)

/** A self-service invoice that was held lacks what the back end needs to issue it. */
const failsValidation = ({ reply, reason }: Refused) =>
  is(reply.code, '-1') && reason === 'The given data failed to pass validation.'

const REISSUE: IssueRules = {
  ...STORED_INVOICE,
  overlay: '重新开具中...',
  overlayAfterApproval: '开票中...',
  deletesMessagesAt: [],
  resendsAt: [STATUS.failed],
  refusedText: ({ text }) => text,
  failedText: withReason,
  log: {
    scene: 'invoiceDetailsViewCtrl',
    title: '重新开具发票失败',
    approvalTitle: '已超出发票月开票限额发票更新失败',
    level: returnCode.getLogLevel,
    failedDescription: withReason,
    withSerial: true,
  },
}

/**
 * Differs from REISSUE in that an approved invoice, too, is sent again after an unknown result,
 * and that the messages of the order are deleted once it is issued.
 */
const HELD_INVOICE: IssueRules = {
  ...STORED_INVOICE,
  overlay: '开票中...',
  deletesMessagesAt: ['issued'],
  resendsAt: [STATUS.failed, STATUS.approved],
  refusedText: (refused) => (failsValidation(refused) ? '请于POS机上打印自助开票二维码' : refused.text),
  // A failed status doesn't prove that no invoice exists, so a record that may have been issued
  // gets this warning in place of its reason.
  failedText: (record) => (mayBeIssued(record) ? MAYBE_ISSUED : reasonOf(record)),
  log: {
    scene: 'uploadAndCheckDetailCtrl',
    title: '开具发票失败',
    approvalTitle: '超出发票月开票限额继续开具失败',
    level: () => 5,
    failedDescription: reasonOf,
    skips: failsValidation,
    withSerial: true,
  },
}

function issueStored(
  rules: IssueRules,
  from: 'detail' | 'approval',
  request: InvoiceRequest,
  show: Show,
): Promise<void> {
  function onResult(result: IssueResult): void {
    if (result.outcome === 'timeout') void showInvoiceNotice('开票超时')
    // Both 'timeout' and 'held' come without a record and end here. A held invoice needs no
    // notice, as the flow has told the user by then.
    if (!('record' in result)) return
    const { outcome, record, serial } = result
    // Comes before the check for 'issued', so that the screen also gets the record of a failed or
    // saved invoice.
    show(record)
    if (outcome === 'saved') void showInvoiceNotice(PRE_APPLICATION_SAVED)
    if (outcome !== 'issued') return
    // Printing goes first: a sheet invoice with the status `issued` gets the print offer from
    // either screen. The card is offered only after an approval and only for the electronic type;
    // the rest get the plain notice.
    if (waitsForPrinting(request.fplxdm, record)) void offerPrint(record, () => printInvoice(serial, from))
    else if (from === 'approval' && request.fplxdm === INVOICE_TYPE.electronic)
      void offerCard(() => showWeixinQRcode(record, from))
    else showIssuedNotice()
  }
  // The request is copied because an approval writes a serial number into it, and the caller's
  // object must not change. The text as subject makes the flow find earlier sendings by serial
  // number instead of by form.
  return issueFlow({ rules: () => rules, subject: String(request.fpqqlsh), request: { ...request }, onResult })
}

/** Sends a failed invoice again under its serial number, `request.fpqqlsh`. */
export const reissueInvoice = (request: InvoiceRequest, show: Show) => issueStored(REISSUE, 'detail', request, show)

/** Issues an invoice that was held over the limit, under its serial number, `request.fpqqlsh`. */
export const issueHeldInvoice = (request: InvoiceRequest, show: Show) =>
  issueStored(HELD_INVOICE, 'approval', request, show)

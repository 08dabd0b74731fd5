/*
 * Supplies the texts, counter and log settings for issuing from the confirmation screen. The
 * values are worked out from the state at the time of the call, so the rules must be built again
 * after either flag has changed. Right after a deletion, for instance, selfService is off and
 * messages are deleted at 'issued' alone.
 */
import { MAYBE_ISSUED, mayBeIssued } from '@/invoice/stored/issueStatus'
import { returnCode } from '@/invoiceGateway/returnCode'
import type { Fields } from '@/services/backend/reply'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { isNBGXUser } from '@/session/user'
import { textOf } from '@/ui/text'
import type { IssueRules } from '../flow/issueJob'
import { SCENES } from '../print/printOrigin'

const reasonOf = ({ errmsg }: InvoiceRecord) => textOf(errmsg)

/** Support needs the request to see which invoice was to be reversed. */
const withRequest = (record: InvoiceRecord, request: Fields) =>
  reasonOf(record) + (reasonOf(record).includes('原发票代码号码格式有误') ? JSON.stringify(request) : '')

/** How the confirmation issues. `afterDeletion`: the invoice replaces a pre-application that has just been deleted. */
export const confirmationRules = (state: { isEditInvoice: boolean; afterDeletion: boolean }): IssueRules => ({
  overlay: state.isEditInvoice || state.afterDeletion ? '保存中...' : '开票中...',
  counter: isNBGXUser() ? 60 : 15,
  everyoneApproves: false,
  selfService: !state.afterDeletion,
  deletesMessagesAt: state.afterDeletion ? ['issued'] : ['issued', 'selfService', 'saved'],
  refusedText: ({ text }) => returnCode.invoiceError(text),
  // A record that may have been issued after all gets its own text, so the user isn't told of a
  // plain failure. Otherwise its errmsg is translated in the same way as a refusal.
  failedText: (record) => (mayBeIssued(record) ? MAYBE_ISSUED : returnCode.invoiceError(reasonOf(record))),
  log: {
    scene: SCENES.confirmation,
    title: '开票失败',
    approvalTitle: '超出发票月开票限额开票失败',
    level: returnCode.getLogLevel,
    failedDescription: state.afterDeletion ? reasonOf : withRequest,
    refusedQuery: '网络请求失败',
    withSerial: false,
  },
})

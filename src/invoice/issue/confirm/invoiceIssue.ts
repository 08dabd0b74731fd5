/*
 * Carries out one issue attempt by handing issueFlow a set of hooks. They share the request and
 * the confirmation, which outlive the tap, so what one attempt changes is still there for the
 * next. Only hasJustDeleted belongs to the single attempt; it carries the news of a deletion from
 * prepare to beforeSend.
 */
import { reportInvoiced, reportWhenIssued } from '@/invoice/stored/invoicedReports'
import { hasStatus, STATUS } from '@/invoice/stored/invoiceRecord'
import { mayStillReverse } from '@/invoice/stored/reverseInvoice'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { CommonTools } from '@/services/CommonTools'
import { getMerchantId, isNingboUser, isRiziUser } from '@/session/user'
import { issueFlow } from '../flow/issueFlow'
import { queryLimit, queryTaxReduction } from './checks'
import type { Confirmation } from './confirmation'
import { confirmationRules } from './confirmationRules'
import { issueFlags } from './issueRequest'
import { deletePreApplication, isDeleted } from './preApplication'
import { showIssueResult } from './showIssueResult'

/** One tap on the confirmation's issue button. */
export function invoiceIssue(confirmation: Confirmation): Promise<void> {
  const { form, request, isCodeInvoice } = confirmation
  // Read at the tap, so that a report sent later still names the merchant of this attempt.
  const owner = getMerchantId()
  // A function, not a value, because the rules depend on afterDeletion and isEditInvoice, which
  // change during the attempt.
  const rules = () => confirmationRules(confirmation)
  let hasJustDeleted = false

  async function prepare(): Promise<boolean> {
    confirmation.afterDeletion = false
    const { overlay } = rules()
    // The first false ends the chain. The deletion stands last, so a question declined before it
    // leaves the pre-application untouched.
    return (
      (await queryTaxReduction(overlay)) &&
      (await queryLimit(request, isCodeInvoice, overlay)) &&
      (await mayStillReverse(request, overlay)) &&
      takeOverPreApplication(overlay)
    )
  }

  /** An edited pre-application is sent under its old serial number, after it was deleted unless it is void. */
  async function takeOverPreApplication(overlay: string): Promise<boolean> {
    if (!confirmation.isEditInvoice || !request.fpslh) return true
    if (hasStatus(request, STATUS.preApplied)) {
      // An earlier attempt may have deleted it already. It isn't deleted again then, and
      // hasJustDeleted stays false.
      if (!isDeleted(form)) {
        if (!(await deletePreApplication(form, request.fpslh, overlay))) return false
        hasJustDeleted = true
      }
      confirmation.isEditInvoice = false
    }
    // The old number moves from fpslh to fpqqlsh. With fpslh gone, another attempt returns at the
    // first test above.
    request.fpqqlsh = request.fpslh
    delete request.fpslh
    return true
  }

  function beforeSend(): void {
    // The request that follows an approval is an ordinary one again.
    confirmation.afterDeletion = hasJustDeleted
    hasJustDeleted = false
    const issuer = { isNingbo: isNingboUser(), isRizi: isRiziUser(), sblx: storedDevice().sblx, isCodeInvoice }
    Object.assign(request, issueFlags(request, issuer), { kprq: CommonTools.getNowFormatDate() })
  }

  function dropSerial(): void {
    // The request was copied from the form, so both carry these fields and both must be cleared.
    for (const fields of [form, request]) {
      delete fields.fpslh
      delete fields.status
    }
    delete request.fpqqlsh
    confirmation.isEditInvoice = false
  }

  const { unionMerchantId: merchantId, kvSeq: seq, fpqqlsh_3rd } = request
  // Without a kvSeq there is nothing to report, and both reporting hooks do nothing.
  const report = seq === undefined ? undefined : { merchantId, seq, fpqqlsh_3rd }

  function onAccepted(): void {
    if (report && !confirmation.afterDeletion) void reportInvoiced(report, owner)
  }

  return issueFlow({
    rules,
    subject: form,
    visit: confirmation,
    request,
    prepare,
    beforeSend,
    dropSerial,
    onAccepted,
    onHeld: (serial) => report && reportWhenIssued(report, serial, owner),
    onResult: (result) => showIssueResult(confirmation, result),
  })
}

/*
 * Carries out what follows an issue attempt: the outcome decides which notice appears, which offer
 * is made and whether the app goes home. A failed attempt is left before anything changes; the
 * other outcomes first mark the confirmation as ended and then go through their own steps. Notices
 * and offers are started without being awaited, so showIssueResult returns while they may still be
 * open, and a move to the home screen waits inside tell.
 */
import { dropForm, isFormOf, isNegativeForm, type InvoiceForm } from '@/invoice/form/invoiceForm'
import { hasStatus, STATUS } from '@/invoice/stored/invoiceRecord'
import { showInvoiceNotice, PRE_APPLICATION_SAVED } from '@/invoice/stored/notices'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { thisSession } from '@/session/session'
import { is, isVaziPlat } from '@/session/user'
import { go, screens, type Visit } from '@/ui/navigation'
import { textOf } from '@/ui/text'
import type { IssueResult } from '../flow/issueJob'
import { numberAndCode, offerAction, offerCard, offerPrint, showIssuedNotice, waitsForPrinting } from '../flow/offers'
import { showWeixinQRcode } from '../print/cardCode'
import { printInvoice, printInvoiceVazi } from '../print/paperPrint'
import { showPCPrint } from '../print/terminalPrint'
import { keepTicket } from './codeTicket'
import type { Confirmation } from './confirmation'

const STILL_UNKNOWN = '开票结果查询中，稍后请去开票详情中查看开票结果'

/** Clears the history: the screens behind have lost their form. */
export function goHome(): Promise<void> {
  dropForm()
  return go('tab.dash', {}, { first: true })
}

/** Whether this is the invoice menu of the form's payment or order. */
const isMenuOf = ({ name, params }: Visit, { order_no }: InvoiceForm) =>
  name === 'naviInvoice' && !!order_no && textOf(params.order_no) === order_no

/** Tells how the issue ended, and offers what can be done with the invoice. */
export function showIssueResult(confirmation: Confirmation, result: IssueResult): void {
  const { form, request, afterDeletion, isEditInvoice } = confirmation
  if (result.outcome === 'failed') return
  confirmation.hasEnded = true
  // These forms serve for one invoice only, so neither their entry screen nor their order's menu is offered again.
  if (isNegativeForm(form) || form.kvSeq !== undefined || form.order_no)
    screens.passOver((visit) => isFormOf(visit, form) || isMenuOf(visit, form))
  if (result.outcome === 'timeout') void tell(STILL_UNKNOWN, afterDeletion)
  // Results without a record stop here, and so does 'accepted'; for them the form keeps fpslh and
  // status.
  if (!('record' in result) || result.outcome === 'accepted') return

  // What the form holds next is a new invoice, and replaces no pre-application.
  delete form.fpslh
  delete form.status
  if (result.outcome === 'issued') showIssued(confirmation, result.record, result.serial)
  if (result.outcome === 'selfService') void keepTicket(confirmation, result.serial, result.reply)
  if (result.outcome === 'saved')
    void tell(
      PRE_APPLICATION_SAVED,
      afterDeletion || (isEditInvoice && hasStatus(request, STATUS.preApplicationVoided)),
    )
}

async function tell(text: string, leadsHome: boolean): Promise<void> {
  // Taken before the wait, because the session may change while the notice is open. Going home
  // then would drop the form and clear the history of another session.
  const sameSession = thisSession()
  await showInvoiceNotice(text)
  if (leadsHome && sameSession()) await goHome()
}

/**
 * The order of the cases matters. With is_apply '2', an electronic invoice that isn't negative
 * normally gets the card, while a negative one goes on to the choice of terminals. The first case
 * comes before both, but needs an unprinted invoice and isVaziPlat. Only the card and terminal
 * cases set confirmation.offers.
 */
function showIssued(confirmation: Confirmation, record: InvoiceRecord, serial: string): void {
  const { fplxdm } = confirmation.request
  const isPrintedByPC = is(record.is_apply, '2')
  const isUnprinted = waitsForPrinting(fplxdm, record)
  const issued = `发票开具成功，${numberAndCode(record)}`
  confirmation.invoiceObj = record

  if (isUnprinted && isPrintedByPC && isVaziPlat()) {
    void offerPrint(record, () => printInvoiceVazi(serial, record))
  } else if (fplxdm === INVOICE_TYPE.electronic && !isNegativeForm(confirmation.request)) {
    confirmation.offers = 'card'
    void offerCard(() => showWeixinQRcode(record, 'confirmation'))
  } else if (isPrintedByPC) {
    confirmation.offers = 'terminals'
    void offerAction(`${issued}，点击确定选择打印终端`, () => showPCPrint(record, 'confirmation'))
  } else if (!isUnprinted) showIssuedNotice()
  else if (is(record.is_apply, '4')) void showInvoiceNotice(issued)
  else void offerPrint(record, () => printInvoice(serial, 'confirmation'))
}

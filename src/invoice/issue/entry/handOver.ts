/*
 * Takes a filled form through its checks and then to the confirmation screen. Problems with the
 * buyer, an empty form or the receiver each end the run at once; after those come the lines, the
 * total and the issuers. Several steps wait for a dialog, so `isShown` is asked again before
 * anything is opened.
 */
import { isNegativeForm } from '@/invoice/form/invoiceForm'
import { acceptsRest } from '@/invoice/stored/reverseInvoice'
import { returnCode } from '@/invoiceGateway/returnCode'
import { SERVER_ENV } from '@/platform/configuration'
import { isNingboUser } from '@/session/user'
import { go } from '@/ui/navigation'
import { askConfirm, NOTICE, showAlert } from '@/ui/popups'
import { buyerProblem, differsFrom, issuersProblem, linesProblem, receiverProblem } from './checks'
import type { Entry } from './entry'
import { traceMissingOriginal } from './fills'
import { needsReceiver } from './mode'

const WORDING = { title: NOTICE, personal: true }
const tell = (text: string) => showAlert(text, WORDING)

/** Checks the form and opens the confirmation with it. */
export async function goInvoiceDetail(entry: Entry, isSmsOpen: boolean, showGoodsList: () => void): Promise<void> {
  const { form, mode } = entry
  if (mode.tspz !== '00') form.tspz = mode.tspz
  if (!mode.isSelfService) {
    // Trimmed in the form itself, so the checks and the confirmation see the same texts.
    for (const field of ['ghdwmc', 'ghdwsbh', 'ghdwdzdh', 'ghdwyhzh', 'sprsjh'] as const)
      form[field] = form[field].trim()
    const ofBuyer = buyerProblem(form, { isSmsOpen, printerDomain: SERVER_ENV.get('CLOUD_PRINTER_MAIL_DOMAIN') })
    if (ofBuyer) return tell(ofBuyer)
  }
  if (!form.groups.length) {
    await tell(returnCode.getMsg('060003'))
    // Follows the closed alert, and is left out for a form with a `tzdbh`.
    if (entry.isShown() && !form.tzdbh) showGoodsList()
    return
  }
  const ofReceiver = needsReceiver(mode) && receiverProblem(form)
  if (ofReceiver) return tell(ofReceiver)

  // A bad line blocks the confirmation, but the later checks still run.
  const ofLines = linesProblem(form.groups, mode.isOil)
  // Not awaited yet: the message is up while the total and the issuers are checked, and is waited
  // for before the method ends.
  const toldOfLines = ofLines && tell(ofLines)
  const isAccepted = (await acceptsTotal(entry)) && (await acceptsIssuers(entry))
  await toldOfLines
  if (isAccepted && !ofLines && entry.isShown()) goInvoice(entry)
}

async function acceptsTotal({ form, mode, params }: Entry): Promise<boolean> {
  // The user's answer decides alone here; `acceptsRest` is asked just when the amounts don't
  // differ.
  if (differsFrom(mode.requested, form))
    return askConfirm(`合计金额与商品累计金额不一致，是否以商品累计金额${form.hjje}元开票？`, WORDING)
  return acceptsRest(params.minuInvoiceInfo || {}, form.hjje)
}

async function acceptsIssuers({ form }: Entry): Promise<boolean> {
  const problem = issuersProblem(form, isNingboUser())
  if (problem) await tell(problem)
  return !problem
}

function goInvoice({ form, mode, params }: Entry): void {
  // Must precede `traceMissingOriginal`, which gets the same `params`; `minuInvoiceInfo` stays in
  // them.
  params.copyInvoiceInfo = params.invoiceDetailInfo = undefined
  if (isNegativeForm(form) && !(form.yfpdm && form.yfphm)) traceMissingOriginal(mode, params)
  const { isCodeInvoice, isEditInvoice } = params
  // Passes the form object itself, not a copy.
  void go('invoicingNew', { isCodeInvoice, isEditInvoice, invoiceParams: form, datestamp: Date.now() })
}

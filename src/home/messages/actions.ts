/*
 * Carries out the taps on messages: invoicing a payment, finding a refund, opening a held invoice
 * or showing a system message. Invoicing is the longest path: an access check, the configured
 * device, the choice of an invoice way, the amount and finally the simkey or the invoice form.
 * Each of these steps can end it. The exports are looked up by name from `kinds`, which loads this
 * module when a tap needs it.
 */
import { checkEmployeeJurisdiction } from '@/guards/access'
import {
  checkInvoiceDeviceConfig,
  chooseInvoiceWay,
  ELECTRONIC,
  saleChoices,
  type InvoiceChoice,
} from '@/invoice/device/prompts'
import { openEntry } from '@/invoice/form/openEntry'
import { isSimkeyUser, simKeyRequestInvoice } from '@/invoice/simkey/simkey'
import { openHeldInvoice } from '@/invoice/stored/openInvoice'
import { amountToInvoice } from '@/invoice/stored/saleBalance'
import { fetchConfiguredDevice, hasDeviceNumber } from '@/invoiceGateway/configuredDevice'
import { isApply } from '@/invoiceGateway/storedDevice'
import { isAuthorisation } from '@/push/messages'
import { showPromote } from '@/push/promotion'
import { showFailure } from '@/services/ask'
import type { MessageCenterItem } from '@/services/replies/merchant'
import { isMerchant } from '@/session/user'
import { go } from '@/ui/navigation'
import { NOTICE } from '@/ui/popups'
import { once } from '@/ui/waiting'

const SIMKEY = { label: 'simkey开票' }

/**
 * Without a device number only the simkey is left. Users who aren't merchants get just the
 * electronic choice, which is found by identity, so `saleChoices` has to return the `ELECTRONIC`
 * object itself and not a copy.
 */
function invoiceChoices() {
  if (!hasDeviceNumber()) return [SIMKEY]
  const choices = saleChoices({ selfService: !isApply() })
  if (!isMerchant()) return choices.filter((choice) => choice === ELECTRONIC)
  return isSimkeyUser() ? [...choices, SIMKEY] : choices
}

const invoicePayment = once(async (paid: string, order_no: string) => {
  const answer = await fetchConfiguredDevice({ loading: true, words: { lost: '网络请求错误' } })
  if (answer.outcome === 'dropped') return
  if (answer.outcome === 'lost') return showFailure(answer, NOTICE)
  // Simkey users skip this check, as their way of invoicing is offered even without a device
  // number.
  if (!isSimkeyUser() && !checkInvoiceDeviceConfig()) return
  const choice = await chooseInvoiceWay<InvoiceChoice | typeof SIMKEY>(invoiceChoices())
  if (!choice) return
  // From here on this amount takes the place of the paid one. An empty result ends the action
  // before a form opens.
  const kpje = await amountToInvoice({ order_no, order_type: 'trans' }, paid, { loading: true })
  if (!kpje) return
  // `SIMKEY` is recognised by its lack of `fplxdm`. Another choice without that field would be
  // sent to the simkey as well.
  if (!('fplxdm' in choice)) return void simKeyRequestInvoice(kpje, order_no)
  void openEntry({ fplxdm: choice.fplxdm, kpje, order_no, order_type: 'trans', isCodeInvoice: choice.isCodeInvoice })
})

/** A refund's negative invoice needs its original, which the payment detail finds. */
const openRefund = (bizOrderNumber: string) =>
  checkEmployeeJurisdiction(2, () => go('transDetailsView', { bizOrderNumber }))

/** Turns a payment message into an invoice. Its `delKey` is the whole flow number. */
export function invoiceActionSheet({ srcAmt, delKey }: MessageCenterItem): void {
  if (!srcAmt || !delKey) return
  // The sign decides: "-12.00" opens the refund, while "+12.00" is invoiced as "12.00". A refund
  // passes two checks, 1 here and 2 in `openRefund`.
  checkEmployeeJurisdiction(1, () =>
    srcAmt.startsWith('-') ? openRefund(delKey) : invoicePayment(srcAmt.replace(/^\+/, ''), delKey),
  )
}

export const excessInvoiceActionSheet = ({ fpqqlsh }: MessageCenterItem) => fpqqlsh && openHeldInvoice(fpqqlsh)

/** The same from the list of these messages, which logs a failure. */
export const excessInvoiceDetails = ({ fpqqlsh }: MessageCenterItem) =>
  fpqqlsh &&
  openHeldInvoice(fpqqlsh, {
    service: 2,
    title: '超额发票详情查询失败',
    description: '网络请求失败',
    scene: 'excessInvoiceMsgViewCtrl',
    refer: { fpqqlsh },
  })

/**
 * An authorisation message leads merchants to the list of authorisations and does nothing for
 * other users.
 */
export function showSysV2MsgDetail(item: MessageCenterItem): void {
  if (!isAuthorisation(item)) void showPromote(item.promoteTitle, item.promoteContent, item.promoteUrl, item.pictureUrl)
  else if (isMerchant()) void go('authList')
}

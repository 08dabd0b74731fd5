import { computed, ref } from 'vue'
import { issuerInfo } from '@/invoice/config/issuerNames'
import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import { resendInvoice } from '@/invoice/stored/resendInvoice'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isApply } from '@/invoiceGateway/storedDevice'
import { pendingPrint } from '@/state/pendingPrint'
import type { MenuRow } from '@/ui/MenuList.vue'
import { back, onEnter, screens } from '@/ui/navigation'
import { delay, once } from '@/ui/waiting'
import { showWeixinQRcode } from '../print/cardCode'
import { SCENES } from '../print/printOrigin'
import { showPCPrint } from '../print/terminalPrint'
import { ticketPrinter } from './codeTicket'
import { confirmationOf, type Confirmation } from './confirmation'
import { invoiceIssue } from './invoiceIssue'
import { invoicePreview } from './invoicePreview'
import { goHome } from './showIssueResult'

/** The issue button appears where "下一步" stood: the second tap of a double tap must not issue an invoice unread. */
const DOUBLE_TAP_MS = 800

interface ConfirmationParams {
  invoiceParams?: InvoiceForm | null
  isCodeInvoice?: string
  isEditInvoice?: string
}

/**
 * The confirmation screen: the review before issuing, and the actions after it. Without a form it opens the home tab.
 */
export function invoicingNewCtrl({ invoiceParams: form, isCodeInvoice, isEditInvoice }: ConfirmationParams) {
  if (!form?.groups) return void onEnter(goHome)

  const mode = { isCodeInvoice: isCodeInvoice === 'true', isEditInvoice: isEditInvoice === 'true' }
  const confirmation = confirmationOf(screens.current!, form, mode)
  const isBackFromPairing = pendingPrint.printCodeInvoiceAgain
  const ignoresTaps = ref(true)
  onEnter(() => delay(DOUBLE_TAP_MS).then(() => (ignoresTaps.value = false)))

  return {
    face: computed(() => invoicePreview(form, mode.isCodeInvoice, confirmation.invoiceObj)),
    issuedAmount: computed(() => confirmation.invoiceObj && confirmation.request.je),
    ...fetchBtuName(form.fplxdm, mode),
    showInvoiceBtu: computed(() => !confirmation.hasEnded && !isBackFromPairing),
    CodeUrl: computed(() => (isBackFromPairing ? '' : (confirmation.ticket?.CodeUrl ?? ''))),
    links: computed(() => linksOf(confirmation)),
    ignoresTaps,
    issue: () => (confirmation.hasEnded ? undefined : invoiceIssue(confirmation)),
    // For a user handed over by another app, the invoice menu was the first screen and may be passed over by now.
    goBack: mode.isCodeInvoice ? ticketPrinter(confirmation) : () => void (screens.behind ? back() : goHome()),
    goHome,
  }
}

function fetchBtuName(fplxdm: string, mode: { isCodeInvoice: boolean; isEditInvoice: boolean }) {
  const names = (invoiceBtuName: string, invoiceSuccessBtuName: string) => ({ invoiceBtuName, invoiceSuccessBtuName })
  if (mode.isCodeInvoice) return names('生成自助开票二维码', '打印二维码')
  if (isApply() && fplxdm !== INVOICE_TYPE.electronic)
    return names(mode.isEditInvoice ? '保 存' : '预 申 请 开 票', '继续预申请开票')
  return names('立 即 开 票', '继 续 开 票')
}

/** A cloud printer prints what is sent to its mailbox. */
const printInvoiceByPrinter = once((fpqqlsh: string, mailbox: string) =>
  resendInvoice(fpqqlsh, mailbox, SCENES.confirmation),
)

function linksOf({ invoiceObj: record, offers }: Confirmation): MenuRow[] {
  if (!record || !offers) return []
  if (offers === 'terminals')
    return [{ text: '选择打印终端', icon: 'desktop-o', open: () => showPCPrint(record, 'confirmation') }]

  const { yingmeiMail, deshiyunMail } = issuerInfo()
  const printer = (text: string, mailbox: string): MenuRow => ({
    text,
    icon: 'records-o',
    hidden: !mailbox,
    open: () => printInvoiceByPrinter(record.fpqqlsh, mailbox),
  })
  return [
    { text: '扫码保存电子发票至微信卡包', icon: 'qr', open: () => showWeixinQRcode(record, 'confirmation') },
    printer('使用映美打印机打印电票', yingmeiMail),
    printer('使用得实云打印机打印电票', deshiyunMail),
  ]
}

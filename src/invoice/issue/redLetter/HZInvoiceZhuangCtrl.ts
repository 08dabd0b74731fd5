/*
 * Fills in a red-letter sheet, uploads it through `askDevice` and carries its number on to the
 * negative invoice. The controller accepts the invoice only with a negative amount and keeps one
 * reactive sheet per visit, which the screen edits and `HZXXBSC` sends. Without a stored device
 * there is no sheet, and both entering and submitting then end in the offer to leave.
 */
import { reactive } from 'vue'
import { askToLeaveWithoutDevice } from '@/invoice/device/prompts'
import { reverseInvoice } from '@/invoice/stored/reverseInvoice'
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import { returnCode } from '@/invoiceGateway/returnCode'
import { spbmObj } from '@/invoiceGateway/spbmObj'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { pendingPrint } from '@/state/pendingPrint'
import { fact } from '@/ui/factRows'
import { passes } from '@/ui/forms/formRules'
import { back, onEnter, screens, type Visit } from '@/ui/navigation'
import { askConfirm, NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { fetchInvoiceDetail, initParams, XXSEQKObj, type RedLetterSheet, type ReversedInvoice } from './redLetterSheet'

interface Params {
  kpje?: string
  isHZInvoice?: string
  minuInvoiceInfo?: ReversedInvoice
}

/** The screen is built anew at a return from the negative invoice; its sheet lasts as long as its place in the history. */
const formData2 = new WeakMap<Visit, RedLetterSheet>()

/**
 * Builds the sheet at the first call for a visit and gives the same object afterwards, so
 * `invoice` is ignored from then on and the entries made survive. The invoice's values are spread
 * after the defaults because `initParams` sets the same fields to empty text.
 */
function sheetOf(visit: Visit, invoice: ReversedInvoice | undefined): RedLetterSheet | undefined {
  const { device } = storedDevice()
  if (!device) return undefined
  if (!formData2.has(visit))
    formData2.set(visit, reactive({ ...initParams(device), ...(invoice && fetchInvoiceDetail(invoice)) }))
  return formData2.get(visit)
}

async function offerToLeave(): Promise<void> {
  if (!(await askToLeaveWithoutDevice())) return
  spbmObj.setter({})
  await back()
}

async function HZXXBSC(sheet: RedLetterSheet, invoice: ReversedInvoice): Promise<void> {
  const answer = await askDevice(requestXml.HZXXBSCXML(sheet), {
    orgid: '',
    loading: '上传中...',
    alert: NOTICE,
    words: { refused: returnCode.queryInvoiceDetailError },
  })
  if (answer.outcome !== 'done') return
  const xxdbh = textOf(answer.reply.xxdbh).trim()
  // The number is tested after the question, so the device's message is shown even when the reply
  // has no `xxdbh`; the negative invoice then isn't started.
  const goesOn = await askConfirm(textOf(answer.reply.xxbztms), { title: NOTICE, personal: true })
  if (goesOn && xxdbh) await reverseInvoice(invoice, { xxdbh })
}

export function HZInvoiceZhuangCtrl({ kpje, isHZInvoice, minuInvoiceInfo }: Params) {
  // "-113.00" gives -113 and keeps the invoice. A missing amount, or "--113.00" from an invoice
  // that was negative already, gives NaN, which isn't below 0, so there is nothing to reverse.
  const invoice = Number(kpje) < 0 ? minuInvoiceInfo : undefined
  const sheet = sheetOf(screens.current!, invoice)
  onEnter(() => {
    pendingPrint.printCodeInvoiceAgain = false
    if (!sheet) void offerToLeave()
  })

  const updateHZInvoice = once(async () => {
    if (!sheet) return offerToLeave()
    // `invoice!` relies on the first rule, which stands for a missing invoice.
    if (passes(NOTICE, [invoice, '没有需要红冲的发票'], [sheet.sqly, '请选择申请理由'])) await HZXXBSC(sheet, invoice!)
  })

  return {
    sheet,
    showsOriginal: isHZInvoice === 'true',
    buyer: [fact('购货单位名称：', sheet?.ghdwmc), fact('购货单位纳税人识别号：', sheet?.ghdwsbh)],
    seller: [fact('销方单位名称：', sheet?.xhdwmc), fact('销方单位识别号：', sheet?.xhdwdm)],
    original: [fact('填开日期：', sheet?.tkrq), fact('原发票代码：', sheet?.yfpdm), fact('原发票号码：', sheet?.yfphm)],
    deduction: XXSEQKObj[sheet?.sqsm ?? ''],
    updateHZInvoice,
  }
}

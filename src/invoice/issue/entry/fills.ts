// A new form, and what an earlier invoice or a buyer's application puts into it.
import { issuerNames } from '@/invoice/config/issuerNames'
import { isNegativeForm, type InvoiceForm } from '@/invoice/form/invoiceForm'
import { copiedLines, keptLines, negativeLines } from '@/invoice/form/storedLines'
import { buyerTaxId, linesOf, lineNames } from '@/invoice/stored/invoiceRecord'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { AliLogSrv } from '@/services/AliLogSrv'
import { CommonTools } from '@/services/CommonTools'
import { is, isTaxOfficeUser, seller } from '@/session/user'
import { textOf } from '@/ui/text'
import { rememberBuyerDetails, rememberCopiedContact } from './buyer/buyerDetails'
import { setLines } from './lines/formLines'
import type { EntryParams, EntryMode, SourceRecord } from './mode'

/** Whether the screen reverses an invoice, or edits a negative pre-application. */
function opensNegative(
  { isEdit }: EntryMode,
  { kpje, minuInvoiceInfo, copyInvoiceInfo: record }: EntryParams,
): boolean {
  if (minuInvoiceInfo) return true
  return isEdit && record ? is(record.kplx, '1') || Number(record.je) < 0 : Number.parseFloat(kpje ?? '') < 0
}

export function initParams(mode: EntryMode, params: EntryParams): InvoiceForm {
  const { fplxdm = '', order_no = '', order_type = '' } = params
  const { unionMerchantId = '', xsfmc = '', xsfnsrsbh } = seller()
  const { device = '', devicetype } = storedDevice()
  const { skr, fhr, kpr } = issuerNames()
  return {
    auto_print: 0,
    nsrsbh: xsfnsrsbh ?? '',
    xsfmc,
    jsbh: device,
    qdbz: 0,
    fplxdm,
    unionMerchantId,
    kplx: opensNegative(mode, params) ? '1' : '0',
    bz: '',
    skr,
    fhr,
    kpr,
    ghdwmc: '',
    ghdwsbh: '',
    hjje: '',
    hjse: '',
    groups: [],
    kprq: CommonTools.getNowFormatDate(),
    sprsjh: '',
    ghdwdzdh: '',
    ghdwyhzh: '',
    tzdbh: '',
    order_no,
    order_type: order_no && order_type,
    device_type: devicetype,
    dqfpdm: '',
    dqfphm: '',
    ...(isTaxOfficeUser() && { receiverContacts: '', receiverPhone: '', receiverAddress: '' }),
  }
}

export const logTrace = ({ scene }: EntryMode, title: string, description: string) =>
  void AliLogSrv.logger(2, 1, { title, description, refer: { sceneEntry: scene } })

/** The invoice is issued all the same; the trace tells support why the device refused it. */
export const traceMissingOriginal = (mode: EntryMode, { minuInvoiceInfo, fpdm, fphm }: EntryParams) =>
  logTrace(mode, '负数发票发票代码或号码为空', `${JSON.stringify(minuInvoiceInfo || null)} fpdm:${fpdm} fphm:${fphm}`)

const namedLines = (record: SourceRecord) => linesOf(record).map((line) => ({ ...line, ...lineNames(record, line) }))

function takeBuyer(form: InvoiceForm, record: SourceRecord): void {
  const buyer = { ...record, ghdwsbh: buyerTaxId(record) }
  for (const field of ['ghdwmc', 'ghdwsbh', 'ghdwdzdh', 'ghdwyhzh', 'sprsjh'] as const)
    if (buyer[field]) form[field] = String(buyer[field])
  rememberBuyerDetails(form)
  rememberCopiedContact(form)
}

/** The negative invoice. */
function initMinus(form: InvoiceForm, mode: EntryMode, params: EntryParams): void {
  const record = params.minuInvoiceInfo
  if (!record || !record.fpdm || !record.fphm) traceMissingOriginal(mode, params)
  if (!record) return
  takeBuyer(form, record)
  form.tzdbh = record.xxdbh ?? ''
  form.yfphm = record.fphm || params.fphm || ''
  form.yfpdm = record.fpdm || params.fpdm || ''
  form.yhlx = '0'
  setLines(form, mode, negativeLines(namedLines(record), record.fplxdm ?? mode.fplxdm, mode.isOil))
}

/** A copy, the edit of a pre-application, or the invoice for a buyer's application. */
function fillCopy(form: InvoiceForm, mode: EntryMode, record: SourceRecord): void {
  const { bz, fpqqlsh, status, kvAppId, fpqqlsh_3rd, kvSeq } = record
  // The buyer of a self-service invoice fills in his own data.
  if (!mode.isSelfService) takeBuyer(form, record)
  if (bz) form.bz = bz
  if (mode.isEdit) {
    Object.assign(form, { fpslh: fpqqlsh, status })
    for (const field of ['order_no', 'order_type', 'kpr', 'skr', 'fhr'] as const)
      if (record[field]) form[field] = String(record[field])
  }
  if (mode.takesApplications && 'kvAppId' in record) Object.assign(form, { kvAppId, fpqqlsh_3rd, kvSeq })
  form.yhlx = '0'
  if (isNegativeForm(form))
    for (const field of ['yfpdm', 'yfphm', 'tzdbh'] as const) form[field] = textOf(record[field])
  const build = isNegativeForm(form) ? keptLines : copiedLines
  setLines(form, mode, build(namedLines(record), record.fplxdm ?? mode.fplxdm))
}

/** An ordinary invoice in place of a self-service invoice, which is always electronic. */
function fillConversion(form: InvoiceForm, mode: EntryMode, record: SourceRecord): void {
  Object.assign(form, { yfphm: record.fphm ?? '', yfpdm: record.fpdm ?? '', yhlx: '0' })
  setLines(form, mode, copiedLines(linesOf(record), INVOICE_TYPE.electronic))
}

/** Fills a new form from the record that the screen was opened with, and tells whether there is one. */
export function prefill(form: InvoiceForm, mode: EntryMode, params: EntryParams): boolean {
  const { invoiceDetailInfo, copyInvoiceInfo } = params
  if (invoiceDetailInfo) fillConversion(form, mode, invoiceDetailInfo)
  else if (copyInvoiceInfo) fillCopy(form, mode, copyInvoiceInfo)
  else if (isNegativeForm(form)) initMinus(form, mode, params)
  else return false
  return true
}

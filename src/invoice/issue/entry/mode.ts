import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import { invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { REFINED_OIL, INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isApply, storedDevice } from '@/invoiceGateway/storedDevice'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { is, isNBGXUser, isNingboUser, isTaxOfficeUser } from '@/session/user'

/** A record that fills the form. A buyer's application comes in the shape of an invoice. */
export type SourceRecord = Partial<InvoiceRecord> & Pick<InvoiceForm, 'kvAppId' | 'fpqqlsh_3rd' | 'kvSeq'>

/** The screen's parameters. Those of the address are texts, so "false" is not false. */
export interface EntryParams {
  fplxdm?: string
  kpje?: string
  order_no?: string
  order_type?: string
  isCodeInvoice?: string
  isEditInvoice?: string
  tspz?: string
  invoiceDetailInfo?: SourceRecord | ''
  copyInvoiceInfo?: SourceRecord | ''
  minuInvoiceInfo?: SourceRecord | ''
  fpdm?: string
  fphm?: string
}

export type EntryMode = ReturnType<typeof modeOf>

/** What the state and its parameters select. */
export function modeOf(state: string, { fplxdm = '', kpje = '', tspz = '', ...params }: EntryParams) {
  const intKpje = kpje ? Number.parseFloat(kpje) : 0
  const takesApplications = state === 'invoiceIssued'
  return {
    fplxdm,
    kpje,
    tspz,
    /** The amount of the payment, refund, order or application, which the goods should come to. */
    requested: intKpje > 0 || (intKpje < 0 && params.order_no) ? intKpje : undefined,
    isSelfService: params.isCodeInvoice === 'true',
    isEdit: params.isEditInvoice === 'true',
    isOil: tspz === REFINED_OIL,
    takesApplications,
    scene: takesApplications ? 'InvoiceIssuedCtrl' : 'invoiceJuanCtrl',
  }
}

export function titleOf({ fplxdm, isSelfService, isOil }: EntryMode): string {
  return isSelfService ? '自助开票' : (isOil ? '成品油' : '') + (invoiceDictionary.fplxDic('B')[fplxdm] ?? '')
}

/** Whether a PC prints the invoices of a tax server. */
const isHQ = () => !is(storedDevice().devicetype, '1', '2') && !isNingboUser()

export function noticeOf({ fplxdm, isSelfService }: EntryMode): string {
  if (fplxdm !== INVOICE_TYPE.electronic && (isHQ() || isNBGXUser())) return '此开票需要电脑完成打印'
  if (isSelfService) return '请确认蓝牙打印机已正确连接'
  return fplxdm === INVOICE_TYPE.electronic ? '' : '请确认发票打印机已正确连接'
}

/** Whether the tax office posts the paper invoice to somebody. */
export const needsReceiver = ({ fplxdm }: EntryMode) =>
  isTaxOfficeUser() && isApply() && fplxdm !== INVOICE_TYPE.electronic

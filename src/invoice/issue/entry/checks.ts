import type { InvoiceForm, InvoiceLine } from '@/invoice/form/invoiceForm'
import { isElectronic } from '@/invoice/stored/invoiceRecord'
// The checks of "下一步". Each gives the message of the first thing that is wrong, or nothing.
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { returnCode } from '@/invoiceGateway/returnCode'
import { CommonTools } from '@/services/CommonTools'
import { MOBILE_NUMBER, regExpDialledPhone } from '@/ui/forms/patterns'
import { isEmpty } from '@/ui/values'
import { isOilUnit } from './lines/formLines'

const { getMsg } = returnCode

// Any character may stand before the last letters, not only a dot.
const MAILBOX = /^[\w-]+(\.[\w-]+)*@[\w-]+(\.[\w-]+)*.[a-zA-Z]+$/

export interface ContactRules {
  isSmsOpen: boolean
  /** The mail domain of cloud printers, if this build has one. */
  printerDomain?: string
}

export const isContact = (contact: string, { isSmsOpen, printerDomain }: ContactRules) =>
  (isSmsOpen && MOBILE_NUMBER.test(contact)) ||
  MAILBOX.test(contact) ||
  (!!printerDomain && contact.endsWith(printerDomain))

export function buyerProblem(form: InvoiceForm, rules: ContactRules): string | undefined {
  if (form.fplxdm === INVOICE_TYPE.special)
    return !form.ghdwsbh ? getMsg('060013') : !form.ghdwdzdh ? getMsg('060014') : undefined
  if (!isElectronic(form)) return undefined
  if (!form.sprsjh) return getMsg('060001')
  return isContact(form.sprsjh, rules) ? undefined : getMsg('060002')
}

export function receiverProblem({ receiverContacts, receiverPhone, receiverAddress }: InvoiceForm): string | undefined {
  if (!receiverContacts) return getMsg('060016')
  if (!receiverPhone) return getMsg('060017')
  if (!regExpDialledPhone.test(receiverPhone)) return getMsg('060019')
  return receiverAddress ? undefined : getMsg('060018')
}

export function linesProblem(lines: readonly InvoiceLine[], isOil: boolean): string | undefined {
  for (const { je, spsl, dj, dw } of lines) {
    if (!Number(je) || (!isEmpty(spsl) && !Number(spsl))) return getMsg('060004')
    if (isOil && !isOilUnit(dw)) return '商品单位必须为"升"或"吨"'
    if (isOil && !(Number(dj) && Number(spsl))) return '商品数量不能为空或0'
  }
  return undefined
}

export function issuersProblem({ kpr, fhr, skr }: InvoiceForm, isNingbo: boolean): string | undefined {
  const isLonger = (name: string, limit: number) => CommonTools.gblen(name) > (isNingbo ? 12 : limit)
  if (isLonger(kpr, 20)) return '开票人过长'
  if (isLonger(fhr, 16)) return '复核人过长'
  if (isLonger(skr, 16)) return '收款人过长'
  return kpr.trim() ? undefined : '开票人不能为空'
}

/** Whether the goods come to something else than the payment or order. */
export const differsFrom = (requested: number | undefined, { hjje }: InvoiceForm) =>
  requested !== undefined && requested !== Number(hjje)

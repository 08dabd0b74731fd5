import type { Amount, InvoiceLine } from '@/invoice/form/invoiceForm'
import { minus } from '@/invoice/form/lineMath'
import { sheetLines } from '@/invoice/form/storedLines'
import { buyerTaxId, linesOf, lineNames } from '@/invoice/stored/invoiceRecord'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { seller } from '@/session/user'
import { formatDate } from '@/ui/dates'

/** A red-letter information sheet: the tax office's consent to reverse an invoice. */
export type RedLetterSheet = {
  jsbh: string
  xxblx: number
  /** Code and number of the invoice to reverse. */
  yfpdm: string
  yfphm: string
  szlb: string
  /** "1" when the lines have several tax rates. */
  dslbs: '0' | '1'
  /** The day on which the sheet is filled in. */
  tkrq: string
  ghdwmc: string
  ghdwsbh: string
  /** The seller's name and taxpayer number. */
  xhdwmc: string
  xhdwdm: string
  /** The negative total, net of tax. */
  hjje: Amount
  /** The rate of all lines; empty when they have several. */
  zhsl: Amount
  hjse: Amount
  /** A key of {@link XXSEQKObj}. */
  sqsm: string
  /** A value of {@link REASONS}. */
  sqly: string
  /** The contact phone. */
  lxdh: string
  hsslbs: string
  bmbbbh: string
  groups: InvoiceLine[]
}

/** The invoice to reverse, with the chosen deduction situation. */
export type ReversedInvoice = InvoiceRecord & { sqsm?: string }

export interface SheetOption {
  value: string
  text: string
}

/** Who applies, and whether the buyer has deducted the tax. */
export const DEDUCTIONS: SheetOption[] = [
  { value: '1100000000', text: '购买方申请：已抵扣' },
  { value: '1010000000', text: '购买方申请：未抵扣' },
  { value: '0000000100', text: '销售方申请' },
]
export const XXSEQKObj: Record<string, string | undefined> = {}
for (const { value, text } of DEDUCTIONS) XXSEQKObj[value] = text

export const REASONS: SheetOption[] = [
  { value: '0', text: '购买方申请：已抵扣' },
  {
    value: '7',
    text: '购买方申请：未抵扣无法认证\n或未抵扣税号认证不符\n或未抵扣代码号码认证不符\n或货物不属于增值税项目范围',
  },
  { value: '8', text: '销售方申请：开票有误购买方拒收\n或开票有误等原因尚未交付' },
]

/** A sheet with seller, device and date alone. */
export function initParams(jsbh: string): RedLetterSheet {
  const { xsfmc = '', xsfnsrsbh = '' } = seller()
  const invoice = { yfpdm: '', yfphm: '', ghdwmc: '', ghdwsbh: '', hjje: '', zhsl: '', hjse: '', sqsm: '', groups: [] }
  const fixed = { xxblx: 0, szlb: '1', hsslbs: '0', bmbbbh: '' }
  const tkrq = formatDate(new Date())
  return { ...fixed, ...invoice, jsbh, dslbs: '0', tkrq, xhdwmc: xsfmc, xhdwdm: xsfnsrsbh, sqly: '', lxdh: '' }
}

/** What the sheet takes from the invoice. The totals are the invoice's own and not the sums of its lines. */
export function fetchInvoiceDetail(invoice: ReversedInvoice): Partial<RedLetterSheet> {
  const lines = linesOf(invoice).map((line) => ({ ...line, ...lineNames(invoice, line) }))
  const groups = sheetLines(lines)
  const hasSeveralRates = new Set(groups.map(({ sl }) => Number(sl))).size > 1
  const tax = Number(invoice.se ?? 0)
  return {
    ghdwmc: invoice.ghdwmc ?? '',
    ghdwsbh: buyerTaxId(invoice),
    sqsm: invoice.sqsm ?? '',
    yfpdm: invoice.fpdm ?? '',
    yfphm: invoice.fphm ?? '',
    hjje: minus((Number(invoice.je) - tax).toFixed(2)),
    hjse: minus(tax.toFixed(2)),
    dslbs: hasSeveralRates ? '1' : '0',
    zhsl: hasSeveralRates ? '' : (groups[0]?.sl ?? ''),
    groups,
  }
}

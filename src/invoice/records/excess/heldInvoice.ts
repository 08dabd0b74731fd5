/*
 * Prepares an invoice for the approval screen and decides which actions it allows. `heldInvoice`
 * widens the record with the fields to show, and `heldFacts` works on that widened form, while
 * `actionsFor` needs just the record. No request is sent here, and the given record isn't changed.
 */
import { shownHeldLine } from '@/invoice/form/lineMath'
import {
  buyerTaxId,
  hasStatus,
  isElectronic,
  isIssued,
  isNegative,
  linesOf,
  readLines,
  STATUS,
} from '@/invoice/stored/invoiceRecord'
import { statusText, typeText } from '@/invoice/stored/shownRecord'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { LocalStore } from '@/platform/LocalStore'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { Fact } from '@/ui/Facts.vue'

const TITLES: Record<string, string | undefined> = {
  [INVOICE_TYPE.roll]: '增值税普通发票(卷式票)',
  [INVOICE_TYPE.electronic]: '增值税普通发票(电子票)',
  [INVOICE_TYPE.special]: '增值税专用',
  [INVOICE_TYPE.ordinary]: '增值税普通发票(平推票)',
}

function voidStateOf(record: InvoiceRecord): string {
  if (hasStatus(record, STATUS.voided)) return '已作废'
  return record.fplxdm === INVOICE_TYPE.electronic ? '未作废(电子发票无法作废)' : '未作废'
}

/** The record as the approval screen shows it. It is the issue request as well. */
export function heldInvoice(record: InvoiceRecord) {
  const [title, device_id] = [TITLES[record.fplxdm], LocalStore.get('uuid')]
  // The added fields come after the record's own and replace those of the same name. A missing
  // title or device id is left out altogether, since an undefined one would overwrite what the
  // record holds.
  return {
    ...record,
    ...(device_id && { device_id }),
    ...(title && { title }),
    ghdwsbh: buyerTaxId(record),
    zfzt: voidStateOf(record),
    groups: linesOf(record).map((line) => ({ ...line, ...shownHeldLine(line, record.fplxdm) })),
  }
}

export type HeldAction = 'reject' | 'approve' | 'issue' | 'void' | 'reverse'

/**
 * Goes from status to type: a held invoice can only be decided on, an approved or failed one only
 * issued, and voiding or reversing needs an issued one.
 */
export function actionsFor(record: InvoiceRecord): HeldAction[] {
  if (hasStatus(record, STATUS.held)) return ['reject', 'approve']
  // With unreadable goods lines the invoice would be issued or reversed without any.
  const hasLines = !!readLines(record)
  if (hasStatus(record, STATUS.approved, STATUS.failed)) return hasLines ? ['issue'] : []
  if (!isIssued(record)) return []
  if (!isElectronic(record)) return ['void']
  // A record without `syfpje` counts as having everything left, as Infinity > 0. '50.00' leaves
  // something to reverse, '0.00' leaves nothing, and a text that is no number gives NaN, which
  // rules out the reversal too.
  const hasRest = !isNegative(record) && Number(record.syfpje ?? Infinity) > 0
  // An electronic invoice of another type gets no action.
  return record.fplxdm === INVOICE_TYPE.electronic && hasRest && hasLines ? ['reverse'] : []
}

export function heldFacts(record: ReturnType<typeof heldInvoice>): Record<'invoice' | 'totals', Fact[]> {
  return {
    invoice: [
      { label: '开票类型：', value: record.title ?? typeText(record) },
      { label: '发票流水号：', value: record.fpqqlsh },
      { label: '开票日期：', value: record.kprq },
      { label: '发票代码：', value: record.fpdm },
      { label: '发票号码：', value: record.fphm },
    ],
    totals: [
      { label: '发票金额：', value: record.je, strong: true },
      { label: '开票税额：', value: record.se },
      { label: '备注：', value: record.bz },
      { label: '开票人：', value: record.kpr },
      { label: '开票状态：', value: statusText(record) },
      { label: '作废状态：', value: record.zfzt },
      { label: '失败原因：', value: hasStatus(record, STATUS.failed) ? record.errmsg : '' },
    ],
  }
}

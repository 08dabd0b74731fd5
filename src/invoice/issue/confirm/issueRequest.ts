import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import { isRoll, netLines, type IssuedLine } from '@/invoice/form/lineMath'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { is, type Code } from '@/session/user'
import { isSheetInvoice, LINES_PER_SHEET } from '../print/sheets'

/** What the back end gets to issue an invoice: a deep copy of the form with net lines, and the flags of the issue. */
export type IssueRequest = Omit<InvoiceForm, 'hjje' | 'hjse' | 'groups'> & {
  /** Total with tax, and total tax. */
  je: string
  se: string
  groups: IssuedLine[]
  device_id?: string
  fpqqlsh?: string
  /** "1" saves a pre-application, "2" prints through the PC print assistant. */
  is_apply?: '1' | '2'
  /** 0 when the merchant has agreed to exceed a limit. */
  checkQuato?: 0
}

const POLICY_RATES: Record<string, number | undefined> = { 免税: 1, 不征税: 2 }

/** The RIZI platform wants a line's preferential policy in two marks of its own, except on roll invoices. */
const policyMarks = ({ zzstsgl }: IssuedLine) =>
  zzstsgl ? { yhzcbs: 1, slbs: POLICY_RATES[zzstsgl] ?? 3 } : { yhzcbs: 0, slbs: '' }

export function buildIssueRequest(form: InvoiceForm, { isRizi = false, deviceId = '' } = {}): IssueRequest {
  const { hjje, hjse, groups, ...fields } = form
  const lines = netLines(groups, form.fplxdm)
  return {
    ...fields,
    je: hjje,
    se: hjse,
    groups: isRizi && !isRoll(form.fplxdm) ? lines.map((line) => ({ ...line, ...policyMarks(line) })) : lines,
    ...(deviceId && { device_id: deviceId }),
  }
}

export interface Issuer {
  isNingbo: boolean
  isRizi: boolean
  /** The kind of the configured tax device. */
  sblx: Code | undefined
  isCodeInvoice: boolean
}

function issueMode(fplxdm: string, { isNingbo, isRizi, sblx }: Issuer): IssueRequest['is_apply'] {
  if (fplxdm === INVOICE_TYPE.electronic) return undefined
  if (isRizi) return '1'
  if (!is(sblx, '1')) return undefined
  return isNingbo ? '1' : '2'
}

/** The flags that are written on the request before each sending. */
export function issueFlags({ fplxdm, device_type, groups }: IssueRequest, issuer: Issuer): Partial<IssueRequest> {
  const is_apply = issueMode(fplxdm, issuer)
  const isServer = device_type !== '1' && device_type !== '2'
  const needsList = isSheetInvoice(fplxdm) && isServer && groups.length > LINES_PER_SHEET && !issuer.isNingbo
  return { ...(is_apply && { is_apply }), ...(issuer.isCodeInvoice && { yhlx: 1 }), ...(needsList && { qdbz: 1 }) }
}

import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { asList } from '@/services/backend/asList'
import { isCode } from '@/services/backend/reply'
import type { InvoiceRecord, StoredLine } from '@/services/replies/invoices'
import type { Code } from '@/session/user'
import { centsOf } from '@/ui/amounts'
import { textOf } from '@/ui/text'

export const STATUS = {
  issued: '0',
  failed: '1',
  printFailed: '2',
  queryTimedOut: '3',
  printed: '4',
  voided: '5',
  selfServiceWaiting: '6',
  selfServiceDone: '7',
  selfServiceExpired: '8',
  /** An electronic invoice whose result comes within 24 hours. */
  accepted: '9',
  underWay: '100',
  preApplied: '101',
  preApplicationVoided: '102',
  held: '200',
  approved: '201',
  rejected: '202',
} as const

/** The names of all status codes, those of tax-office applications included. */
export const STATUS_TEXTS: Record<string, string | undefined> = {
  0: '开票成功',
  1: '开票失败',
  2: '开具成功，打印失败',
  3: '查询超时',
  4: '开具成功后打印成功',
  5: '发票作废',
  6: '自助开票，商家上传成功',
  7: '自助开票，购方开票完成',
  8: '自助开票已失效',
  100: '查询中',
  101: '待开票',
  102: '预开票作废',
  200: '待审批',
  201: '已审批待开票',
  202: '审核不通过',
  301: '附件已上传',
  302: '信息已提交',
  303: '驳回',
}

export const UNDER_WAY_NOTICE = '预计24小时内开具完成，请勿重复提交相同申请'

export const MAYBE_VOIDED = '发票可能已作废，请稍后在“发票查询”中核对'

/** The record in a reply's `data`. "No record" comes as null, or as an empty list or text. */
export const recordIn = ({ data }: { data?: InvoiceRecord | null }) =>
  data && typeof data === 'object' && Object.keys(data).length ? data : undefined

type WithStatus = { status?: Code }
type WithLines = Pick<InvoiceRecord, 'groups'>
type WithChannel = Pick<InvoiceRecord, 'id'>

/** Status codes arrive as texts or as numbers. */
export const hasStatus = ({ status }: WithStatus, ...codes: string[]) => codes.includes(String(status))
export const lacksStatus = ({ status }: WithStatus) => !isCode(status)
export const isIssued = (record: WithStatus) => hasStatus(record, STATUS.issued, STATUS.printFailed, STATUS.printed)
export const isUnderWay = (record: WithStatus) => hasStatus(record, STATUS.accepted, STATUS.underWay)

export const isNegative = ({ je }: Pick<InvoiceRecord, 'je'>) => Number(je) < 0

const centsLeft = ({ syfpje }: Partial<InvoiceRecord>) =>
  syfpje === undefined || syfpje === null ? undefined : centsOf(syfpje)

/** The cents that are left of an invoice that has negative invoices. Nothing without any, or when it doesn't say. */
export const leftAfterReversals = (record: Partial<InvoiceRecord>) =>
  asList(record.fsfp_ids).length ? centsLeft(record) : undefined

const NOT_REVERSIBLE = [
  STATUS.failed,
  STATUS.queryTimedOut,
  STATUS.voided,
  STATUS.selfServiceWaiting,
  STATUS.selfServiceExpired,
  STATUS.underWay,
  STATUS.preApplicationVoided,
  STATUS.held,
  STATUS.approved,
  STATUS.rejected,
]

/** Whether the invoice is issued, and something of it is left for a negative invoice. */
export function canBeReversed(record: InvoiceRecord): boolean {
  const isPreApplication = hasStatus(record, STATUS.preApplied) && String(record.is_apply) === '1'
  if (isPreApplication || hasStatus(record, ...NOT_REVERSIBLE) || isNegative(record)) return false
  // A completed self-service invoice can have `syfpje` 0 although nothing has reversed it.
  const left = hasStatus(record, STATUS.selfServiceDone) ? leftAfterReversals(record) : centsLeft(record)
  return left === undefined || left > 0
}

export const asVoided = (record: InvoiceRecord): InvoiceRecord => ({
  ...record,
  status: STATUS.voided,
  statusstr: STATUS_TEXTS[STATUS.voided],
})

export const isElectronic = ({ fplxdm }: { fplxdm?: string }) =>
  fplxdm === INVOICE_TYPE.electronic || fplxdm === INVOICE_TYPE.electronicSpecial
export const isSimkey = ({ id }: WithChannel) => id === 'SIMKY'
export const isRepaired = ({ id }: WithChannel) => String(id).includes('FIX')

export const buyerTaxId = ({ ghdwsbh }: Pick<InvoiceRecord, 'ghdwsbh'>) => (ghdwsbh === 'null' ? '' : (ghdwsbh ?? ''))

/** Copies of the goods lines, whether they came as text, as a list or as one record. Nothing when they're unreadable. */
export function readLines({ groups }: WithLines): StoredLine[] | undefined {
  try {
    const lines = asList<StoredLine>(JSON.parse((typeof groups === 'string' ? groups : JSON.stringify(groups)) || '[]'))
    return lines.every((line) => typeof line === 'object') ? lines : undefined
  } catch {
    return undefined
  }
}

/** As {@link readLines}; unreadable lines count as none. */
export const linesOf = (record: WithLines) => readLines(record) ?? []

/** A copy of the record whose `groups` is the JSON text of a list, as the entry screen and the native side get it. */
export const withLinesAsText = <Record extends WithLines>(record: Record) => ({
  ...record,
  groups: JSON.stringify(linesOf(record)),
})

/** A line's name and short name as plain texts. A repaired invoice holds both in `spmc`, as "*short*name". */
export function lineNames(record: WithChannel, line: StoredLine): { spmc: string; spbmjc: string } {
  const spmc = textOf(line.spmc)
  if (!isRepaired(record)) return { spmc, spbmjc: textOf(line.spbmjc) }
  const last = spmc.lastIndexOf('*')
  return { spmc: spmc.slice(last + 1), spbmjc: last < 0 ? '' : spmc.slice(spmc.indexOf('*') + 1, last) }
}

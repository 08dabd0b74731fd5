import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { hasNoResultYet } from '@/invoiceGateway/returnCode'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { hasStatus, isElectronic, isIssued, lacksStatus, recordIn, STATUS } from './invoiceRecord'

export const MAYBE_ISSUED = '网络请求失败，发票可能已开具，请先在“发票查询”中核对'

/** Asks for an invoice. The reply is its record, or nothing while the back end has none. */
export const queryInvoice = (serial: string, loading: string | false = false) =>
  askBackEnd(InvoiceService.query, serial, { read: recordIn, loading })

/** The request led to an invoice, a self-service code or a pre-application. */
export const hasResult = (record: InvoiceRecord) =>
  isIssued(record) || hasStatus(record, STATUS.selfServiceWaiting, STATUS.preApplied)

/** The status says "failed", but the reason only that the device hasn't answered yet. */
export const mayBeIssued = (record: InvoiceRecord) => hasStatus(record, STATUS.failed) && hasNoResultYet(record.errmsg)

/** No valid invoice came of the request, and none will: issuing anew is safe. */
export const isDead = (record: InvoiceRecord) =>
  !mayBeIssued(record) &&
  hasStatus(
    record,
    STATUS.failed,
    STATUS.voided,
    STATUS.selfServiceExpired,
    STATUS.preApplicationVoided,
    STATUS.rejected,
  )

/** What a record means for polling; nothing while polling goes on. */
export function outcomeOf(record: InvoiceRecord, fplxdm: string, selfService: boolean): RecordOutcome | undefined {
  if (lacksStatus(record) || hasStatus(record, STATUS.underWay)) return undefined
  if (isIssued(record)) return 'issued'
  if (hasStatus(record, STATUS.preApplied)) return 'saved'
  if (hasStatus(record, STATUS.selfServiceWaiting) && selfService) return 'selfService'
  return hasStatus(record, STATUS.accepted) && isElectronic({ fplxdm }) ? 'accepted' : 'failed'
}

/** How polling ended with a record. `accepted`: an electronic invoice whose result comes within 24 hours. */
export type RecordOutcome = 'issued' | 'selfService' | 'saved' | 'accepted' | 'failed'

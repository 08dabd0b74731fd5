import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { always } from '@/services/ask'
import { ownRecord } from '@/session/ownRecord'
import { getMerchantId, isOtherMerchant, type Code } from '@/session/user'
import { recordIn } from './invoiceRecord'
import { hasResult, isDead } from './issueStatus'

/** Tells the merchant centre which invoice settled a buyer's application. */
interface InvoicedReport {
  merchantId: Code | undefined
  seq: Code | undefined
  fpqqlsh_3rd: string | undefined
}

interface KeptReport extends InvoicedReport {
  /** The invoice is held over the limit under this serial number, and the report waits for its result. */
  serial?: string
  /** The merchant centre has refused the report. */
  isRefused?: true
}

type Owner = Code | undefined

/** The list of applications waits for these requests, so they are given up sooner than others. */
const TIMEOUT_MS = 10_000

/** The reports that the merchant centre hasn't accepted, by `seq`. Their applications are hidden. */
const kept = ownRecord<Record<string, KeptReport>>('unsentApplyStateSync')
const underWay = new Map<string, Promise<void>>()

const keep = (report: KeptReport, owner: Owner) => kept.set({ ...kept.get(owner), [String(report.seq)]: report }, owner)

function discard({ seq }: KeptReport, owner: Owner): void {
  const { [String(seq)]: _, ...rest } = kept.get(owner)
  kept.set(rest, owner)
}

function send({ merchantId, seq, fpqqlsh_3rd }: KeptReport, owner: Owner): Promise<void> {
  const report = { merchantId, seq, fpqqlsh_3rd }
  const key = `${owner} ${seq}`
  const request =
    underWay.get(key) ??
    askBackEnd(InvoiceService.applyInvoiceStateSync, report, { wanted: always, timeout: TIMEOUT_MS }).then(
      ({ outcome }) => {
        underWay.delete(key)
        if (outcome === 'done') discard(report, owner)
        if (outcome === 'refused') keep({ ...report, isRefused: true }, owner)
      },
    )
  underWay.set(key, request)
  return request
}

/**
 * Marks an application as invoiced. The report is stored until it is accepted. `owner` is the `getMerchantId()` of
 * the account that issued, which may have signed out since: under another merchant the report waits for its return.
 */
export async function reportInvoiced(report: InvoicedReport, owner = getMerchantId()): Promise<void> {
  keep(report, owner)
  if (!isOtherMerchant(owner)) await send(report, owner)
}

/**
 * Keeps the report of an invoice that is held over the limit. Another phone may approve and issue it, and the invoice's
 * record needn't name the application, so only this phone can report it.
 */
export const reportWhenIssued = (report: InvoicedReport, serial: string, owner: Owner) =>
  keep({ ...report, serial }, owner)

async function followHeld({ serial, ...report }: KeptReport, owner: Owner): Promise<void> {
  const answer = await askBackEnd(InvoiceService.query, serial!, {
    read: recordIn,
    timeout: TIMEOUT_MS,
    wanted: () => kept.get(owner)[String(report.seq)]?.serial === serial,
  })
  if (answer.outcome !== 'done' || !answer.reply) return
  if (hasResult(answer.reply)) await reportInvoiced(report, owner)
  else if (isDead(answer.reply)) discard(report, owner)
}

/** Retries the signed-in merchant's reports that were lost, and asks what became of the held invoices. */
export async function settleInvoicedReports(): Promise<void> {
  const owner = getMerchantId()
  const open = Object.values(kept.get()).filter((report): report is KeptReport => !!report && !report.isRefused)
  await Promise.all(open.map((report) => (report.serial ? followHeld(report, owner) : send(report, owner))))
}

/** Repeats the refused reports of these applications, which the merchant centre still lists. True if any is accepted. */
export async function repeatRefusedReports(listed: Code[]): Promise<boolean> {
  const owner = getMerchantId()
  const reports = listed.map((seq) => kept.get()[String(seq)])
  const refused = reports.filter((report): report is KeptReport => !!report?.isRefused)
  await Promise.all(refused.map((report) => send(report, owner)))
  return refused.some(({ seq }) => !kept.get(owner)[String(seq)])
}

/** The `seq`s of the applications that have an invoice, although the merchant centre may still list them. */
export const invoicedSeqs = () => Object.keys(kept.get())

import { shallowReactive } from 'vue'
import type { AlipayResult } from '@/platform/alipay'
import type { Code } from '@/session/user'
import { formatDateTime } from '@/ui/dates'
import type { Page } from '@/ui/lists/pagedList'

// Alipay's result for each order. The back end is notified later than the app, so its lists may still show a paid order
// as unpaid. Kept in memory, also across a sign-out.

const payTimes = shallowReactive(new Map<string, string>())
/** For each order with an unknown result, the first version of the records that may show the real one. */
const unknownSince = shallowReactive(new Map<string, number>())
let version = 0

export function recordResult(settlementID: Code, { outcome }: AlipayResult): void {
  const id = String(settlementID)
  if (outcome === 'paid') payTimes.set(id, formatDateTime(new Date()))
  if (outcome === 'unknown') unknownSince.set(id, ++version)
}

/** When this order was paid in the app; nothing if it wasn't. */
export const payTimeOf = (settlementID: Code | undefined) => payTimes.get(String(settlementID))

/** A row of the records, with the version that held when it was requested. */
export type Versioned<Row> = Row & { version: number }

/** Call this before the records are requested, and pass the page of the response through the returned function. */
export function withVersion() {
  const requested = version
  return <Row>({ rows, count }: Page<Row>): Page<Versioned<Row>> => ({
    rows: rows.map((row) => ({ ...row, version: requested })),
    count,
  })
}

/** Whether a row was requested before its order's payment ended with an unknown result. It then offers no payment. */
export const isRowOutdated = (settlementID: Code | undefined, row: Versioned<object>) =>
  row.version < (unknownSince.get(String(settlementID)) ?? 0)

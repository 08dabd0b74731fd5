import { asList } from '@/services/backend/asList'
import type { Code } from '@/session/user'
import { amountText, centsOf } from '@/ui/amounts'

/** The reply of the statistics of payments and of invoices. */
export interface Totals {
  result: { list: { pay_count: Code }[] }
}

/** Their sum as the lists show it: with two decimals, or "0". */
export function totalOf({ result }: Partial<Totals>): string {
  const cents = asList(result!.list).reduce((sum, { pay_count }) => sum + centsOf(pay_count), 0)
  return cents ? amountText(cents) : '0'
}

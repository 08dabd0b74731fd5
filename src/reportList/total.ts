import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import type { Totals } from '@/services/replies/payments'
import { amountText, centsOf } from '@/ui/amounts'

/** Their sum as the lists show it: with two decimals, or "0". */
export function reportTotal({ result }: Partial<Totals>): string {
  const cents = asList(required(result).list).reduce((sum, { pay_count }) => sum + centsOf(pay_count), 0)
  return cents ? amountText(cents) : '0'
}

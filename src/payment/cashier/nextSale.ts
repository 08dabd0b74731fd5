import { cashier } from '@/state/cashier'
import { currentSale, isCurrentSale, removePaymentRemark, type Sale } from './sale'

/** Counts the keys, so that a payment knows whether any was pressed since it was sent. */
let keys = 0
/** The last payment that succeeded, until the next key. */
let lastPaid: { sale: Sale; isUntouched: boolean } | undefined

/** Call it when a payment is sent, and the returned function when it has succeeded. */
export function beforeNextSale(sale: Sale): () => void {
  const keysBefore = keys
  return () => void (lastPaid = { sale, isUntouched: keys === keysBefore })
}

/**
 * Comes before each key. The first one after a payment begins the next sale at 0, unless that was begun while the
 * answer was on its way. An order has no next sale.
 */
export function beginNextSale(): void {
  const last = lastPaid
  lastPaid = undefined
  keys++
  if (!last || !isCurrentSale(last.sale) || last.sale.unionOrderId) return
  const { srcAmt, memo } = currentSale()
  if (last.isUntouched && srcAmt === last.sale.srcAmt) cashier.cashier_cashAmt = 0
  if (memo === last.sale.memo) removePaymentRemark()
}

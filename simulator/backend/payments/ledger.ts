import { written } from '../taxDevice/dates.ts'
import { history } from './history.ts'

/** A payment, or a refund with negative cents. */
export interface Trans {
  bizOrderNumber: string
  merchantId: string
  /** "s" paid, "r" a refund, "c" reversed, "p" pending, "f" not paid; "y…" pre-authorisations. */
  status: string
  walletType: string
  cents: number
  /** "2026-10-01 08:30:00" */
  time: string
  parent?: string
  storeId?: string
  operatorId?: string
  device?: string
  unionOrderId?: string
  memo?: string
  /** Invoices of the history, which don't name their payment. */
  invoices?: string[]
}

export const centsOf = (yuan: unknown) => Math.round(Number(yuan) * 100)
export const yuanOf = (cents: number) => (cents / 100).toFixed(2)

/** Whether money moved. */
export const counts = ({ status }: Trans) => !['c', 'p', 'f'].includes(status)
/** What these transactions brought in, in cents. */
export const takings = (list: Trans[]) => list.filter(counts).reduce((sum, { cents }) => sum + cents, 0)

/** Every merchant's payments and refunds. `invoicesOf` gives the invoices that the history's payments were made for. */
export function ledger(invoicesOf: (merchantId: string) => Record<string, any>[]) {
  const lists = new Map<string, Trans[]>()
  let lastNumber = 0

  /** Newest first. */
  function of(merchant: unknown): Trans[] {
    const merchantId = String(merchant)
    if (!lists.has(merchantId)) lists.set(merchantId, history(merchantId, invoicesOf(merchantId)))
    return lists.get(merchantId)!
  }

  function add(given: Omit<Trans, 'bizOrderNumber' | 'time'> & Partial<Trans>): Trans {
    const bizOrderNumber = given.bizOrderNumber || `10002${Date.now()}${String(++lastNumber).padStart(4, '0')}`
    const trans = { ...given, bizOrderNumber, time: written() }
    of(trans.merchantId).unshift(trans)
    return trans
  }

  const refundsOf = ({ merchantId, bizOrderNumber }: Trans) =>
    of(merchantId).filter(({ parent }) => parent === bizOrderNumber)

  return {
    of,
    add,
    refundsOf,
    /** The cents that can still be refunded. */
    leftOf: (payment: Trans) => payment.cents + takings(refundsOf(payment)),
    /** Looks among this merchant's first. */
    find: (number: unknown, merchantId?: unknown) =>
      [...(merchantId ? [of(merchantId)] : []), ...lists.values()].flat().find((it) => it.bizOrderNumber === number),
    /** The pay way of each take-out order that was marked as paid. */
    paidOrders: new Map<string, string>(),
  }
}

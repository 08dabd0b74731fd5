/*
 * Makes up a merchant's past transactions for the ledger: 92 days of sales including today, with
 * refunds and other states at fixed places, and then payments for invoices that already exist.
 * Wallet, amount and till follow from the running position in the list, so inserting an entry
 * shifts those of all later ones. Entries are added out of order and sorted by time at the end.
 */
import { collectedOrderId } from '../orders/firstOrders.ts'
import { day, written } from '../taxDevice/dates.ts'
import type { Trans } from './ledger.ts'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
const DAYS = 92

/**
 * The 13 amounts and 7 wallets have no common divisor, so the same pair is picked again only after
 * 91 entries.
 */
const CENTS = [1250, 3600, 800, 2380, 5800, 450, 12_800, 1990, 660, 25_880, 1500, 4260, 990]
const WALLETS = ['2', '1', '2', '4', '2', '1', '3']
/**
 * The keys are places within each run of 60 sales; a sale at any other place is simply paid.
 */
const STATUSES: Record<number, string> = { 8: 'y', 11: 'c', 13: 'p', 21: 'ys', 34: 'yc', 47: 'ysc' }

/** Who collects in which store, in turn. */
const TILLS: Record<string, Partial<Trans>[]> = {
  1000101: [{ storeId: '301', operatorId: '9002' }, { storeId: '301', operatorId: '9003' }, { storeId: '302' }],
  800301: [{ storeId: '40301' }, { storeId: '40302' }],
}

/** Three months of a shop's payments of every kind, with refunds and invoices among them. Newest first. */
export function history(merchantId: string, invoices: Record<string, any>[]): Trans[] {
  const now = Date.now()
  const midnight = new Date().setHours(0, 0, 0, 0)
  // The empty till keeps the length at 1 for other merchants, so the remainder taken in `add`
  // stays valid.
  const tills = TILLS[merchantId] ?? [{}]
  const list: Trans[] = []

  function add(at: number, more: Partial<Trans> = {}): Trans {
    const turn = list.length
    const trans = {
      bizOrderNumber: `10001${day(new Date(at)).slice(2)}${merchantId}${String(turn).padStart(4, '0')}`,
      merchantId,
      status: 's',
      walletType: WALLETS[turn % WALLETS.length]!,
      cents: CENTS[turn % CENTS.length]!,
      time: written(new Date(at)),
      device: '860000000000001',
      ...tills[turn % tills.length],
      ...more,
    }
    list.push(trans)
    return trans
  }

  function refund({ bizOrderNumber, walletType, storeId, operatorId }: Trans, at: number, cents: number): void {
    const wallet = walletType === '3' ? '4' : walletType
    // Store and operator are passed even when undefined: they overwrite the till that `add` picks
    // for this position, so a refund stays in its payment's store.
    add(at, { status: 'r', parent: bizOrderNumber, cents: -cents, walletType: wallet, storeId, operatorId })
  }

  let sales = 0
  for (let ago = 0; ago < DAYS; ago++) {
    // Today's lie between the opening and now, whatever the time is.
    const opening = ago || now > midnight + DAY / 2.5 ? midnight - ago * DAY + DAY / 3 : midnight
    // Past days run from 8:00 to 20:00. Dividing by count + 1 keeps sales off both ends: three
    // sales are 3 hours apart, at 11:00, 14:00 and 17:00.
    const closing = ago ? opening + DAY / 2 : now
    const count = ago ? 3 + (ago % 4) : 18
    const step = (closing - opening) / (count + 1)
    // Counts down so that sale numbers run from the newest back, like the days.
    for (let turn = count; turn > 0; turn--) {
      const at = opening + turn * step
      const sale = ++sales % 60
      const payment = add(at, {
        status: STATUSES[sale] ?? 's',
        ...(STATUSES[sale]?.startsWith('y') && { walletType: '3' }),
        ...(sale % 10 === 2 && { memo: `${sale} 号桌` }),
        ...(sale === 5 && { unionOrderId: collectedOrderId() }),
      })
      // Sale 4 gets 1.00 back, sale 30 everything, and sale 7 two refunds of 3.00 and 2.00.
      // Fractions of a step place them before the next sale of that day.
      if (sale === 4 || sale === 30) refund(payment, at + step / 3, sale === 4 ? 100 : payment.cents)
      if (sale === 7) for (const part of [3, 2]) refund(payment, at + step / part, 100 * part)
    }
  }

  // These invoices name no order, so the link is kept on the payment. Each payment lies two
  // minutes before its invoice, and every second one is refunded in full a minute later.
  const issued = invoices.filter(({ status, je, order_no }) => status === '0' && Number(je) > 0 && !order_no)
  for (const [turn, { fpqqlsh, je, kprq }] of issued.slice(0, 8).entries()) {
    const at = new Date(kprq.replace(' ', 'T')).getTime() - 2 * MINUTE
    const payment = add(at, { cents: Math.round(je * 100), invoices: [fpqqlsh] })
    if (turn % 2) refund(payment, at + MINUTE, payment.cents)
  }

  return list.sort((a, b) => b.time.localeCompare(a.time))
}

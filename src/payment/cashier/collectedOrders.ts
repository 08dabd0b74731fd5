import { always, ask } from '@/services/ask'
import { isZero } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { ownRecord } from '@/session/ownRecord'
import { rememberedRequest } from '@/session/unsettled'
import { isOtherMerchant, type Code } from '@/session/user'
import { initOrderDetail } from '@/state/orderDetail'
import type { Sale } from './sale'

/** The pay way of each order that was collected and that the back end hasn't marked as paid yet. */
const unmarked = ownRecord<Record<string, string>>('collectedOrders')
/** The cashier still holds an order after it is marked, and must not collect it again. */
const marked = new Set<string>()
const nameOf = ({ owner, unionOrderId }: Sale) => `${owner} ${unionOrderId}`

const PAY_WAYS = new Map(Object.entries({ 1: '3', 2: '2', 3: '6', 4: '7' }))

export const translationPayWay = (walletType: Code | undefined) => PAY_WAYS.get(String(walletType)) ?? '-1'

export const unmarkedPayWay = ({ owner, unionOrderId }: Sale) => unmarked.get(owner)[unionOrderId]

export const isCollected = (sale: Sale) => !!unmarkedPayWay(sale) || marked.has(nameOf(sale))

/** The requests that collect the sale's order, until their results are known. */
export const collectionOf = ({ owner, unionOrderId }: Sale) =>
  rememberedRequest(`collection of order ${unionOrderId}`, owner)

/** Remembers that the sale's order is collected, and tells the back end. */
export async function updatePayStatusForUnionOrder(sale: Sale, payWay: string): Promise<void> {
  const { owner, unionOrderId, unionMerchantId } = sale
  unmarked.set({ ...unmarked.get(owner), [unionOrderId]: payWay }, owner)
  if (isOtherMerchant(owner)) return

  const request = AccountCenter.updatePayStatusOrderPay({
    unionOrderId,
    payStatus: '1',
    payWay,
    unionStoreId: '',
    unionMerchantId,
    operatorId: '',
    operatorName: '',
  })
  if ((await ask(request, { done: isZero, wanted: always })).outcome !== 'done') return
  marked.add(nameOf(sale))
  const { [unionOrderId]: _, ...others } = unmarked.get(owner)
  unmarked.set(others, owner)
  try {
    if (sale.isSameSession()) initOrderDetail()
  } catch {
    // The order is paid, whether or not its screen can show it.
  }
}

import { shallowRef } from 'vue'
import { newUnsettled, unsettledRequests, type Unsettled } from '@/session/unsettled'
import { collectionOf } from './collectedOrders'
import { beforeNextSale } from './nextSale'
import { isCurrentSale, type Sale } from './sale'

const PAYMENT = 'payment'

/** The success of this opening's last payment. The amount stays after it, and must not look unpaid. */
const paid = shallowRef<string>()
/** This opening's last payment whose result is unknown, or those of earlier openings. */
const unknown = shallowRef<{ requests: Unsettled[]; areEarlier: boolean }>()

/** What the cashier shows below the amount while no payment is under way. */
export function statusLine() {
  if (paid.value) return { tone: 'paid', text: paid.value }
  if (!unknown.value?.requests.length) return undefined
  const { requests, areEarlier } = unknown.value
  const amounts = requests.map(({ amount }) => `¥${amount}`).join('、')
  return { tone: 'unknown', text: `${areEarlier ? '此前 ' : ''}${amounts} 结果未知，请查询收款列表` }
}

/** At each opening: shows the payments that are still unsettled, this one time. */
export function beginStatusLine(): void {
  const store = unsettledRequests()
  paid.value = undefined
  unknown.value = { requests: store.about(PAYMENT), areEarlier: true }
  store.remove(({ subject }) => subject === PAYMENT)
}

export const clearPaid = () => void (paid.value = undefined)

/** One of the returned functions is called with the payment's result. */
function notePayment(sale: Sale) {
  const store = unsettledRequests(sale.owner)
  const request = newUnsettled({ subject: PAYMENT, amount: sale.srcAmt })
  const endSale = beforeNextSale(sale)
  store.add(request)
  const settleCollection = sale.unionOrderId ? collectionOf(sale).add(sale.srcAmt) : undefined

  function settle(isPaid: boolean): void {
    settleCollection?.(isPaid)
    store.remove(({ id }) => id === request.id)
    if (unknown.value)
      unknown.value = { ...unknown.value, requests: unknown.value.requests.filter(({ id }) => id !== request.id) }
  }

  return {
    cancelled: () => settle(false),
    failed(): void {
      settle(false)
      if (isCurrentSale(sale)) clearPaid()
    },
    paid(text: string): void {
      settle(true)
      if (!isCurrentSale(sale)) return
      paid.value = text
      endSale()
      unknown.value = undefined
    },
    lost(): void {
      if (!isCurrentSale(sale)) return
      clearPaid()
      unknown.value = { requests: [request], areEarlier: false }
    },
  }
}

/** A sale whose request has gone out. */
export type SentSale = Sale & { note: ReturnType<typeof notePayment> }

/** Notes the payment on the phone. Call it right before the request is sent. */
export const recordAsSent = (sale: Sale): SentSale => ({ ...sale, note: notePayment(sale) })

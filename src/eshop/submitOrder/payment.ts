import { shallowReactive } from 'vue'
import type { AlipayResult } from '@/platform/alipay'
import { askConfirm, showAlert } from '@/ui/popups'
import { isRunning, once } from '@/ui/waiting'
import { BasePost } from '../api/BasePost'
import { toastFailure } from '../api/failures'
import type { MallPayParams } from '../api/records'
import { MallApi } from '../api/requests'
import { PopupTitle } from '../config/PopupTitle'

const MOST_FAILURES = 3
const LOCK = 'mall purchase'

/** One order or payment at a time in the whole mall. The lock outlives the page that took it. */
export const withMallLock = <Given extends unknown[]>(act: (...given: Given) => Promise<unknown>) => once(act, LOCK)
export const isMallLocked = () => isRunning(LOCK)

/** The back end may hear of a payment later than the phone does. */
const paid = shallowReactive(new Set<string>())
export const wasPaid = (settlementID: string) => paid.has(settlementID)

/** Orders that may have been paid. The order list offers no payment for them until the user has it loaded again. */
export const unknownPayments = shallowReactive(new Set<string>())

export const showMallAlert = (text: string) => showAlert(text, { ok: '确认' })

/** The page that pays, with its count of failed payments. */
interface Payer {
  isOpen: () => boolean
  payFailureCnt: number
}

export type PaymentEnd = 'paid' | 'unknown' | 'unpaid' | 'tooManyFailures'

function tellResult({ outcome }: AlipayResult, settlementID: string): Promise<void> {
  if (outcome === 'paid') paid.add(settlementID)
  if (outcome === 'unknown') unknownPayments.add(settlementID)
  else unknownPayments.delete(settlementID)
  const { OrderPaySucesss, OrderPayUnknown, OrderPayFailNoRetry } = PopupTitle
  return showMallAlert({ paid: OrderPaySucesss, unknown: OrderPayUnknown, failed: OrderPayFailNoRetry }[outcome])
}

/**
 * Pays one order with Alipay, with the retries that the user asks for. Resolves when the user has seen the result.
 * A page that was left starts no payment, but the result of one that runs is still told.
 */
export async function payMallOrder(order: MallPayParams, payer: Payer): Promise<PaymentEnd> {
  const { settlementID } = order
  const tellLate = (result: AlipayResult) => result.outcome !== 'unknown' && tellResult(result, settlementID)
  // The late result of an earlier try may come at any time.
  const isWanted = () => payer.isOpen() && !wasPaid(settlementID)

  for (;;) {
    const payString = toastFailure(await MallApi.AliPayParams.post(order, isWanted))
    if (payString.outcome !== 'done') return 'unpaid'

    const result = await BasePost.callAlipay(payString.reply, tellLate)
    if (result.outcome !== 'failed' || !payer.isOpen()) {
      await tellResult(result, settlementID)
      return result.outcome === 'failed' ? 'unpaid' : result.outcome
    }
    if (++payer.payFailureCnt >= MOST_FAILURES) {
      await showMallAlert(PopupTitle.OrderPayFailMoreTime)
      return 'tooManyFailures'
    }
    if (!(await askConfirm(PopupTitle.OrderPayFail))) return 'unpaid'
  }
}

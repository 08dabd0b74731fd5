/*
 * Sends money of a payment back, through the native wallet call or through a back-end request.
 * Both paths fetch the payment again, check the amount against what is left, and remember that
 * amount before sending. They call `settle` once the result is known; a lost result skips it, so
 * the next attempt asks the user first. One name per payment ties together the running guard, the
 * remembered amounts and `isRefunding`.
 */
import { returnCode } from '@/invoiceGateway/returnCode'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge } from '@/platform/native'
import { always, ask, showFailure, type FailureLog } from '@/services/ask'
import { askNative } from '@/services/askNative'
import { SLOW_MS } from '@/services/backend/http'
import { reasonOf } from '@/services/backend/reply'
import { RequestSrvData } from '@/services/backend/RequestSrvData'
import { StatisticReport } from '@/services/operations/StatisticReport'
import type { TransRecord } from '@/services/replies/payments'
import { thisSession } from '@/session/session'
import { rememberedRequest } from '@/session/unsettled'
import { is, user } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { withLoading } from '@/ui/overlay'
import { showAlert, showNotice } from '@/ui/popups'
import { delay, isRunning, once } from '@/ui/waiting'
import { addValueWhenEmployee } from '../addValueWhenEmployee'
import { loadRecord, recordChanged, TRANS_DETAIL_SCENE } from './loadRecord'
import { checkRefundAmount } from './refundQuestions'
import { centsLeft, isByCard, offersCashRefund, offersRefund } from './refundRules'

const WALLET_PAUSE_MS = 1000

/**
 * The guard in `refund`, `isRefunding` and the remembered request must all use this same name.
 * With another one, a running refund would go unnoticed by the detail screen.
 */
const lockOf = (bizOrderNumber: string) => `refund ${bizOrderNumber}`

/** The payment's refunds, until their results are known. */
const refundRequests = (bizOrderNumber: string) => rememberedRequest(lockOf(bizOrderNumber))

export const isRefunding = (bizOrderNumber: string) => isRunning(lockOf(bizOrderNumber))

/** The payment as it stands now, if it can still be refunded: another till may have done so meanwhile. */
async function reloadFor(amount: string, bizOrderNumber: string): Promise<TransRecord | undefined> {
  const answer = await loadRecord(bizOrderNumber, { loading: '退款中...' })
  // `loadRecord` alerts by default, so a failed fetch needs no further message here.
  if (answer.outcome !== 'done') return undefined
  const payment = answer.reply
  const isOffered = offersRefund(payment) || offersCashRefund(payment)
  // The amount is checked only if a refund is still offered, so one message appears at most.
  // Example: of 100 yuan, 30 were refunded at another till, which leaves 7000 cents; a request for
  // 80 yuan is 8000 cents and is refused.
  if (passes([isOffered, '该笔收款的状态已变更，当前无法退款']) && checkRefundAmount(amount, centsLeft(payment)))
    return payment
  // The record just fetched is passed on, so the detail shows the new state without a second
  // request.
  recordChanged(bizOrderNumber, { loaded: payment })
  return undefined
}

/** A failed reload shows no alert, which would cover the result of the refund. */
const reloadDetail = (bizOrderNumber: string) => recordChanged(bizOrderNumber, { alert: false })

/**
 * Leaves the remembered amount alone: the callers return through here without calling `settle`,
 * and that is what makes the next attempt ask.
 */
function afterLostRefund({ bizOrderNumber }: TransRecord, amount: string): void {
  void showAlert(`无法确认这笔 ${amount} 元的退款结果，请查询收款列表确认退款情况，不要重复退款`)
  reloadDetail(bizOrderNumber)
}

const walletEnvelope = ({ bizOrderNumber, unionMerchantId }: TransRecord, amount: string) => ({
  data: addValueWhenEmployee({
    cooperator: user().outMerchantId,
    bizOrderNumber,
    amount,
    tradeType: '2',
    device: LocalStore.get('uuid'),
    unionMerchantId,
    operatorId: unionMerchantId,
    unionStoreId: '',
    'User-Agent': '',
    source: '4',
  }),
  payRefundUrl: RequestSrvData.getUrl('PAY_REFUND_URL'),
})

async function refundToWallet(bizOrderNumber: string, amount: string): Promise<void> {
  // The session is captured before the pause and compared after it, so a change in between ends
  // the refund before anything is sent.
  const same = thisSession()
  await delay(WALLET_PAUSE_MS)
  const payment = same() && (await reloadFor(amount, bizOrderNumber))
  if (!payment) return
  // The amount is remembered after the checks, since a refused amount was never sent, but before
  // the call, since from then on money may move.
  const settle = refundRequests(bizOrderNumber).add(amount)
  // `always` keeps the answer wanted even when the screen has closed, because the remembered
  // amount still has to be settled.
  const answer = await askNative(NativeBridge.ask('refundPayQRCode', walletEnvelope(payment, amount)), {
    wanted: always,
    timeout: SLOW_MS,
    words: { from: 'data', noReason: '退款失败' },
  })
  // An outcome without a reply gives `false` here, which matches neither 'failed' nor 'cancel'.
  const result = 'reply' in answer && answer.reply.result
  // A done refund is settled as `true`. A refusal with 'failed' is shown and settled as `false`;
  // 'cancel' and a dropped call are settled as `false` without a message. Anything else, such as a
  // refusal with another result, counts as lost and stays unsettled.
  if (answer.outcome === 'done') {
    void showAlert(reasonOf(answer.reply, 'data') || returnCode.getMsg('040021'))
    reloadDetail(bizOrderNumber)
  } else if (answer.outcome === 'refused' && result === 'failed') void showFailure(answer)
  else if (answer.outcome !== 'dropped' && result !== 'cancel') return afterLostRefund(payment, amount)
  settle(answer.outcome === 'done')
}

async function refundInCash(bizOrderNumber: string, amount: string): Promise<void> {
  const payment = await reloadFor(amount, bizOrderNumber)
  if (!payment) return
  const { unionMerchantId, merchantInput } = payment
  const settle = refundRequests(bizOrderNumber).add(amount)
  // The walletType is sent only for a card payment, as '4'; otherwise the spread of `false` adds
  // no field.
  const request = StatisticReport.refundOperater({
    device_id: LocalStore.get('uuid'),
    unionMerchantId,
    bizOrderNumber,
    merchantInput,
    srcAmt: amount,
    source: '4',
    ...(isByCard(payment) && { walletType: '4' }),
  })
  const log: FailureLog = { service: 1, title: '退款失败', scene: TRANS_DETAIL_SCENE, refer: { bizOrderNumber } }
  const answer = await ask(request, {
    wanted: always,
    words: { noReason: '退款失败' },
    log: isByCard(payment) ? undefined : log,
  })
  // Any refusal is final here, unlike in the wallet path, where the reply must also say 'failed'
  // or 'cancel'.
  if (answer.outcome === 'refused') {
    settle(false)
    return showFailure(answer)
  }
  // Neither done nor refused means the money may have been returned, so `settle` is not called.
  if (answer.outcome !== 'done') return afterLostRefund(payment, amount)
  settle(true)
  void showNotice(returnCode.getMsg('040021'))
  reloadDetail(bizOrderNumber)
}

const maybeRefunded = (amounts: string) =>
  `这笔收款可能已退款 ${amounts} 元，请先查询收款列表确认退款情况。是否仍要退款？`

/**
 * Returns money of a payment. While one refund of it is unanswered, no other starts, from whichever screen. After one
 * whose result is unknown it asks first.
 */
export const refund = once(
  async ({ bizOrderNumber, walletType }: TransRecord, amount: string) => {
    // Asks with the remembered amounts if an earlier refund is unsettled. A no ends here, before
    // the payment is fetched.
    if (!(await refundRequests(bizOrderNumber).maySend(maybeRefunded))) return
    // Types '1' and '2' go through the native wallet, under an overlay that also covers the pause.
    // All others, '4' included, take the back-end request.
    await (is(walletType, '1', '2')
      ? withLoading('退款中...', () => refundToWallet(bizOrderNumber, amount))
      : refundInCash(bizOrderNumber, amount))
  },
  ({ bizOrderNumber }, _amount) => lockOf(bizOrderNumber),
)

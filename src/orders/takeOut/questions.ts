/*
 * Holds the dialogs that come before an operation on an order. Each question resolves to the
 * operation to send, with the user's answer built in, or to undefined when there is nothing to
 * send; sending is left to the caller. `EXCEPTION_QUESTIONS` has one for each exception, built
 * from `askException` and, where a refusal needs a reason, `askWithReason`. The answers true,
 * false and undefined must be kept apart on the way, because a refusal is often an operation of
 * its own.
 */
import { CommonTools } from '@/services/CommonTools'
import type { OrderRecord } from '@/services/replies/orders'
import { askText, askWith, type Wording } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { OPERATIONS, type Operation } from './operations'
import type { Exception } from './orderRules'
import ExceptionPopup from './templates/ExceptionPopup.vue'

/** Asks what an operation needs. Nothing when the user gives up, or when `wanted` no longer holds. */
export type Question = (order: OrderRecord, wanted: () => boolean) => Promise<Operation | undefined>

/**
 * The pattern allows '12' and '12.50' but not '.5' or '1.234'. '0.00' fits it too, so the value is
 * compared with 0 as well.
 */
const isTip = (text: string) => /^\d+(\.\d{1,2})?$/.test(text) && Number(text) > 0

export const askTip: Question = async (_order, wanted) => {
  const amount = await askText(
    '加价配送金额不能为零',
    {
      inputmode: 'decimal',
      isAmount: true,
      lifts: true,
      formatter: CommonTools.checkNumInput,
      check: (text) => (isTip(text) ? undefined : '请输入大于0的金额，最多两位小数'),
    },
    { title: '加价配送金额:', ok: '确认', personal: true, wanted },
  )
  // The amount goes on as the text that `isTip` accepted, not as a number.
  return amount === undefined ? undefined : OPERATIONS.addMoneyDeliveryOrderOp(amount)
}

/** True or false for the two buttons, and nothing when the popup is closed in any other way. */
const askException = (title: string, message: string, wording: Wording) =>
  askWith<boolean>(ExceptionPopup, { message }, { title, ok: '同意', cancel: '拒绝', personal: true, ...wording })

/** An agreement, or a refusal with its reason. */
async function askWithReason(
  title: string,
  message: string,
  wanted: () => boolean,
  operation: (isAgreed: boolean, reason?: string) => Operation,
) {
  const isAgreed = await askException(title, message, { wanted })
  // True sends the agreement at once, and undefined passes through as "nothing to send". Only an
  // explicit false goes on to ask for the reason.
  if (isAgreed !== false) return isAgreed && operation(true)
  const reason = await askText(
    '',
    { lifts: true, check: (text) => (text ? undefined : '请输入拒绝原因') },
    { title: '拒绝原因:', ok: '确认', personal: true, wanted },
  )
  // Giving up at the reason drops the refusal as well, so the exception stays unanswered.
  return reason === undefined ? undefined : operation(false, reason)
}

/**
 * Here 取消 only closes the popup: false and undefined both lead to no operation.
 */
const askReturn =
  (message: string): Question =>
  async (_order, wanted) =>
    (await askException('订单配送失败', message, { ok: '确定退货', cancel: '取消', wanted }))
      ? OPERATIONS.deliveryFailureJD()
      : undefined

export const EXCEPTION_QUESTIONS: Record<Exception, Question> = {
  refund: ({ refund_reason }, wanted) =>
    askWithReason('退款理由', textOf(refund_reason) || '无', wanted, OPERATIONS.chargeback),
  refused: askReturn('退货原因 : 用户拒收'),
  undelivered: askReturn('退货原因 : 配送失败'),
  pickUp: ({ deliveryCancelReason }, wanted) =>
    askWithReason('取货失败待审核', `取货失败原因：${textOf(deliveryCancelReason)}`, wanted, OPERATIONS.pickFailureJD),
  // Unlike in `askReturn`, false is an answer here and is sent as a refusal. It needs no reason,
  // so one popup is enough.
  async cancellation(_order, wanted) {
    const isAgreed = await askException('取消订单', '用户申请取消订单', { wanted })
    return isAgreed === undefined ? undefined : OPERATIONS.userCancleOrder(isAgreed)
  },
}

import { always, ask, type AskOptions } from '@/services/ask'
import { isCode, required, type PendingRequest, type ServerReply } from '@/services/backend/reply'
import { thisSession } from '@/session/session'
import type { Code } from '@/session/user'

// A purchase is a chain of promises, and the first step that fails rejects with a text. These three aren't failures.

export const ORDER_UNKNOWN = '未收到下单结果，订单可能已生成'
export const PAYMENT_UNKNOWN = '暂时无法确认支付结果'
/** The account has signed out or isn't the merchant's: there is nothing to show. */
export const STOPPED = '已停止支付'

/** One request of a purchase. After a sign-out it rejects, so that no further step starts. */
export async function purchaseStep<Reply>(
  request: PendingRequest<Reply>,
  options: AskOptions<Reply> = {},
): Promise<Reply> {
  const same = thisSession()
  const words = { from: 'des', noReason: '操作失败，请稍候重试', ...options.words }
  const answer = await ask(request, { loading: true, wanted: always, ...options, words })
  if (answer.outcome === 'done') return same() ? answer.reply : Promise.reject(STOPPED)
  return Promise.reject(answer.outcome === 'dropped' ? STOPPED : answer.text)
}

/** A request that creates an order. A success without the order's id counts as lost. */
export const orderStep = (request: PendingRequest<ServerReply<{ settlementID: Code }>>) =>
  purchaseStep(request, {
    words: { lost: ORDER_UNKNOWN },
    read: (reply) => required(isCode(reply.settlementID) && reply),
  })

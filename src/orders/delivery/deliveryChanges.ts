import { shallowReactive } from 'vue'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { always, ask, type AskResult, type AskOptions } from '@/services/ask'
import { reasonFirstIn, type PendingRequest, type ServerReply } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import type { Code } from '@/session/user'
import { showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { RESULT_UNKNOWN } from '../responses'
import type { ListedDelivery } from './deliveryOrder'

// No request loads a single delivery order. So changes are counted, and a copy of an order that was read before its
// last change is outdated: it offers no buttons, since nobody knows what its status is now.

type Copy = Pick<ListedDelivery, 'deliveryNo' | 'readAt'>

let changes = 0
const lastChange = shallowReactive(new Map<string, number>())
const unanswered = shallowReactive(new Set<string>())

export const changeCount = () => changes
export const isDeliveryOutdated = ({ deliveryNo, readAt = 0 }: Copy) =>
  (lastChange.get(textOf(deliveryNo)) ?? 0) > readAt
export const isChanging = ({ deliveryNo }: Copy) => unanswered.has(textOf(deliveryNo))

/** Sends a request that changes an order, unless another one is unanswered or the copy is outdated. */
export async function changeDelivery<Reply, Result = Reply>(
  copy: Copy,
  send: (deliveryNo: string) => PendingRequest<Reply>,
  options: AskOptions<Reply, Result>,
): Promise<AskResult<Result>> {
  if (isChanging(copy) || isDeliveryOutdated(copy)) return { outcome: 'dropped' }
  const deliveryNo = textOf(copy.deliveryNo)
  if (deliveryNo) unanswered.add(deliveryNo)
  const answer = await ask(send(deliveryNo), { alert: true, wanted: always, ...options })
  unanswered.delete(deliveryNo)
  if (deliveryNo && (answer.outcome === 'done' || answer.outcome === 'lost')) lastChange.set(deliveryNo, ++changes)
  return answer
}

/** Resolves with the outcome once a success has been acknowledged. */
async function changeStatus(
  copy: Copy,
  send: (deliveryNo: string) => PendingRequest<ServerReply>,
  { loading, success, reasonIn }: Record<'loading' | 'success' | 'reasonIn', string>,
) {
  const words = { from: reasonFirstIn(reasonIn), lost: RESULT_UNKNOWN }
  const { outcome } = await changeDelivery(copy, send, { loading, words })
  if (outcome === 'done') await showNotice(success)
  return outcome
}

export const placeDelivery = (copy: Copy, loading: string) =>
  changeStatus(copy, (deliveryNo) => EventReport.createDelivery({ deliveryNo }), {
    loading,
    success: '创建配送单成功',
    reasonIn: 'errmsg',
  })

export const cancelDelivery = (copy: Copy, reasonId: Code, reason: string) =>
  changeStatus(copy, (deliveryNo) => InvoiceService.cancelExpress({ deliveryNo, reasonId, reason }), {
    loading: '取消中...',
    success: '取消成功',
    reasonIn: 'errormsg',
  })

export const againOrder = (copy: Copy) =>
  changeStatus(copy, (deliveryNo) => InvoiceService.reCreate({ deliveryNo }), {
    loading: '请求中...',
    success: '重新配送成功',
    reasonIn: 'errormsg',
  })

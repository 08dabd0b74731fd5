import { returnCode } from '@/invoiceGateway/returnCode'
import { LocalStore } from '@/platform/LocalStore'
import { always, ask, showFailure, type FailureLog } from '@/services/ask'
import { reasonFirstIn, type Fields, type PendingRequest, type ServerReply } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { thisSession } from '@/session/session'
import { getMerchantId } from '@/session/user'
import { initOrderDetail } from '@/state/orderDetail'
import { showAlert, showToast } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { RESULT_UNKNOWN } from '../responses'
import { isLocked, lockOrder } from './orderLock'

export const ORDER_DETAIL_SCENE = 'orderDetailsViewCtrl'
export const LOADING_DELIVERY = '数据加载中...'

type Reply = ServerReply<{ msg: string; result: string }>

/** One change of an order. */
export interface Operation {
  send: (unionOrderId: string) => PendingRequest<Reply>
  loading?: string
  /** How a success is told: as a toast, as an alert, or as an alert with this field of the response. */
  success?: { toast: string } | { alert: string } | { field: 'msg' | 'result' }
  /** The field with the reason of a refusal, if not `errmsg`. */
  reasonIn?: 'msg'
  log?: Pick<FailureLog, 'title' | 'description'> & { refer?: (unionOrderId: string) => Fields }
}

const deviceId = () => LocalStore.get('uuid')
export const operatorFields = () => ({ operatorId: getMerchantId(), device_id: deviceId() })
const deviceFirst = (unionOrderId: string) => ({ unionOrderId, device_id: deviceId(), operatorId: getMerchantId() })

const decision = (send: typeof AccountCenter.orderAccept, toast: string, failure: string): Operation => ({
  send: (unionOrderId) =>
    send({
      unionOrderId,
      device_id: deviceId(),
      unionMerchantId: getMerchantId(),
      merchantInput: unionOrderId,
      operatorId: getMerchantId(),
    }),
  success: { toast },
  reasonIn: 'msg',
  log: { title: `订单${failure}`, description: failure, refer: (unionOrderId) => ({ unionOrderId }) },
})

const jdDelivery = (
  send: typeof AccountCenter.dispatchingUrge,
  loading: string,
  title: string,
  fields = (unionOrderId: string) => ({ unionOrderId, ...operatorFields() }),
): Operation => ({
  send: (unionOrderId) => send(fields(unionOrderId)),
  loading,
  success: { field: 'msg' },
  log: { title, refer: (unionOrderId) => ({ unionOrderId, device_id: deviceId() }) },
})

/** Everything that changes a take-out order. A row's arguments are what the user was asked for. */
export const OPERATIONS = {
  acceptOrderOp: () => decision(AccountCenter.orderAccept, returnCode.getMsg('070002'), '接单失败'),
  rejectOrderOp: () => decision(AccountCenter.orderReject, returnCode.getMsg('070001'), '拒单失败'),

  confirmDelivery: (deliveryNo: string): Operation => ({
    send: (unionOrderId) =>
      AccountCenter.deliveryConfirm({ unionOrderId, deliveryNo, deliveryWay: '1', ...operatorFields() }),
    loading: LOADING_DELIVERY,
    success: { alert: '达达配送下单成功' },
    log: { title: '达达配送下单失败' },
  }),
  ConfirmeDeliveryWay: (deliveryWay: string, wayName: string): Operation => ({
    send: (unionOrderId) => AccountCenter.deliverySF({ unionOrderId, deliveryWay, ...operatorFields() }),
    loading: LOADING_DELIVERY,
    success: { alert: `${wayName}配送下单成功` },
    log: {
      title: `${wayName}配送下单失败`,
      refer: (unionOrderId) => ({ unionOrderId, deliveryWay, device_id: deviceId() }),
    },
  }),
  addMoneyDeliveryOrderOp: (amount: string): Operation => ({
    send: (unionOrderId) => AccountCenter.deliveryAddMoney({ unionOrderId, amount }),
    log: { title: '加价配送下单失败' },
  }),

  deliveryOwnOp: () => jdDelivery(AccountCenter.deliveryModifySeller, '配送方式更改中...', '配送方式更改失败'),
  deliveryAgainOp: () => jdDelivery(AccountCenter.dispatchingUrge, '重新配送中...', '重新配送失败'),
  deliverySuccessOp: () => jdDelivery(AccountCenter.orderDeliveryEnd, '上报中...', '配送成功数据上报失败'),
  deliveryOwnFailureOp: () => jdDelivery(AccountCenter.cancelRefund, '上报中...', '配送失败数据上报失败', deviceFirst),

  deliveryFailureJD: (): Operation => ({
    send: (unionOrderId) => AccountCenter.receiveGoodsConfirm({ unionOrderId }),
    loading: '退款申请中...',
    success: { field: 'msg' },
    log: { title: '配送失败退货失败' },
  }),
  pickFailureJD: (isAgreed: boolean, remark = ''): Operation => ({
    send: (unionOrderId) =>
      AccountCenter.failedAuditReceive({ unionOrderId, remark, isAgreed: String(isAgreed), ...operatorFields() }),
    loading: '商家审核中...',
    success: { field: 'msg' },
  }),
  userCancleOrder: (isAgreed: boolean): Operation => ({
    send: (unionOrderId) =>
      AccountCenter.orderCancel({ unionOrderId, isAgreed: String(isAgreed), ...operatorFields() }),
    loading: '商家审核中...',
    success: { field: 'msg' },
  }),
  /** The back end takes a request without `reason` for an agreement. */
  chargeback: (isAgreed: boolean, reason = ''): Operation => ({
    send: (unionOrderId) => AccountCenter.backCharge({ ...deviceFirst(unionOrderId), ...(!isAgreed && { reason }) }),
    loading: '数据上传中...',
    success: { field: 'result' },
  }),
}

/**
 * Sends an operation unless its order is locked, tells the result and reloads the order's detail. Resolves with whether
 * it succeeded for the account that is still signed in. `isShown` holds while the order is on the screen.
 */
export async function runOperation(unionOrderId: string, operation: Operation, isShown: () => boolean) {
  if (isLocked(unionOrderId)) return false
  const { send, loading, success, reasonIn = 'errmsg', log } = operation
  const isSameSession = thisSession()
  const lock = lockOrder(unionOrderId)
  const answer = await ask(send(unionOrderId), {
    loading,
    wanted: always,
    words: { from: reasonFirstIn(reasonIn), lost: RESULT_UNKNOWN },
    log: log && { ...log, service: 3, scene: ORDER_DETAIL_SCENE, refer: log.refer?.(unionOrderId) },
  })
  // A late result must not pass for that of another order.
  const named = (text: string) => (isShown() ? text : `${text}\n（订单 ${unionOrderId}）`)

  if (answer.outcome === 'dropped' || answer.outcome === 'refused') {
    if (answer.outcome === 'refused') void showFailure({ ...answer, text: named(answer.text) })
    lock.unlock()
    return false
  }
  if (answer.outcome === 'lost') void showAlert(named(answer.text))
  else if (success && 'toast' in success) showToast(named(success.toast), 'middle')
  else if (success)
    void showAlert(named('alert' in success ? success.alert : textOf(answer.reply[success.field]) || '操作成功'))
  lock.keepUntilLoaded()
  initOrderDetail({ only: unionOrderId, isQuiet: answer.outcome === 'lost' })
  return answer.outcome === 'done' && isSameSession()
}

import { ask } from '@/services/ask'
import { isDone, required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { DeliveryWays, OrderRecord } from '@/services/replies/orders'
import { is } from '@/session/user'
import { withLoading } from '@/ui/overlay'
import { askConfirm, chooseAction, showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { LOADING_DELIVERY, OPERATIONS, operatorFields } from './operations'
import { isJdHome } from './orderRules'
import type { Question } from './questions'

const DADA = '达达配送'
const DADA_NOT_BOUND = '达达业务尚未开通，请在管理后台绑定达达门店后使用'
const JD_WAYS = ['6', '7']

/** "unbound" is a store without any way; nothing means that the ways couldn't be fetched. */
type Distribution = DeliveryWays | 'unbound' | undefined

async function fetchWays({ unionStoreId }: OrderRecord): Promise<Distribution> {
  const answer = await ask(AccountCenter.deliverySelect({ unionStoreId }), {
    done: (reply) => isDone(reply) || is(reply.code, '-1'),
    read: (reply) => (isDone(reply) ? (typeof reply.data === 'object' && reply.data) || {} : ('unbound' as const)),
  })
  return answer.outcome === 'done' ? answer.reply : undefined
}

const namesFor = (order: OrderRecord, ways: DeliveryWays) =>
  Object.keys(ways)
    .filter((id) => JD_WAYS.includes(id) === isJdHome(order))
    .sort((a, b) => Number(a) - Number(b))
    .map((id) => textOf(ways[id]))

const confirms = (text: string, wanted: () => boolean) => askConfirm(text, { title: '', personal: true, wanted })

const DaDaDeliveryWay: Question = async ({ unionOrderId }, wanted) => {
  const quote = await ask(AccountCenter.deliveryDada({ unionOrderId, deliveryWay: '1', ...operatorFields() }), {
    loading: LOADING_DELIVERY,
    alert: true,
    words: { refused: DADA_NOT_BOUND, lost: '网络请求失败' },
    wanted,
    read: ({ result }) => ({
      deliveryNo: required(textOf(result?.deliveryNo)),
      fee: required(textOf(result?.fee)),
      kilometres: Math.trunc(Number(result?.distance) / 1000) || 0,
    }),
  })
  if (quote.outcome !== 'done') return undefined
  const { deliveryNo, fee, kilometres } = quote.reply
  const isWanted = await confirms(`达达本单费用${fee}元，配送距离${kilometres}千米。`, wanted)
  return isWanted ? OPERATIONS.confirmDelivery(deliveryNo) : undefined
}

const SFDeliveryWay =
  (deliveryWay: string, wayName: string): Question =>
  async (_order, wanted) =>
    (await confirms(`确认使用${wayName}配送？`, wanted))
      ? OPERATIONS.ConfirmeDeliveryWay(deliveryWay, wayName)
      : undefined

/** A way acts by the name that the back end gives it, not by its id. */
const WAYS = new Map<string, Question>([
  [DADA, DaDaDeliveryWay],
  ['蜂鸟配送', SFDeliveryWay('2', '蜂鸟')],
  ['顺丰配送', SFDeliveryWay('5', '顺丰')],
  ['自行配送', SFDeliveryWay('100', '自行')],
  ['京东-众包', async () => OPERATIONS.ConfirmeDeliveryWay('6', '京东到家')],
  ['京东-商家自送', async () => OPERATIONS.ConfirmeDeliveryWay('7', '京东到家')],
])

/** The delivery ways of the order's store, for one visit of the detail. */
export function deliveryWays() {
  let distribution: Promise<Distribution> | undefined
  let hasToldFailure = false

  const selectDeliver = (order: OrderRecord) => (distribution ??= fetchWays(order))

  async function currentWays(order: OrderRecord): Promise<Distribution> {
    const ways = await selectDeliver(order)
    // The user has seen the failure, so this tap is a retry.
    return ways ?? (hasToldFailure ? (distribution = fetchWays(order)) : undefined)
  }

  const deliveryOrderOp: Question = async (order, wanted) => {
    const ways = await withLoading('', () => currentWays(order))
    if (!wanted()) return undefined
    if (!ways) {
      hasToldFailure = true
      distribution = fetchWays(order)
      return void showAlert('请求数据出错')
    }
    const names = ways === 'unbound' ? [DADA] : namesFor(order, ways)
    const at = await chooseAction(names, '请选择配送方式', { personal: true, wanted })
    if (at === undefined) return undefined
    return ways === 'unbound' ? void showAlert(DADA_NOT_BOUND) : WAYS.get(names[at]!)?.(order, wanted)
  }

  return { selectDeliver, deliveryOrderOp }
}

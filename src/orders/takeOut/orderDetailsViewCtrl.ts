import { computed, shallowRef, watch } from 'vue'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { OrderRecord } from '@/services/replies/orders'
import { clickGatheringShowCashierModalModal } from '@/state/cashier'
import { onInitOrderDetail, type OrderReloadOptions } from '@/state/orderDetail'
import type { FooterButton } from '@/ui/FooterButtons.vue'
import type { LoadState } from '@/ui/loadState'
import { onEnter, whileOpen } from '@/ui/navigation'
import { popups } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { latest, once } from '@/ui/waiting'
import { deliveryWays } from './deliveryWays'
import { readOrder, type LoadedOrder } from './loadedOrder'
import { OPERATIONS, runOperation, ORDER_DETAIL_SCENE, type Operation } from './operations'
import { orderFacts } from './orderFacts'
import { orderInvoiceAction, queryInvoiceDetailFromOrder } from './orderInvoice'
import { isLocked, unlockAfterLoad } from './orderLock'
import { buttonsOf, exceptionsOf, orderStatusLine, type Exception, type OrderButton } from './orderRules'
import { askTip, EXCEPTION_QUESTIONS, type Question } from './questions'
import { printOrder } from './receipt'

const LOOKS: { [Button in OrderButton]?: FooterButton['look'] } = {
  拒单: 'danger',
  接单: 'main',
  配送: 'main',
  重新配送: 'main',
  配送成功: 'main',
  退货: 'danger',
}

export function orderDetailsViewCtrl(props: { unionOrderId?: string }) {
  const unionOrderId = textOf(props.unionOrderId)
  const loaded = shallowRef<LoadedOrder>()
  const state = shallowRef<LoadState>('loading')
  /** The exceptions of the last load whose popups haven't opened yet. */
  const waiting = shallowRef<Exception[]>([])
  const isAsking = shallowRef(false)
  const isOpen = whileOpen()
  const newest = latest()
  const ways = deliveryWays()

  /** The screen's own id counts, whatever the response says. */
  const orderOf = ({ order }: LoadedOrder): OrderRecord => ({ ...order, unionOrderId })
  const canOperate = () => isOpen() && !isAsking.value && !isLocked(unionOrderId)

  async function load({ isQuiet = false }: OrderReloadOptions = {}): Promise<void> {
    const isNewest = newest()
    const unlock = unlockAfterLoad(unionOrderId)
    state.value = 'loading'
    const answer = await ask(AccountCenter.queryOrderDetailView({ unionOrderId }), {
      loading: '数据请求中...',
      alert: !isQuiet,
      words: { refused: '网络错误', lost: '网络错误' },
      log: {
        service: 3,
        title: '查询订单详情失败',
        description: '网络请求失败',
        scene: ORDER_DETAIL_SCENE,
        refer: { unionOrderId },
      },
      wanted: () => isNewest() && isOpen(),
      read: readOrder,
    })
    if (answer.outcome === 'dropped') return
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
    if (answer.outcome !== 'done') return
    loaded.value = answer.reply
    waiting.value = exceptionsOf(answer.reply.order)
    unlock()
    void ways.selectDeliver(answer.reply.order)
  }

  const run = (operation: Operation) => runOperation(unionOrderId, operation, isOpen)

  /** A question is about the order as it was loaded: a reload or leaving the screen closes it. */
  async function askAndRun(question: Question): Promise<void> {
    const asked = loaded.value
    if (!asked || !canOperate()) return
    const wanted = () => isOpen() && loaded.value === asked
    isAsking.value = true
    try {
      const operation = await question(orderOf(asked), wanted)
      if (operation && wanted()) void run(operation)
    } finally {
      isAsking.value = false
    }
  }

  // Exceptions pop up one at a time, and not over another popup.
  watch(
    () => canOperate() && !popups.some(({ open }) => open) && waiting.value[0],
    (exception) => {
      if (!exception) return
      waiting.value = waiting.value.slice(1)
      void askAndRun(EXCEPTION_QUESTIONS[exception])
    },
  )

  const actions: Record<OrderButton, (shown: LoadedOrder) => unknown> = {
    拒单: () => run(OPERATIONS.rejectOrderOp()),
    // The receipt doesn't wait for the reload.
    接单: async (shown) => (await run(OPERATIONS.acceptOrderOp())) && printOrder(shown),
    打印小票: once(printOrder, `print order ${unionOrderId}`),
    配送: () => askAndRun(ways.deliveryOrderOp),
    加价配送: () => askAndRun(askTip),
    自行配送: () => run(OPERATIONS.deliveryOwnOp()),
    重新配送: () => run(OPERATIONS.deliveryAgainOp()),
    配送成功: () => run(OPERATIONS.deliverySuccessOp()),
    退货: () => run(OPERATIONS.deliveryOwnFailureOp()),
  }

  const links = {
    collect: () => clickGatheringShowCashierModalModal(textOf(loaded.value!.order.paidAmount), unionOrderId),
    invoice: once(() => orderInvoiceAction(orderOf(loaded.value!), isOpen)),
    invoices: once(() => queryInvoiceDetailFromOrder(loaded.value!.order, isOpen)),
  }

  onEnter(() => load())
  onInitOrderDetail(({ only = unionOrderId, isQuiet }) => void (only === unionOrderId && isOpen() && load({ isQuiet })))

  return {
    state,
    load,
    shown: computed(() => {
      if (!loaded.value) return undefined
      const { order, goods } = loaded.value
      return { status: orderStatusLine(order), facts: orderFacts(order, links), goods }
    }),
    buttons: computed(() => {
      const shown = loaded.value
      return (shown ? buttonsOf(shown.order) : []).map((text): FooterButton => ({
        text,
        look: LOOKS[text],
        isBlocked: text !== '打印小票' && isLocked(unionOrderId),
        run: () => actions[text](shown!),
      }))
    }),
    answerException: (exception: Exception) => askAndRun(EXCEPTION_QUESTIONS[exception]),
  }
}

/*
 * Shows who orders and what, places the order and takes its payment. Loading fetches the signed-in
 * user first, because the goods are asked for with the user's merchant id. Buying then runs under
 * the mall's lock: it submits the order, pays it with the parameters from the reply, and leaves
 * the page unless the order stayed unpaid.
 */
import { computed, shallowRef } from 'vue'
import type { LoadState } from '@/ui/loadState'
import { whileOpen } from '@/ui/navigation'
import { showToast } from '@/ui/popups'
import { delay } from '@/ui/waiting'
import { BasePost } from '../api/BasePost'
import { toastFailure } from '../api/failures'
import type { MallShopGroup } from '../api/records'
import { MallApi } from '../api/requests'
import { PopupTitle } from '../config/PopupTitle'
import { goodsTotal } from '../include/total'
import { pop } from '../routes/navigator'
import { withMallLock, payMallOrder, showMallAlert } from './payment'

const PAY_AFTER_MS = 1500

export interface MallOrderContact {
  contact: string
  mobile: string
  address: string
  merchantId: string
}

export function submitOrderCtrl(paySkuIds: string | undefined) {
  // One object serves all taps on this page, and paying counts its failures in it. After two
  // failures and a declined retry, one more failure at the next tap makes three and ends the
  // payment with 'tooManyFailures'.
  const payer = { isOpen: whileOpen(), payFailureCnt: 0 }
  const registerUser = shallowRef<MallOrderContact>()
  const skuPaymentList = shallowRef<MallShopGroup[]>()
  const state = shallowRef<LoadState>('loading')
  /** The first page of the mall stays open after its payment, and must not order again. */
  const isFinished = shallowRef(false)

  /** The back end takes one goods for each order, by its id and quantity. */
  const ordered = computed(() => {
    // Only the first goods of the first shop are considered. A quantity of "2" passes; "0" or a
    // missing one, which parses to NaN, leaves nothing to order.
    const first = skuPaymentList.value?.[0]?.goods[0]
    return first?.id && Number.parseInt(String(first.number), 10) > 0 ? first : undefined
  })

  async function getList(): Promise<void> {
    state.value = 'loading'
    const user = await BasePost.getLoginUserInfo()
    if (user) {
      const { name, telphone, address, merchantId } = user
      registerUser.value = { contact: name, mobile: telphone, address, merchantId }
    }
    // Without a user or ids nothing is requested. The state still becomes 'done', since the
    // obstacle text is given only then.
    if (!user || !paySkuIds) return void (state.value = 'done')
    const fields = { merchantId: user.merchantId, specIDs: paySkuIds }
    const answer = toastFailure(await MallApi.SkuPayment.post(fields, payer.isOpen))
    if (answer.outcome === 'done') skuPaymentList.value = answer.reply
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
  }
  void getList()

  const onClickBuy = withMallLock(async () => {
    if (!ordered.value || isFinished.value) return
    const answer = await MallApi.SubmitOrder.post(ordered.value)
    if (answer.outcome === 'refused') return showMallAlert(answer.text)
    // With neither a refusal nor a reply, the order may or may not exist, so no payment is
    // started.
    if (answer.outcome !== 'done') return showMallAlert(PopupTitle.OrderUnknown)

    const { des, pass } = answer.reply
    if (payer.isOpen()) {
      if (des) showToast(des)
      await delay(PAY_AFTER_MS)
    }
    // The page may have been left during the delay, so it is asked again. The order is placed by
    // now, and the user is told that it isn't paid.
    if (!payer.isOpen()) return showToast(PopupTitle.OrderNotPaid)

    const end = await payMallOrder(pass, payer)
    // An unknown result counts as finished too, because the money may have been taken.
    isFinished.value = end === 'paid' || end === 'unknown'
    if (end !== 'unpaid' && payer.isOpen()) void pop(false)
  })

  return {
    registerUser,
    skuPaymentList,
    state,
    getList,
    onClickBuy,
    canBuy: computed(() => !!ordered.value && !isFinished.value),
    totalAmt: computed(() => (skuPaymentList.value ? goodsTotal(skuPaymentList.value) : 0)),
    /** Why nothing can be ordered here. */
    obstacle: computed(() => {
      if (state.value !== 'done' || ordered.value) return ''
      return registerUser.value ? PopupTitle.OrderNoGoods : PopupTitle.NotSignedIn
    }),
  }
}

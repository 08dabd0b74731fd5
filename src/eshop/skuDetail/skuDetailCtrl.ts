/*
 * Loads one of the mall's goods and lets the user put a quantity of it into the cart, or buy it.
 * Both ways open the same sheet and both add to the cart; buying then goes on to the order page
 * with the goods' id. Confirming hands the chosen follow-up to the sending step, which uses the
 * quantity last picked.
 */
import { shallowRef } from 'vue'
import { isFailure } from '@/services/ask'
import type { LoadState } from '@/ui/loadState'
import { whileOpen } from '@/ui/navigation'
import { showToast } from '@/ui/popups'
import { toastFailure } from '../api/failures'
import type { MallSku } from '../api/records'
import { MallApi } from '../api/requests'
import { PopupTitle } from '../config/PopupTitle'
import { push, pushWithId } from '../routes/navigator'
import { webRoutes } from '../routes/web'

export type OperationType = 'JOINCART' | 'BUY'
export type FollowUp = 'onClickJoinConfirm' | 'onClickBuyConfirm'

export function skuDetailCtrl(skuId: string | undefined) {
  const isOpen = whileOpen()
  const skuDetailObject = shallowRef<MallSku>()
  const state = shallowRef<LoadState>('loading')
  const showDropdown = shallowRef(false)
  const operationType = shallowRef<OperationType>('JOINCART')
  const isSending = shallowRef(false)
  // Starts again from 1 whenever the sheet opens; a quantity from an earlier opening isn't carried
  // over.
  let selectedSkuNumber = 1

  async function getDetail(): Promise<void> {
    state.value = 'loading'
    const answer = await MallApi.SkuDetail.post(skuId)
    if (answer.outcome === 'done') skuDetailObject.value = answer.reply
    else if (isOpen()) toastFailure(answer)
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
  }
  void getDetail()

  function openSheet(type: OperationType): void {
    // There is nothing to choose before the detail has loaded, and a new choice must wait for the
    // one being sent.
    if (!skuDetailObject.value || isSending.value) return
    operationType.value = type
    selectedSkuNumber = 1
    showDropdown.value = true
  }

  async function addToCart({ id, productID }: MallSku, followUp: FollowUp): Promise<void> {
    // The record's own id goes first; when it is empty, the id that the page was opened with takes
    // its place.
    const specID = id || (skuId ?? '')
    isSending.value = true
    const answer = await MallApi.SubmitProductCart.post({ specID, productID, number: selectedSkuNumber }, isOpen)
    isSending.value = false
    if (isFailure(answer)) showToast(answer.text)
    if (answer.outcome !== 'done') return
    if (followUp === 'onClickBuyConfirm') pushWithId(webRoutes.SubmitOrder, specID)
    else showToast(PopupTitle.Join_Cart_Success)
  }

  return {
    skuDetailObject,
    state,
    showDropdown,
    operationType,
    isSending,
    getDetail,
    onClickCart: () => push(webRoutes.Cart),
    onClickJoinCart: () => openSheet('JOINCART'),
    onClickBuy: () => openSheet('BUY'),
    onChangeSkuNumber: (quantity: number) => void (selectedSkuNumber = quantity),
    onClickMask(followUp?: FollowUp): void {
      // The sheet can still be tapped while it slides away.
      if (!showDropdown.value) return
      // Closing comes before sending, so a second tap on the sliding sheet returns above and adds
      // nothing twice. Without a follow-up the sheet just closes.
      showDropdown.value = false
      if (followUp && skuDetailObject.value) void addToCart(skuDetailObject.value, followUp)
    },
  }
}

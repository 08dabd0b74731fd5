import { returnCode } from '@/invoiceGateway/returnCode'
import { LocalStore } from '@/platform/LocalStore'
import { storedPosInfo } from '@/services/terminal'
import { thisSession } from '@/session/session'
import { getMerchantId } from '@/session/user'
import { cashier, cashierOpening } from '@/state/cashier'
import { amountText } from '@/ui/amounts'
import { hasEmoji } from '@/ui/forms/emoji'
import { passes } from '@/ui/forms/formRules'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { keyedCents } from './keypad'

/** A snapshot of the cashier when a payment starts. The response applies to it, whatever the cashier shows by then. */
export const currentSale = () => ({
  srcAmt: amountText(keyedCents()),
  unionOrderId: cashier.unionOrderIdFromOrder,
  memo: cashier.paymentRemark.bz?.trim() ?? '',
  unionMerchantId: LocalStore.get('unionMerchantId_g'),
  cooperator: storedPosInfo().outMerchantId,
  owner: getMerchantId(),
  opening: cashierOpening.value,
  isSameSession: thisSession(),
})
export type Sale = ReturnType<typeof currentSale>

/** False once the cashier has been opened anew. */
export const isCurrentSale = ({ opening }: Sale) => opening === cashierOpening.value

// A tap on a pay button also leaves the field, and both check the remark.
const refuseRemark = once(() => showAlert('备注暂不支持emoji，请重新输入'))

/** True, after an alert, when the remark holds an emoji. */
export function checkRemarkEmoji(): boolean {
  const isRefused = hasEmoji(cashier.paymentRemark.bz ?? '')
  if (isRefused) void refuseRemark()
  return isRefused
}

export const removePaymentRemark = () => void (cashier.paymentRemark = {})

export const checkAmount = ({ srcAmt }: Sale) => passes([Number(srcAmt) > 0, returnCode.getMsg('030001')])

export const checkService = ({ cooperator }: Sale) => passes([cooperator, '尚未开通支付业务'])

import { reactive, shallowRef } from 'vue'
import { hideDialog, showDialog } from '@/ui/dialogs'

/** What is keyed into the cashier: the amount in yuan, the take-out order that it settles, and the remark. */
export const cashier = reactive({ cashier_cashAmt: 0, unionOrderIdFromOrder: '', paymentRemark: {} as { bz?: string } })

/** Counts the cashier's openings, so that a payment knows whether its own is still the current one. */
export const cashierOpening = shallowRef(0)

/** Opens the cashier on an order's amount, or without arguments for a plain sale. It checks no login and no right. */
export function clickGatheringShowCashierModalModal(amount: number | string = 0, orderId: number | string = '') {
  cashierOpening.value++
  Object.assign(cashier, {
    cashier_cashAmt: Number(amount) || 0,
    unionOrderIdFromOrder: String(orderId ?? ''),
    paymentRemark: {},
  })
  return showDialog('CashierModal')
}

export const hiddenCashierModalModal = () => hideDialog('CashierModal')

import { reactive } from 'vue'
import { hideDialog } from '@/ui/dialogs'

/** What is keyed into the cashier: the amount, the take-out order that it settles, and the remark. */
export const cashier = reactive({ cashier_cashAmt: 0, unionOrderIdFromOrder: '', paymentRemark: {} })

export const hiddenCashierModalModal = () => hideDialog('CashierModal')

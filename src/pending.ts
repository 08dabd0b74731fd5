import { reactive } from 'vue'
import { hideDialog } from './ui/dialogs'

// What is called already and isn't built yet. Whoever builds one moves it to its home and deletes it here.

/** Reports the tax period when it is due. */
export const autoQueryCBResult = { queryCB: () => {} }

/** Checks the tax device and the right to issue. */
export const autoCheckFunction = { checkFunction: () => {} }

/** What is keyed into the cashier: the amount, the take-out order that it settles, and the remark. */
export const cashier = reactive({ cashier_cashAmt: 0, unionOrderIdFromOrder: '', paymentRemark: {} })

/** Hides the cashier. */
export const hiddenCashierModalModal = () => hideDialog('CashierModal')

/** Scans the QR code of an invoice and shows what the tax office has on record. */
export const Fpcy = () => {}

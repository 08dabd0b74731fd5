import { shallowRef } from 'vue'
import type { Code } from '@/session/user'
import { askConfirm, showAlert } from '@/ui/popups'
import { isInvoiceDirect, isSimkeyUser, simKeyRequestInvoice } from '../simkey'
import { translationPayWay, updatePayStatusForUnionOrder } from './collectedOrders'
import { isCurrent, type Sale } from './sale'

const WALLET_NAMES = new Map(Object.entries({ 1: '支付宝', 2: '微信', 3: '银联卡', 4: '现金' }))

export const walletNameOf = (walletType: Code | undefined) => WALLET_NAMES.get(String(walletType))

/** How the last payment of an opening ended. The cashier shows it below the amount, which stays after a success. */
export const lastPayment = shallowRef<{ opening: number; isPaid: boolean; text: string }>()

function remember(sale: Sale, isPaid: boolean, text: string): void {
  if (isCurrent(sale)) lastPayment.value = { opening: sale.opening, isPaid, text }
}

/** A result that comes after the cashier was opened anew names its sale, so that it doesn't pass for the new one's. */
export const showResult = (sale: Sale, text: string) =>
  showAlert(isCurrent(sale) ? text : `${text}\n（此前一笔 ${sale.srcAmt} 元的收款）`)

async function invoiceAfterTrans(amount: string, orderId: string): Promise<void> {
  if (isInvoiceDirect() || (await askConfirm('收款完成，是否开具发票', { personal: true })))
    await simKeyRequestInvoice(amount, orderId)
}

export interface Paid {
  bizOrderNumber?: string
  walletType?: Code
}

/** The money came: invoices it on a SIM-key device or else runs `announce`, and marks the order. */
export function afterPayment(sale: Sale, { bizOrderNumber, walletType }: Paid, announce?: () => unknown): void {
  remember(sale, true, `${walletNameOf(walletType) ?? ''}已收 ¥${sale.srcAmt}`)
  // After a sign-out the invoice would be issued in another merchant's name.
  if (sale.isSameSession() && isSimkeyUser() && bizOrderNumber) void invoiceAfterTrans(sale.srcAmt, bizOrderNumber)
  else announce?.()
  if (sale.unionOrderId) void updatePayStatusForUnionOrder(sale, translationPayWay(walletType))
}

/** Nobody knows whether the money came. */
export function afterLostPayment(sale: Sale, why = `无法确认这笔 ${sale.srcAmt} 元的收款结果`): void {
  remember(sale, false, `¥${sale.srcAmt} 结果未知，请查询收款列表`)
  void showResult(sale, `${why}，如果客户已付款，请查询收款列表确认收款情况`)
}

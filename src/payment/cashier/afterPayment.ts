import { isInvoiceDirect, isSimkeyUser, simKeyRequestInvoice } from '@/invoice/simkey/simkey'
import { checkEmployeeJurisdiction2, type Code } from '@/session/user'
import { askConfirm, showAlert } from '@/ui/popups'
import { translationPayWay, updatePayStatusForUnionOrder } from './collectedOrders'
import { isCurrentSale, type Sale } from './sale'
import type { SentSale } from './statusLine'

const WALLET_NAMES = new Map(Object.entries({ 1: '支付宝', 2: '微信', 3: '银联卡', 4: '现金' }))

export const walletNameOf = (walletType: Code | undefined) => WALLET_NAMES.get(String(walletType))

/** A result that comes after the cashier was opened anew names its sale, so that it doesn't pass for the new one's. */
const resultText = (sale: Sale, text: string) =>
  isCurrentSale(sale) ? text : `${text}\n（此前一笔 ${sale.srcAmt} 元的收款）`

export const showPaymentResult = (sale: Sale, text: string) => showAlert(resultText(sale, text))

/** An employee without the right to invoices isn't asked, but where every payment is invoiced his are too. */
const invoicesPayments = () => isSimkeyUser() && (isInvoiceDirect() || checkEmployeeJurisdiction2(1))

async function invoiceAfterTrans(sale: Sale, orderId: string): Promise<void> {
  if (isInvoiceDirect() || (await askConfirm(resultText(sale, '收款完成，是否开具发票'), { personal: true })))
    await simKeyRequestInvoice(sale.srcAmt, orderId)
}

export interface PaidResult {
  bizOrderNumber?: string
  walletType?: Code
}

/** After a successful payment: invoices it on a SIM-key device or else runs `announce`, and marks the order. */
export function afterPayment(
  sale: SentSale,
  { bizOrderNumber, walletType }: PaidResult,
  announce?: () => unknown,
): void {
  sale.note.paid(`${walletNameOf(walletType) ?? ''}已收 ¥${sale.srcAmt}`)
  // After a sign-out the invoice would be issued in another merchant's name.
  if (sale.isSameSession() && invoicesPayments() && bizOrderNumber) void invoiceAfterTrans(sale, bizOrderNumber)
  else announce?.()
  if (sale.unionOrderId) void updatePayStatusForUnionOrder(sale, translationPayWay(walletType))
}

/** After a failed payment. */
export function afterFailedPayment(sale: SentSale, text: string): void {
  sale.note.failed()
  void showPaymentResult(sale, text)
}

/** After a payment whose result is unknown. */
export function afterLostPayment(sale: SentSale, why = `无法确认这笔 ${sale.srcAmt} 元的收款结果`): void {
  sale.note.lost()
  void showPaymentResult(sale, `${why}，如果客户已付款，请查询收款列表确认收款情况`)
}

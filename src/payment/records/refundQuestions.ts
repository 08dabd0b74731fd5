import { ask } from '@/services/ask'
import { MerchantService } from '@/services/MerchantService'
import type { TransRecord } from '@/services/replies/payments'
import { getUnionStoreId, isEmployee, isStoreManager } from '@/session/user'
import { amountText, asAmount, centsOf } from '@/ui/amounts'
import { askText, showAlert, type TextQuestion } from '@/ui/popups'
import { centsLeft, refundAmountProblem } from './refundRules'

async function askAmount(value: string, check?: TextQuestion['check']): Promise<string | undefined> {
  const wording = { title: '请输入退款金额(元)', personal: true }
  const amount = await askText('', { type: 'number', isAmount: true, value, formatter: asAmount, check }, wording)
  return amount?.replace(/\.$/, '')
}

/** An ordinary employee needs the store manager's refund password, which only the back end knows. */
async function isAllowed(): Promise<boolean> {
  if (!isEmployee() || isStoreManager()) return true
  const wording = { title: '请输入退款密码', personal: true }
  const password = await askText('', { type: 'password', inputmode: 'numeric' }, wording)
  if (password === undefined) return false
  const answer = await ask(MerchantService.getStoreManager({ storeId: getUnionStoreId(), password }), {
    loading: true,
    alert: true,
    words: { refused: '密码不正确' },
  })
  return answer.outcome === 'done'
}

export function checkRefundAmount(amount: string, mostCents: number): boolean {
  const refusal = refundAmountProblem(amount, mostCents)
  if (refusal) void showAlert(refusal)
  return !refusal
}

/** The amount to refund, once it is entered and allowed. */
export async function askRefundAmount(payment: TransRecord): Promise<string | undefined> {
  const amount = await askAmount(amountText(centsLeft(payment)))
  return amount !== undefined && (await isAllowed()) && checkRefundAmount(amount, centsLeft(payment))
    ? amount
    : undefined
}

/** The same for a card payment. An amount that is too high only because of earlier refunds keeps the popup open. */
export async function askCashRefundAmount(payment: TransRecord): Promise<string | undefined> {
  const paid = centsOf(payment.srcAmt)
  const amount = await askAmount('0', (text) =>
    refundAmountProblem(text, paid) ? undefined : refundAmountProblem(text, centsLeft(payment)),
  )
  return amount !== undefined && checkRefundAmount(amount, paid) && (await isAllowed()) ? amount : undefined
}

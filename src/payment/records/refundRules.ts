import { refundedOf } from '@/invoice/stored/saleBalance'
import { returnCode } from '@/invoiceGateway/returnCode'
import type { TransRecord } from '@/services/replies/payments'
import { is } from '@/session/user'
import { centsOf } from '@/ui/amounts'

export const offersRefund = ({ walletType, ysStatusstr }: TransRecord) =>
  is(walletType, '1', '2', '4') && ysStatusstr === '支付完成'

export const isByCard = ({ walletType }: TransRecord) => is(walletType, '3')

/** A card payment can only be returned in cash. */
export const offersCashRefund = (payment: TransRecord) => payment.txnStatus === 's' && isByCard(payment)

/** The cents that can still be refunded. */
export const centsLeft = (payment: TransRecord) => centsOf(payment.srcAmt) - refundedOf(payment)

/** Why this amount can't be refunded out of so many cents, if it can't. */
export function refundAmountProblem(amount: string, mostCents: number): string | undefined {
  if (centsOf(amount) <= 0) return returnCode.getMsg('040025')
  return centsOf(amount) > mostCents ? returnCode.getMsg('040024') : undefined
}

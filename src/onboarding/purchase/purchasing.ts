import { getMerchantId, isOtherMerchant } from '@/session/user'
import { showAlert } from '@/ui/popups'
import { isRunning, once } from '@/ui/waiting'
import type { PayItem } from './AliPaySrv'
import { uniPay, type PayType } from './pay'
import { ORDER_UNKNOWN, PAYMENT_UNKNOWN, STOPPED } from './steps'

/** The screens on which the merchant finds an order again. */
type Records = '充值记录' | 'POS申请查询'

const lock = () => `purchase ${getMerchantId()}`

/** Every button that orders or pays runs under this lock, which outlives its screen. */
export const onePurchase = <Args extends unknown[]>(act: (...args: Args) => Promise<unknown>) => once(act, lock)
export const isPurchasing = () => isRunning(lock())

/**
 * Take this before a purchase starts: the returned function shows the text that it was rejected with, unless another
 * merchant has signed in since. What isn't known is never shown under the failure's title.
 */
export function failureAlert(records: Records, failureTitle?: string): (reason: unknown) => void {
  const owner = getMerchantId()
  return (reason) => {
    if (reason === STOPPED || isOtherMerchant(owner)) return
    const advice = `${reason}，请稍后在“${records}”中下拉刷新查看`
    if (reason === ORDER_UNKNOWN) void showAlert(`${advice}，勿重复下单`)
    else if (reason === PAYMENT_UNKNOWN) void showAlert(`${advice}，勿重复支付`, { title: '支付结果' })
    else void showAlert(String(reason), { title: failureTitle })
  }
}

/** Pays through `uniPay` and shows how it ended. Never rejects. */
export async function payAndTell(
  item: PayItem,
  type: PayType,
  records: Records,
  success = { title: '支付结果', text: '支付成功' },
): Promise<'paid' | 'unpaid' | 'unknown'> {
  const owner = getMerchantId()
  const showFailure = failureAlert(records, '支付失败')
  try {
    await uniPay(item, type)
  } catch (reason) {
    showFailure(reason)
    return reason === PAYMENT_UNKNOWN ? 'unknown' : 'unpaid'
  }
  if (!isOtherMerchant(owner)) void showAlert(success.text, { title: success.title })
  return 'paid'
}

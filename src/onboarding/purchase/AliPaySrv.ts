import { payWithAlipay, type AlipayReply, type AlipayResult } from '@/platform/alipay'
import { LocalStore } from '@/platform/LocalStore'
import { required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { Product } from '@/services/replies/onboarding'
import { getMerchantId, isOtherMerchant, type Code } from '@/session/user'
import { showAlert } from '@/ui/popups'
import { recordResult } from './settlements'
import { PAYMENT_UNKNOWN, purchaseStep } from './steps'

/** What is paid: an order that exists, or an offer that is ordered first. `price` is in yuan. */
export interface PayItem extends Partial<Product> {
  desc?: string
  memo?: string
  settlementID?: Code
}

/** The platform's own account, which receives the money. */
const PAYEE = { merchantid: '000002', unionStoreId: '1000062', unionMerchantId: '1000078' }

export const AliPaySrv = {
  getPayInfo: ({ price, desc, memo }: PayItem, settlementID: Code) =>
    purchaseStep(
      AccountCenter.aliPay({
        ...PAYEE,
        walletType: '1',
        srcAmt: price,
        source: '4',
        goods_desc: desc,
        memo,
        bizOrderNumber: `PL${settlementID}-${Math.round(Date.now() / 1000)}`,
        notifyUrl: `${LocalStore.get('HOST', '')}/callback/trans`,
      }),
      { read: (reply) => required(typeof reply.json?.payString === 'string' && !!reply.json.payString && reply) },
    ),

  /** The plugin's answer is recorded for this order, however late it comes. */
  async pay(payString: string, settlementID: Code): Promise<AlipayReply> {
    const owner = getMerchantId()
    const result = await payWithAlipay(payString, (late: AlipayResult) => {
      if (late.outcome !== 'paid') return
      recordResult(settlementID, late)
      if (!isOtherMerchant(owner)) void showAlert(`订单 ${settlementID} 支付成功`, { title: '支付结果' })
    })
    recordResult(settlementID, result)
    if (result.outcome === 'paid') return result.reply
    return Promise.reject(result.outcome === 'unknown' ? PAYMENT_UNKNOWN : result.memo || '支付未完成')
  },
}

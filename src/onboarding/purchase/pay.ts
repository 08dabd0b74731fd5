import type { AlipayReply } from '@/platform/alipay'
import { AliLogSrv } from '@/services/AliLogSrv'
import { thisSession } from '@/session/session'
import { getMerchantId, isMerchant, isOtherMerchant, type Code } from '@/session/user'
import { chooseAction } from '@/ui/popups'
import { AliPaySrv, type PayItem } from './AliPaySrv'
import { payTimeOf } from './settlements'
import { ORDER_UNKNOWN, PAYMENT_UNKNOWN, STOPPED } from './steps'
import { operatorData, ValueAddSrv } from './ValueAddSrv'

/** `VAS` orders the offer and pays that order; `POS` pays the order that the item names. */
export type PayType = 'VAS' | 'POS'

export const INCOMPLETE = '订单信息不完整，无法支付'

type PlaceOrder = (item: PayItem) => Promise<{ settlementID?: Code }>

async function orderAndPay(item: PayItem, type: PayType, placeOrder: PlaceOrder): Promise<AlipayReply> {
  if (!isMerchant()) return Promise.reject(STOPPED)
  if (!(Number(item.price) > 0)) return Promise.reject(INCOMPLETE)
  const { settlementID } = type === 'VAS' ? await placeOrder(item) : item
  if (!settlementID) return Promise.reject(INCOMPLETE)
  const { json } = await AliPaySrv.getPayInfo(item, settlementID)
  // The answer to an earlier try may have come meanwhile.
  if (payTimeOf(settlementID)) return Promise.reject(STOPPED)
  return AliPaySrv.pay(json!.payString!, settlementID)
}

/** Resolves with the plugin's reply, and rejects with a text. */
export const pay = (item: PayItem, type: PayType, payWay: 'aliPay' | 'wechatPay'): Promise<AlipayReply> =>
  payWay === 'aliPay' ? orderAndPay(item, type, ValueAddSrv.purchaseVAS) : Promise.reject('暂不支持微信支付')

/** The same through the older requests, which name the merchant's salesman in the order. No screen uses it. */
export const payDemo = (item: PayItem, type: PayType) =>
  orderAndPay(item, type, async () => {
    await ValueAddSrv.addSrvRecode()
    return ValueAddSrv.getSettlementId(item, operatorData(await ValueAddSrv.getOperatorInfo()))
  })

/** Asks how to pay, and pays. Rejects with a text. Screens call it through `payAndTell`. */
export async function uniPay(item: PayItem, type: PayType): Promise<void> {
  const [same, owner] = [thisSession(), getMerchantId()]
  const choice = await chooseAction(['支付宝支付'], '选择支付方式', { personal: true })
  if (!same()) return Promise.reject(STOPPED)
  try {
    await (choice === undefined ? Promise.reject('已取消支付') : pay(item, type, 'aliPay'))
  } catch (reason) {
    if (reason !== STOPPED && !isOtherMerchant(owner)) {
      const description = reason === ORDER_UNKNOWN || reason === PAYMENT_UNKNOWN ? reason : '支付失败'
      void AliLogSrv.logger(1, 5, { title: '支付业务商品购买失败', description, refer: { sceneEntry: 'app' } })
    }
    throw reason
  }
}

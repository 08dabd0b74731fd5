import { payWithAlipay } from '@/platform/alipay'
import { NativeBridge, readRecord } from '@/platform/native'
import { is, type UserModel } from '@/session/user'
import { textOf } from '@/ui/text'

/** The merchant who buys, also when an employee is signed in. */
export interface MallLoginUser {
  merchantId: string
  name: string
  channelId: string
  /** The merchant's salesman, not the signed-in person. */
  operatorId: string
  telphone: string
  address: string
}

const PARTNER_CHANNEL = '2'

/** Asked anew each time: the app publishes its login record to the native part, and may sign out under the mall. */
async function getLoginUserInfo(): Promise<MallLoginUser | undefined> {
  const text = await NativeBridge.ask('setOrGetLocalstorage', 'get', 'logininfo').catch(() => undefined)
  const record = readRecord<Partial<UserModel>>(text) ?? {}
  const merchantId = textOf(record.merchantId)
  if (!merchantId) return undefined
  const isOwn = is(record.isKV, '1')
  const info = isOwn ? record.merchant_info : undefined
  return {
    merchantId,
    name: textOf(isOwn ? info?.name : record.name),
    channelId: isOwn ? textOf(record.channelId) : PARTNER_CHANNEL,
    operatorId: textOf(info?.operatorId),
    telphone: textOf(info?.cellPhone),
    address: textOf(info?.address),
  }
}

/** What the mall gets from the app around it. */
export const BasePost = { getLoginUserInfo, UserAgent: () => navigator.userAgent, callAlipay: payWithAlipay }

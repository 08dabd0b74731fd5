/*
 * Builds the address of the web cashier from the signed-in merchant, the price and the
 * description, and opens it in the app. Without a merchant nothing is opened and the caller gets
 * `NO_MERCHANT`. The query also carries the address for payment notices and, inside `exts`, facts
 * about the phone taken from the user agent.
 */
import type { AskResult } from '@/services/ask'
import { encode } from '@/services/backend/formEncoding'
import { openInApp } from '@/services/openAddress'
import { BasePost } from './BasePost'
import { EnvConf } from './env'
import { getServerUrl } from './MallRequestUtil'
import type { MallPayParams } from './records'
import { NO_MERCHANT, PAYEE } from './requests'

/**
 * A user agent that names neither system gives no facts, so `exts` then holds `app_name` alone.
 */
function appFacts() {
  const userAgent = BasePost.UserAgent()
  if (userAgent.includes('iPhone')) return { requestFrom: 'IOS_APP', bundle_id: EnvConf.PACKAGE_ID }
  return userAgent.includes('Android') ? { requestFrom: 'ANDROID_APP', package_name: EnvConf.PACKAGE_ID } : {}
}

/** The web cashier, another way to pay an order. No page offers it. */
export const ShengPayH5 = {
  /** "done" says that the cashier was opened, and nothing about the payment. */
  async get({ price, desc }: MallPayParams): Promise<AskResult<void>> {
    const user = await BasePost.getLoginUserInfo()
    if (!user) return NO_MERCHANT
    const query = Object.entries({
      mid: PAYEE,
      buyerId: user.merchantId,
      buyerName: user.name,
      notifyUrl: getServerUrl('AliPayCallback'),
      amount: price,
      goodName: desc,
      exts: JSON.stringify({ app_name: 'vURE铺易宝', ...appFacts() }),
    })
    // Only the values are encoded, since the names are the plain literals above.
    openInApp(`${getServerUrl('ShengPayH5')}?${query.map(([name, value]) => `${name}=${encode(value)}`).join('&')}`)
    return { outcome: 'done', reply: undefined }
  },
}

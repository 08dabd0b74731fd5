import { beginSession } from '@/account/session'
import { is, isNingboUser, storeUser, type UserModel } from '@/account/user'
import { getNBUserType } from '@/invoice/gateway/defaultDevice'
import { LocalStore } from '@/platform/LocalStore'
import { isDone } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { userLoginSuccess } from './userLoginSuccess'

/** Why a login ended early, and what opens once the user has read it. */
export interface Refusal {
  text?: string
  next?: () => unknown
}

export const NO_NETWORK = '网络异常，请检查网络连接'

/** An account that its platform has let in. */
export interface AcceptedLogin {
  /** "1" our own platform, "0" the partner's. */
  isKV: '0' | '1'
  result: Partial<UserModel>
  /** What only the partner's platform tells of an account. */
  xml?: Partial<UserModel['xml']>
  /** The account as it was typed; one that another app handed over has none. */
  account?: string
  /** Whether nobody has signed in or out since this login began. */
  same: () => boolean
  callback?: () => void
}

/** Fetches what the payment platform knows of the merchant, and then writes the account's records and signs it in. */
export async function finishLogin(login: AcceptedLogin): Promise<Refusal | undefined> {
  const { isKV, result, xml, account, same, callback } = login
  const isPartner = isKV === '0'
  const merchantId = (isPartner ? result.qdMerchantId : result.merchantId)!
  const pos = await AccountCenter.getPosInfo({ device_id: LocalStore.get('uuid'), unionMerchantId: merchantId })
  if (!same()) return undefined
  if (!isDone(pos)) return { text: wordsOf(pos, 'errmsg', NO_NETWORK) }

  const { outMerchantId, mchntFullName, platform, merchant_config, level_1 } = pos
  const ofPlatform = isPartner ? { merchantId, xml, showJvBanner: is(level_1, '135') } : { platform }
  beginSession()
  storeUser({ ...result, isKV, outMerchantId, mchntFullName, ...ofPlatform } as Partial<UserModel>)
  LocalStore.setObject('merchant_config', merchant_config)
  LocalStore.setObject('platform', platform)
  if (isPartner) {
    const { orgid, orgname, nsrsbh } = xml ?? {}
    LocalStore.setObject('orginfo', { orgid, orgname })
    if (isNingboUser()) void getNBUserType(nsrsbh!, orgid!)
  }
  userLoginSuccess(merchantId, account, callback)
  return undefined
}

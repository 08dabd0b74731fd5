import { LocalStore } from '@/platform/LocalStore'
import { ask, type AskResult } from '@/services/ask'
import { isCode, required } from '@/services/backend/reply'
import { beginSession } from '@/session/session'
import { storeUser, USER_MODEL, type UserModel } from '@/session/user'
import { askMerchantRecord, storeMerchantRecord } from './accountData'
import { userLoginSuccess } from './userLoginSuccess'

/** Why a login ended early, and what opens once the user has read it. */
export interface LoginFailure {
  text?: string
  next?: () => unknown
}

export const NO_NETWORK = '网络异常，请检查网络连接'
export const NO_STORAGE = '手机存储空间不足或不可用，无法保存登录信息，请清理后重试'

/** The message for a failed step; none for a dropped one. */
export const loginFailureOf = (answer: AskResult<unknown>, next?: LoginFailure['next']): LoginFailure =>
  answer.outcome === 'refused' ? { text: answer.text, next } : answer.outcome === 'lost' ? { text: NO_NETWORK } : {}

/** A login that its platform has accepted. */
export interface AcceptedLogin {
  /** "1" our own platform, "0" the partner's. */
  isKV: '0' | '1'
  result: Partial<UserModel>
  /** Fields that only the partner's platform returns. */
  xml?: UserModel['xml']
  /** The account as it was typed; one that another app handed over has none. */
  account?: string
  /** Whether the user still waits for this login. */
  wanted?: () => boolean
  /** Runs once the home tab is there. */
  callback?: () => void
}

/** Reads the account of a reply. Without its merchant's id the reply counts as lost. */
export const requireAccount = (id: 'merchantId' | 'qdMerchantId', account: Partial<UserModel> | undefined) =>
  required(isCode(account?.[id]) && account)

/** Stores the account and begins its session. False when the store refuses it: nobody is signed in then. */
export function beginAccount(record: Partial<UserModel>): boolean {
  const isStored = storeUser(record)
  if (isStored) beginSession()
  else LocalStore.remove(USER_MODEL)
  return isStored
}

/** Fetches what the payment platform knows of the merchant, and then writes the account's records and signs it in. */
export async function finishLogin(login: AcceptedLogin): Promise<LoginFailure | undefined> {
  const { isKV, result, xml, account, wanted, callback } = login
  const isPartner = isKV === '0'
  const merchantId = (isPartner ? result.qdMerchantId : result.merchantId)!
  const answer = await ask(askMerchantRecord(merchantId), { wanted, words: { from: 'errmsg', noReason: NO_NETWORK } })
  if (answer.outcome !== 'done') return loginFailureOf(answer)

  if (!beginAccount({ ...result, isKV, ...(isPartner && { merchantId, xml }) })) return { text: NO_STORAGE }
  storeMerchantRecord(answer.reply)
  if (isPartner) LocalStore.setObject('orginfo', { orgid: xml?.orgid, orgname: xml?.orgname })
  userLoginSuccess(merchantId, account, callback)
  return undefined
}

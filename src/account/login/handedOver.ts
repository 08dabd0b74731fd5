/*
 * Turns a merchant id passed in by another app into a signed-in account, with no password typed.
 * The phone is first made known to the back end together with that id, and only then is the
 * account looked up, on the platform that the size of the id points to. Both lookups return the
 * same login shape, which goes to the step that ends a typed login too. A lookup that fails
 * returns nothing, and the sign-in stops there with the earlier account already signed out.
 */
import { logoutUser } from '@/account/logout'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge } from '@/platform/native'
import { ask } from '@/services/ask'
import { required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { EventReport } from '@/services/operations/EventReport'
import type { Code } from '@/session/user'
import { go } from '@/ui/navigation'
import { showAlert, showToast } from '@/ui/popups'
import { isRecord } from '@/ui/values'
import { requireAccount, finishLogin, NO_NETWORK, type AcceptedLogin } from './finishLogin'

/** Merchants of the partner's platform have ids up to this one. */
const LAST_PARTNER_ID = 1_000_000

/**
 * Stored with the account, so that checkChannelUserAndLogout can recognise a handed-over user and
 * sign him out on leaving the app.
 */
const source = 'channelAuth'
const words = { lost: NO_NETWORK, noReason: '登录失败，请返回重试' }

/** Signs in the merchant whom another app hands over, without a password. The back end ties it to the phone's id. */
export async function loginFromChannelAuth(merchantId: Code): Promise<void> {
  const deviceNo = LocalStore.get('uuid')
  // Without the phone's id nothing can be tied to it. Returning before logoutUser keeps the
  // present account signed in.
  if (!deviceNo) return
  NativeBridge.tell('setOrGetLocalstorage', 'delete', 'jumpinfo')
  logoutUser()
  const device = { deviceNo, unionMerchantId: merchantId, terminalSymbol: 1, unionStoreId: '' }
  const synced = await ask(EventReport.syncDevice(device), { alert: true, words })
  if (synced.outcome !== 'done') return
  // The limit itself is still the partner's: 1000000 goes to partnerAccount, 1000001 to
  // ownAccount.
  const found = await (Number(merchantId) > LAST_PARTNER_ID ? ownAccount : partnerAccount)(merchantId)
  const refusal = found && (await finishLogin({ ...found, callback: () => void go('naviInvoice') }))
  if (refusal?.text) void showAlert(refusal.text)
}

async function ownAccount(merchantId: Code): Promise<AcceptedLogin | undefined> {
  const answer = await ask(EventReport.merchant_detail({ merchantId }), {
    alert: true,
    words,
    read: ({ result }) => requireAccount('merchantId', result),
  })
  return answer.outcome === 'done' ? { isKV: '1', result: { ...answer.reply, source } } : undefined
}

async function partnerAccount(merchantId: Code): Promise<AcceptedLogin | undefined> {
  const answer = await ask(AccountCenter.merchantSearchRe({ type: 2, merchantid: merchantId }), {
    words,
    read: ({ result }) => required(isRecord(result) && result),
  })
  // This request is made without the alert option, so the two kinds of failure are told here, each
  // in its own way.
  if (answer.outcome === 'refused') showToast('商户不存在')
  if (answer.outcome === 'lost') void showAlert(answer.text)
  if (answer.outcome !== 'done') return undefined
  const xml = answer.reply
  const result = { qdMerchantId: merchantId, departID: 100, name: xml.yyzzmc, merchantId, channelId: 2 }
  return { isKV: '0', result: { ...result, nsrsbh: xml.nsrsbh, tag: xml.tag, source }, xml }
}

import { logoutUser } from '@/account/logout'
import { thisSession } from '@/account/session'
import type { Code } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge } from '@/platform/native'
import { isDone, type ServerReply } from '@/services/backend/RequestSrvData'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { EventReport } from '@/services/operations/EventReport'
import { go } from '@/ui/navigation'
import { showAlert, showToast } from '@/ui/popups'
import { finishLogin, type AcceptedLogin } from './finishLogin'

/** Merchants of the partner's platform have ids up to this one. */
const LAST_PARTNER_ID = 1_000_000

/** Signs in the merchant whom another app hands over, without a password. */
export async function loginFromChannelAuth(merchantId: Code): Promise<void> {
  NativeBridge.tell('setOrGetLocalstorage', 'delete', 'jumpinfo')
  logoutUser()
  const same = thisSession()
  const device = { deviceNo: LocalStore.get('uuid'), unionMerchantId: merchantId, terminalSymbol: 1, unionStoreId: '' }
  if (!isDone(await EventReport.syncDevice(device))) return
  const isOwn = Number(merchantId) > LAST_PARTNER_ID
  const reply = await (isOwn
    ? EventReport.merchant_detail({ merchantId })
    : AccountCenter.merchantSearchRe({ type: 2, merchantid: merchantId }))
  if (!same()) return
  if (!isDone(reply)) return void (isOwn || showToast('商户不存在'))
  const found = isOwn ? ownAccount(reply) : partnerAccount(merchantId, reply)
  const refusal = await finishLogin({ ...found, same, callback: () => void go('naviInvoice') })
  if (refusal) void showAlert(refusal.text!)
}

type Found = Pick<AcceptedLogin, 'isKV' | 'result' | 'xml'>
const source = 'channelAuth'

const ownAccount = ({ result }: ServerReply): Found => ({ isKV: '1', result: { ...result, source } })

function partnerAccount(merchantId: Code, { result: found }: ServerReply): Found {
  const { yyzzmc: name, nsrsbh } = found ?? {}
  const result = { qdMerchantId: merchantId, departID: 100, name, merchantId, channelId: 2, nsrsbh, source }
  return { isKV: '0', result, xml: found }
}

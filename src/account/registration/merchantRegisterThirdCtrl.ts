import { reactive } from 'vue'
import { startOver } from '@/account/startOver'
import { getAliasAndTags } from '@/push/audience'
import { startPush } from '@/push/pushSwitch'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { EventReport } from '@/services/operations/EventReport'
import { onNewSession, thisSession } from '@/session/session'
import { is, sendUserinfo, storeUser, user } from '@/session/user'
import { hasEmoji } from '@/ui/forms/emoji'
import { passes } from '@/ui/forms/formRules'
import { onEnter } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'

/** The shop's data that the merchant enters. The service applications read it too. */
export const registerTenant = reactive<Record<string, any>>({})
onNewSession(() => Object.keys(registerTenant).forEach((name) => delete registerTenant[name]))

export const MERCHANT_TYPES = [
  { text: '持证商户', value: '1' },
  { text: '非持证商户', value: '0' },
]

/** Completes a registration: the shop's data are saved, and the merchant is signed in with the full record. */
export function merchantRegisterThirdCtrl() {
  onEnter(fillIn)
  // The field cuts what is longer than its limit, and a stored short name may be.
  const longestAlias = Math.max(4, user().merchant_info?.aliasName?.length ?? 0)
  return { registerTenant, longestAlias, merchantInfoRegister }
}

function fillIn(): void {
  const { merchant_info, name, tel, email, id } = user()
  fillFrom(merchant_info, { name, tel, email })
  registerTenant.userId = id
}

function fillFrom(merchant: Record<string, any> = {}, account: Record<string, any> = {}): void {
  const { name, aliasName, address, cellPhone, merchantid, hasCert } = merchant
  const { tel, name: contact, email } = account
  Object.assign(registerTenant, { name, aliasName, address, cellPhone, merchantid, merchantType: hasCert })
  Object.assign(registerTenant, { phone: tel, contact, email })
}

const merchantInfoRegister = once(async () => {
  const { merchantId, telnumber } = user()
  Object.assign(registerTenant, { merchantid: merchantId, merchantTel: telnumber })
  const { name, aliasName } = registerTenant
  const filledIn = passes(
    [name, '商户全称必填'],
    [aliasName, '商户简称必填'],
    [!hasEmoji(name), '商户全称暂不支持emoji'],
    [!hasEmoji(aliasName), '商户简称暂不支持emoji'],
  )
  if (!filledIn) return
  const saved = await ask(EventReport.modifyMerchantInfo(registerTenant), { loading: true })
  if (saved.outcome === 'dropped') return
  if (saved.outcome !== 'done') {
    const isTaken = saved.outcome === 'refused' && is(saved.reply.code, '135')
    void showAlert(isTaken ? '该商户名称已存在，请重新输入商户全称' : '未知错误，请重试或联系客服人员')
    // After a lost request what was typed can be sent again.
    if (saved.outcome === 'refused') fillIn()
    return
  }
  const [merchant, account] = asList<Record<string, any>>(saved.reply.merchant)
  fillFrom(merchant, account)
  const full = await ask(EventReport.detail({ email: account?.tel }), { loading: true })
  if (full.outcome !== 'done' || !full.reply.result) return
  // The full record lacks what the login has added from the payment platform.
  const { outMerchantId, mchntFullName, platform, departID, source } = user()
  storeUser({ departID, ...full.reply.result, isKV: '1', outMerchantId, mchntFullName, platform, source })
  sendUserinfo()
  void listen()
  void startOver('tab.dash')
})

/** Push starts now, so that payment messages arrive before the next start. */
async function listen(): Promise<void> {
  const same = thisSession()
  await getAliasAndTags()
  if (same()) startPush()
}

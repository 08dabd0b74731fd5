import { reactive } from 'vue'
import { passes } from '@/account/forms/formRules'
import { onNewSession, thisSession } from '@/account/session'
import { startOver } from '@/account/startOver'
import { is, storeUser, user } from '@/account/user'
import { getAliasAndTags } from '@/push/audience'
import { startPush } from '@/push/pushSwitch'
import { isDone, isLost } from '@/services/backend/RequestSrvData'
import { EventReport } from '@/services/operations/EventReport'
import { onBeforeEnter } from '@/ui/navigation'
import { showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { hasEmoji } from './emoji'

/** What a merchant tells of the shop. Whoever opens further services reads it as well. */
export const registerTenant = reactive<Record<string, any>>({})
onNewSession(() => Object.keys(registerTenant).forEach((name) => delete registerTenant[name]))

export const MERCHANT_TYPES = [
  { text: '持证商户', value: '1' },
  { text: '非持证商户', value: '0' },
]

/** Completes a registration: the shop's data are saved, and the merchant is signed in with the full record. */
export function merchantRegisterThirdCtrl() {
  onBeforeEnter(fillIn)
  return { registerTenant, merchantInfoRegister }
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
  const same = thisSession()
  showLoading()
  const saved = await EventReport.modifyMerchantInfo(registerTenant)
  if (!same()) return
  if (!isDone(saved)) {
    void showAlert(is(saved.code, '135') ? '该商户名称已存在，请重新输入商户全称' : '未知错误，请重试或联系客服人员')
    // Nothing was refused when the connection was lost: what was typed can be sent again.
    if (!isLost(saved)) fillIn()
    return
  }
  const [merchant, account] = saved.merchant ?? []
  fillFrom(merchant, account)
  showLoading()
  const full = await EventReport.detail({ email: account?.tel })
  if (!same() || !isDone(full) || !full.result) return
  storeUser({ ...full.result, isKV: '1' })
  void listen()
  void startOver('tab.dash')
})

/** The first payments are to be heard of already, not only those after the next start. */
async function listen(): Promise<void> {
  const same = thisSession()
  await getAliasAndTags()
  if (same()) startPush()
}

import { checkPsw } from '@/account/forms/patterns'
import { thisSession } from '@/account/session'
import { is } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import type { DeviceInfo } from '@/platform/phone'
import { AliLogSrv, type LogLevel } from '@/services/AliLogSrv'
import { isDone, isLost, type ServerReply } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { EventReport } from '@/services/operations/EventReport'
import { showDialog } from '@/ui/dialogs'
import { holdLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { finishLogin, NO_NETWORK, type Refusal } from './finishLogin'
import { isDisableLoginBtn, QdLoginUser, type LoginForm } from './loginForm'

/** Signs in with an account of either platform. While one login runs, another one isn't begun. */
export const signIn = once(async (form: LoginForm) => {
  if (!form.email || !form.password) return showAlert('用户名或密码不能为空')
  const same = thisSession()
  const release = holdLoading()
  isDisableLoginBtn.value = true
  Object.assign(form, { deviceNo: LocalStore.get('uuid'), loadingHide: 0 })
  const refusal = await applogin({ ...form }, same).finally(() => {
    isDisableLoginBtn.value = false
    release()
  })
  if (!refusal || !same()) return
  if (refusal.text) await showAlert(refusal.text)
  void refusal.next?.()
})

const OFFLINE: Refusal = { text: NO_NETWORK }
const isLocked = ({ code }: ServerReply) => is(code, '142')

const refused = (reply: ServerReply, next?: Refusal['next']): Refusal => ({
  text: wordsOf(reply, 'result', NO_NETWORK),
  next,
})
const unlock = () => showDialog('UnlockModal')

function logRefusal(level: LogLevel, description: string, refer: Record<string, unknown>): void {
  void AliLogSrv.logger(0, level, { title: '登录异常', description, refer: { sceneEntry: 'account', ...refer } })
}

/** The account must not be locked, and this phone must be allowed to use it, before the password is tried. */
async function applogin(form: LoginForm, same: () => boolean): Promise<Refusal | undefined> {
  const { email, password } = form

  const lockout = await EventReport.checkAccountLockout({ ...form })
  if (isLost(lockout)) return OFFLINE
  if (isLocked(lockout)) {
    logRefusal(4, '该登录账号已被锁定', { email })
    return refused(lockout, unlock)
  }

  const device = await checkRegisteredAccount(form)
  if (isLost(device)) return OFFLINE
  if (!isDone(device)) return refused(device, () => showDialog('verifyCodeLoginModal'))

  const own = await EventReport.login({ ...form })
  isDisableLoginBtn.value = false
  if (isLost(own)) return OFFLINE
  if (!isDone(own)) return partnerLogin(form, own, same)
  const result = own.result ?? {}
  if (is(result.departID, '100') && !checkPsw(password))
    return { text: '新密码不符合规则,请修改', next: () => showDialog('defaultPasswordUpdateModal') }
  const finished = finishLogin({ isKV: '1', result, account: email, same })
  void EventReport.deleteLoginFailRecord({ merchantId: result.merchantId })
  return finished
}

/** What the own platform refuses may be an account of the partner's. If it isn't, the own refusal mostly counts. */
async function partnerLogin(form: LoginForm, own: ServerReply, same: () => boolean): Promise<Refusal | undefined> {
  const { email = '', deviceNo } = form
  const partner = await EventReport.login_qd({ ...form })
  if (isDone(partner)) {
    const device = await checkRegisteredAccount(form, { isQuendal: 1 })
    if (isLost(device)) return OFFLINE
    if (!isDone(device)) return confirmDevice(form)
    return finishLogin({
      isKV: '0',
      result: partner.result ?? {},
      xml: partner.xml?.body?.output,
      account: email,
      same,
    })
  }
  if (isLocked(own)) {
    logRefusal(6, '该商户账号登录失败,已锁定', { email, deviceNo })
    return refused(own, unlock)
  }
  if (isLost(partner)) return OFFLINE
  return is(partner.code, '1000601') ? { text: '用户名或密码错误' } : refused(own)
}

/** Asks whether the account may be used on this phone. */
async function checkRegisteredAccount({ email, deviceNo, loadingHide }: LoginForm, more = {}): Promise<ServerReply> {
  const reply = await EventReport.checkRegisteredAccount({ email, deviceId: deviceNo, loadingHide, ...more })
  if (!isDone(reply) && !isLost(reply)) {
    const { cip, merchantId, merchantName } = reply.resp ?? {}
    const { imsi, msisdn } = LocalStore.getObject<DeviceInfo>('deviceInfo')
    logRefusal(4, '该商户账号登录异常', { IP: cip, IMSI: imsi, MSISDN: msisdn, merchantId, merchantName })
  }
  return reply
}

/** The partner's platform confirms a new phone by SMS. */
function confirmDevice({ email = '', deviceNo }: LoginForm): Refusal {
  QdLoginUser.value = { email, deviceNo }
  const masked = `${email.slice(0, 3)}****${email.slice(7)}`
  return {
    text: email.length === 11 ? `为了您的账号安全，请进行手机(${masked})短信验证` : undefined,
    next: () => showDialog('switchAccountCheck'),
  }
}

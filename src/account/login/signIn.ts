/*
 * Signs in with a typed account by trying the platforms in a fixed order. The lockout check comes
 * first, then the check of the phone, then our own platform's login, and after a refusal there the
 * partner's. Each request goes through one helper that ties it to the user's waiting, and each
 * ending is reduced to a failure with a text and a follow-up, or to undefined. The exported
 * function alone shows that failure, after the overlay has been released. An accepted login is
 * handed to finishLogin, which stores the account.
 */
import { LocalStore } from '@/platform/LocalStore'
import type { DeviceInfo } from '@/platform/phone'
import { AliLogSrv, type LogLevel } from '@/services/AliLogSrv'
import { ask, type AskResult, type Refused } from '@/services/ask'
import type { Fields, PendingRequest } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import { is } from '@/session/user'
import { showDialog } from '@/ui/dialogs'
import { checkPsw } from '@/ui/forms/patterns'
import { holdLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { requireAccount, finishLogin, NO_NETWORK, loginFailureOf, type LoginFailure } from './finishLogin'
import { isDisableLoginBtn, QdLoginUser, type LoginForm } from './loginForm'

/** One login: the form as it was sent, and whether the user still waits for it. */
interface Attempt {
  form: LoginForm
  wanted: () => boolean
}

/** Signs in with an account of either platform. While one login runs, another one isn't begun. */
export const signIn = once(async (form: LoginForm) => {
  if (!form.email || !form.password) return showAlert('用户名或密码不能为空')
  // Written into the caller's form before it is copied, because the requests below send these
  // fields along with what was typed.
  Object.assign(form, { deviceNo: LocalStore.get('uuid'), loadingHide: 0 })
  isDisableLoginBtn.value = true
  let isWaiting = true
  let release: () => void
  const refusal = await new Promise<LoginFailure | undefined>((resolve, reject) => {
    // The promise keeps whichever result comes first. When the overlay's callback resolves it with
    // undefined, a later result of applogin is ignored and nothing is shown.
    release = holdLoading('', () => resolve(undefined))
    // A copy is sent, so typing in the dialog during the login can't mix two accounts between the
    // steps.
    applogin({ form: { ...form }, wanted: () => isWaiting }).then(resolve, reject)
  }).finally(() => {
    // Runs after success, failure and an early end alike. From here wanted() is false, which tells
    // steps still under way that nobody waits for them.
    isWaiting = isDisableLoginBtn.value = false
    release()
  })
  if (refusal?.text) await showAlert(refusal.text)
  // Follows the alert, so a dialog opens only once the text has been read. A failure without text
  // opens it at once.
  void refusal?.next?.()
})

const step = <Reply, Result = Reply>(
  request: PendingRequest<Reply>,
  { wanted }: Attempt,
  read?: (reply: Reply) => Result,
) => ask(request, { wanted, read, words: { from: 'result', noReason: NO_NETWORK } })

const isRefusedWith = (answer: AskResult<unknown>, code: string) =>
  answer.outcome === 'refused' && is(answer.reply.code, code)
const isLocked = (answer: AskResult<unknown>) => isRefusedWith(answer, '142')
const unlock = () => showDialog('UnlockModal')

function logRefusal(level: LogLevel, description: string, refer: Record<string, unknown>): void {
  void AliLogSrv.logger(0, level, { title: '登录异常', description, refer: { sceneEntry: 'account', ...refer } })
}

/** The account must not be locked, and this phone must be allowed to use it, before the password is tried. */
async function applogin(attempt: Attempt): Promise<LoginFailure | undefined> {
  const { form, wanted } = attempt
  const { email, password } = form

  const lockout = await step(EventReport.checkAccountLockout(form), attempt)
  if (lockout.outcome === 'lost' || lockout.outcome === 'dropped') return loginFailureOf(lockout)
  // A refusal with a code other than 142 doesn't end the login: the next checks go ahead.
  if (isLocked(lockout)) {
    logRefusal(4, '该登录账号已被锁定', { email })
    return loginFailureOf(lockout, unlock)
  }

  const device = await checkRegisteredAccount(attempt)
  // The verification dialog opens only after a refusal. loginFailureOf leaves the follow-up out
  // when the answer was lost, since the phone itself wasn't turned down.
  if (device.outcome !== 'done') return loginFailureOf(device, () => showDialog('verifyCodeLoginModal'))

  const own = await step(EventReport.login(form), attempt, ({ result }) => requireAccount('merchantId', result))
  if (own.outcome === 'dropped') return undefined
  isDisableLoginBtn.value = false
  if (own.outcome === 'lost') return loginFailureOf(own)
  if (own.outcome === 'refused') return partnerLogin(attempt, own)
  const result = own.reply
  // Nothing has been stored yet, so the merchant isn't signed in. The dialog that opens next
  // changes the password and then calls signIn again with the new one.
  if (is(result.departID, '100') && !checkPsw(password))
    return { text: '新密码不符合规则,请修改', next: () => showDialog('defaultPasswordUpdateModal') }
  const finished = finishLogin({ isKV: '1', result, account: email, wanted })
  // Sent without waiting, so neither its delay nor its result affects the login that finishLogin
  // is completing.
  void EventReport.deleteLoginFailRecord({ merchantId: result.merchantId })
  return finished
}

/** An account that our own platform refuses may be the partner's. If it isn't, our own refusal is usually shown. */
async function partnerLogin(attempt: Attempt, own: Refused): Promise<LoginFailure | undefined> {
  const { form, wanted } = attempt
  const { email = '', deviceNo } = form
  const partner = await step(EventReport.login_qd(form), attempt, ({ result, xml }) => ({
    result: requireAccount('qdMerchantId', result),
    xml: xml?.body?.output,
  }))
  if (partner.outcome === 'dropped') return undefined
  if (partner.outcome === 'done') {
    // The phone is checked a second time, now for the partner's platform. Here a refusal leads to
    // an SMS confirmation and not to the dialog used for our own accounts.
    const device = await checkRegisteredAccount(attempt, { isQuendal: 1 })
    if (device.outcome === 'refused') return confirmDevice(form)
    if (device.outcome !== 'done') return loginFailureOf(device)
    return finishLogin({ isKV: '0', ...partner.reply, account: email, wanted })
  }
  // Reached when the partner has refused the account or given no answer. A lock on our own
  // platform takes precedence over both.
  if (isLocked(own)) {
    logRefusal(6, '该商户账号登录失败,已锁定', { email, deviceNo })
    return loginFailureOf(own, unlock)
  }
  if (partner.outcome === 'lost') return loginFailureOf(partner)
  return isRefusedWith(partner, '1000601') ? { text: '用户名或密码错误' } : loginFailureOf(own)
}

/** Asks whether the account may be used on this phone. */
async function checkRegisteredAccount(attempt: Attempt, more = {}): Promise<AskResult<unknown>> {
  const { email, deviceNo: deviceId, loadingHide } = attempt.form
  const answer = await step(EventReport.checkRegisteredAccount({ email, deviceId, loadingHide, ...more }), attempt)
  if (answer.outcome === 'refused') {
    // A refusal without details gives an empty object, so the log entry is still written, with
    // these fields undefined.
    const { cip, merchantId, merchantName } = (answer.reply.resp ?? {}) as Fields
    const { imsi, msisdn } = LocalStore.getObject<DeviceInfo>('deviceInfo')
    logRefusal(4, '该商户账号登录异常', { IP: cip, IMSI: imsi, MSISDN: msisdn, merchantId, merchantName })
  }
  return answer
}

/** The partner's platform confirms a new phone by SMS. */
function confirmDevice({ email = '', deviceNo }: LoginForm): LoginFailure {
  // Leaves the typed password out: the confirmation gets just the account and the phone's id.
  QdLoginUser.value = { email, deviceNo }
  // For 12345678901 this gives 123****8901. The text is used only for accounts of 11 characters;
  // with others signIn skips the alert and opens the dialog directly.
  const masked = `${email.slice(0, 3)}****${email.slice(7)}`
  return {
    text: email.length === 11 ? `为了您的账号安全，请进行手机(${masked})短信验证` : undefined,
    next: () => showDialog('switchAccountCheck'),
  }
}

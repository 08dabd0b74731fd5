import { reactive, shallowRef } from 'vue'
import { PASSWORD_CHANGED, passes, passwordRules, type Rule } from '@/account/forms/formRules'
import { codeSent, CODE_SENT } from '@/account/forms/smsCode'
import { LocalStore } from '@/platform/LocalStore'
import { isDone, isLost } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { CommonTools } from '@/services/CommonTools'
import { SERVER_ENV } from '@/services/configuration'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { EventReport } from '@/services/operations/EventReport'
import { hideDialog } from '@/ui/dialogs'
import { useOpening } from '@/ui/opening'
import { showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { resetRegionalPassword, sendRegionalCode } from './regionalPassword'

const EMPTY = { telnumber: '', verifycode: '', passwordNew: '', passwordAgain: '' }
const PHONE_LENGTH = 11
const WRONG_ACCOUNT = '请填写正确的账号'

/** Sets a new password by SMS code, on whichever platform turns out to know the account. */
export function forgetpswCtrl() {
  const forget = reactive({ ...EMPTY })
  /** The platform that sent the code; none yet while the account is being typed. */
  const forgetPsdType = shallowRef<'' | 'korvel' | 'quendal' | 'ningbo'>('')
  /** Counts the openings: each has a button of its own, whatever the last one still waits for. */
  const opening = shallowRef(0)
  const thisOpening = useOpening('modalForgetPsd', () => {
    Object.assign(forget, EMPTY)
    forgetPsdType.value = ''
    opening.value++
  })
  const hiddenModalForgetPsd = () => hideDialog('modalForgetPsd')

  async function verifycodeForPswFun(): Promise<boolean> {
    const account = forget.telnumber
    if (!passes([account.length >= PHONE_LENGTH, '手机号不能为空'])) return false
    const same = thisOpening()
    const platform = await (account.length === PHONE_LENGTH ? getVerifyCode : checkNsrsbh)(account, same)
    if (!platform) return false
    forgetPsdType.value = platform
    // The account could still be changed while the code was on its way.
    forget.telnumber = account
    return true
  }

  async function getVerifyCode(phone: string, same: () => boolean) {
    showLoading()
    const isOwn = isDone(await EventReport.IsKorvelMerchant({ telnumber: phone, type: '2' }))
    if (!same()) return undefined
    if (!isOwn) return (await codeSent(EventReport.requestCode_qd({ email: phone, type: '1' }), { same })) && 'quendal'
    const asked = EventReport.verifycodeForForgetPsw({ telnumber: phone, type: '2' })
    return (await codeSent(asked, { same, tokenKey: 'ForgetPsd_Token' })) && 'korvel'
  }

  /** A taxpayer number belongs to the regional platform, or to nobody here. */
  async function checkNsrsbh(nsrsbh: string, same: () => boolean) {
    const reply = await AccountCenter.merchantSearchRe({ type: '1', nsrsbh })
    let wrong: string | undefined
    if (!isDone(reply)) wrong = wordsOf(reply, 'errmsg', isLost(reply) ? reply.des : WRONG_ACCOUNT)
    else if (String(reply.result?.orgid) !== SERVER_ENV.ORGIDNINGBO) wrong = WRONG_ACCOUNT
    else if (same()) wrong = await sendRegionalCode(nsrsbh)
    if (!same()) return undefined
    CommonTools.showPopup(wrong ?? CODE_SENT)
    return wrong ? undefined : 'ningbo'
  }

  function isFilledIn(): boolean {
    const { telnumber, verifycode, passwordNew, passwordAgain } = forget
    const codeGiven: Rule = [verifycode, '验证码不能为空']
    if (forgetPsdType.value === 'ningbo') return passes(codeGiven)
    const { strong, given, repeated, equal } = passwordRules(passwordNew, passwordAgain)
    const ruled = forgetPsdType.value === 'korvel' ? [strong] : []
    return passes([telnumber, '手机号不能为空'], codeGiven, ...ruled, given, repeated, equal)
  }

  /** Gives what went wrong, or nothing. */
  async function reset(): Promise<string | undefined> {
    const { telnumber, verifycode, passwordNew } = forget
    if (forgetPsdType.value === 'ningbo') return resetRegionalPassword(telnumber, verifycode)
    if (forgetPsdType.value === 'korvel') {
      const reply = await EventReport.forgetPsd({ ...forget, smsToken: LocalStore.get('ForgetPsd_Token') })
      return isDone(reply) ? undefined : wordsOf(reply, 'des')
    }
    const reply = await EventReport.forgetPsd_qd({ email: telnumber, password: passwordNew, captcha: verifycode })
    return isDone(reply) ? undefined : wordsOf(reply, 'result')
  }

  const submitForgetPsd = once(async () => {
    if (!isFilledIn()) return
    const same = thisOpening()
    const isRegional = forgetPsdType.value === 'ningbo'
    showLoading()
    const wrong = await reset()
    if (wrong && !same()) return
    const newPassword = `密码已成功重置为${SERVER_ENV.get('NINGBO_RESET_PASSWORD')}，请使用新密码登录`
    void showAlert(wrong ?? (isRegional ? newPassword : PASSWORD_CHANGED), isRegional ? { title: '提示' } : {})
    if (wrong || !same()) return
    Object.assign(forget, EMPTY)
    hiddenModalForgetPsd()
  })

  return { forget, forgetPsdType, opening, hiddenModalForgetPsd, verifycodeForPswFun, submitForgetPsd }
}

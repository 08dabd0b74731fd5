/*
 * Runs the password recovery dialog in two stages: sending an SMS code, then setting the password
 * with it. The first stage finds out which platform knows the account and records it in
 * forgetPsdType. The second stage reads that value to decide which fields must be filled in, which
 * request is made and how the result is worded. Each stage remembers the opening it began in, so
 * that an answer arriving late doesn't touch a dialog opened since.
 */
import { reactive, shallowRef } from 'vue'
import { passwordRules, PASSWORD_CHANGED } from '@/account/forms/passwordRules'
import { codeSent, CODE_SENT } from '@/account/forms/smsCode'
import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { ask, isFailure, showFailure, type AskResult } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { EventReport } from '@/services/operations/EventReport'
import { hideDialog } from '@/ui/dialogs'
import { passes, type Rule } from '@/ui/forms/formRules'
import { useOpening } from '@/ui/opening'
import { NOTICE, showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { resetRegionalPassword, sendRegionalCode } from './regionalPassword'

const EMPTY = { telnumber: '', verifycode: '', passwordNew: '', passwordAgain: '' }
const PHONE_LENGTH = 11
const WRONG_ACCOUNT = '请填写正确的账号'

/** Sets a new password by SMS code, on whichever platform turns out to know the account. */
export function forgetpswCtrl() {
  // A copy, because the form is written to while EMPTY has to stay blank for later resets.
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
    // Only a minimum length is checked: 10 characters are turned down, 11 are taken for a phone
    // number, and anything longer for a taxpayer number.
    if (!passes([account.length >= PHONE_LENGTH, '手机号不能为空'])) return false
    const same = thisOpening()
    const platform = await (account.length === PHONE_LENGTH ? getVerifyCode : checkNsrsbh)(account, same)
    // The lookups give undefined or false when no code was sent. The platform recorded earlier
    // then stays as it was.
    if (!platform) return false
    forgetPsdType.value = platform
    // The account could still be changed while the code was on its way.
    forget.telnumber = account
    return true
  }

  async function getVerifyCode(phone: string, wanted: () => boolean) {
    const own = await ask(EventReport.IsKorvelMerchant({ telnumber: phone, type: '2' }), { loading: true, wanted })
    if (own.outcome === 'dropped') return undefined
    // Once our own platform knows the phone, the partner isn't tried, even if sending the code
    // fails. A refusal or a missing answer goes on to the partner below.
    if (own.outcome === 'done') {
      const request = EventReport.verifycodeForForgetPsw({ telnumber: phone, type: '2' })
      // The token that comes with the code is stored here and read back in reset, where it is sent
      // together with the typed code.
      return (await codeSent(request, { wanted, tokenKey: 'ForgetPsd_Token' })) && 'korvel'
    }
    // Without an answer of our own platform, the partner's refusal doesn't mean that the account is unknown.
    const words = own.outcome === 'lost' ? { refused: own.text } : {}
    return (await codeSent(EventReport.requestCode_qd({ email: phone, type: '1' }), { wanted, words })) && 'quendal'
  }

  /** A taxpayer number belongs to the regional platform, or to nobody here. */
  async function checkNsrsbh(nsrsbh: string, wanted: () => boolean) {
    const found = await ask(AccountCenter.merchantSearchRe({ type: '1', nsrsbh }), {
      loading: true,
      alert: NOTICE,
      wanted,
      words: { noReason: WRONG_ACCOUNT },
    })
    if (found.outcome !== 'done') return undefined
    // Converting to a string lets a numeric orgid match the configured one. A reply without a
    // result becomes "undefined" and is turned down as a wrong account.
    if (String(found.reply.result?.orgid) !== SERVER_ENV.ORGIDNINGBO) return void CommonTools.showPopup(WRONG_ACCOUNT)
    const sent = await sendRegionalCode(nsrsbh)
    // sendRegionalCode isn't given wanted, so whether the dialog is still the same one has to be
    // checked after it.
    if (sent.outcome === 'dropped' || !wanted()) return undefined
    CommonTools.showPopup(sent.outcome === 'done' ? CODE_SENT : sent.text)
    return sent.outcome === 'done' && 'ningbo'
  }

  function isFilledIn(): boolean {
    const { telnumber, verifycode, passwordNew, passwordAgain } = forget
    const codeGiven: Rule = [verifycode, '验证码不能为空']
    // This platform resets to a configured password, so there are no password fields to check.
    if (forgetPsdType.value === 'ningbo') return passes(codeGiven)
    const { strong, given, repeated, equal } = passwordRules(passwordNew, passwordAgain)
    // The strength rule applies to our own platform only. For the partner's, the password must
    // merely be given and repeated identically.
    const ruled = forgetPsdType.value === 'korvel' ? [strong] : []
    return passes([telnumber, '手机号不能为空'], codeGiven, ...ruled, given, repeated, equal)
  }

  // The three requests differ in fields and in where a refusal's words are found, but all resolve
  // to the same kind of answer, so the submission handles them alike.
  function reset(): Promise<AskResult<unknown>> {
    const { telnumber, verifycode, passwordNew } = forget
    if (forgetPsdType.value === 'ningbo') return resetRegionalPassword(telnumber, verifycode)
    if (forgetPsdType.value === 'korvel') {
      const request = EventReport.forgetPsd({ ...forget, smsToken: LocalStore.get('ForgetPsd_Token') })
      return ask(request, { loading: true, words: { from: 'des' } })
    }
    const request = EventReport.forgetPsd_qd({ email: telnumber, password: passwordNew, captcha: verifycode })
    return ask(request, { loading: true, words: { from: 'result' } })
  }

  const submitForgetPsd = once(async () => {
    if (!isFilledIn()) return
    const same = thisOpening()
    // Read before the wait, because opening the dialog again empties forgetPsdType and the result
    // would then be worded for the wrong platform.
    const isRegional = forgetPsdType.value === 'ningbo'
    const title = isRegional ? NOTICE : undefined
    const answer = await reset()
    // A failure is shown only in the opening that asked for it, whereas a completed reset is told
    // below in any case, since the old password no longer works.
    if (answer.outcome !== 'done') return void (isFailure(answer) && same() && showFailure(answer, title))
    const newPassword = `密码已成功重置为${SERVER_ENV.get('NINGBO_RESET_PASSWORD')}，请使用新密码登录`
    void showAlert(isRegional ? newPassword : PASSWORD_CHANGED, { title })
    // Without this, a dialog reopened during the request would lose what was typed into it and be
    // closed.
    if (!same()) return
    Object.assign(forget, EMPTY)
    hiddenModalForgetPsd()
  })

  return { forget, forgetPsdType, opening, hiddenModalForgetPsd, verifycodeForPswFun, submitForgetPsd }
}

import { passwordRules } from '@/account/forms/passwordRules'
import { fetchMissingAccountData } from '@/account/login/accountData'
import { beginAccount, NO_STORAGE } from '@/account/login/finishLogin'
import { setUpAccount } from '@/account/login/userLoginSuccess'
import { startOver } from '@/account/startOver'
import { userLogin } from '@/account/userLogin'
import { ask } from '@/services/ask'
import { isDone, isZero } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import { getMerchantId } from '@/session/user'
import { hideDialog } from '@/ui/dialogs'
import { passes, type Rule } from '@/ui/forms/formRules'
import { regExpDialledPhone } from '@/ui/forms/patterns'
import { go } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'

export const EMPTY_REGISTRATION_FORM = {
  inviteCode: '',
  telnumber: '',
  verifycode: '',
  // Own platform
  password: '',
  passwordAgain: '',
  province: undefined as string | number | undefined,
  city: undefined as string | number | undefined,
  // Partner's platform
  merchantName: '',
  nsrsbh: '',
}
export type RegistrationForm = typeof EMPTY_REGISTRATION_FORM

const phoneAndCode = ({ telnumber, verifycode }: RegistrationForm): Rule[] => [
  [regExpDialledPhone.test(telnumber), '手机号不能为空'],
  [verifycode, '验证码不能为空'],
]

/** Creates the account and goes on to the merchant's own data. */
export async function merchantRegisterKorvel(
  form: RegistrationForm,
  smsToken: string | undefined,
  same: () => boolean,
): Promise<void> {
  const { inviteCode, telnumber, verifycode, password, passwordAgain, province, city } = form
  const { strong, equal } = passwordRules(password, passwordAgain)
  const repeated: Rule = [password && passwordAgain, '请输入正确的密码，并确认密码']
  if (!passes(...phoneAndCode(form), strong, repeated, equal, [province && city, '请选择省市'])) return
  const request = EventReport.merchant_register({
    operatorTel: inviteCode,
    merchantTel: telnumber,
    type: 0,
    password,
    province,
    city,
    smsToken,
    verifycode,
  })
  const answer = await ask(request, {
    loading: true,
    alert: true,
    wanted: same,
    done: (reply) => isDone(reply) && !!reply.result?.user,
    words: { from: 'des' },
  })
  if (answer.outcome !== 'done') return
  if (!beginAccount({ ...answer.reply.result!.user, isKV: '1' })) return void showAlert(NO_STORAGE)
  hideDialog('RegisterModal')
  setUpAccount(getMerchantId(), telnumber)
  fetchMissingAccountData()
  // The back key leads from the details to 我的.
  await startOver('tab.management')
  await go('merchantRegisterThird', { isLogined: false })
}

/** Hands the application in; the partner's platform reviews it before there is an account. */
export async function merchantRegisterQuendal(
  form: RegistrationForm,
  servicenum: string | undefined,
  same: () => boolean,
): Promise<void> {
  const { telnumber, verifycode, merchantName, nsrsbh } = form
  const named: Rule = [merchantName, '请填写商户名称，不可为空']
  if (!passes(...phoneAndCode(form), named, [nsrsbh, '请填写纳税人识别号，不可为空'])) return
  const request = EventReport.RegisterMerchantQD({
    username: telnumber,
    captcha: verifycode,
    companyname: merchantName,
    nsrsbh,
    servicenum,
  })
  const answer = await ask(request, { loading: true, alert: true, wanted: same, done: isZero })
  if (answer.outcome !== 'done') return
  userLogin()
  const isNew = answer.reply.msg === '成功'
  void showAlert(isNew ? '注册成功并审核中，请联系当地服务单位' : '此商户（用户）已注册，请联系当地服务单位')
}

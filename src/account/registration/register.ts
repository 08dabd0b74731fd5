import { passes, passwordRules, type Rule } from '@/account/forms/formRules'
import { regExpDialledPhone } from '@/account/forms/patterns'
import { beginSession, thisSession } from '@/account/session'
import { storeUser } from '@/account/user'
import { userLogin } from '@/account/userLogin'
import { isDone } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { EventReport } from '@/services/operations/EventReport'
import { hideDialog } from '@/ui/dialogs'
import { go } from '@/ui/navigation'
import { showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'

export const NOTHING_TYPED = {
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
export type Registration = typeof NOTHING_TYPED

const phoneAndCode = ({ telnumber, verifycode }: Registration): Rule[] => [
  [regExpDialledPhone.test(telnumber), '手机号不能为空'],
  [verifycode, '验证码不能为空'],
]

/** Creates the account and goes on to the merchant's own data. */
export async function merchantRegisterKorvel(
  form: Registration,
  smsToken: string | undefined,
  same: () => boolean,
): Promise<void> {
  const { inviteCode, telnumber, verifycode, password, passwordAgain, province, city } = form
  const { strong, equal } = passwordRules(password, passwordAgain)
  const repeated: Rule = [password && passwordAgain, '请输入正确的密码，并确认密码']
  if (!passes(...phoneAndCode(form), strong, repeated, equal, [province && city, '请选择省市'])) return
  const sameSession = thisSession()
  showLoading()
  const reply = await EventReport.merchant_register({
    operatorTel: inviteCode,
    merchantTel: telnumber,
    type: 0,
    password,
    province,
    city,
    smsToken,
    verifycode,
  })
  if (!same() || !sameSession()) return
  const account = reply.result?.user
  if (!isDone(reply) || !account) return void showAlert(wordsOf(reply, 'des'))
  beginSession()
  storeUser({ ...account, isKV: '1' })
  hideDialog('RegisterModal')
  hideDialog('loginmodal')
  void go('merchantRegisterThird', { isLogined: false }, { first: true })
}

/** Hands the application in; the partner's platform reviews it before there is an account. */
export async function merchantRegisterQuendal(
  form: Registration,
  servicenum: string | undefined,
  same: () => boolean,
): Promise<void> {
  const { telnumber, verifycode, merchantName, nsrsbh } = form
  const named: Rule = [merchantName, '请填写商户名称，不可为空']
  if (!passes(...phoneAndCode(form), named, [nsrsbh, '请填写纳税人识别号，不可为空'])) return
  showLoading()
  const reply = await EventReport.RegisterMerchantQD({
    username: telnumber,
    captcha: verifycode,
    companyname: merchantName,
    nsrsbh,
    servicenum,
  })
  if (!same()) return
  if (reply.code !== 0) return void showAlert(wordsOf(reply, 'errmsg'))
  userLogin()
  const isNew = reply.msg === '成功'
  void showAlert(isNew ? '注册成功并审核中，请联系当地服务单位' : '此商户（用户）已注册，请联系当地服务单位')
}

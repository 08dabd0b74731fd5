import { PASSWORD_CHANGED, passes, passwordRules } from '@/account/forms/formRules'
import { loginUserModel } from '@/account/login/loginForm'
import { signIn } from '@/account/login/signIn'
import { isDone } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { EventReport } from '@/services/operations/EventReport'
import { hideDialog } from '@/ui/dialogs'
import { useOpening } from '@/ui/opening'
import { showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { emptyPasswords, passwordForm } from './passwordForm'

/** Has a merchant replace a weak password before the login goes on. */
export function defaultPasswordUpdate() {
  const merchantUpdatePsd = passwordForm()
  const thisOpening = useOpening('defaultPasswordUpdateModal', () => emptyPasswords(merchantUpdatePsd))
  const hideDefaultPasswordUpdate = () => hideDialog('defaultPasswordUpdateModal')

  const submitUpdatePsd = once(async () => {
    const { oldPassword, NewPassword, AgainPassword } = merchantUpdatePsd
    const { strong, repeated, equal } = passwordRules(NewPassword, AgainPassword)
    if (!passes(strong, [oldPassword, '原密码不能为空'], repeated, equal)) return
    const same = thisOpening()
    showLoading('载入中...')
    const reply = await EventReport.updatePsd({
      ...merchantUpdatePsd,
      isKV: '1',
      userName: loginUserModel.email,
      departID: '100',
    })
    if (!isDone(reply)) return void (same() && showAlert(wordsOf(reply, 'errmsg')))
    await showAlert(PASSWORD_CHANGED, { title: '提示' })
    if (!same()) return
    hideDefaultPasswordUpdate()
    // The login dialog shows this form again when the login ends early.
    loginUserModel.password = NewPassword
    void signIn(loginUserModel)
  })

  return { merchantUpdatePsd, loginUserModel, hideDefaultPasswordUpdate, submitUpdatePsd }
}

import { passwordRules, PASSWORD_CHANGED } from '@/account/forms/passwordRules'
import { loginUserModel } from '@/account/login/loginForm'
import { signIn } from '@/account/login/signIn'
import { ask, isFailure, showFailure } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { hideDialog } from '@/ui/dialogs'
import { passes } from '@/ui/forms/formRules'
import { useOpening } from '@/ui/opening'
import { showNotice } from '@/ui/popups'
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
    const fields = { ...merchantUpdatePsd, isKV: '1', userName: loginUserModel.email, departID: '100' }
    const answer = await ask(EventReport.updatePsd(fields), { loading: '载入中...' })
    // A password that was changed is told even when the dialog was closed meanwhile.
    if (answer.outcome !== 'done') return void (isFailure(answer) && same() && showFailure(answer))
    await showNotice(PASSWORD_CHANGED)
    if (!same()) return
    hideDefaultPasswordUpdate()
    // The login dialog shows this form again when the login ends early.
    loginUserModel.password = NewPassword
    void signIn(loginUserModel)
  })

  return { merchantUpdatePsd, loginUserModel, hideDefaultPasswordUpdate, submitUpdatePsd }
}

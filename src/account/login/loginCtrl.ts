/*
 * Supplies the login dialog with its shared form, its buttons and a check made on the typed
 * account. The form is the module-wide loginUserModel, so what is typed here is also what signIn
 * sends and what other dialogs read. The check looks for merchants who have no password yet and
 * leads them to password recovery instead of a login.
 */
import { Account, openAccountMenu } from '@/account/remembered'
import { edition } from '@/platform/configuration'
import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { is } from '@/session/user'
import { hideDialog, isDialogShown, showDialog } from '@/ui/dialogs'
import { showAlert } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'
import { isAlive, loginUserModel } from './loginForm'
import { signIn } from './signIn'

/** The login dialog, with its links to registration and password recovery. */
export function loginCtrl() {
  function showForgetpsdPage(): void {
    loginUserModel.email = ''
    void showDialog('modalForgetPsd')
  }

  const newest = latest()

  /** A merchant whose account somebody else has opened has no password yet. */
  async function triggerCheckFirstLogin(): Promise<void> {
    const mobile = loginUserModel.email ?? ''
    if (!/^1[0-9]{10}$/.test(mobile)) return
    const wanted = newest()
    // Only code 143 counts as done here, so any other reply ends the check without a message.
    const answer = await ask(EventReport.checkFirstLogin({ mobile }), { wanted, done: ({ code }) => is(code, '143') })
    // The reply concerns the number that was sent. If another one has been typed since, or the
    // dialog is closed, the notice would be out of place.
    if (answer.outcome !== 'done' || loginUserModel.email !== mobile || !isDialogShown('loginmodal')) return
    await showAlert('当前手机号为商户首次登录,请设置商户账号密码')
    showForgetpsdPage()
  }

  return {
    appName: edition.appNameChinese,
    loginUserModel,
    isAlive,
    Account,
    triggerCheckFirstLogin,
    signIn: () => signIn(loginUserModel),
    hideUserLogin: () => hideDialog('loginmodal'),
    register: () => showDialog('RegisterModal'),
    showForgetpsdPage,
    openAccountMenu: once(openAccountMenu),
  }
}

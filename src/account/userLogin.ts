import { hideDialog, showDialog } from '@/ui/dialogs'
import { newLoginForm } from './login/loginForm'

/** Opens the login dialog with an empty form. */
export function userLogin(): void {
  hideDialog('RegisterModal')
  newLoginForm()
  void showDialog('loginmodal')
}

import { hideDialog, showDialog } from '@/ui/dialogs'
import type { LoginForm } from './login'

/** Opens the login dialog with an empty form. */
export function userLogin(): void {
  hideDialog('RegisterModal')
  void openEmpty().catch(() => {})
}

/** The login brings a lot along that the first picture doesn't need. */
async function openEmpty(): Promise<void> {
  const { loginUserModel } = await import('./login')
  for (const field of Object.keys(loginUserModel) as (keyof LoginForm)[]) delete loginUserModel[field]
  await showDialog('loginmodal')
}

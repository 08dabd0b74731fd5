import { backend, openDialog, settled, startApp } from '../world'

/** Starts the app with a dialog open, as the login opens it for this account. */
export async function openOn(name: string, email = '', password = ''): Promise<void> {
  await startApp()
  const { loginUserModel, QdLoginUser } = await import('@/account/login/loginForm')
  Object.assign(loginUserModel, { email, password, deviceNo: localStorage.uuid })
  QdLoginUser.value = { ...loginUserModel }
  await openDialog(name as 'loginmodal')
}

export async function close(name: string): Promise<void> {
  const { hideDialog } = await import('@/ui/dialogs')
  hideDialog(name as 'loginmodal')
  await settled()
}

export async function openDialogs(): Promise<string[]> {
  const { dialogs } = await import('@/ui/dialogs')
  return dialogs.filter(({ open }) => open).map((dialog) => dialog.name)
}

/** The code of the last SMS. */
export const lastCode = () => backend.notes[backend.notes.length - 1]!.match(/验证码 (\d+)/)![1]!

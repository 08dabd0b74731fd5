import { backend, settled, startApp, tap } from '../world'
import { type } from './loginDialog'

/** Starts the app with a dialog open, as the login opens it for this account. */
export async function openOn(name: string, email = '', password = ''): Promise<void> {
  await startApp()
  const { loginUserModel, QdLoginUser } = await import('@/account/login/loginForm')
  Object.assign(loginUserModel, { email, password, deviceNo: localStorage.uuid })
  QdLoginUser.value = { ...loginUserModel }
  await open(name)
}

export async function open(name: string): Promise<void> {
  const { showDialog } = await import('@/ui/dialogs')
  await showDialog(name as 'loginmodal')
  await settled()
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

export async function fillIn(fields: Record<string, string>): Promise<void> {
  for (const [placeholder, text] of Object.entries(fields)) await type(placeholder, text)
}

/** Taps, and gives what the app says to it. */
export async function told(button: string): Promise<string> {
  await tap(button)
  const { popups } = await import('@/ui/popups')
  const said = popups.filter((popup) => popup.open).map(({ title, message }) => `${title}: ${message}`)
  for (const _ of said) await tap('确定')
  return said.join(' / ')
}

/** The code of the last SMS. */
export const lastCode = () => backend.notes[backend.notes.length - 1]!.match(/验证码 (\d+)/)![1]!

export const lastTo = (path: string) => backend.sentTo(path).pop()?.fields

import { fillIn, openDialog, startApp, tap } from '../world'

/** Starts the app with the login dialog open. */
export async function openLogin(): Promise<void> {
  await startApp()
  await showLogin()
}

export const showLogin = () => openDialog('loginmodal')

export async function logIn(account: string, password = 'demo2026'): Promise<void> {
  await fillIn({ 请输入账号: account, 请输入密码: password })
  await tap('登录')
}

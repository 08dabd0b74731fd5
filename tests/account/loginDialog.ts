import { settled, startApp, tap } from '../world'

/** Starts the app with the login dialog open. */
export async function openLogin(): Promise<void> {
  await startApp()
  const { showDialog } = await import('@/ui/dialogs')
  await showDialog('loginmodal')
  await settled()
}

/** Types into the field with this placeholder, the topmost when there are several. */
export async function type(placeholder: string, text: string): Promise<void> {
  const fields = [...document.querySelectorAll<HTMLInputElement>(`input[placeholder="${placeholder}"]`)]
  const input = fields.filter((field) => !field.closest('[style*="display: none"]')).pop()!
  input.value = text
  input.dispatchEvent(new Event('input'))
  input.dispatchEvent(new Event('blur'))
  await settled()
}

export async function logIn(account: string, password = 'demo2026'): Promise<void> {
  await type('请输入账号', account)
  await type('请输入密码', password)
  await tap('登录')
}

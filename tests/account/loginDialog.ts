import { settled, startApp, tap } from '../world'

/** Starts the app with the login dialog open. */
export async function openLogin(): Promise<void> {
  await startApp()
  await showLogin()
}

export async function showLogin(): Promise<void> {
  const { showDialog } = await import('@/ui/dialogs')
  await showDialog('loginmodal')
  await settled()
}

/** The field with this placeholder, the topmost when there are several. */
function field(placeholder: string): HTMLInputElement {
  const fields = [...document.querySelectorAll<HTMLInputElement>(`input[placeholder="${placeholder}"]`)]
  return fields.filter((input) => !input.closest('[style*="display: none"]')).pop()!
}

export const typed = (placeholder: string) => field(placeholder).value

export async function type(placeholder: string, text: string): Promise<void> {
  const input = field(placeholder)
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

import { expect, vi } from 'vitest'
import { createBackend, type Backend } from '../simulator/backend/backend.ts'
import { createPhone, type Phone } from '../simulator/phone/phone.ts'

/** The simulated world of the running test: each test begins with a new one. */
export let backend: Backend
export let phone: Phone

export function newWorld(options: Parameters<typeof createPhone>[0] = {}): void {
  backend = createBackend()
  usePhone(options)
}

/** Another phone for the test that is running. */
export function usePhone(options: Parameters<typeof createPhone>[0]): void {
  phone = createPhone(options)
  phone.install(globalThis)
}

const readData = globalThis.fetch
globalThis.fetch = (input, init) =>
  String(input).startsWith('data:') ? readData(input) : backend.handle(new Request(input, init))

/** An answer that never arrives, for a table of answers; one address alone is lost with `backend.fail`. */
export const lost = () => {
  throw new TypeError('Failed to fetch')
}

/** Leaves the store as a login of this account does. */
export function signedInAs(login: string, more: Record<string, unknown> = {}): void {
  const { platform, record } = backend.shop.accounts.find((account) => account.phone === login)!
  const stored =
    platform === 'own'
      ? { ...record, isKV: '1', platform: '1', ...more }
      : { ...record, merchantId: record.qdMerchantId, xml: record.xml.body.output, isKV: '0', ...more }
  localStorage.setItem('USER_MODEL_BD', JSON.stringify(stored))
  const roles = platform === 'own' ? record.employee_roles : record.xml.body.output.list.group
  if (String(record.departID) === '101')
    localStorage.setItem('jurStr', roles.map((role: { appcode: string }) => `${role.appcode} `).join(''))
}

/** Waits until everything that needs no time has happened. */
export async function settled(): Promise<void> {
  for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setImmediate(resolve))
}

/** What the running app listens to, so that it falls silent when the next one starts. */
const listening: Parameters<typeof window.addEventListener>[] = []
const listen = window.addEventListener
window.addEventListener = (...listener: Parameters<typeof listen>) => {
  listening.push(listener)
  listen.apply(window, listener)
}

/**
 * Starts the whole app anew, as a phone does. Its modules are new as well: import what a test looks at afterwards,
 * with `await import('@/…')`.
 */
export async function startApp(options?: Parameters<typeof createPhone>[0]): Promise<void> {
  if (options) usePhone(options)
  vi.resetModules()
  for (const listener of listening.splice(0)) window.removeEventListener(...listener)
  document.body.innerHTML = '<div id="app"></div>'
  history.replaceState(null, '', '#')
  await import('@/main')
  await Promise.all([
    import('@/shell/start'),
    import('@/shell/NotBuilt.vue'),
    import('@/ui/popups/PopupHost.vue'),
    import('@/ui/DialogHost.vue'),
  ])
  const { top } = await import('@/ui/navigation')
  await vi.waitFor(() => expect(top.value).toBeDefined(), { timeout: 20_000, interval: 5 })
  await settled()
}

/** What the user sees, without what is hidden. */
export function seen(within: Element = document.body): string {
  const parts = [...within.childNodes].map((node) =>
    node instanceof HTMLElement ? (node.style.display === 'none' ? '' : seen(node)) : (node.textContent ?? ''),
  )
  return parts.join(' ').replace(/\s+/g, ' ').trim()
}

/** Waits until the user sees this: what is opened for the first time is loaded first. */
export const appears = (text: string) => vi.waitFor(() => expect(seen()).toContain(text), 20_000)

/** Taps the button or link with this text, the topmost when there are several. */
export async function tap(text: string): Promise<void> {
  const places = [...document.querySelectorAll<HTMLElement>('button, a, [role=button], [role=tab], .van-cell')]
  const isShown = (element: Element) => seen(element) && !element.closest('[style*="display: none"]')
  const place = places.filter((element) => element.textContent?.trim() === text && isShown(element)).pop()
  if (!place) throw new Error(`There is no "${text}" to tap in: ${seen()}`)
  place.click()
  await settled()
}

import { expect, vi } from 'vitest'
import type { DialogName, DialogProps } from '@/ui/dialogs'
import type { ScreenName, ScreenParams } from '@/ui/navigation'
import { createBackend, type Backend } from '../simulator/backend/backend.ts'
import { merchantAccount, platformCodeOf } from '../simulator/backend/merchantData.ts'
import { merchantOf } from '../simulator/backend/taxDevice/device.ts'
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

/** The back end does what it is asked, and its answer is lost on the way back. */
export function loseAnswerOf(path: string): void {
  backend.answer(path, async (fields: object, { url }: Request) => {
    backend.restore()
    const headers = { 'Content-Type': 'application/json' }
    await backend.handle(new Request(url, { method: 'POST', headers, body: JSON.stringify(fields) }))
    throw new TypeError('Failed to fetch')
  })
}

const accountOf = (login: string) => backend.shop.accounts.find((account) => account.phone === login)!

/** Stores the device that this account's merchant has chosen, as a login does. */
export function deviceChosen(login: string, changes: Record<string, unknown> = {}): void {
  const { jsbh, ...device } = JSON.parse(backend.shop.settings[merchantOf(accountOf(login))]!.vovudoru_invoice_device!)
  localStorage.setItem(
    'invoice_device_config',
    JSON.stringify({ hasConfig: true, device: jsbh, ...device, ...changes }),
  )
}

/** Leaves the store as a login of this account does. */
export function signedInAs(login: string, more: Record<string, unknown> = {}): void {
  const { platform, record } = accountOf(login)
  const merchant = merchantAccount(backend.shop.accounts, merchantOf(accountOf(login)))!
  const user =
    platform === 'own'
      ? { ...record, isKV: '1', platform: platformCodeOf(merchant), ...more }
      : { ...record, merchantId: record.qdMerchantId, xml: record.xml.body.output, isKV: '0', ...more }
  localStorage.setItem('USER_MODEL_BD', JSON.stringify(user))
  const roles = platform === 'own' ? record.employee_roles : record.xml.body.output.list.group
  if (String(record.departID) === '101')
    localStorage.setItem('jurStr', roles.map((role: { appcode: string }) => `${role.appcode} `).join(''))
}

/** Waits until everything that needs no time has happened, code that is imported on the way included. */
export async function settled(): Promise<void> {
  for (let round = 0; round < 3; round++) {
    await turns(5)
    await vi.dynamicImportSettled()
  }
  await turns(10)
}

/** Moves the fake timers on, and waits for what follows. */
export async function pass(ms: number): Promise<void> {
  await vi.advanceTimersByTimeAsync(ms)
  await settled()
}

/** Retries the check until it holds. The timeout starts once the code that is on its way has been imported. */
async function eventually(check: () => void): Promise<void> {
  await vi.dynamicImportSettled()
  await vi.waitFor(check, { timeout: 20_000, interval: 5 })
}

async function turns(count: number): Promise<void> {
  for (let turn = 0; turn < count; turn++) await new Promise((resolve) => setImmediate(resolve))
}

// The listeners and timers of the running app, for `stopApp`.
const listening: Parameters<typeof window.addEventListener>[] = []
const listen = window.addEventListener
window.addEventListener = (...listener: Parameters<typeof listen>) => {
  listening.push(listener)
  listen.apply(window, listener)
}
const timers = new Set<NodeJS.Timeout>()
for (const name of ['setTimeout', 'setInterval'] as const) {
  const start = globalThis[name]
  globalThis[name] = ((...given: Parameters<typeof setTimeout>) => {
    const timer = start(...given)
    timers.add(timer)
    return timer
  }) as typeof setTimeout
}

let isRunning = false

/** Ends the app, so that no import, timer or listener of it acts in the next test or after a restart. */
export async function stopApp(): Promise<void> {
  if (isRunning) {
    await settled()
    phone.killApp()
  }
  isRunning = false
  timers.forEach(clearTimeout)
  timers.clear()
  for (const listener of listening.splice(0)) window.removeEventListener(...listener)
}

/**
 * Starts the whole app anew, as a phone does. Its modules are new as well: import what a test looks at afterwards,
 * with `await import('@/…')`.
 */
export async function startApp(options?: Parameters<typeof createPhone>[0]): Promise<void> {
  await stopApp()
  isRunning = true
  if (options) usePhone(options)
  vi.resetModules()
  document.body.innerHTML = '<div id="app"></div>'
  history.replaceState(null, '', '#')
  await import('@/main')
  await Promise.all([import('@/shell/start'), import('@/ui/popups/PopupHost.vue'), import('@/ui/DialogHost.vue')])
  const { top } = await import('@/ui/navigation')
  await eventually(() => expect(top.value).toBeDefined())
  await settled()
}

/** What the user sees, without what is hidden. */
export function seen(within: Element = document.body): string {
  const parts = [...within.childNodes].map((node) =>
    node instanceof HTMLElement
      ? node.style.display === 'none'
        ? ''
        : seen(node)
      : node.nodeType === Node.COMMENT_NODE
        ? ''
        : (node.textContent ?? ''),
  )
  return parts.join(' ').replace(/\s+/g, ' ').trim()
}

/** Waits until the user sees this: what is opened for the first time is loaded first. */
export const appears = (text: string) => vi.waitFor(() => expect(seen()).toContain(text), 20_000)

const isShown = (element: Element) => !element.closest('[style*="display: none"]')

/** The elements that aren't hidden. */
export const visible = <E extends HTMLElement>(selector: string) =>
  [...document.querySelectorAll<E>(selector)].filter(isShown)

/** What each of them says. */
export const shownIn = (selector: string) => visible(selector).map((element) => seen(element))

/** Taps the button or link with this text or `aria-label`, the topmost when there are several. */
export async function tap(text: string): Promise<void> {
  const places = [
    ...document.querySelectorAll<HTMLElement>('button, a, [role=button], [role=tab], [role=switch], .van-cell'),
  ]
  const isCalled = (element: Element) =>
    element.getAttribute('aria-label') === text || (element.textContent?.trim() === text && seen(element))
  const place = places.filter((element) => isCalled(element) && isShown(element)).pop()
  if (!place) throw new Error(`There is no "${text}" to tap in: ${seen()}`)
  place.click()
  await settled()
}

/** Taps the first row or button that holds this text among others. */
export async function tapRow(text: string): Promise<void> {
  const row = visible('[role=button], button, .van-cell, .message.opens').find((element) =>
    seen(element).includes(text),
  )
  if (!row) throw new Error(`There is no row with "${text}" in: ${seen()}`)
  row.click()
  await settled()
}

/** Taps a button of one card or row. */
export async function tapIn(card: Element | null, text: string): Promise<void> {
  ;[...card!.querySelectorAll('button')].find((button) => seen(button) === text)!.click()
  await settled()
}

/** Opens a screen of the running app and waits until it is entered, not until its slide has ended. */
export async function openScreen<Name extends ScreenName>(
  name: Name,
  params?: Partial<ScreenParams<Name>>,
): Promise<void> {
  const { go } = await import('@/ui/navigation')
  void (go as (name: string, params?: object) => Promise<void>)(name, params)
  await arrivesAt(name)
}

/** Waits until this screen is the open one. */
export async function arrivesAt(name: ScreenName): Promise<void> {
  const { screens } = await import('@/ui/navigation')
  await eventually(() => expect(screens.current?.name).toBe(name))
  await settled()
}

/** Goes back, and waits until this screen is the open one. */
export async function goBackTo(name: ScreenName): Promise<void> {
  void (await import('@/ui/navigation')).back()
  await arrivesAt(name)
}

export const currentScreen = async () => (await import('@/ui/navigation')).screens.current!
export const screenName = async () => (await import('@/ui/navigation')).screens.current?.name

export async function signOut(): Promise<void> {
  ;(await import('@/account/logout')).logoutUser()
  await settled()
}

export async function openDialog<Name extends DialogName>(name: Name, ...props: DialogProps<Name>): Promise<void> {
  const { showDialog } = await import('@/ui/dialogs')
  await showDialog(name, ...props)
  await settled()
}

/** The field with this placeholder or label, the topmost when there are several. */
function field(name: string): HTMLInputElement {
  const labelOf = (input: Element) => input.closest('.van-field')?.querySelector('.van-field__label')?.textContent
  const found = visible<HTMLInputElement>('input, textarea').filter((it) =>
    [it.placeholder, labelOf(it)].includes(name),
  )
  if (!found.length) throw new Error(`There is no field "${name}" in: ${seen()}`)
  return found.pop()!
}

/** What stands in a field. */
export const typed = (name: string) => field(name).value

/** Types into fields, by placeholder or label, and leaves each of them. */
export async function fillIn(fields: Record<string, string>): Promise<void> {
  for (const [name, text] of Object.entries(fields)) {
    const input = field(name)
    input.value = text
    input.dispatchEvent(new Event('input'))
    input.dispatchEvent(new Event('blur'))
    await settled()
  }
}

async function openPicker(name: string): Promise<{ picker: Element; options: HTMLElement[] }> {
  field(name).click()
  await settled()
  const picker = visible('[role=dialog]').findLast((it) => it.getAttribute('aria-label') === name)
  if (!picker) throw new Error(`"${name}" opens no list in: ${seen()}`)
  return { picker, options: [...picker.querySelectorAll<HTMLElement>('[role=option]')] }
}

/** What a `PickerField` offers. */
export async function choices(name: string): Promise<string[]> {
  const { picker, options } = await openPicker(name)
  const texts = options.map((option) => seen(option))
  picker.querySelector('button')!.click()
  await settled()
  return texts
}

/** Chooses an option of a `PickerField`. */
export async function pick(name: string, text: string): Promise<void> {
  const { picker, options } = await openPicker(name)
  const option = options.find((it) => seen(it) === text)
  if (!option) throw new Error(`There is no "${text}" to choose in: ${seen(picker)}`)
  option.click()
  await settled()
}

/** Types into a search box and presses the keyboard's enter key. */
export async function searchFor(name: string, text: string): Promise<void> {
  await fillIn({ [name]: text })
  field(name).dispatchEvent(Object.assign(new Event('keypress', { bubbles: true }), { keyCode: 13 }))
  await settled()
}

/** Taps the ✕ of a search box. */
export async function clearSearch(name: string): Promise<void> {
  field(name).parentElement!.querySelector('.van-field__clear')!.dispatchEvent(new Event('touchstart'))
  await settled()
}

/** Pulls the list or page of the open screen down. */
export async function pullDown(): Promise<void> {
  const refresher = visible<HTMLElement & { __vueParentComponent: any }>('.van-pull-refresh').pop()!
  refresher.__vueParentComponent.emit('refresh')
  await settled()
}

/** Taps, if a button is named, and gives the open alerts as "title: message", after closing them. */
export async function told(button?: string): Promise<string> {
  await (button ? tap(button) : settled())
  const { popups } = await import('@/ui/popups')
  const said = popups.filter(({ open, kind }) => open && (kind === 'alert' || kind === 'confirm'))
  for (const popup of said.toReversed()) await tap(popup.ok)
  return said.map(({ title, message }) => `${title}: ${message}`).join(' / ')
}

/** The fields of the last request to an address. */
export const lastTo = (path: string) => backend.sentTo(path).pop()?.fields

/** The entries of the cloud log so far. */
export const logged = (): Record<string, string>[] =>
  backend.sentTo('/logstores/korvel/track').map(({ fields }) => fields.__logs__[0])

/** The JSON under a key of the phone's store, or null. */
export const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')

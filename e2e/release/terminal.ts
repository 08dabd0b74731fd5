import { readFileSync } from 'node:fs'
import { setTimeout as sleep } from 'node:timers/promises'
import { test as base, expect } from '@playwright/test'
import { launch } from './browser.ts'
import { BUILDS, type Edition } from './builds.ts'
import { serve } from './server.ts'

/** Longer than a slide, a double tap, and the wait of the issue button. */
const PAUSE_MS = 900
const PATIENCE = { timeout: 20_000, intervals: [100] }

// The simulated phone may use what the app may not: it gets an `Object` of its own.
const phoneScript = () => `if (location.host) (function () {
  var Object = window.Object.assign(window.Object.create(window.Object), {
    fromEntries: (all) => [...all].reduce((to, [name, value]) => ((to[name] = value), to), {}),
  });
  ${readFileSync(`${BUILDS}/phone/phone.js`, 'utf8')}
})()`

// These run in the page, so they use nothing newer than Chromium 64. An open web view is all that they see.

/** The middle of the topmost element that shows this text, label or placeholder. */
function locate(text: string) {
  const webView = document.querySelector<HTMLIFrameElement>('[data-web-view]')
  const page = webView?.contentDocument ?? document
  for (const element of [...page.querySelectorAll<HTMLInputElement>('body *')].reverse()) {
    const own = [...element.childNodes].map((node) => (node.nodeType === Node.TEXT_NODE ? node.nodeValue : '')).join('')
    if (![own.trim(), element.placeholder, element.getAttribute('aria-label')].includes(text)) continue
    ;(element as unknown as { scrollIntoViewIfNeeded(): void }).scrollIntoViewIfNeeded()
    const { left, top, width, height } = element.getBoundingClientRect()
    const [x, y] = [left + width / 2, top + height / 2]
    const hit = width && page.elementFromPoint(x, y)
    if (hit && (element.contains(hit) || hit.contains(element))) return { x, y: y + (webView?.offsetTop ?? 0) }
  }
  return undefined
}

const shownText = () =>
  (document.querySelector<HTMLIFrameElement>('[data-web-view]')?.contentDocument ?? document).body.innerText

const isAtRest = () =>
  !!(document.body.innerText.trim() || document.images.length) &&
  !document.querySelector('.overlay, [class*=-enter-active]')

async function openTerminal(edition: Edition) {
  const server = await serve(edition)
  const { send, errors, close } = await launch(process.env.TERMINAL_BROWSER ?? process.env.CHROMIUM!)
  /** Runs a script in every page, before the page's own. */
  const addScript = (source: string) => send('Page.addScriptToEvaluateOnNewDocument', { source })
  await send('Emulation.setDeviceMetricsOverride', { width: 360, height: 640, deviceScaleFactor: 1, mobile: true })
  await send('Emulation.setTouchEmulationEnabled', { enabled: true })
  await addScript(phoneScript())

  async function inPage<A extends unknown[], T>(code: (...args: A) => T, ...args: A): Promise<T> {
    const expression = `(${code})(...${JSON.stringify(args)})`
    return (await send('Runtime.evaluate', { expression, returnByValue: true })).result?.value
  }

  const shows = (text: string) => expect.poll(() => inPage(shownText), PATIENCE).toContain(text)
  const rests = () => expect.poll(() => inPage(isAtRest), PATIENCE).toBe(true)

  async function tap(...texts: string[]): Promise<void> {
    for (const text of texts) {
      let point: ReturnType<typeof locate>
      const find = () => expect.poll(async () => (point = await inPage(locate, text)), { ...PATIENCE, message: text })
      await find().toBeDefined()
      await sleep(PAUSE_MS)
      await find().toBeDefined()
      await send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] })
      await send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    }
  }

  async function type(field: string, text: string): Promise<void> {
    await tap(field)
    await expect.poll(() => inPage(() => document.activeElement!.matches('input, textarea')), PATIENCE).toBe(true)
    for (const letter of text) await send('Input.dispatchKeyEvent', { type: 'char', text: letter })
  }

  /** Loads a page of the build anew. */
  async function load(path: string): Promise<void> {
    await send('Page.navigate', { url: 'about:blank' })
    await expect.poll(() => inPage(() => location.host), PATIENCE).toBe('')
    await send('Page.navigate', { url: `${server.origin}/${path}` })
    await rests()
  }

  /** Opens a screen of the running app by its address. */
  async function open(address: string): Promise<void> {
    await inPage((hash) => void (location.hash = hash), address)
    await sleep(400)
    await rests()
  }

  async function signIn(account: string): Promise<void> {
    await load('index.html#/tab/management')
    await tap('点击登录')
    await type('请输入账号', account)
    await type('请输入密码', 'demo2026')
    await tap('登录')
    await shows('登录成功')
    await rests()
  }

  const stop = () => close().finally(server.close)
  return { backend: server.backend, errors, addScript, inPage, shows, tap, type, load, open, signIn, stop }
}

/** A test with a terminal: a release build on the simulated phone and back end. Any exception in the page fails it. */
export const test = base.extend<{ edition: Edition; terminal: Awaited<ReturnType<typeof openTerminal>> }>({
  edition: ['main', { option: true }],
  async terminal({ edition }, use) {
    const terminal = await openTerminal(edition)
    await use(terminal)
    await terminal.stop()
    expect(terminal.errors).toEqual([])
  },
})

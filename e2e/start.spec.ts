/*
 * Checks what surrounds the single features: the simulator's page with phone and panel, kept
 * screens, the room left for the phone's navigation bar, and the release build. The first three
 * tests use the development server, the last one the address in `release` and the built files on
 * disk. The simulated phone is steered from outside, through its panel, its plugins or the
 * browser's own protocol.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from '@playwright/test'
import { press } from './press'
import { BUILDS } from './release/builds.ts'
import { signIn } from './signIn'

const release = `http://localhost:${process.env.RELEASE_PORT ?? '5199'}/`

test('the phone stands on the page with its panel, and the back key reaches the app', async ({ page }) => {
  await page.setViewportSize({ width: 1000, height: 820 })
  // The root holds the panel and the phone in a frame. The other tests go to the base address with
  // an empty path and get the app itself, without a frame.
  await page.goto('/')
  const phone = page.frameLocator('iframe')
  await expect(phone.getByRole('tab')).toHaveText(['首页', '报表', '我的'])
  await expect(page.getByText('AppVersion.getUUID')).toBeHidden()
  await press(page.getByText('应用对原生部分的请求'))
  await expect(page.getByText('AppVersion.getUUID')).toBeVisible()
  await press(page.getByRole('button', { name: '返回键' }))
  await expect(phone.getByText('再按一次退出')).toBeVisible()

  // Calls a plugin the way the app does, from inside the phone's frame. `evaluate` passes the
  // element first, which isn't needed here.
  const act = (plugin: string, method: string, options: object) =>
    phone
      .locator('body')
      .evaluate((_, call) => (window as any).Capacitor.nativePromise(...call), [plugin, method, options])
  // No code has been put before the lens yet, so this scan must bring up the hint in the panel.
  // Filling in a code afterwards clears it.
  await act('BarcodeScanner', 'scan', {})
  await expect(page.getByText('上次扫码时镜头前没有码')).toBeInViewport()
  await page.getByRole('combobox', { name: '镜头前的码' }).fill('1')
  await expect(page.getByText('上次扫码时镜头前没有码')).toBeHidden()
  await act('AppVersion', 'openBrowserWithUrl', { arguments: ['https://a.example/help', ''] })
  await expect(page.getByText('https://a.example/help').first()).toBeInViewport()
})

test('a kept screen keeps its scroll position, a reload keeps the screen', async ({ page }) => {
  await page.goto('')
  const open = (name: string) =>
    page.evaluate((to) => import('/src/ui/navigation/index.ts' as string).then(({ go }) => go(to)), name)
  await open('settingMng')
  // Looked up anew at each use: it means the topmost screen of that moment. After the next screen
  // opens, it is that one's body until the screen has closed.
  const body = page.locator('.screen-body').last()
  await body.evaluate((element) => {
    // Without tall content the browser would cut `scrollTop` back to what can be scrolled, and 500
    // would not hold.
    element.appendChild(document.createElement('div')).style.height = '3000px'
    element.scrollTop = 500
  })
  await open('updatePassWord')
  await press(page.locator('.van-nav-bar__arrow').last())
  // The closed screen may still be sliding away.
  await expect.poll(() => body.evaluate((element) => element.scrollTop)).toBe(500)
  await page.reload()
  await expect(page).toHaveURL(/#\/settingMng$/)
})

test("the phone's navigation bar covers the end of no screen or sheet, and takes its height once", async ({ page }) => {
  const phone = await page.context().newCDPSession(page)
  // Plays a navigation bar 48 pixels high. It is set before the app loads, so the app starts with
  // it.
  await phone.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 48 } })
  await signIn(page)
  /** What is left below an element, once everything around it is scrolled to its end. */
  const below = (selector: string) => () =>
    page
      .locator(`${selector}:visible`)
      .last()
      .evaluate((element) => {
        // Scrolls each ancestor as far as it goes; the browser limits `scrollTop` to the possible
        // maximum. What then remains below the element can't be scrolled away.
        for (let it = element.parentElement; it; it = it.parentElement) it.scrollTop = it.scrollHeight
        return innerHeight - element.getBoundingClientRect().bottom
      })
  // The third value is the gap expected between the element and the bar, in pixels.
  for (const [address, last, margin] of [
    ['/transListView', '.paged-list .block', 0],
    ['/naviInvoice', '.van-cell-group', 12],
    ['/EmployeeMng', '.screen-footer button', 8],
    ['/tab/dash', '.van-tabbar-item', 0],
  ] as const) {
    await page.evaluate((hash) => (location.hash = hash), address)
    // The exact value catches both mistakes. For the footer button 48 + 8 = 56 is right, 8 would
    // mean that the bar covers it, and 104 that its height was added twice.
    await expect.poll(below(last), address).toBe(48 + margin)
  }
  await press(page.getByText('收银', { exact: true }))
  await expect.poll(below('.keypad')).toBe(48)

  // The back key leaves the keypad before the address changes to the list.
  await page.evaluate(() => {
    ;(window as any).simulatedPhone.pressBack()
    location.hash = '/transListView'
  })
  await press(page.getByRole('button', { name: '选择时间' }))
  await press(page.getByText('请选择开始时间'))
  await expect.poll(below('.van-picker')).toBe(48)
  await page.evaluate(() => {
    // The picture is an empty data address, so the promotion needs nothing from the network.
    const extras = { type: 'SystemMessages', promoteTitle: '活动', pictureUrl: 'data:,' }
    ;(window as any).simulatedPhone.emit('JPush', 'messageReceived', { title: '', content: '', extras })
  })
  await expect.poll(below('.promotion button')).toBe(48 + 16)
})

test('the release build starts without a back end and holds no simulator', async ({ page }) => {
  const errors: Error[] = []
  // Attached before the page loads, so that errors during the start are caught too.
  page.on('pageerror', (error) => errors.push(error))
  await page.goto(release)
  await expect(page.getByRole('tab')).toHaveText(['首页', '报表', '我的'])
  await press(page.getByRole('tab', { name: '我的' }))
  expect(errors).toEqual([])
  // Latin-1 gives every byte a character, so any built file can be read as text, and plain ASCII
  // words stay searchable in it.
  const code = readdirSync(`${BUILDS}/main/assets`).map((file) =>
    readFileSync(`${BUILDS}/main/assets/${file}`, 'latin1'),
  )
  expect(code.filter((text) => /demo2026|simulat/i.test(text))).toEqual([])
})

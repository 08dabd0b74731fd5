/*
 * Checks the home page's layout at several screen sizes and its reload by pulling down. The size
 * tests measure whether the figures are fully in view, one of them with an enlarged reply from the
 * server; the last sends a real touch gesture and waits for the request it should cause. The
 * viewport is set before signing in, so the page is first laid out at the size under test.
 */
import { expect, test, type Page } from '@playwright/test'
import { expectAccessible } from './accessible'
import { signIn } from './signIn'

// A request may still be in a route's handler when the page closes.
test.afterEach(({ page }) => page.unrouteAll({ behavior: 'ignoreErrors' }))

const takings = (page: Page) => page.locator('.panel:not(.old) dd').first()

test('however many entries there are, the figures stay in sight', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await page.route('**/api/mall/entry/list', async (route) => {
    const reply = await (await route.fetch()).json()
    // Triples the real entries and numbers them afresh, so that no two share an id: 5 rows would
    // become 15 with ids 0 to 14.
    const rows = [...reply.rows, ...reply.rows, ...reply.rows].map((row, entryId) => ({ ...row, entryId }))
    await route.fulfill({ json: { ...reply, rows } })
  })
  await signIn(page)
  await expect(page.getByText('更多', { exact: true })).toHaveCount(3)
  await expect(takings(page)).toBeInViewport({ ratio: 1 })
})

test('on a terminal all figures stand in view, since the banner is lower', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 480 })
  await signIn(page)
  await expect(page.locator('.panel:not(.old) dd').last()).toBeInViewport({ ratio: 1 })
  await expectAccessible(page, 'home on a terminal')
  // Only 20 pixels more in height must already give the banner 132 pixels.
  await page.setViewportSize({ width: 320, height: 500 })
  await expect(page.locator('.banners')).toHaveCSS('height', '132px')
})

test('pulling the home page down reloads the figures, and lets go at once', async ({ page }) => {
  await signIn(page)
  const touch = await page.context().newCDPSession(page)
  const { x, y } = (await page.getByText('经营数据').boundingBox())!
  const at = (down: number) => [{ x, y: y + down }]
  // What follows a login covers the page for a while.
  await expect(async () => {
    // Listening starts before the gesture, so a quick request is not missed. If none comes within
    // a second, toPass repeats the whole pull.
    const asked = page.waitForRequest(/statistic\/panel/, { timeout: 1000 })
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
    for (const down of [20, 60, 120, 180])
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(down) })
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await asked
  }).toPass()
  await expect(page.locator('.van-pull-refresh__head')).toBeEmpty()
  await expect(takings(page)).toBeVisible()
})

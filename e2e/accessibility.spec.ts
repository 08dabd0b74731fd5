/*
 * Drives a signed-in page through the app's screens and hands each to expectAccessible, whose
 * final assertion is soft, so one finding does not end the run. The first block takes the screens
 * that open without a parameter from the app's own state table and shares them out among several
 * tests; the last test walks by hand to sheets, dialogs and screens that need parameters or
 * clicks. Both import the app's source modules inside the browser, so the server must serve the
 * /src paths as modules. Screens follow one another on one page, so a popup left open would be
 * part of the next check.
 */
import { expect, test, type Page } from '@playwright/test'
import { expectAccessible } from './accessible'
import { press } from './press'
import { signIn } from './signIn'

const GROUPS = 4

/** The addresses without a parameter, by the screen's name. */
const plainScreens = (page: Page) =>
  page.evaluate(async (path) => {
    // The function runs in the browser and sees none of this file's variables, so the path has to
    // come in as an argument.
    const { states } = await import(path)
    // An address with a colon has a parameter to fill in; its empty array vanishes in flatMap,
    // while the others yield their name.
    return Object.entries<{ url: string }>(states).flatMap(([name, { url }]) => (url.includes(':') ? [] : [name]))
  }, '/src/shell/states.ts')

const call = (page: Page, path: string, name: string, ...args: unknown[]) =>
  page.evaluate(async ([path, name, args]) => (await import(path))[name](...args), [path, name, args] as const)

const closePopups = (page: Page) =>
  page.evaluate(async (path) => {
    // Settles the popups through their own answer method, so that no button has to be found on the
    // page.
    for (const popup of (await import(path)).popups) popup.answer(undefined)
  }, '/src/ui/popups/index.ts')

for (let group = 0; group < GROUPS; group++)
  test(`axe-core finds nothing serious on the screens (${group + 1} of ${GROUPS})`, async ({ page }) => {
    test.slow()
    const above = page.locator('.van-field__label--top')
    const beside = page.locator('.van-field__label:not(.van-field__label--top)')
    // The two filters add up: a card matches only if it holds both kinds of label, so a count of
    // zero means that no visible card mixes them.
    const mixedCards = page.locator('.van-cell-group:visible').filter({ has: above }).filter({ has: beside })
    await signIn(page, '13800000021')
    // Deals the screens out in turn: with four groups, positions 0, 4 and 8 go to the first test,
    // and 1, 5 and 9 to the second.
    for (const name of (await plainScreens(page)).filter((_, at) => at % GROUPS === group)) {
      await call(page, '/src/ui/navigation/index.ts', 'go', name)
      await expectAccessible(page, name)
      await expect
        .soft(mixedCards, `${name}: a card's labels stand all above or all beside their fields`)
        .toHaveCount(0)
      await closePopups(page)
    }
  })

test('nor on the invoice form, the details, the sheets and the dialogs', async ({ page }) => {
  test.slow()
  const go = (name: string, params = {}) => call(page, '/src/ui/navigation/index.ts', 'go', name, params)
  const button = (name: string) => page.getByRole('button', { name }).last()
  const check = async (name: string) => {
    // An opening that has not begun yet carries no transition class, so expectAccessible alone
    // could look too early.
    await page.waitForTimeout(400)
    await expectAccessible(page, name)
  }
  await signIn(page, '13800000021')

  await go('invoiceJuan', { fplxdm: '026', datestamp: 1 })
  await check('entry')
  await press(button('+新增商品'))
  await check('goods picker')
  await press(page.locator('.goods-rows button').first())
  await press(page.locator('.lines .line').last())
  await check('line editor')
  await press(button('取消'))
  await go('addInvoiceSPBMDetail')
  await check('new goods')
  await press(page.getByLabel('免税类型').first())
  await check('picker')
  await press(button('关闭'))
  await go('invoiceSPBMList', { pid: '0' })
  await check('codes')

  await go('invoiceListView', { queryType: 6 })
  await press(button('筛选'))
  await check('filter')
  await closePopups(page)
  await press(button('选择时间'))
  await check('range')
  await press(button('请选择开始时间'))
  await expect(page.getByRole('dialog', { name: '选择日期' })).toBeVisible()
  await check('day')
  await closePopups(page)
  await call(page, '/src/ui/dialogs.ts', 'hideDialog', 'reportDatePickModal')
  await press(page.locator('.record:visible').first())
  await check('invoice')
  await go('transListView', { queryType: 2 })
  await check('payments')
  // Skips records whose text has an amount such as -12.50 or a square bracket, to open one that
  // offers the refund pressed below.
  await press(
    page
      .locator('.record:visible')
      .filter({ hasNotText: /-\d+\.\d\d|\[/ })
      .first(),
  )
  await check('payment')
  await press(page.getByText('点击退款'))
  await check('refund')
  // A click near the left edge, away from the controls, must leave the refund question open.
  await page.mouse.click(5, 100)
  await expect(page.getByRole('dialog', { name: '请输入退款金额' })).toBeVisible()
  await closePopups(page)

  await go('order-platform', { store: { unionStoreId: 301, name: '总店' } })
  await check('platforms')

  for (const name of ['CashierModal', 'searchModal', 'loginmodal', 'RegisterModal', 'modalForgetPsd', 'serviceModal']) {
    await call(page, '/src/ui/dialogs.ts', 'showDialog', name)
    await check(name)
    await call(page, '/src/ui/dialogs.ts', 'hideDialog', name)
  }
  // The route stays for the rest of the page's life, so the failing list has to come last.
  await page.route('**/api/**', (route) => route.abort())
  await go('transListView')
  await check('failed list')
})

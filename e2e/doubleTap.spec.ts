/*
 * Sends raw taps to fixed coordinates to prove that a finger tapping on does not act on whatever
 * appears beneath it. The position is measured once and kept, because the tests are about the spot
 * and not the control, which may be covered or replaced between two taps. Pauses of 700 ms set a
 * deliberate tap apart from the ones before it, while 150 ms stands for impatient tapping. Each
 * test also shows that wanted taps still get through.
 */
import { expect, test, type Locator, type Page } from '@playwright/test'
import { press } from './press'
import { signIn } from './signIn'

async function centreOf(control: Locator): Promise<[number, number]> {
  // A trial tap waits until the control is visible, still and uncovered but does not touch it, so
  // the box measured next is its final place.
  await control.tap({ trial: true })
  const { x, y, width, height } = (await control.boundingBox())!
  return [x + width / 2, y + height / 2]
}

const open = (page: Page, name: string, params = {}) =>
  page.evaluate(async ([path, name, params]) => (await import(path)).go(name, params), [
    '/src/ui/navigation/index.ts',
    name,
    params,
  ] as const)

test('taps on one spot never confirm what the first one opened, nor key in a digit behind it', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 480 })
  await signIn(page, '13800000032')
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const amount = page.locator('.cashier .amount')
  await press(button('收款'))

  // Quick taps on one key, and on the edges of two neighbours, all count.
  const [x, y] = await centreOf(button('7'))
  const [next] = await centreOf(button('8'))
  const between = (x + next) / 2
  await page.waitForTimeout(700)
  // Two taps hit the middle of 7, one lands 10 pixels on its side of the border and one 10 pixels
  // on the side of 8, which keys in 7778, shown as 77.78.
  for (const at of [x, x, between - 10, between + 10]) await page.touchscreen.tap(at, y)
  await expect(amount).toHaveText('¥77.78')

  // Every alert's "确定" opens right under the finger, at once.
  const cash = page.getByRole('button', { name: '现金' })
  const spot = await centreOf(cash)
  // Puts the confirm button over the given point; being 60 pixels wide, it starts 30 to the left.
  // The transforms must go, since a transformed ancestor would become the reference for the fixed
  // position.
  const moveOkTo = ([left, top]: number[]) =>
    page.addStyleTag({
      content: `.van-dialog, .van-overlay { transform: none !important; overflow: visible; transition: none !important; animation: none !important }
        .van-dialog__confirm { position: fixed; left: ${left! - 30}px; top: ${top! - 24}px; width: 60px }`,
    })
  await moveOkTo(spot)
  await page.waitForTimeout(700)
  // The first tap opens the question and the other four fall on its confirm button, yet the
  // question must still be there afterwards.
  for (let taps = 0; taps < 5; taps++) {
    await page.touchscreen.tap(...spot)
    await page.waitForTimeout(150)
  }
  await expect(page.getByText('是否确认现金收款')).toBeVisible()

  // After a pause the same spot has to work, or the protection would lock the button for good.
  await page.waitForTimeout(700)
  await page.touchscreen.tap(...spot)
  await expect(page.getByText('收款成功')).toBeVisible()
  await expect(page.getByText('是否确认现金收款')).toBeHidden()
  // The later style rule wins over the first, so the confirm button of the success alert now lies
  // over key 7.
  await moveOkTo([x, y])
  await page.waitForTimeout(700)
  // One of these taps closes the alert; the unchanged amount shows that none of them reached the
  // key behind it.
  for (let taps = 0; taps < 3; taps++) {
    await page.touchscreen.tap(x, y)
    await page.waitForTimeout(150)
  }
  await expect(page.getByText('收款成功')).toBeHidden()
  await expect(amount).toHaveText('¥77.78')
})

test('quick taps never hit the button that replaces a disabled one', async ({ page }) => {
  await signIn(page)
  const { result } = await (await page.request.get('/api/order/list?orderStatus=0')).json()
  await open(page, 'orderDetailsView', { unionOrderId: result.list.at(-1).unionOrderId })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const spot = await centreOf(button('接单'))
  // Holding the reply back for 800 ms lets several taps fall while the order is still being
  // accepted.
  await page.route('**/api/order/accept*', async (route) => {
    await page.waitForTimeout(800)
    await route.continue()
  })
  await page.waitForTimeout(700)
  // Taps about every 150 ms until 配送 shows; the tap right after the loop is the one that could hit
  // the new button by mistake.
  await expect(async () => {
    await page.touchscreen.tap(...spot)
    expect(await button('配送').isVisible()).toBe(true)
  }).toPass({ intervals: [150] })
  await page.touchscreen.tap(...spot)
  await expect(page.locator('.overlay')).toBeHidden()
  await expect(page.getByText('请选择配送方式')).toBeHidden()
})

test('a second tap beside the first does not confirm a refund', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page)
  await open(page, 'transListView', { queryType: 2 })
  await press(
    page
      .locator('.record:visible')
      .filter({ hasNotText: /-\d+\.\d\d|\[/ })
      .first(),
  )
  const [x, y] = await centreOf(page.getByText('点击退款'))
  const question = page.getByRole('dialog', { name: '请输入退款金额' })
  await page.waitForTimeout(700)
  await page.touchscreen.tap(x, y)
  await expect(question).toBeVisible()
  await page.touchscreen.tap(x, y - 34)
  // Waits before looking again, so that a dialog that takes a moment to close would be noticed.
  await page.waitForTimeout(700)
  await expect(question).toBeVisible()
})

test('a double tap on the back arrow goes back one screen, and more taps go on', async ({ page }) => {
  await signIn(page)
  for (const name of ['transListView', 'invoiceListView', 'orderListView']) await open(page, name)
  const spot = await centreOf(page.getByRole('button', { name: '返回' }).last())
  await page.waitForTimeout(700)
  // The stack ends with invoiceListView and orderListView, so two quick taps may remove only the
  // latter.
  for (let taps = 0; taps < 2; taps++) {
    await page.touchscreen.tap(...spot)
    await page.waitForTimeout(150)
  }
  await expect(page).toHaveURL(/invoiceListView/)
  // Steady tapping must still get through the remaining screens to the home tab within five
  // seconds.
  await expect(async () => {
    await page.touchscreen.tap(...spot)
    expect(page.url()).toContain('tab/dash')
  }).toPass({ intervals: [150], timeout: 5000 })
})

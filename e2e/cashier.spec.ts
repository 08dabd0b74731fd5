import { expect, test } from '@playwright/test'
import { signIn } from './signIn'

test('a finger hits only what it was aimed at', async ({ page }) => {
  await signIn(page, '13800000025')
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  await button('收款').click()
  for (const key of '99999999') await button(key).tap()

  // Taps on one spot must not both start a payment and confirm it.
  const cash = page.getByRole('button', { name: '现金' })
  await cash.tap()
  await button('确定').click({ trial: true })
  for (const [width, height] of [
    [360, 640],
    [360, 760],
    [414, 896],
    [320, 480],
  ] as const) {
    await page.setViewportSize({ width, height })
    await button('确定').click({ trial: true })
    const [way, ok] = [(await cash.boundingBox())!, (await button('确定').boundingBox())!]
    expect(way.y >= ok.y + ok.height || ok.y >= way.y + way.height, `at ${width} × ${height}`).toBe(true)
  }
  await button('取消').tap()
  await expect(page.getByText('是否确认现金收款')).toBeHidden()

  // The alert opens under the finger, and stays when that is lifted.
  const { x, y } = (await button('9').boundingBox())!
  const screen = await page.context().newCDPSession(page)
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 30, y: y + 10 }] })
  await page.waitForTimeout(250)
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await page.waitForTimeout(500)
  await expect(page.getByText('输入的金额过大')).toBeVisible()
  await button('确定').tap()

  const remark = page.getByPlaceholder('添加备注')
  await remark.tap()
  await remark.fill('好😀')
  await page.getByLabel('清除备注').tap()
  await expect(remark).toHaveValue('')
  await expect(page.getByText('备注暂不支持')).toBeHidden()
})

test('a payment is keyed in on the smallest screen, taken, found in the list and refunded', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 480 })
  await signIn(page, '13800000025')
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  await button('收款').click()
  await expect(button('0')).toBeInViewport({ ratio: 1 })

  // A finger, a mouse and a keyboard each press a key once.
  await button('7').tap()
  await button('3').click()
  await button('1').press('Enter')
  await button('9').tap()
  await expect(page.locator('.cashier .amount')).toHaveText('¥73.19')

  await page.getByRole('button', { name: '扫一扫' }).click()
  await expect(page.getByText('成功收款73.19元，来自微信支付')).toBeVisible()
  await button('确定').click()
  await page.evaluate(() => (window as any).simulatedPhone.pressBack())

  await page.evaluate(() => (location.hash = '/transListView'))
  await page
    .locator('.record', { hasText: /[^-]73\.19/ })
    .first()
    .click()
  await page.getByText('点击退款').click()
  await button('确定').click()
  await expect(page.getByText('退款成功')).toBeVisible()
})

/*
 * Works the cashier's keypad at 320 by 480 pixels, where keys and alerts lie close together. One
 * test holds a finger down while an alert opens beneath it, then clears a remark; the other
 * follows a single amount from the keys through payment and the list to its refund. Each signs in
 * on its own page.
 */
import { expect, test } from '@playwright/test'
import { press } from './press'
import { signIn } from './signIn'

test('a finger hits only what it was aimed at', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 480 })
  await signIn(page, '13800000025')
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  await press(button('收款'))
  // Eight nines are still accepted as 999999.99; the ninth, sent by hand below, brings up the
  // alert.
  for (const key of '99999999') await press(button(key), 'tap')

  // The alert opens under the finger, and stays when that is lifted.
  const { x, y } = (await button('9').boundingBox())!
  // A Playwright tap lifts the finger straight away, so the touch is sent through the DevTools
  // protocol, which lets it rest for 250 ms.
  const screen = await page.context().newCDPSession(page)
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 30, y: y + 10 }] })
  await page.waitForTimeout(250)
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await page.waitForTimeout(500)
  await expect(page.getByText('输入的金额过大')).toBeVisible()
  await page.waitForTimeout(200)
  await press(button('确定'), 'tap')

  const remark = page.getByPlaceholder('添加备注')
  await press(remark, 'tap')
  await remark.fill('好😀')
  await press(page.getByLabel('清除备注'), 'tap')
  await expect(remark).toHaveValue('')
  await expect(page.getByText('备注暂不支持')).toBeHidden()
})

test('a payment is keyed in on the smallest screen, taken, found in the list and refunded', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 480 })
  await signIn(page, '13800000025')
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  await press(button('收款'))
  await expect(button('0')).toBeInViewport({ ratio: 1 })

  // A finger, a mouse and a keyboard each press a key once.
  await press(button('7'), 'tap')
  await press(button('3'))
  await button('1').press('Enter')
  await press(button('9'), 'tap')
  // Digits move in from the right as cents: 7 gives 0.07, 73 gives 0.73, 731 gives 7.31 and 7319
  // gives 73.19. A press counted twice would shift the result.
  await expect(page.locator('.cashier .amount')).toHaveText('¥73.19')

  await press(page.getByRole('button', { name: '扫一扫' }))
  await expect(page.getByText('成功收款73.19元，来自微信支付')).toBeVisible()
  await press(button('确定'))
  await page.evaluate(() => (window as any).simulatedPhone.pressBack())

  await page.evaluate(() => (location.hash = '/transListView'))
  // The character before the amount must not be a minus, so a record showing -73.19 does not
  // match.
  await press(page.locator('.record', { hasText: /[^-]73\.19/ }).first())
  await press(page.getByText('点击退款'))
  await press(button('确定'))
  await expect(page.getByText('退款成功')).toBeVisible()
})

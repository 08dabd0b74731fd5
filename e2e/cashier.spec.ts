import { expect, test } from '@playwright/test'
import { signIn } from './signIn'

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

/*
 * Orders a terminal on a small viewport, leaves it unpaid, then finds it in the records and pays.
 * The first half proves that a double tap on the submit button sends a single order. The second
 * half relies on that order standing first in the records, so the two can't be separated or
 * swapped.
 */
import { expect, test } from '@playwright/test'
import { expectAccessible } from './accessible'
import { press } from './press'
import { signIn } from './signIn'

test.use({ viewport: { width: 320, height: 480 } })

test('a terminal is ordered once under a double tap, and paid later from the records', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const orders: string[] = []
  // Listens from before the sign-in, so no order can slip past. Only addresses that end in this
  // path count.
  page.on('request', (request) => request.url().endsWith('/pos/apply/update') && orders.push(request.url()))
  await signIn(page, '13800000052')
  await press(page.getByRole('tab', { name: '我的' }))
  await press(page.getByText('POS管理'))
  await press(page.getByText('POS申请', { exact: true }))
  await press(button('申请'))
  await press(page.getByLabel('配送门店名称').first())
  await press(page.getByRole('option', { name: '甜田面馆（总店）' }))
  await page.getByLabel('申请数量').pressSequentially('03')
  await page.getByLabel('备注').fill('上午送')
  await expect(page.getByRole('listbox')).toBeHidden()
  await expectAccessible(page, 'application')

  await button('提交').dblclick({ delay: 100 })
  await expect(button('支付宝支付')).toBeVisible()
  // The double tap didn't go through `press`, so the pause before the next tap is made by hand.
  await page.waitForTimeout(700)
  await press(button('取消'))
  await expect(page.getByText('已取消支付')).toBeVisible()
  expect(orders).toHaveLength(1)
  await press(button('确定'))
  await press(page.getByRole('dialog', { name: '新建POS申请' }).getByRole('button', { name: '返回' }))
  // `button` takes the last match in the page. A dialog still closing could offer its own "返回", so
  // all of them must be gone before the screen's is pressed.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await press(button('返回'))

  await press(page.getByText('POS申请查询'))
  // A locator is looked up anew at each use, so the same `row` shows "待支付" here and "待发货" after
  // the payment.
  const row = page.locator('.record').first()
  await expect(row).toContainText('299.70待支付')
  await press(row)
  await press(button('付款'))
  await press(button('支付宝支付'))
  await expect(page.getByText('支付成功')).toBeVisible()
  await press(button('确定'))
  await expect(row).toContainText('待发货')
})

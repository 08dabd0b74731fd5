/*
 * Plays order and delivery work on a 320 by 480 viewport against the simulated back end. Each test
 * signs in anew, sets the hash to reach its screen, and goes on mostly through `press`, which
 * keeps separate taps from merging into a double tap. The checks cover what the screen shows, what
 * was printed and how many requests left the page. Accessibility is checked at stops along the
 * way.
 */
import { expect, test } from '@playwright/test'
import { expectAccessible } from './accessible'
import { press } from './press'
import { signIn } from './signIn'

test.use({ viewport: { width: 320, height: 480 } })

test('an order is accepted, printed, sent out and tipped on the smallest screen', async ({ page }) => {
  await signIn(page)
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  // The simulator is asked for a new order before the list is read. The rest of the test relies on
  // the first entry of that list being an order that can still be accepted.
  await page.request.get('/api/simulator/pushed?message_type=new_order')
  const { result } = await (await page.request.get('/api/order/list')).json()
  await page.evaluate(() => (location.hash = '/orderListView'))
  await page.getByPlaceholder('请输入订单编号').fill(result.list[0].unionOrderId)
  await page.keyboard.press('Enter')
  await expect(page.locator('.record')).toHaveCount(1)
  await expectAccessible(page, 'orders')
  await press(page.locator('.record'))

  await expect(button('接单')).toBeInViewport({ ratio: 1 })
  await expect(page.locator('tbody tr').first()).toBeInViewport({ ratio: 1 })
  await expectAccessible(page, 'order')
  // The second tap lands on "配送".
  await button('接单').dblclick({ delay: 80 })
  await expect(button('配送')).toBeVisible()
  // Had the stray second tap counted as a press of "配送", the choice of a delivery method would be
  // open now.
  await expect(page.getByText('请选择配送方式')).toBeHidden()
  // One acceptance prints one receipt, so a count of 2 would mean that the double tap got through
  // twice.
  expect(await page.evaluate(() => (window as any).simulatedPhone.printer.printed.length)).toBe(1)

  // `dblclick` bypasses `press`, which therefore has no record of these taps and wouldn't pause by
  // itself. The wait matches its `DOUBLE_TAP_MS`.
  await page.waitForTimeout(700)
  for (const name of ['配送', '达达配送']) await press(button(name))
  await expect(page.getByRole('dialog', { name: /^达达本单费用/ })).toBeVisible()
  await expectAccessible(page, 'quote')
  await press(button('确定'))
  await expect(page.getByText('达达配送下单成功')).toBeVisible()
  for (const name of ['确定', '加价配送']) await press(button(name))
  await page.getByLabel('加价配送金额不能为零').fill('2')
  await press(button('确认'))
  await expect(page.locator('.facts > div', { hasText: '配送小费' })).toContainText('2.00')
})

test('a delivery gets another pickup time and is placed', async ({ page }) => {
  await signIn(page, '13800000025')
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  // The default store is written in the same script as the hash and before it, so the screen can't
  // open without finding it in storage.
  await page.evaluate(() => {
    localStorage.setItem('expressDefaultStore', '{"storeId":"1","storeName":"总店"}')
    location.hash = '/expressManage'
  })
  await press(page.getByText('待下单'))
  await expectAccessible(page, 'delivery')
  await press(button('重新编辑'))
  await press(page.getByLabel('预约发货时间：'))
  await press(page.getByText('明天'))
  await expectAccessible(page, 'pickup time')
  await press(button('确定'))
  // The Swedish locale writes a date as year-month-day, such as 2026-03-11, which is how the
  // field's value begins. It is worked out in the page, so the browser's own clock and time zone
  // decide which day is tomorrow.
  const tomorrow = await page.evaluate(() => new Date(Date.now() + 86_400_000).toLocaleDateString('sv'))
  await expect(page.getByLabel('预约发货时间：').first()).toHaveValue(new RegExp(`^${tomorrow} `))
  for (const name of ['保存订单', '确定', '确认下单']) await press(button(name))
  await expect(page.getByText('创建配送单成功')).toBeVisible()
})

test('an exception popup closed by a tap beside it sends nothing, and a lost answer is told as unknown', async ({
  page,
}) => {
  await signIn(page)
  let answers = 0
  // Counts each answer to the refund request, then drops it before it reaches the back end. The
  // order thus stays as it was for the other tests that share this back end.
  await page.route('**/api/order/chargeback*', (route) => (answers++, route.abort()))
  await page.evaluate(() => (location.hash = '/orderListView'))
  const { result } = await (await page.request.get('/api/order/list?orderStatus=6&orderSource=2')).json()
  await page.getByPlaceholder('请输入订单编号').fill(result.list[0].unionOrderId)
  await page.keyboard.press('Enter')
  await expect(page.locator('.record')).toHaveCount(1)
  await press(page.locator('.record'))
  await expect(page.getByText('退款理由')).toBeVisible()
  await expectAccessible(page, 'refund request')
  // A bare click at a point near the left edge, beside the popup. It must close the popup without
  // agreeing, without refusing and without asking for a reason.
  await page.mouse.click(5, 400)
  await expect(page.getByText('退款理由')).toBeHidden()
  await expect(page.getByText('拒绝原因:')).toBeHidden()
  expect(answers).toBe(0)

  // Blocked only now, because the order had to load normally above. With the answer lost and the
  // details out of reach, the app can't tell the order's state, so it has to say so and offer to
  // load again.
  await page.route('**/api/order/detail*', (route) => route.abort())
  await press(page.getByRole('button', { name: '（点击同意/拒绝）' }))
  await press(page.getByRole('button', { name: '同意', exact: true }))
  await expect(page.getByText('结果未知，请核对订单')).toBeVisible()
  await press(page.getByRole('button', { name: '确定' }))
  await expect(page.getByRole('button', { name: '加载失败，点击重试' })).toBeInViewport()
  await expectAccessible(page, 'outdated order')
  // Exactly one: the lost answer was neither repeated by the app nor sent again when the message
  // was confirmed.
  expect(answers).toBe(1)
})

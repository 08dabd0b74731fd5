import { expect, test } from '@playwright/test'

test('pulling the home page down reloads the figures, and lets go at once', async ({ page }) => {
  await page.goto('')
  await page.getByRole('tab', { name: '我的' }).click()
  await page.getByRole('button', { name: '点击登录' }).click()
  await page.getByPlaceholder('请输入账号').fill('13800000001')
  await page.getByPlaceholder('请输入密码').fill('demo2026')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByText('3286.40')).toBeVisible()

  const asked = page.waitForRequest(/statistic\/panel/)
  const touch = await page.context().newCDPSession(page)
  const { x, y } = (await page.getByText('经营数据').boundingBox())!
  const at = (down: number) => [{ x, y: y + down }]
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
  for (const down of [20, 60, 120, 180])
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(down) })
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await asked
  await expect(page.locator('.van-pull-refresh__head')).toBeEmpty()
  await expect(page.getByText('3286.40')).toBeVisible()
})

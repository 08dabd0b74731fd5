import { expect, type Page } from '@playwright/test'
import { press } from './press'

/** Opens the app and signs in by hand. All browser tests share one simulated back end: mind what others change. */
export async function signIn(page: Page, account = '13800000001', password = 'demo2026'): Promise<void> {
  await page.goto('')
  await press(page.getByRole('tab', { name: '我的' }))
  await press(page.getByRole('button', { name: '点击登录' }))
  await page.getByPlaceholder('请输入账号').fill(account)
  await page.getByPlaceholder('请输入密码').fill(password)
  await press(page.getByRole('button', { name: '登录', exact: true }))
  await expect(page).toHaveURL(/#\/tab\/dash$/)
  await expect(page.getByPlaceholder('请输入密码')).toBeHidden()
  await expect(page.locator('.overlay')).toBeHidden({ timeout: 15_000 })
}

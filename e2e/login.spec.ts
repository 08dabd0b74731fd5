/*
 * Signs merchants in and out through the screens and reads the result from what the app keeps in
 * local storage. The long test goes through its steps in a fixed order on one page, since
 * switching accounts relies on both having signed in before. The other covers a refused password
 * and the controls inside the password field.
 */
import { expect, test, type Page } from '@playwright/test'
import { press } from './press'

async function openLogin(page: Page) {
  await press(page.getByRole('tab', { name: '我的' }))
  await press(page.getByRole('button', { name: '点击登录' }))
}
async function logOut(page: Page) {
  await press(page.getByRole('tab', { name: '我的' }))
  await press(page.getByRole('button', { name: '设置' }))
  await press(page.getByRole('button', { name: '退出登录' }))
  // Logging out takes a second press, on the single item of the sheet that opens.
  await press(page.locator('.van-action-sheet__item'))
}
const signedIn = (page: Page) =>
  page.evaluate(() => {
    // Without a stored user both values are missing and the text reads "undefined undefined",
    // which is what the test expects after signing out.
    const { name, isKV } = JSON.parse(localStorage.getItem('USER_MODEL_BD') ?? '{}')
    return `${name} ${isKV}`
  })

test('merchants of both platforms sign in, stay signed in, switch and sign out', async ({ page }) => {
  await page.goto('')
  await openLogin(page)
  const button = page.getByRole('button', { name: '登录', exact: true })
  await expect(button).toBeDisabled()
  await page.getByPlaceholder('请输入账号').fill('13800000001')
  await page.getByPlaceholder('请输入密码').fill('demo2026')
  await press(button)
  await expect(page.getByText('登录成功')).toBeVisible()
  await expect(button).toBeHidden()
  await expect(page).toHaveURL(/#\/tab\/dash$/)
  // A reload discards everything in memory, so the name found afterwards must come from storage.
  await page.reload()
  await expect(page.getByRole('tab', { name: '首页' })).toBeVisible()
  expect(await signedIn(page)).toBe('陈晨 1')

  await logOut(page)
  await expect(page).toHaveURL(/#\/tab\/management$/)
  expect(await signedIn(page)).toBe('undefined undefined')
  await openLogin(page)
  await page.getByPlaceholder('请输入账号').fill('13800000003')
  await page.getByPlaceholder('请输入密码').fill('demo2026')
  await page.keyboard.press('Enter')
  // Enter returns before the server has answered, so the stored user is polled until it changes.
  await expect.poll(() => signedIn(page)).toBe('海风茶馆 0')

  await logOut(page)
  await openLogin(page)
  await press(page.getByRole('button', { name: '切换账号' }))
  await expect(page.locator('.van-action-sheet__item')).toHaveText(['13800000001', '13800000003'])
  await press(page.getByRole('button', { name: '13800000001' }))
  // Picking an account from the sheet does not sign in; the password still has to be typed.
  await page.getByPlaceholder('请输入密码').fill('demo2026')
  await page.keyboard.press('Enter')
  await expect.poll(() => signedIn(page)).toBe('陈晨 1')
})

test('a password can be looked at and emptied, and a wrong one is refused', async ({ page }) => {
  await page.goto('')
  await openLogin(page)
  await page.getByPlaceholder('请输入账号').fill('13800000099')
  const password = page.getByPlaceholder('请输入密码')
  await password.fill('wrong1')
  await press(page.locator('.van-icon-closed-eye'), 'tap')
  await expect(password).toHaveAttribute('type', 'text')
  await press(page.getByRole('button', { name: '登录', exact: true }), 'tap')
  await expect(page.getByText('用户名或密码错误')).toBeVisible()
  await press(page.getByRole('button', { name: '确定' }), 'tap')
  // The last clear icon is the password's, so the account entered above must survive.
  await press(page.locator('.van-field__clear').last(), 'tap')
  await expect(password).toHaveValue('')
  await expect(page.getByPlaceholder('请输入账号')).toHaveValue('13800000099')
})

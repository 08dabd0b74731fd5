/*
 * Covers two ways in for someone who can't just sign in: unlocking an account and registering a
 * merchant. Both tests open their dialog directly through the app's dialog module, ask for an SMS
 * code in it, and read that code from the simulator's stream of notes. `smsTo` must come after the
 * request for the code, or it returns an empty string.
 */
import { expect, test, type Page } from '@playwright/test'
import { press } from './press'

/**
 * The import runs in the page and is answered by the development server, so the dialog appears in
 * the running app. The cast to `string` keeps TypeScript from resolving an address that means
 * something only to the browser.
 */
const open = async (page: Page, name: string) => {
  await page.goto('')
  await page.evaluate(
    (dialog) => import('/src/ui/dialogs.ts' as string).then(({ showDialog }) => showDialog(dialog)),
    name,
  )
}

/** The code of the last SMS to this phone, as the panel beside the phone shows it. */
const smsTo = (page: Page, phone: string) =>
  page.evaluate(
    (to) =>
      new Promise<string>((resolve) => {
        const notes = new EventSource('/simulator/notes')
        let code = ''
        notes.addEventListener('message', ({ data }) => {
          // Later notes overwrite earlier ones, so the newest code for this phone wins.
          if (data.includes(to)) code = data.match(/验证码 (\d+)/)[1]
        })
        // The stream has no end to wait for, so whatever arrives within half a second counts. The
        // code was requested before the stream opened, which means that this relies on the
        // simulator repeating its earlier notes to a new listener.
        setTimeout(() => {
          notes.close()
          resolve(code)
        }, 500)
      }),
    phone,
  )

test('a locked account is unlocked from the login and signs in', async ({ page }) => {
  const phone = '13800000005'
  const tap = (name: string) => press(page.getByRole('button', { name, exact: true }).last())
  await open(page, 'loginmodal')
  await page.getByPlaceholder('请输入账号').fill(phone)
  await page.getByPlaceholder('请输入密码').fill('demo2026')
  await tap('登录')
  await tap('确定')
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await tap('获取验证码')
  await tap('确定')
  await page.getByPlaceholder('请输入验证码').fill(await smsTo(page, phone))
  await tap('解锁')
  await expect(page.getByText('账号已解锁')).toBeVisible()
  await tap('确定')
  await expect(page.getByText('解锁账号')).toBeHidden()
  // The login is still open beneath with the account and password typed before, so nothing is
  // filled in again.
  await tap('登录')
  await expect(page.getByText('登录成功')).toBeVisible()
})

test('a merchant registers on a small phone with its keyboard open, and arrives signed in', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  const phone = '13900000077'
  const tap = (name: string) => press(page.getByRole('button', { name, exact: true }).last())
  const pick = async (placeholder: string) => {
    await press(page.getByPlaceholder(placeholder))
    await press(page.getByRole('option').first())
    // The next `pick` takes the first option in the page, so the options of this one must be gone
    // before it starts.
    await expect(page.getByRole('option')).toHaveCount(0)
  }
  await open(page, 'RegisterModal')
  await page.getByPlaceholder('请输入邀请码').fill('6688')
  await page.getByPlaceholder('请输入账号(手机号)').fill(phone)
  await tap('验证邀请码')
  await press(page.getByPlaceholder('确认密码'))
  // The keyboard opens over the rest.
  await page.setViewportSize({ width: 360, height: 360 })
  // Shrinking the height from 640 to 360 plays the keyboard. The focused field and the register
  // button must both still be wholly in view.
  await expect(page.getByPlaceholder('确认密码')).toBeInViewport({ ratio: 1 })
  await expect(page.getByRole('button', { name: '注册' })).toBeInViewport({ ratio: 1 })
  await press(page.getByRole('button', { name: '获取验证码' }).first())
  await tap('确定')
  await page
    .getByPlaceholder('请输入验证码')
    .first()
    .fill(await smsTo(page, phone))
  await page.getByPlaceholder('设置密码').fill('green2026')
  await page.getByPlaceholder('确认密码').fill('green2026')
  await pick('请选择省')
  await pick('请选择市')
  await tap('注册')

  await page.getByPlaceholder('商户全称').fill('绿野鲜蔬店')
  await page.getByPlaceholder('商户简称').fill('绿野鲜蔬店')
  // The short name holds four characters: of the five filled in, the last one is cut off.
  await expect(page.getByPlaceholder('商户简称')).toHaveValue('绿野鲜蔬')
  await pick('请选择商户类型')
  await tap('完成')
  await expect(page).toHaveURL(/#\/tab\/dash$/)
  expect(await page.evaluate(() => JSON.parse(localStorage.USER_MODEL_BD))).toMatchObject({
    isKV: '1',
    merchant_info: { name: '绿野鲜蔬店', aliasName: '绿野鲜蔬', hasCert: '1' },
  })
})

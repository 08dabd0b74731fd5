/*
 * Applies for electronic invoice stock on a small viewport, from the invoice screen through a
 * two-step form to the message of success. The second step appears only after a device and an
 * invoice type are picked, so the order of the steps is fixed. Confirming the message must lead to
 * the address of the online applications.
 */
import { expect, test } from '@playwright/test'
import { expectAccessible } from './accessible'
import { press } from './press'
import { signIn } from './signIn'

test('a merchant applies for invoice stock on the smallest screen', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  // Opens a field's list and chooses from it. The name must match a single option, because
  // Playwright refuses to click when several fit.
  async function pick(label: string, name: string | RegExp): Promise<void> {
    await press(page.getByRole('textbox', { name: label }))
    await press(page.getByRole('option', { name }))
  }
  await page.setViewportSize({ width: 320, height: 480 })
  await signIn(page, '13800000121')
  await page.evaluate(() => (location.hash = '/naviInvoice'))
  await press(page.getByRole('button', { name: '发票申领' }))
  await press(page.getByRole('button', { name: '申领电子发票' }))
  await pick('机身设备', /~~/)
  await pick('发票类型', '增值税电子普票')
  await press(button('下一步'))

  await pick('经办人姓名', '陈晨')
  await page.getByPlaceholder('请输入申领数量').fill('20')
  await page.getByPlaceholder('请填写申领说明').fill('日常经营')
  await expectAccessible(page, 'application form')
  await press(button('提交'))
  await expect(page.getByText('申领成功')).toBeVisible()
  await press(button('确定'))
  await expect(page).toHaveURL(/#\/onlineApply$/)
})

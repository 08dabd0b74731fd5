/*
 * Fills in a payment gateway application step by step at 320 by 480 pixels and ends at the list
 * that shows it under review. Each step depends on the one before: choose answers the fields that
 * open a dialog, and next checks the finished screen, submits it and waits for the following
 * address. One step is first submitted incomplete on purpose.
 */
import { expect, test } from '@playwright/test'
import { expectAccessible } from './accessible'
import { press } from './press'
import { signIn } from './signIn'

test.use({ viewport: { width: 320, height: 480 } })

test('a merchant applies to a payment gateway on a small screen, from 我的 to the result', async ({ page }) => {
  test.slow()
  const button = (name: string) => page.getByRole('button', { name }).last()
  // The label becomes part of a pattern in which a leading star is optional and a dot stands for
  // any character, so 支行名称.对私. also matches a label with brackets there.
  const field = (label: string) => page.getByRole('textbox', { name: new RegExp(`^\\*? ?${label}$`) })
  async function choose(label: string, text: string, role: 'option' | 'button' = 'option'): Promise<void> {
    await press(field(label))
    await press(page.getByRole('dialog').getByRole(role, { name: text }))
    await expect(page.getByRole('dialog')).toBeHidden()
  }
  async function next(text: string, address: RegExp): Promise<void> {
    await expectAccessible(page, page.url())
    await press(button(text))
    await expect(page).toHaveURL(address)
    // Waits until a single layer is visible, so that the next fields are not looked up while the
    // old screen is still there.
    await expect(page.locator('.stack > .layer:visible')).toHaveCount(1)
  }

  await signIn(page, '13800000032')
  await press(page.getByRole('tab', { name: '我的' }))
  await press(button('业务申请'))
  await press(button('支付业务'))
  await press(page.getByRole('region', { name: '盛付通' }).getByRole('button', { name: '进件' }))

  await choose('商户类型', '企业商户')
  await choose('营业所在区', '海曙区')
  await field('安装地址').fill('灵桥路 8 号')
  // 经营场所 is still empty here, so the step must be refused and, once the alert is closed, the field
  // brought into view.
  await press(button('下一步'))
  await expect(page.getByText('经营场所字段为必填,不能为空!')).toBeVisible()
  await press(button('确定'))
  await expect(field('经营场所')).toBeInViewport()
  await expect(page.getByText('2 商户信息')).toBeInViewport()
  await choose('经营场所', '自有')
  await choose('费率政策', '标准政策')
  await next('下一步', /registerBank/)

  await choose('是否开启对私帐户', '是')
  await field('账号').fill('6222020000000000001')
  await choose('开户总行', '招商银行', 'button')
  await choose('支行所在省.对私.', '浙江省')
  await choose('支行所在市.对私.', '宁波市')
  await choose('支行名称.对私.', '城东支行', 'button')
  await choose('是否开启对公帐户', '否')
  await choose('申请人类型', '法人')
  await next('下一步', /registerPic/)

  for (const title of ['营业执照', '法人身份证', '门头照']) {
    await press(button(title))
    await press(button('图库'))
    // The picture inside the button shows that the choice has arrived before the next one is
    // opened.
    await expect(button(title).locator('img')).toBeVisible()
  }
  await next('提交', /infomationGivenIn/)
  await next('完成', /gateWayList/)
  await expect(page.getByRole('region', { name: '盛付通' })).toContainText('审核中')
})

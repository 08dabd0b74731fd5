import { expect, test, type Locator } from '@playwright/test'
import { press } from './press'
import { signIn } from './signIn'

async function centreOf(control: Locator): Promise<[number, number]> {
  await control.tap({ trial: true })
  const { x, y, width, height } = (await control.boundingBox())!
  return [x + width / 2, y + height / 2]
}

test('taps on one spot never confirm what the first one opened, nor key in a digit behind it', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 480 })
  await signIn(page, '13800000032')
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const amount = page.locator('.cashier .amount')
  await press(button('收款'))

  // Quick taps on one key, and on the edges of two neighbours, all count.
  const [x, y] = await centreOf(button('7'))
  const [next] = await centreOf(button('8'))
  const between = (x + next) / 2
  await page.waitForTimeout(700)
  for (const at of [x, x, between - 10, between + 10]) await page.touchscreen.tap(at, y)
  await expect(amount).toHaveText('¥77.78')

  // Every alert's "确定" opens right under the finger, at once.
  const cash = page.getByRole('button', { name: '现金' })
  const spot = await centreOf(cash)
  const moveOkTo = ([left, top]: number[]) =>
    page.addStyleTag({
      content: `.van-dialog, .van-overlay { transform: none !important; overflow: visible; transition: none !important; animation: none !important }
        .van-dialog__confirm { position: fixed; left: ${left! - 30}px; top: ${top! - 24}px; width: 60px }`,
    })
  await moveOkTo(spot)
  await page.waitForTimeout(700)
  for (let taps = 0; taps < 5; taps++) {
    await page.touchscreen.tap(...spot)
    await page.waitForTimeout(150)
  }
  await expect(page.getByText('是否确认现金收款')).toBeVisible()

  await page.waitForTimeout(700)
  await page.touchscreen.tap(...spot)
  await expect(page.getByText('收款成功')).toBeVisible()
  await expect(page.getByText('是否确认现金收款')).toBeHidden()
  await moveOkTo([x, y])
  await page.waitForTimeout(700)
  for (let taps = 0; taps < 3; taps++) {
    await page.touchscreen.tap(x, y)
    await page.waitForTimeout(150)
  }
  await expect(page.getByText('收款成功')).toBeHidden()
  await expect(amount).toHaveText('¥77.78')
})

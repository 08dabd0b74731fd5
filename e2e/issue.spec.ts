/*
 * Issues an invoice from the home page and tests how the goods lines stand up to double taps. The
 * first test records the issuing requests as they leave, loses one reply on the way and compares
 * the record at the end. The second slows the goods picker down to look at it in mid-slide, then
 * double-clicks a delete button. Both start from the same screen with a line of goods already in
 * place.
 */
import { expect, test } from '@playwright/test'
import { press } from './press'
import { signIn } from './signIn'

// A request may still be in a route's handler when the page closes.
test.afterEach(({ page }) => page.unrouteAll({ behavior: 'ignoreErrors' }))

test('from the home page to an issued invoice, with a network failure on the way', async ({ page }) => {
  test.slow()
  const tap = (name: string) => press(page.getByRole('button', { name }).last())
  // Filled by the listener for as long as the test runs, so a repeated request would show up as a
  // second entry.
  const sent: URLSearchParams[] = []
  page.on('request', (request) => {
    if (request.url().includes('/issueWithoutPos')) sent.push(new URLSearchParams(request.postData()!))
  })
  await page.setViewportSize({ width: 360, height: 640 })
  await signIn(page, '13800000029')

  await press(page.getByText('开票', { exact: true }).first())
  await press(page.getByText('电子普票', { exact: true }))
  await page.getByPlaceholder('请输入购货单位全称').fill('云栖')
  await tap('杭州云栖茶业有限公司')
  await page.getByPlaceholder('请输入手机号或邮箱').fill('13900000000')
  await press(page.getByText('*餐饮服务*餐费'))
  await page.getByLabel('含税单价').fill('106')
  await tap('确定')
  await tap('+新增商品')
  await tap('龙井茶')
  await tap('下一步')

  await expect(page.getByText('发 票 联')).toBeVisible()
  await expect(page.locator('footer').getByText('234.00').last()).toBeInViewport()
  // The reply to the first query is lost.
  await page.route('**/api/invoice/detail?*', (route) => route.fetch().then(() => route.abort()), { times: 1 })
  // The lost reply belongs to the query after the issuing, which has reached the server by then;
  // hence the message that the invoice may already exist.
  await tap('立 即 开 票')
  await expect(page.getByText('网络请求失败，发票可能已开具')).toBeVisible({ timeout: 15_000 })
  await tap('确定')

  // Pressing again has to lead to success without issuing a second time, which the single entry in
  // sent proves at the end.
  await tap('立 即 开 票')
  await expect(page.getByText('开票成功，是否扫码保存电子发票至微信卡包')).toBeVisible({ timeout: 15_000 })
  await tap('确定')
  await expect(page.getByRole('img', { name: '二维码' })).toHaveAttribute('data-text', /money=234\.00/)
  await tap('关闭')
  await expect(page.getByRole('button', { name: '扫码保存电子发票至微信卡包' })).toBeInViewport()
  await tap('完成')

  await expect(page).toHaveURL(/#\/tab\/dash$/)
  // The total 234.00 is 106.00 for the meal and 128.00 for the tea. At 13 percent the tea is
  // 113.27 net with 14.73 tax; with the meal's 6.00 that makes 20.73.
  expect(sent.map((fields) => ['ghdwsbh', 'je', 'se', 'groups[1][je]'].map((name) => fields.get(name)))).toEqual([
    ['91330100MA2DEMO23C', '234.00', '20.73', '113.27'],
  ])
})

test('a double tap picks no goods, and deletes one line only', async ({ page }) => {
  const lines = page.locator('.lines .line')
  await page.setViewportSize({ width: 360, height: 640 })
  await signIn(page, '13800000029')
  await press(page.getByText('开票', { exact: true }).first())
  await press(page.getByText('电子普票', { exact: true }))

  // Held in the middle of its slide, the picker is under the finger that opened it.
  const slow = await page.addStyleTag({ content: '.entry-sheet { transition-duration: 60s !important }' })
  await press(page.getByRole('button', { name: '+新增商品' }))
  // While the picker slides it must take no touches, or the second tap of a double tap would
  // choose the goods beneath it.
  await expect(page.locator('.goods-rows button').first()).toHaveCSS('pointer-events', 'none')
  await slow.evaluate((style: Element) => style.remove())
  // Removing the style does not shorten a transition already under way, so the slide is brought to
  // its end by hand.
  await page.evaluate(() => document.getAnimations().forEach((slide) => slide.finish()))
  await press(page.getByRole('button', { name: '龙井茶' }))
  await expect(lines.last()).toContainText('龙井茶')
  await expect(lines.last()).toBeInViewport({ ratio: 1 })

  // After the first click the next line may move up under the pointer; the second click must not
  // delete that one too.
  await page.getByRole('button', { name: '删除', exact: true }).first().dblclick()
  await expect(lines).toHaveText([/龙井茶/])
})

/*
 * Gives the agreement screen a stubbed reply full of active markup and checks that only the
 * heading, the text and the paragraph are left, that no script ran, and that pressing the former
 * link keeps the address.
 */
import { expect, test } from '@playwright/test'
import { press } from './press'

test('an agreement from the back end shows its text and can do nothing else', async ({ page }) => {
  // The image handler, the script and the frame would each set acted, so one look for that global
  // covers all three.
  const rows = `<h2 class="overlay">总则</h2><style>body { display: none }</style><img src="x" onerror="acted = 1">
    <script>acted = 2</script><a href="#/settingMng">第一条</a><iframe src="javascript:parent.acted = 3"></iframe>
    <map name="m"><area href="https://evil.example" shape="default"></map><p style="position:fixed" data-a="1">附则</p>`
  await page.route('**/protocol/getProtocolDetail', (route) => route.fulfill({ json: { code: 0, rows } }))
  await page.goto('#/aboutVovudoru')
  await press(page.getByText('澈岭平台用户服务协议'))
  await press(page.getByText('第一条'))
  await expect(page.getByRole('heading', { name: '总则' })).toBeVisible()
  expect(await page.evaluate(() => 'acted' in window)).toBe(false)
  expect((await page.locator('.agreement').innerHTML()).replace(/\s+/g, '')).toBe('<h2>总则</h2>第一条<p>附则</p>')
  await expect(page).toHaveURL(/#\/aboutVovudoru$/)
})

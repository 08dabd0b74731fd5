/*
 * Covers the mall both inside the app's frame and as pages opened by their own address, and
 * finally in a release build. The list of pages is read from the source folder when the file
 * loads, and the tests that loop over it pick up a new page by themselves. Long lists are judged
 * by what they cost, in pictures fetched or lines drawn, as well as by the place they return to.
 * The release test needs a second server that is already running on its own port.
 */
import { readdirSync } from 'node:fs'
import { expect, test, type Page } from '@playwright/test'
import { expectAccessible } from './accessible'
import { press } from './press'
import { signIn } from './signIn'

const release = `http://localhost:${process.env.RELEASE_PORT ?? '5199'}`
/**
 * A page is a folder with an index.vue in it. Names with a dot are dropped first, because reading
 * a plain file as a folder would throw.
 */
const PAGES = readdirSync('src/eshop').filter(
  (name) => /^[^.]+$/.test(name) && readdirSync(`src/eshop/${name}`).includes('index.vue'),
)

const pressBackKey = (page: Page) => page.evaluate('simulatedPhone.pressBack()')

test('a purchase from the home page; the back key closes a sheet, a page and at last the mall', async ({ page }) => {
  await signIn(page, '13800000022')
  await press(page.getByRole('button', { name: '商城' }))
  const mall = page.frameLocator('iframe')
  const button = (name: string) => mall.getByRole('button', { name })
  const scrolled = () =>
    mall
      .locator('.scroller')
      .first()
      .evaluate((element) => element.scrollTop)

  await button('挂绳收款码牌').scrollIntoViewIfNeeded()
  await press(button('挂绳收款码牌'))
  await press(button('立即购买'))
  await expect(button('下一步')).toBeVisible()
  await pressBackKey(page)
  await expect(button('下一步')).toBeHidden()

  await press(button('立即购买'))
  await press(button('增加'))
  await press(button('下一步'))
  await expect(mall.getByText('合计：¥19.80')).toBeVisible()
  await press(button('提交订单'))
  await expect(mall.getByText('支付成功')).toBeVisible({ timeout: 15_000 })
  await press(button('确认'))
  await expect(button('提交订单')).toBeHidden()

  await pressBackKey(page)
  await expect(button('挂绳收款码牌')).toBeInViewport()
  // The list must come back where it was left: more than 1000 pixels down, not at the top.
  expect(await scrolled()).toBeGreaterThan(1000)
  await press(button('我的'))
  await press(button('已支付'))
  await expect(mall.locator('.order').first()).toContainText('实付款：¥19.80')

  // Three presses leave the mall without the hint about leaving the app; only the fourth, on the
  // home page, may show it.
  for (let presses = 0; presses < 3; presses++) await pressBackKey(page)
  await expect(page.locator('iframe')).toHaveCount(0)
  await expect(page.getByText('再按一次退出')).toBeHidden()
  await pressBackKey(page)
  await expect(page.getByText('再按一次退出')).toBeVisible()
})

test('every page opens by its address and passes axe-core; 1,000 goods load few pictures', async ({ page }) => {
  test.slow()
  await page.setViewportSize({ width: 320, height: 480 })
  await signIn(page, '13800000040')
  const pictures = new Set<string>()
  // A set counts each picture's address once, however often it is requested.
  page.on('request', (request) => request.url().includes('goods.svg') && pictures.add(request.url()))
  await page.goto('/eshop/homepage/index.html')
  await expect(page.getByText('¥ 39.90').first()).toBeVisible()
  // The list can grow while it is scrolled, so the jump to its end is repeated until the last
  // product shows.
  await expect(async () => {
    await page.locator('.scroller').evaluate((element) => (element.scrollTop = element.scrollHeight))
    await expect(page.getByText('1970 型')).toBeInViewport({ timeout: 200 })
  }).toPass()
  await expect(page.getByRole('button', { name: '搜索商品' })).toBeInViewport()
  expect(pictures.size).toBeLessThan(100)

  for (const name of PAGES) {
    // Each page gets the same id, whether or not it reads one.
    await page.goto(`/eshop/${name}/index.html?id=102`)
    await expect(page.locator('.stack img, .stack button, .van-empty').first()).toBeVisible()
    await expect(page.getByText('加载中')).toBeHidden()
    await expectAccessible(page, `mall-${name}`)
    // The product page alone has a quantity sheet to open and check as well.
    if (name !== 'skuDetail') continue
    await press(page.getByRole('button', { name: '立即购买' }))
    await expectAccessible(page, 'mall-quantity')
  }
})

test('of 970 hits few are drawn; a product leads back to its place, and another search to the top', async ({
  page,
}) => {
  await signIn(page, '13800000040')
  await page.goto('/eshop/searchSku/index.html')
  const search = (text: string) =>
    page
      .getByPlaceholder('搜索商品')
      .fill(text)
      .then(() => page.keyboard.press('Enter'))
  const hit = (name: string) => page.getByRole('button', { name })
  await search('型')
  await expect(async () => {
    await page.locator('.scroller').evaluate((element) => (element.scrollTop = element.scrollHeight))
    await expect(hit('1970 型')).toBeInViewport({ timeout: 200 })
  }).toPass()
  // Fewer than 60 lines exist in the document even at the end of the list, so those out of view
  // are not kept there.
  expect(await page.locator('.line').count()).toBeLessThan(60)
  await press(hit('1970 型'))
  await expect(page.getByRole('button', { name: '立即购买' })).toBeVisible()
  await page.goBack()
  await expect(hit('1970 型')).toBeInViewport()
  // The scroll position of the old search must not carry over, or the first hit of the new one
  // would be out of sight.
  await search('法律')
  await expect(hit('常年法律顾问')).toBeInViewport()
})

test('the release build has the eleven pages, and the app loads none of their code', async ({ page }) => {
  const errors: Error[] = []
  const fetched: string[] = []
  page.on('pageerror', (error) => errors.push(error))
  page.on('request', (request) => fetched.push(request.url()))
  await page.goto(release)
  await expect(page.getByRole('tab')).toHaveCount(3)
  expect(fetched.filter((url) => url.includes('eshop'))).toEqual([])

  // Guards the loop below, which would pass without checking anything if the list were empty.
  expect(PAGES).toHaveLength(11)
  for (const name of PAGES) {
    await page.goto(`${release}/eshop/${name}/index.html`)
    await expect(page.locator('.stack img, .stack button, .van-empty').first()).toBeVisible()
  }
  // Looked at last, so that it covers uncaught errors from the app and from all the mall pages.
  expect(errors).toEqual([])
})

/*
 * Follows the invoice list through scrolling, filtering and pulling down, using the form data of
 * its requests to tell what was asked for. Each wait for a request is set up before the action
 * that causes it and awaited afterwards.
 */
import { expect, test } from '@playwright/test'
import { press } from './press'
import { signIn } from './signIn'

test('the invoice list loads its pages while it is scrolled, and a pull repeats the filter', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await signIn(page)
  await page.evaluate(() => (location.hash = '/invoiceListView'))
  await expect(page.getByText('价税合计').first()).toBeVisible()

  const secondPage = page.waitForRequest((request) => !!request.postData()?.startsWith('page=2&'))
  await page.locator('.paged-list').evaluate((list) => (list.scrollTop = list.scrollHeight))
  await secondPage

  await press(page.getByRole('button', { name: '筛选' }))
  await press(page.getByRole('button', { name: '审核不通过', exact: true }))
  await press(page.getByRole('button', { name: '确定' }))
  const row = page.getByRole('button', { name: /7680\.00/ })
  await expect(page.locator('.filter-sheet')).toBeHidden()
  await expect(row).toBeInViewport()

  // The filter's own request is already over, since its row is in view, so this one can only come
  // from a later action and must still carry the status.
  const repeated = page.waitForRequest((request) => /&status=202&/.test(request.postData() ?? ''))
  await row.evaluate((target) => {
    for (const [type, clientY] of [
      ['touchstart', 150],
      ['touchmove', 170],
      ['touchmove', 400],
      ['touchend', 400],
    ] as const) {
      // Built by hand on the row itself, the touches bubble up to the list; they run from 150 down
      // to 400 pixels.
      const touches = [new Touch({ identifier: 1, target, clientX: 100, clientY })]
      target.dispatchEvent(new TouchEvent(type, { touches, bubbles: true, cancelable: true }))
    }
  })
  await repeated

  await press(row)
  await expect(page.getByRole('button', { name: '复制开票' })).toBeInViewport({ ratio: 1 })
})

/*
 * Tests the touch gestures on messages: holding a finger on a home page card and swiping a row
 * aside. Both go through swipe, which keeps the finger down until the expected control shows, so
 * no fixed holding time is needed.
 */
import { expect, test, type Locator } from '@playwright/test'
import { press } from './press'
import { signIn } from './signIn'

/** Puts a finger on the element, moves it to the left, and lifts it once `until` shows. */
async function swipe(element: Locator, left: number, until: Locator): Promise<void> {
  // Hovering scrolls the element into view and waits for it to stand still, so the box measured
  // next is valid.
  await element.hover()
  const touch = await element.page().context().newCDPSession(element.page())
  const box = (await element.boundingBox())!
  const at = (moved: number) => [{ x: box.x + box.width / 2 - moved, y: box.y + box.height / 2 }]
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
  // A distance of 0 sends no movement, which makes it a long press; 120 goes through 36 and 72
  // pixels first.
  if (left)
    for (const part of [0.3, 0.6, 1])
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(left * part) })
  await expect(until).toBeInViewport()
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

test('a long press on a card offers to delete without opening it; a swipe deletes one message', async ({ page }) => {
  await signIn(page, '13800000022')
  const card = page.locator('.news', { hasText: '超额发票消息' })
  const remove = page.getByRole('button', { name: '删除' }).first()
  await swipe(card, 0, remove)
  await press(page.getByRole('button', { name: '取消' }))
  await expect(page).toHaveURL(/#\/tab\/dash$/)

  await press(card.getByRole('button', { name: '查看更多' }))
  const rows = page.locator('.van-swipe-cell')
  await expect(rows.first()).toBeVisible()
  // Counted before the swipe, so that exactly one row less can be expected.
  const count = await rows.count()
  await swipe(rows.first(), 120, remove)
  await press(remove)
  await press(page.getByRole('button', { name: '确定' }))
  await expect(rows).toHaveCount(count - 1)
})

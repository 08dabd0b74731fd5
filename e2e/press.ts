import type { Locator, Page } from '@playwright/test'

const DOUBLE_TAP_MS = 700
const SAME_SPOT_PX = 48

const lastPress = new WeakMap<Page, { x: number; y: number; at: number }>()

/** Clicks or taps as a person does: with a pause where the app would take it for the second half of a double tap. */
export async function press(control: Locator, how: 'click' | 'tap' = 'click'): Promise<void> {
  const page = control.page()
  await control[how]({ trial: true })
  const box = (await control.boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  const last = lastPress.get(page)
  if (last && Math.hypot(x - last.x, y - last.y) < SAME_SPOT_PX)
    await page.waitForTimeout(Math.max(0, last.at + DOUBLE_TAP_MS - Date.now()))
  await control[how]()
  lastPress.set(page, { x, y, at: Date.now() })
}

import { createRequire } from 'node:module'
import { expect, type Page } from '@playwright/test'
import type axeCore from 'axe-core'

const AXE = createRequire(import.meta.url).resolve('axe-core/axe.min.js')
const MOVING = '[class*="-enter-active"], [class*="-leave-active"]'

/** Checks what the page shows with axe-core, once nothing moves. `SHOTS=folder` keeps a picture of it. */
export async function expectAccessible(page: Page, name: string): Promise<void> {
  // Loading it takes a while, in which a toast may begin to fade.
  if (!(await page.evaluate(() => 'axe' in window))) await page.addScriptTag({ path: AXE })
  await expect(page.locator('.overlay')).toBeHidden({ timeout: 15_000 })
  await expect(page.locator(MOVING)).toHaveCount(0)
  if (process.env.SHOTS) await page.screenshot({ path: `${process.env.SHOTS}/${name}.png` })
  const found = await page.evaluate(async (moving) => {
    while (document.querySelector(moving)) await new Promise(requestAnimationFrame)
    const { violations } = await (window as unknown as { axe: typeof axeCore }).axe.run({
      resultTypes: ['violations'],
      rules: { 'label-content-name-mismatch': { enabled: true } },
    })
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .map(({ id, nodes }) => `${id}: ${nodes[0]!.html.slice(0, 160)}`)
  }, MOVING)
  expect.soft(found, name).toEqual([])
}

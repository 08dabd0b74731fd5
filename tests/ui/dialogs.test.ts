/*
 * Checks what the user sees when a dialog cannot be loaded or run, and where a text prompt stands
 * when the keyboard of iOS is open. Both tests start the app first and open the dialog through it.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { logged, openDialog, seen, settled, startApp, told } from '../world'

const fail = (): never => {
  throw new Error('no such field')
}

test.each([
  ["can't be loaded", async () => fail()],
  ['throws in its controller', async () => ({ default: { setup: fail, render: () => h('p') } })],
  ['throws in its layout', async () => ({ default: { render: fail } })],
])('a dialog that %s is logged and told, covers nothing, and opens at the next try', async (_, broken) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await startApp()
  const { defineDialogs, isDialogShown } = await import('@/ui/dialogs')
  const load = vi.fn(async (): Promise<unknown> => ({ default: defineComponent(() => () => h('p', '搜索一下')) }))
  // Only the first load gives the broken dialog. The second gives the working one, so it appears
  // only if the failure was not kept.
  defineDialogs({ searchModal: { title: '搜索', load: load.mockImplementationOnce(broken) } })

  await openDialog('searchModal')
  expect(await told()).toBe('温馨提示: 页面加载失败，请重试')
  expect(isDialogShown('searchModal')).toBe(false)
  expect(JSON.stringify(logged())).toMatch(/页面加载失败.*no such field.*searchModal/)

  await openDialog('searchModal')
  expect(seen()).toContain('搜索一下')
})

test.each([
  ['covers the page, a prompt moves up', [], '25%'],
  ['shortens the page, a prompt stays', [{ name: 'Keyboard', methods: [] }], ''],
])('where the keyboard of iOS %s', async (_, plugins, top) => {
  // The plugins are added before the prompt opens: with Keyboard among them its top stays unset,
  // without it the prompt moves to 25%.
  await startApp({ platform: 'IOS' })
  ;(globalThis as any).Capacitor.PluginHeaders.push(...plugins)
  const { askText } = await import('@/ui/popups')
  void askText('拒绝原因', { lifts: true })
  await settled()
  await new Promise((resolve) => setTimeout(resolve, 450))
  expect(document.querySelector<HTMLElement>('.van-dialog')!.style.top).toBe(top)
})

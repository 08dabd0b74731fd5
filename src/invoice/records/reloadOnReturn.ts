import { onEnter, screens, whileOpen } from '@/ui/navigation'
import { showNotice } from '@/ui/popups'
import { once } from '@/ui/waiting'

/**
 * For a screen that was handed its invoice: loads it again on a return, since it may have been reversed meanwhile.
 * `reload` gives nothing when the record didn't arrive. The returned function runs an action that needs the current
 * record, and first repeats a reload that has failed.
 */
export function reloadOnReturn(reload: () => Promise<unknown>) {
  const isOpen = whileOpen()
  let isOutdated = false

  async function update(): Promise<void> {
    isOutdated = true
    if (await reload()) isOutdated = false
  }
  onEnter(() => screens.ahead && update())

  return once(async (act: () => unknown) => {
    if (isOutdated) await update()
    if (!isOpen()) return
    if (isOutdated) void showNotice('网络请求失败')
    else void act()
  })
}

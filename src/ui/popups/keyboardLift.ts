import { Capacitor } from '@capacitor/core'
import { onUnmounted, shallowRef } from 'vue'

/**
 * Without the plugin `Keyboard`, the keyboard of iOS covers the page instead of shortening it. A popup then moves up
 * while it is typed into.
 */
export function keyboardLift() {
  const isCovered = Capacitor.getPlatform() === 'ios' && !Capacitor.isPluginAvailable('Keyboard')
  const lifted = shallowRef(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  function lift(up: boolean, afterMs: number): void {
    clearTimeout(timer)
    if (isCovered) timer = setTimeout(() => (lifted.value = up), afterMs)
  }
  onUnmounted(() => clearTimeout(timer))
  return { lifted, scrollUp: () => lift(true, 400), scrollDown: () => lift(false, 300) }
}

import { Capacitor } from '@capacitor/core'
import { onUnmounted, shallowRef } from 'vue'

/** The keyboard of iOS covers the page instead of shortening it, so a popup moves up while it is typed into. */
export function keyboardLift() {
  const lifted = shallowRef(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  function lift(up: boolean, afterMs: number): void {
    clearTimeout(timer)
    if (Capacitor.getPlatform() === 'ios') timer = setTimeout(() => (lifted.value = up), afterMs)
  }
  onUnmounted(() => clearTimeout(timer))
  return { lifted, scrollUp: () => lift(true, 400), scrollDown: () => lift(false, 300) }
}

import { onUnmounted } from 'vue'

interface Message {
  /** "ShowTabbar" with a tab's position, or "ShowMask" with "1" to lock the tab bar and "0" to free it. */
  key: string
  value: string | number
}

const listeners = new Set<(message: Message) => void>()

/** How a page reaches the tab shell. */
export const TabbarEvent = {
  post: (message: Message) => listeners.forEach((listener) => listener(message)),
  /** For a component: listens for as long as it lives. */
  onMessage(listener: (message: Message) => void): void {
    listeners.add(listener)
    onUnmounted(() => listeners.delete(listener))
  },
}

import { reactive } from 'vue'
import { Level, takeBackKey } from './backKey'

/** The one loading overlay. It keeps no count: whoever takes it down takes it down for all. */
export const overlay = reactive({ shown: false, text: '' })

let release: (() => void) | undefined

export function showLoading(text = ''): void {
  overlay.text = text
  overlay.shown = true
  release ??= takeBackKey(Level.overlay, () => {})
}

export function hideLoading(): void {
  overlay.shown = false
  release?.()
  release = undefined
}

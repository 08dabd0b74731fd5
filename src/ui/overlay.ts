import { reactive } from 'vue'
import { Level, takeBackKey } from './backKey'

/** The one loading overlay. It keeps no count: whoever takes it down takes it down for all, unless it is held. */
export const overlay = reactive({ shown: false, text: '' })

let isAsked = false
let isHeld = false
let release: (() => void) | undefined

function update(): void {
  overlay.shown = isAsked || isHeld
  if (overlay.shown) return void (release ??= takeBackKey(Level.overlay, () => {}))
  release?.()
  release = undefined
}

export function showLoading(text = ''): void {
  overlay.text = text
  isAsked = true
  update()
}

export function hideLoading(): void {
  isAsked = false
  update()
}

/** Keeps it up, whatever other replies arrive meanwhile, until the returned function is called. */
export function holdLoading(): () => void {
  overlay.text = ''
  isHeld = true
  update()
  return () => {
    isHeld = false
    update()
  }
}

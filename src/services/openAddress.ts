import { hasNativeSide, NativeBridge } from '@/platform/native'

/** Addresses that come from outside are opened only when they are web pages. */
export const isWebAddress = (address: unknown): address is string =>
  typeof address === 'string' && /^https?:\/\//i.test(address)

const SAME_TAP_MS = 1500
let last = { target: '', at: 0 }

/** Debounces taps on the same target while its page or app is opening. */
export function isFirstTap(target: string): boolean {
  const since = Date.now() - last.at
  const isRepeat = last.target === target && since >= 0 && since < SAME_TAP_MS
  last = { target, at: Date.now() }
  return !isRepeat
}

/** Opens a page inside the app, under a bar that closes it. */
export function openInApp(address: string, title = ''): void {
  if (hasNativeSide()) NativeBridge.tell('openBrowserWithUrl', address, title)
  else window.open(address, '_blank', 'noopener')
}

import { onScopeDispose } from 'vue'

export interface OrderReloadOptions {
  /** Reloads the detail only if it shows this order. */
  only?: string
  /** A failed load shows its retry line but no alert, so that another alert stays in front. */
  isQuiet?: boolean
}

const listeners = new Set<(reload: OrderReloadOptions) => void>()

/** Reloads the order of the open order detail. Without one it does nothing. */
export const initOrderDetail = (reload: OrderReloadOptions = {}) => listeners.forEach((listener) => listener(reload))

/** For the order detail's controller: runs `listener` at each `initOrderDetail` while the screen exists. */
export function onInitOrderDetail(listener: (reload: OrderReloadOptions) => void): void {
  listeners.add(listener)
  onScopeDispose(() => listeners.delete(listener))
}

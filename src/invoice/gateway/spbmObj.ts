import { onNewSession } from '@/session/session'

/** Hands one value from a screen to the next, and to nobody who signs in later. */
function holder<T>(nothing: () => T) {
  let held = nothing()
  onNewSession(() => (held = nothing()))
  return {
    setter(value: T): void {
      held = value
    },
    /** The value itself, not a copy. */
    getter: () => held,
  }
}

/** The goods code, or the tax classification, that was tapped. */
export const spbmObj = holder((): Record<string, any> => ({}))
/** The device's whole goods list. */
export const spbmDetailObj = holder((): Record<string, any>[] => [])

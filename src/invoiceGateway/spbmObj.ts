import { onNewSession } from '@/session/session'

/** Holds one value until the session ends. */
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

/** The tax classification that was chosen in the code tree, for the add screen beneath it. */
export const spbmObj = holder((): Record<string, any> => ({}))
/** The device's whole goods list. */
export const spbmDetailObj = holder((): Record<string, any>[] => [])

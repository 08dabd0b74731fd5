import { watch } from 'vue'
import { isDialogShown, type DialogName } from './dialogs'

type Same = () => boolean

/**
 * For the controller of a dialog, which outlives its openings: runs `begin` at each of them. Take
 * `const same = thisOpening()` before a request, and drop the response when `same()` no longer holds.
 */
export function useOpening(name: DialogName, begin?: (same: Same) => void): () => Same {
  let opening = 0
  const thisOpening = () => {
    const mine = opening
    return () => mine === opening
  }
  watch(
    () => isDialogShown(name),
    (shown) => {
      opening++
      if (shown) begin?.(thisOpening())
    },
    { immediate: true, flush: 'sync' },
  )
  return thisOpening
}

import { watch } from 'vue'
import { pressBackKey, backKeyHandlerCount } from '../backKey'
import { back, screens, type Visit } from './index'

const currentEntry = (): number => history.state?.entry ?? 0

/**
 * For a page in a web view, which gets no back key: there the key steps back in the browser's history, and closes the
 * view when there is none. So each screen above the first has a history entry, and so has each open popup.
 */
export function followHistory(addressOf: (visit: Visit) => string): void {
  // Not 0 after a reload.
  const first = currentEntry()
  let entry = first
  /** Whether the next `popstate` comes from our own `history.go`. */
  let isTravelling = false
  let stepsBack = 0

  function matchEntries(): void {
    const visits = screens.all
    if (isTravelling || stepsBack || !visits.length) return
    const wanted = first + visits.length - 1 + backKeyHandlerCount.value
    while (entry < wanted) {
      const visit = visits[++entry - first] ?? screens.current!
      history.pushState({ entry }, '', addressOf(visit))
    }
    if (entry === wanted) return history.replaceState(history.state, '', addressOf(screens.current!))
    isTravelling = true
    history.go(wanted - entry)
  }

  async function stepBack(count: number): Promise<void> {
    const isRunning = stepsBack > 0
    stepsBack += count
    if (isRunning) return
    for (; stepsBack > 0; stepsBack--) if (!pressBackKey()) await back()
    matchEntries()
  }

  watch([() => screens.current, backKeyHandlerCount], matchEntries)
  window.addEventListener('popstate', () => {
    const left = entry
    entry = currentEntry()
    if (entry < first) return location.reload()
    const count = isTravelling ? 0 : Math.max(0, left - entry)
    isTravelling = false
    void stepBack(count)
  })
}

import type { Directive } from 'vue'

const HOLD_MS = 600
const MOST_DRIFT_PX = 10

const handlers = new WeakMap<HTMLElement, () => unknown>()
const placeOf = (event: Event) => (event as TouchEvent).touches?.[0] ?? (event as MouseEvent)

function listen(element: HTMLElement): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start = { clientX: 0, clientY: 0 }
  let wasHeld = false
  const cancel = () => clearTimeout(timer)

  function hold(): void {
    cancel()
    if (wasHeld || !element.isConnected) return
    wasHeld = true
    handlers.get(element)?.()
  }

  function press(event: Event): void {
    cancel()
    start = placeOf(event)
    wasHeld = false
    timer = setTimeout(hold, HOLD_MS)
  }

  function move(event: Event): void {
    const { clientX, clientY } = placeOf(event)
    if (Math.hypot(clientX - start.clientX, clientY - start.clientY) > MOST_DRIFT_PX) cancel()
  }

  for (const name of ['touchstart', 'mousedown']) element.addEventListener(name, press, { passive: true })
  for (const name of ['touchmove', 'mousemove']) element.addEventListener(name, move, { passive: true })
  for (const name of ['touchend', 'touchcancel', 'mouseup', 'mouseleave']) element.addEventListener(name, cancel)
  // Android reports a long press itself, and then cancels the touch.
  element.addEventListener('contextmenu', (event) => {
    event.preventDefault()
    hold()
  })
  // Lifting the finger must neither tap the element nor close what the press has opened.
  element.addEventListener('touchend', (event) => wasHeld && event.cancelable && event.preventDefault())
  element.addEventListener('click', (event) => wasHeld && event.stopImmediatePropagation(), true)
}

/** `v-long-press="handler"`: runs the handler in place of a tap when the element is held. */
export const vLongPress: Directive<HTMLElement, () => unknown> = (element, { value }) => {
  if (!handlers.has(element)) {
    element.style.cssText += '-webkit-user-select: none; user-select: none; -webkit-touch-callout: none'
    listen(element)
  }
  handlers.set(element, value)
}

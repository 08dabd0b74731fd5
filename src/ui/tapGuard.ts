// The second tap of a double tap lands on whatever the first one opened, such as a prompt's "确定". It must do nothing.

const DOUBLE_TAP_MS = 600
const SAME_SPOT_PX = 32
const CONTROLS = 'a, button, input, label, select, textarea, [role], [tabindex], .van-cell'

/** Where and when the last tap was, ignored or not. */
let last = { x: 0, y: 0, at: -Infinity }
/** What the last tap that counted has hit. */
let counted: ReturnType<typeof controlOf> | undefined

/** A button whose text has changed is another control. Everything within `data-one-control` is one. */
function controlOf({ target }: Event) {
  const hit = target as Element
  const element = hit.closest('[data-one-control]') ?? hit.closest(CONTROLS) ?? hit
  const control = (element as HTMLLabelElement).control ?? element
  return { control, text: control.matches('button') ? control.textContent : '' }
}

function isSecondTap(event: MouseEvent): boolean {
  const { control, text } = controlOf(event)
  return (
    event.timeStamp - last.at < DOUBLE_TAP_MS &&
    Math.hypot(event.clientX - last.x, event.clientY - last.y) < SAME_SPOT_PX &&
    (control !== counted?.control || text !== counted.text)
  )
}

/** Notes a tap and tells whether it may act. For controls that act before the click, as on `pointerdown`. */
export function tapCounts(event: MouseEvent): boolean {
  const counts = !isSecondTap(event)
  if (counts) counted = controlOf(event)
  last = { x: event.clientX, y: event.clientY, at: event.timeStamp }
  return counts
}

function ignore(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** The press of a second tap is ignored too, or it would move the focus. */
function guardPress(event: MouseEvent): void {
  if (event.detail && isSecondTap(event) && !tapCounts(event)) ignore(event)
}

function guardClick(event: MouseEvent): void {
  if (event.detail && !tapCounts(event)) ignore(event)
}

/** Guards every control of the page. Clicks made by keyboard or code have no `detail`, and always count. */
export function guardTaps(): void {
  window.addEventListener('mousedown', guardPress, true)
  window.addEventListener('click', guardClick, true)
}

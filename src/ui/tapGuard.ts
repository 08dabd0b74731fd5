// The second tap of a double tap lands on whatever the first one opened, such as a prompt's "确定". It must do nothing.

const DOUBLE_TAP_MS = 600
const SAME_SPOT_PX = 32
/** For the buttons of a prompt that has just opened. The rows of a list lie closer together. */
const SAME_SPOT_IN_PROMPT_PX = 48
const CONTROLS = 'a, button, input, label, select, textarea, [role], [tabindex], .van-cell'

/** Where and when the last tap was, ignored or not. */
let last = { x: 0, y: 0, at: -Infinity }
/** What the last tap that counted has hit. */
let counted: ReturnType<typeof controlOf> | undefined
/** The click of an ignored press is ignored too, however late it comes. */
let isPressIgnored = false

/** A button whose text has changed is another control. Everything within `data-one-control` is one. */
function controlOf({ target }: Event) {
  const hit = target as Element
  const element = hit.closest('[data-one-control]') ?? hit.closest(CONTROLS) ?? hit
  const control = (element as HTMLLabelElement).control ?? element
  return { control, text: control.matches('button') ? control.textContent : '' }
}

function sameSpotPx(control: Element): number {
  const prompt = control.matches('button') && control.closest('.van-dialog')
  return prompt && !prompt.contains(counted?.control ?? null) ? SAME_SPOT_IN_PROMPT_PX : SAME_SPOT_PX
}

function isSecondTap(event: MouseEvent): boolean {
  const { control, text } = controlOf(event)
  return (
    event.timeStamp - last.at < DOUBLE_TAP_MS &&
    Math.hypot(event.clientX - last.x, event.clientY - last.y) < sameSpotPx(control) &&
    (control !== counted?.control || text !== counted.text)
  )
}

/** Notes a tap and tells whether it may act. For controls that act before the click, as on `pointerdown`. */
export function tapCounts(event: MouseEvent): boolean {
  const counts = !isSecondTap(event)
  const hit = controlOf(event)
  if (counts) counted = hit
  // Quick taps on back arrows go back one screen after the other.
  if (counts || !hit.control.matches('[aria-label="返回"]'))
    last = { x: event.clientX, y: event.clientY, at: event.timeStamp }
  return counts
}

function ignore(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** The press of a second tap is ignored too, or it would move the focus. */
function guardPress(event: MouseEvent): void {
  isPressIgnored = event.detail > 0 && isSecondTap(event) && !tapCounts(event)
  if (isPressIgnored) ignore(event)
}

function guardClick(event: MouseEvent): void {
  if (event.detail && (isPressIgnored || !tapCounts(event))) ignore(event)
}

/** Guards every control of the page. Clicks made by keyboard or code have no `detail`, and always count. */
export function guardTaps(): void {
  window.addEventListener('mousedown', guardPress, true)
  window.addEventListener('click', guardClick, true)
}

/*
 * Checks which of several quick taps reach their control. Each tap is sent as a press and a click
 * with made-up times and positions, and a control that gets the click writes its name into a
 * shared list, so a swallowed tap leaves no name.
 */
import { beforeEach, expect, test } from 'vitest'
import { guardTaps } from '@/ui/tapGuard'

/** The name of a control, how many pixels from the first tap it is hit, and when the finger goes down and lifts. */
type Tap = [name: string, px: number, downMs: number, upMs?: number]

let start = 0
let acted: string[] = []

function tap([name, px, downMs, upMs = downMs]: Tap): void {
  // Takes the first match, so once a back arrow has removed itself, the next of that name gets the
  // tap.
  const control = document.querySelector(`[aria-label="${name}"]`)!
  for (const [type, ms] of [['mousedown', downMs] as const, ['click', upMs] as const]) {
    // A detail of 1 marks a click made by a pointer; one made by the keyboard has 0.
    const event = new MouseEvent(type, { detail: 1, clientX: px, bubbles: true, cancelable: true })
    // The browser sets timeStamp and it cannot be assigned, so a property of the event itself
    // hides it.
    Object.defineProperty(event, 'timeStamp', { value: start + ms })
    control.dispatchEvent(event)
  }
}

beforeEach(() => {
  guardTaps()
  // Ten seconds lie between two tests, so that the last tap of one is not near the first of the
  // next.
  start += 10_000
  acted = []
  document.body.innerHTML = `
    <button aria-label="退款"></button><button aria-label="下一行"></button>
    <button aria-label="返回"></button><button aria-label="返回"></button><button aria-label="返回"></button>
    <div class="van-dialog" role="dialog">
      <div class="van-cell" aria-label="清单"></div><button aria-label="确定"></button>
    </div>`
  for (const control of document.querySelectorAll('[aria-label]'))
    control.addEventListener('click', () => {
      const name = control.getAttribute('aria-label')!
      acted.push(name)
      // The arrow of the screen behind takes its place.
      if (name === '返回') control.remove()
    })
})

const backAt = (...times: number[]) => times.map((ms): Tap => ['返回', 0, ms])

// The distances lie close to the limits: 31 px is still the same spot and 33 px is not, but for a
// prompt over the page 47 px is too near. An ignored tap at 500 ms makes the one at 1000 ms too
// early as well, whereas back arrows are measured from the last that counted: 600 passes and 750
// does not. The press decides, so 550 is too early even if the finger lifts at 650.
test.each<[what: string, taps: Tap[], acted: string[]]>([
  [
    'the next row counts',
    [
      ['退款', 0, 0],
      ['下一行', 33, 200],
    ],
    ['退款', '下一行'],
  ],
  [
    'the same spot does not, and starts the time anew',
    [
      ['退款', 0, 0],
      ['下一行', 31, 500],
      ['下一行', 31, 1000],
    ],
    ['退款'],
  ],
  [
    "a prompt's button close by does not",
    [
      ['退款', 0, 0],
      ['确定', 47, 200],
    ],
    ['退款'],
  ],
  [
    "a prompt's button further away counts",
    [
      ['退款', 0, 0],
      ['确定', 49, 200],
    ],
    ['退款', '确定'],
  ],
  [
    'the button below a choice in the same prompt counts',
    [
      ['清单', 0, 0],
      ['确定', 33, 200],
    ],
    ['清单', '确定'],
  ],
  ['the next back arrow does not', backAt(0, 200), ['返回']],
  ['back arrows, six times, counts once in 600 ms', backAt(0, 150, 300, 450, 600, 750), ['返回', '返回']],
  [
    'a back arrow does not when its press came too early',
    [
      ['返回', 0, 0],
      ['返回', 0, 550, 650],
    ],
    ['返回'],
  ],
])('a quick tap on %s', (_, taps, expected) => {
  taps.forEach(tap)
  expect(acted).toEqual(expected)
})

test('a button whose text has changed is another control', () => {
  // The index serves as the time, so the taps are 1 ms apart. The second 接单 is ignored, and 退货
  // counts at once.
  for (const [ms, text] of ['接单', '接单', '退货'].entries()) {
    document.querySelector('[aria-label="退款"]')!.textContent = text
    tap(['退款', 0, ms])
  }
  expect(acted).toEqual(['退款', '退款'])
})

/*
 * Tests the home page: which requests an entry, a pull and the refresh button cause, whose figures
 * are shown, and how model, login and settings shape what is visible. Answers are prepared at the
 * simulated back end, the app is started, and the page is read as text or the sent requests are
 * counted. Since the start itself sends requests, later steps count from a remembered position.
 */
import { describe, expect, test } from 'vitest'
import { appears, backend, phone, seen, settled, signedInAs, startApp, tap } from '../world'

const PANEL = '/api/bizApp/statistic/panel'
const ENTRIES = '/api/mall/entry/list'
const BANNERS = '/api/bizApp/advert/query'
const FOOTER = '/api/vovudOru/getMerchantConfigInfo'
const SWITCH = '/api/posPlat/merchant/queryconfig'
const MESSAGES = '/api/push/send'

/** What the home page itself asked for, and how often. */
function asked(from = 0): Record<string, number> {
  // `from` is a position in the list of sent requests, so passing its earlier length counts what
  // came since. A path that was not asked for has no key, which is why "nothing" is an empty
  // object.
  const counts: Record<string, number> = {}
  for (const { path } of backend.sent.slice(from))
    if ([PANEL, ENTRIES, BANNERS, FOOTER, SWITCH, MESSAGES].includes(path)) counts[path] = (counts[path] ?? 0) + 1
  return counts
}

/** What a pull to refresh does. */
async function pull() {
  const { initHomepageStatistic } = await import('@/homeFigures/statistic')
  initHomepageStatistic()
  await settled()
}

describe('what it asks for', () => {
  test('signed out only the footer', async () => {
    await startApp()
    expect(asked()).toEqual({ [FOOTER]: 1 })
    const before = backend.sent.length
    await pull()
    expect(asked(before)).toEqual({})
    expect(seen()).toContain('本日收款 0')
  })

  // The switch is asked for twice because there are two of them, payments and third-party orders.
  // A pull leaves out footer, banners and entries; the refresh button fetches figures and entries
  // but no messages.
  test.each([
    ['13800000001', 4],
    // Payments only: the other messages are the merchant's, or take another right.
    ['13800000002', 1],
    ['13800000004', 1],
  ])('%s asks for %i kinds of messages, and a pull asks for less than an entry', async (login, kinds) => {
    signedInAs(login)
    await startApp()
    // The start fetches the entries as well.
    expect(asked()).toMatchObject({ [FOOTER]: 1, [BANNERS]: 1, [PANEL]: 1, [SWITCH]: 2, [MESSAGES]: kinds })

    let before = backend.sent.length
    await pull()
    expect(asked(before)).toEqual({ [PANEL]: 1, [SWITCH]: 2, [MESSAGES]: kinds })
    before = backend.sent.length
    document.querySelector<HTMLElement>('[aria-label="刷新"]')!.click()
    await settled()
    expect(asked(before)).toEqual({ [PANEL]: 1, [ENTRIES]: 1 })
  })
})

test('the figures are those of the newest question and of the account that is signed in', async () => {
  signedInAs('13800000001')
  // The first answer is held back while a new session begins. It then belongs to the earlier
  // session, so it must be dropped and the figure stays "--".
  const release = backend.hold(PANEL)
  await startApp()
  const { beginSession } = await import('@/session/session')
  beginSession()
  release()
  await settled()
  expect(seen()).toContain('本日收款 --')

  backend.answer(PANEL, { code: 0, data: { trans_today: '12.00' } })
  await pull()
  expect(seen()).toContain('本日收款 12.00')
  backend.fail(PANEL)
  // Holding the failing request splits it in two: the figure must already be "--" while the
  // question is open, and must remain so once it has failed.
  const fail = backend.hold(PANEL)
  await pull()
  expect(seen()).toContain('本日收款 --')
  expect(document.querySelector('.panel')!.className).toContain('old')
  fail()
  await settled()
  expect(seen()).toContain('本日收款 --')
})

// Only the value 0 turns a switch off. Without a value it counts as on, but nothing is stored, so
// an assumed value is never saved as if it had been read.
test.each([
  [{ value: '0' }, false, '0'],
  [{ value: 1 }, true, '1'],
  [{}, true, null],
])('the message switch %j is on: %s', async (data, isOn, stored) => {
  signedInAs('13800000001')
  backend.answer(SWITCH, { code: '0', data })
  await startApp()
  const { switches } = await import('@/homeFigures/statistic')
  expect(switches).toEqual({ paymentMsg: isOn, thirdOrderMsg: isOn })
  expect(localStorage.getItem('paymentMsg')).toBe(stored)
})

test('at each entry the message switches are unknown until they have been read again', async () => {
  signedInAs('13800000001')
  await startApp()
  const { switches } = await import('@/homeFigures/statistic')
  expect(switches.paymentMsg).toBe(true)
  // Just the next reading fails. Going to another tab and back is a new entry, so the earlier
  // `true` must give way to `undefined` and not be kept as if it were current.
  backend.fail(SWITCH)
  await tap('我的')
  await appears('云音箱配置')
  await tap('首页')
  expect(switches.paymentMsg).toBeUndefined()
})

// The name before the slogan is dropped with the setting 1 on the MI 9 and with 0 on the A930;
// without a setting both keep it. The leading space in the expected text tells a slogan standing
// alone from one that follows the name and its comma.
test.each([
  ['MI 9', 0, '柯维融合，为新零售融合赋能'],
  ['MI 9', 1, ' 为新零售融合赋能'],
  ['MI 9', undefined, '柯维融合，为新零售融合赋能'],
  ['A930', 0, ' 为新零售融合赋能'],
  ['A930', undefined, '柯维融合，为新零售融合赋能'],
])('on a %s with the setting %s the footer is "%s"', async (model, otherConfig, footer) => {
  backend.answer(
    FOOTER,
    otherConfig === undefined ? { code: 1 } : { code: 0, result: { channels_info: { otherConfig } } },
  )
  await startApp({ model })
  expect(seen()).toContain(footer)
})

test('a banner opens its page, and only a page of the web', async () => {
  signedInAs('13800000001')
  // `redirect_path` comes first, and an empty one gives way to `redirect_url`. The third address
  // is not a web page and the fourth banner has none, so four clicks open two pages.
  const result = [
    { image_url: 'a.png', redirect_path: 'https://shop.example/a', redirect_url: 'https://shop.example/b' },
    { image_url: 'b.png', redirect_path: '', redirect_url: 'https://shop.example/b' },
    { image_url: 'c.png', redirect_url: 'javascript:alert(1)' },
    { image_url: 'd.png' },
  ]
  backend.answer(BANNERS, { code: 0, result })
  await startApp()
  for (const slide of document.querySelectorAll<HTMLElement>('.van-swipe-item')) slide.click()
  // The fake clock is not used in this file, so this is real waiting time before the calls are
  // counted.
  await new Promise((resolve) => setTimeout(resolve, 550))
  expect(phone.callsOf('AppVersion.openBrowserWithUrl')).toEqual([
    { arguments: ['https://shop.example/a', ''] },
    { arguments: ['https://shop.example/b', ''] },
  ])
})

test.each([
  ['MI 9', ['收款', '开票', '刷新'], '本日收款'],
  ['K9', ['刷新'], '本月税额'],
  ['P1000', [], ''],
])('a %s has the buttons %j', async (model, buttons, first) => {
  signedInAs('13800000001')
  await startApp({ model })
  const found = [...document.querySelectorAll('.home [aria-label]')].map((button) => button.getAttribute('aria-label'))
  // Labels that begin with 第 are left out, so that just the page's own buttons are compared.
  expect(found.filter((label) => !label!.startsWith('第'))).toEqual(buttons)
  expect(seen()).toContain(first)
})

test('a terminal that has named its model once leaves out what it lacks from the first picture on', async () => {
  await startApp({ model: 'K9' })
  // The model is never answered on the second start. The page can leave out the payment button
  // only if it remembers the model from the first start.
  phone.answer('Device.getInfo', () => new Promise(() => {}))
  await startApp()
  expect(seen()).toContain('本月税额')
  expect(document.querySelector('[aria-label="收款"]')).toBeNull()
})

test('the home page is where every way back ends', async () => {
  await startApp()
  const { go, screens } = await import('@/ui/navigation')
  await go('settingMng')
  await go('tab.dash')
  // Returning to the home tab clears the way back, so the settings screen must not lie behind it.
  expect(screens.behind).toBeUndefined()
})

/*
 * Starts the signed-in app while its requests are lost and checks how it recovers. The list of
 * entries is the key: as long as it is lost, a retry line stands on the home tab, and a tap, a
 * pull, a return to the app or a 30 s timer asks for it again. Once it arrives, the other lost
 * requests of the start are sent too. The tests count requests per address, so they empty
 * `backend.sent` before the step they measure. Time is faked and moves only through `pass`.
 */
import { describe, expect, test, vi } from 'vitest'
import {
  backend,
  lost,
  pass,
  phone,
  pullDown,
  seen,
  settled,
  signedInAs,
  signOut,
  startApp,
  tap,
  visible,
} from '../world'

const ENTRIES = '/api/mall/entry/list'
const RETRY = '加载失败，点击重试'

/** How often each address was asked. */
function asked(): Record<string, number> {
  const counts: Record<string, number> = {}
  for (const { path } of backend.sent) counts[path] = (counts[path] ?? 0) + 1
  return counts
}

/**
 * Of the three models tested only WPOS-3 lacks the full mode. It checks no version, and a recovery
 * by pull costs it 2 * 2 = 4 push requests where the others send 4 * 2 = 8.
 */
const isFullMode = (model: string) => model !== 'WPOS-3'

/** What a start loads, and once more when the list arrives after all. A pull loads the figures and cards as well. */
const loaded = (model: string, pulls = 0) => ({
  '/api/bizApp/statistic/panel': 1 + pulls,
  '/api/posPlat/merchant/queryconfig': 2 * (1 + pulls),
  '/api/push/send': (isFullMode(model) ? 4 : 2) * (1 + pulls),
  '/api/bizApp/advert/query': 1,
  '/api/vovudOru/getMerchantConfigInfo': 1,
  '/api/merchant/get/property': 1,
  '/api/jsqdmall/rizi/register': 1,
  '/api/merchant/merchantAppendInfo': 1,
  ...(isFullMode(model) && { '/api/merchant/check/version': 1 }),
})

function stopClock() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
}

/** Starts a signed-in app whose requests are all lost, on a phone that has had a network before. */
async function startWithoutNetwork(model = 'MI 9', login = '13800000001') {
  // The clock must be replaced before the app starts, or timers set during the start would run on
  // real time and `pass` couldn't move them.
  stopClock()
  signedInAs(login)
  localStorage.userProperty = '{"channelId":7}'
  backend.fail()
  await startApp({ model })
  await pass(5000)
  // Drops what the failed start has sent, so that later counts cover the recovery alone.
  backend.sent.length = 0
}

async function resume() {
  phone.toForeground()
  await settled()
}

test.each(['MI 9', 'K9', 'WPOS-3'])(
  'a %s that starts with a network sends each request of the start once',
  async (model) => {
    stopClock()
    signedInAs('13800000001')
    await startApp({ model })
    await pass(60_000)
    expect(asked()).toEqual({
      ...loaded(model),
      // The phone names its model only after the cards have been requested.
      '/api/push/send': 4,
      [ENTRIES]: 3,
      '/api/posPlat/pos/info': 2,
      '/api/bizApp/getMerchantStatus': 1,
      '/api/posPlat/merchant/config': 1,
      '/api/pos/key': 1,
      '/api/invoice/constants': 1,
      '/api/invoice/limit/search': 1,
      ...(isFullMode(model) && { '/api/trans/constants': 1, '/api/order/constants': 1 }),
    })
  },
)

describe.each(['MI 9', 'K9', 'WPOS-3'])('a %s that starts without a network', (model) => {
  test.each([
    ['a tap on the retry line', () => tap(RETRY), 0],
    ['a pull', pullDown, 1],
    ['a return to the app', resume, 0],
    ['30 s of waiting', () => pass(30_000), 0],
  ])('gets its entries by %s, and what else the start has lost', async (_, trigger, pulls) => {
    // Each trigger is used twice: first while requests still fail, where one retry line must
    // remain, then with the network back.
    await startWithoutNetwork(model)
    expect(visible('.home .load-status').map((line) => seen(line))).toEqual([RETRY])
    await trigger()
    expect(visible('.home .load-status').map((line) => seen(line))).toEqual([RETRY])

    backend.restore()
    backend.sent.length = 0
    await trigger()
    expect(seen()).not.toContain(RETRY)
    expect(seen()).toContain('开票')
    // An arriving list is requested twice in all, while a refused one is requested once: the
    // second request belongs to the loading of the rest.
    expect(asked()).toMatchObject({ ...loaded(model, pulls), [ENTRIES]: 2 })
    expect(visible('.overlay, [role=dialog]')).toEqual([])

    // After the recovery the timer must be silent; 90 s would have held three more questions.
    backend.sent.length = 0
    await pass(90_000)
    expect(backend.sentTo(ENTRIES)).toEqual([])
  })
})

test('the timer asks every 30 s, silently, and not in the background', async () => {
  await startWithoutNetwork()
  await pass(90_000)
  // 90 s at one question per 30 s make three, and the equal total shows that the timer asks for
  // nothing else.
  expect(backend.sentTo(ENTRIES)).toHaveLength(3)
  expect(backend.sent).toHaveLength(3)
  expect(visible('.overlay, [role=dialog]')).toEqual([])

  phone.toBackground()
  await pass(90_000)
  expect(backend.sentTo(ENTRIES)).toHaveLength(3)
  // The return asks at once, which makes four, and the next timer question follows 30 s later as
  // the fifth.
  await resume()
  expect(backend.sentTo(ENTRIES)).toHaveLength(4)
  await pass(30_000)
  expect(backend.sentTo(ENTRIES)).toHaveLength(5)
})

// Both replies are answers, not losses, so the retry line goes away.
test.each([
  ['a refusal', { code: 5, rows: [] }],
  ['a list without entries', { code: 0, rows: [] }],
])('%s ends the questions until the next loss', async (_, reply) => {
  await startWithoutNetwork()
  backend.answer(ENTRIES, reply)
  await pass(30_000)
  expect(seen()).not.toContain(RETRY)
  backend.restore()
  // Requests fail again from here, yet neither timer, pull nor return asks. Only the refresh
  // button does, and its loss brings the retry line back.
  backend.fail()
  backend.sent.length = 0
  await pass(60_000)
  await pullDown()
  await resume()
  expect(backend.sentTo(ENTRIES)).toEqual([])
  await tap('刷新')
  expect(seen()).toContain(RETRY)
})

test('what the start has lost is loaded when the list arrives after a refusal', async () => {
  await startWithoutNetwork()
  backend.restore()
  backend.answer(ENTRIES, { code: 5 })
  await tap(RETRY)
  // A refusal loads nothing else. The remaining requests stay due until a list does arrive, here
  // by the refresh below.
  expect(asked()).toEqual({ [ENTRIES]: 1 })
  backend.restore()
  await tap('刷新')
  expect(asked()).toMatchObject({ '/api/bizApp/advert/query': 1, '/api/jsqdmall/rizi/register': 1 })
})

test('two questions at once load the rest once, and a lost one takes nothing back', async () => {
  await startWithoutNetwork()
  backend.restore()
  const release = backend.hold(ENTRIES)
  // The timer's question is still held when the pull adds a second one, so both answers arrive
  // together.
  await pass(30_000)
  await pullDown()
  release()
  await settled()
  // Three list requests are the two questions and one more from loading the rest, which ran once
  // only.
  expect(asked()).toMatchObject({ [ENTRIES]: 3, '/api/bizApp/advert/query': 1, '/api/jsqdmall/rizi/register': 1 })

  // This loss comes after a list has been shown, and the entries must stay on the screen.
  const lose = backend.hold(ENTRIES)
  backend.fail(ENTRIES)
  await tap('刷新')
  lose()
  await settled()
  expect(seen()).toContain('开票')
})

test.each([
  ['answered', (release: object) => release],
  ['lost', lost],
])('a new version is offered once, while the first check is pending and then %s', async (_, first) => {
  const VERSION = '/api/merchant/check/version'
  const release = { code: 0, latest: 9999, latestPatchVersion: '9.9.9', needalert: 1 }
  const answer = backend.hold(VERSION)
  // The reply installs the lasting answer before it returns, so the first check gets
  // `first(release)` and later ones the plain release.
  backend.answer(VERSION, () => (backend.answer(VERSION, release), first(release)))
  // The first list request is lost and the following ones succeed with no rows.
  backend.answer(ENTRIES, () => (backend.answer(ENTRIES, { code: 0, rows: [] }), lost()))
  signedInAs('13800000001')
  await startApp()
  // Two advert requests show that the loading ran twice while the version check was still held.
  expect(backend.sentTo('/api/bizApp/advert/query')).toHaveLength(2)
  answer()
  await settled()
  expect(seen().match(/检测到新版本/g)).toHaveLength(1)
})

test('a logout ends the questions, and the next merchant has a start of their own', async () => {
  await startWithoutNetwork()
  const release = backend.hold(ENTRIES)
  await pass(30_000)
  await signOut()
  await tap('首页')
  expect(seen()).not.toContain(RETRY)
  backend.sent.length = 0
  await pass(60_000)
  expect(backend.sentTo(ENTRIES)).toEqual([])

  backend.restore()
  // The question of the merchant who signed out is answered only now, and the next one must still
  // send a list request of their own.
  release()
  signedInAs('13800000021')
  const [{ beginSession }, { startOver }] = await Promise.all([
    import('@/session/session'),
    import('@/account/startOver'),
  ])
  beginSession()
  await startOver('tab.dash')
  await settled()
  expect(seen()).toContain('开票')
  expect(asked()).toMatchObject({ [ENTRIES]: 1, '/api/bizApp/advert/query': 1 })
  expect(backend.sentTo('/api/jsqdmall/rizi/register')).toEqual([])
})

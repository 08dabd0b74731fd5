/*
 * Checks how `ask` turns a request into one of the outcomes done, refused, lost or dropped, and
 * which popup, log entry and overlay go with it. `askNative` has to give the same outcomes for
 * replies of the phone. Replies are set for a path on the simulated backend, and `backend.hold`
 * keeps one back until the function it returns is called. The last tests cover the lock of `once`
 * and the lists of `asList`.
 */
import { describe, expect, test, vi } from 'vitest'
import { NativeBridge } from '@/platform/native'
import { always, ask } from '@/services/ask'
import { askNative } from '@/services/askNative'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { MerchantService } from '@/services/MerchantService'
import { EventReport } from '@/services/operations/EventReport'
import { beginSession } from '@/session/session'
import { overlay } from '@/ui/overlay'
import { popups } from '@/ui/popups'
import { isRunning, once } from '@/ui/waiting'
import { backend, logged, lost, phone, settled, signedInAs, usePhone } from '../world'

const PATH = '/api/merchant/get/Employee'
const request = () => EventReport.getEmployee()
const log = { service: 1, title: '查询失败', scene: 'here', refer: { id: 7 } } as const

// The code may be a text or a number, and `done` can accept another one, such as 5. When `errmsg`
// and `des` are both given, `errmsg` is shown. With `from: 'result'` and an empty `result` the
// text still comes from `des`. A `read` that throws because `result` is missing makes even a reply
// with code 0 lost.
test.each([
  [{ code: '0' }, {}, { outcome: 'done' }],
  [{ code: 5 }, { done: ({ code }: any) => code === 5 }, { outcome: 'done' }],
  [{ code: 1, errmsg: '甲', des: '乙' }, {}, { outcome: 'refused', text: '甲', reply: { code: 1 } }],
  [{ code: 1, result: {}, des: '乙' }, { words: { from: 'result' } }, { outcome: 'refused', text: '乙' }],
  [{ code: 1, msg: '甲' }, { words: { refused: (reason: string) => `${reason}!` } }, { reason: '甲', text: '甲!' }],
  [{ code: 1 }, { words: { noReason: '失败' } }, { outcome: 'refused', reason: '', text: '失败' }],
  [lost, {}, { outcome: 'lost', text: '网络异常，请稍候重试' }],
  [
    { code: 0 },
    { read: ({ result }: any) => required(result), words: { lost: '断了' } },
    { outcome: 'lost', text: '断了' },
  ],
  [{ code: 1 }, { wanted: () => false }, { outcome: 'dropped' }],
])('%j with %j', async (reply, options, expected) => {
  backend.answer(PATH, reply)
  expect(await ask(request(), options)).toMatchObject(expected)
})

test('a request that rejects or takes too long is lost', async () => {
  backend.fail()
  expect(await ask(MerchantService.getStaffInfo())).toEqual({ outcome: 'lost', text: '网络请求失败' })
  // This reply is not released, so only the timeout can end the wait.
  backend.hold(PATH)
  expect((await ask(request(), { timeout: 5 })).outcome).toBe('lost')
})

test('a programming error in `done` or `read` is lost too, and goes to the console alone', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const mistake = () => (undefined as any).list
  const typo = () => {
    throw new ReferenceError('structuredClone is not defined')
  }
  // Each mistake has to reach the console as the error object itself, once and in this order,
  // because the caller sees no more than a lost request.
  for (const options of [{ read: mistake }, { done: mistake }, { read: typo }]) {
    backend.answer(PATH, { code: 0 })
    expect((await ask(request(), options)).outcome).toBe('lost')
  }
  expect(error.mock.calls).toEqual([[expect.any(TypeError)], [expect.any(TypeError)], [expect.any(ReferenceError)]])

  // A missing `result` and a rejected request are ordinary losses and stay out of the console.
  // `fetch` reports a network failure as a `TypeError` too, so the type of the error alone can't
  // tell a mistake from a loss.
  error.mockClear()
  expect((await ask(request(), { read: ({ result }: any) => required(result) })).outcome).toBe('lost')
  expect((await ask(Promise.reject(new TypeError('Failed to fetch')))).outcome).toBe('lost')
  expect(error).not.toHaveBeenCalled()
})

test('a failure is shown and logged as the caller says, and a dropped one is neither', async () => {
  popups.length = 0
  backend.answer(PATH, { code: 1, des: '不行<br>真的' })
  // Of the three requests only this one leaves a trace. The second is refused but logs only losses
  // and has no alert, and the third is dropped because it is no longer wanted.
  await ask(request(), { log, alert: '提示' })
  await ask(request(), { log: { ...log, only: 'lost' } })
  await ask(request(), { log, alert: true, wanted: () => false })
  await settled()
  expect(popups).toMatchObject([{ title: '提示', message: '不行\n真的' }])
  expect(logged()).toMatchObject([
    { service: '1', level: '5', title: '查询失败', refer: '{"sceneEntry":"here","id":7}' },
  ])
})

test('the overlay stays until its last holder is answered', async () => {
  // The slow request takes the overlay first and gives it its text. The second one asks for no
  // text and finishes earlier, which must neither hide the overlay nor change what it says.
  const answer = backend.hold(PATH)
  const slow = ask(request(), { loading: '查询中' })
  await ask(EventReport.getHighestVersion(), { loading: true })
  expect(overlay).toMatchObject({ shown: true, text: '查询中' })
  answer()
  await slow
  expect(overlay.shown).toBe(false)
})

test('the end of the session drops a request at once, unless it is always wanted', async () => {
  signedInAs('13800000001')
  backend.answer(PATH, { code: 1 })
  const answer = backend.hold(PATH)
  const [usual, money] = [ask(request(), { loading: true }), ask(request(), { wanted: always, log })]
  signedInAs('13800000003')
  beginSession()
  // Awaited before `answer()` releases the reply, so the drop can't depend on the backend. The
  // request with `always` goes on waiting and still gets its refusal.
  expect(await usual).toEqual({ outcome: 'dropped' })
  expect(overlay.shown).toBe(false)
  answer()
  expect((await money).outcome).toBe('refused')
  await settled()
  // The log would name the next merchant.
  expect(logged()).toEqual([])
})

describe('a native call', () => {
  // In a refusal `data` holds the reason. A `result` that is neither success nor failed counts as
  // lost, and so does a reply that isn't JSON.
  test.each([
    ['{"result":"success","data":1}', { outcome: 'done', reply: { data: 1 } }],
    ['{"result":"failed","data":"余额不足"}', { outcome: 'refused', text: '余额不足' }],
    ['{"result":"what"}', { outcome: 'lost' }],
    ['ok', { outcome: 'lost' }],
    [lost, { outcome: 'lost' }],
  ])('answered with %s', async (reply, expected) => {
    phone.answerAction('copy', reply)
    expect(await askNative(NativeBridge.ask('copy', ''))).toMatchObject(expected)
  })

  test('is dropped without a native side', async () => {
    usePhone({ platform: 'HTML' })
    expect(await askNative(NativeBridge.ask('copy', ''))).toEqual({ outcome: 'dropped' })
  })
})

test('a lock with a key holds for every screen that uses the key', async () => {
  const answer = backend.hold(PATH)
  const send = vi.fn((_id: string) => request())
  // Each call of `screen` makes its own wrapper, so only the key connects them. The second call
  // with `1` is not sent, while `2` has another key and goes out.
  const screen = () => once(send, (id) => `refund ${id}`)
  const running = [screen()('1'), screen()('1'), screen()('2')]
  expect(send.mock.calls).toEqual([['1'], ['2']])
  expect(isRunning('refund 1')).toBe(true)
  answer()
  // The skipped call has to resolve as well, or this would wait forever.
  await Promise.all(running)
  expect(isRunning('refund 1')).toBe(false)
})

// An object with numbered keys gives its values, and the gap at 1 closes. An object with other
// keys becomes a list of one, null entries are left out, and an empty object, a blank text or
// false gives an empty list.
test.each([
  [{ 0: 'a', 2: 'b' }, ['a', 'b']],
  [{ id: 1 }, [{ id: 1 }]],
  [['a', null], ['a']],
  [{}, []],
  [' ', []],
  [false, []],
])('%j is the list %j', (value, list) => expect(asList(value)).toEqual(list))

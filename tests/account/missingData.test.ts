/*
 * Checks how the app copes when data or the connection is missing around a sign-in. What a sign-in
 * failed to fetch is asked for again later without an overlay or message. A slow sign-in can be
 * cancelled, and a store that refuses access or a reply that isn't JSON ends in a clear message.
 */
import { expect, test, vi } from 'vitest'
import { backend, phone, seen, settled, startApp, tap, told } from '../world'
import { logIn, openLogin } from './loginDialog'

const POS = '/api/posPlat/pos/info'
/**
 * The status itself, and whether the other two are stored. Before the second attempt this gives
 * '-1', false, false; after it '2', true, true.
 */
const fetched = () => [
  localStorage.MERCHANT_INVOICE_STATUS,
  !!localStorage.invoice_device_config,
  !!localStorage.posinfo_g,
]

test.each([
  ['the next start', () => startApp()],
  ['a return to the app', () => phone.toForeground()],
])('what is lost right after a sign-in is asked for again at %s, silently', async (_, again) => {
  await openLogin()
  // The terminal record is answered properly, but by then the function has made later requests
  // fail. So the sign-in succeeds and what it fetches next is lost.
  backend.answer(POS, () => (backend.restore(), backend.fail(), { code: 0, outMerchantId: '8983', platform: '1' }))
  await logIn('13800000001')
  expect(fetched()).toEqual(['-1', false, false])

  backend.restore()
  // Held so that the overlay can be looked for while the request is still out.
  const answer = backend.hold('/api/bizApp/getMerchantStatus')
  again()
  await settled()
  expect(document.querySelector('.overlay')).toBeNull()
  answer()
  expect(await told()).toBe('')
  expect(fetched()).toEqual(['2', true, true])

  // The silent device check asks the same address, until it has a result.
  localStorage.localCheckInfo = '{"isOnline":true}'
  const sent = backend.sentTo(POS).length
  phone.toForeground()
  await settled()
  expect(backend.sentTo(POS)).toHaveLength(sent)
})

test('after 10 s a sign-in can be cancelled, and its late success signs nobody in', async () => {
  await openLogin()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const answer = backend.hold(POS)
  await logIn('13800000001')
  // The overlay is up but has no text yet: cancelling is offered only after the ten seconds.
  expect(seen(document.querySelector('.overlay')!)).toBe('')
  await vi.advanceTimersByTimeAsync(10_000)
  await tap('取消')
  expect(document.querySelector('.overlay')).toBeNull()
  answer()
  await settled()
  expect(localStorage.USER_MODEL_BD).toBeUndefined()
  // The form is still filled in after the cancellation, so one tap is enough.
  await tap('登录')
  expect(localStorage.USER_MODEL_BD).toContain('陈晨')
})

test('with a store that refuses everything the app starts, and the login says what is wrong', async () => {
  const refuse = () => {
    throw new DOMException('refused', 'SecurityError')
  }
  vi.stubGlobal('localStorage', { getItem: refuse, setItem: refuse, removeItem: refuse })
  try {
    await openLogin()
    await logIn('13800000001')
    expect(await told()).toContain('存储空间不足')
    expect((await import('@/session/user')).isSignedIn()).toBe(false)
  } finally {
    // The stub has to go even if a check fails, or later tests would run on the refusing store.
    vi.unstubAllGlobals()
  }
})

test("a Wi-Fi login page is a lost connection, and doesn't lead to the SMS form", async () => {
  await openLogin()
  // The reply arrives, but as a page instead of JSON. It must not be read as "not registered",
  // which would lead to the SMS form.
  backend.answer('/api/merchant/checkRegisteredAccount', '<html>请先登录 Wi-Fi</html>')
  await logIn('13800000001')
  expect(await told()).toBe('温馨提示: 网络异常，请检查网络连接')
  expect(seen()).not.toContain('验证码登录')
})

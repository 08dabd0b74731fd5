import { describe, expect, test, vi } from 'vitest'
import { backend, pass, phone, seen, settled, signedInAs, signOut, startApp, tap, visible } from '../world'

const ENTRIES = '/api/mall/entry/list'
const RETRY = '加载失败，点击重试'

/** How often each address was asked. */
function asked(): Record<string, number> {
  const counts: Record<string, number> = {}
  for (const { path } of backend.sent) counts[path] = (counts[path] ?? 0) + 1
  return counts
}

const isFullMode = (model: string) => model !== 'WPOS-3'

/** What is loaded once more when the list arrives after all. The partner mall's sign-on ends with the list. */
const onceMore = (model: string) => ({
  '/api/bizApp/statistic/panel': 1,
  '/api/posPlat/merchant/queryconfig': 2,
  '/api/push/send': 4,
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
  stopClock()
  signedInAs(login)
  localStorage.userProperty = '{"channelId":7}'
  backend.fail()
  await startApp({ model })
  await pass(5000)
  backend.sent.length = 0
}

async function pull() {
  const track = document.querySelector('.home .van-pull-refresh__track')!
  const finger = (type: string, clientY: number) => {
    const touches = type === 'touchend' ? [] : [{ clientX: 0, clientY }]
    track.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches }))
  }
  finger('touchstart', 0)
  finger('touchmove', 10)
  finger('touchmove', 200)
  finger('touchend', 200)
  await settled()
}

async function resume() {
  phone.toForeground()
  await settled()
}

test.each(['MI 9', 'K9', 'WPOS-3'])('a %s that starts with a network sends each request of the start once', async (model) => {
  stopClock()
  signedInAs('13800000001')
  await startApp({ model })
  await pass(60_000)
  expect(asked()).toEqual({
    ...onceMore(model),
    [ENTRIES]: 3,
    '/api/posPlat/pos/info': 2,
    '/api/bizApp/getMerchantStatus': 1,
    '/api/posPlat/merchant/config': 1,
    '/api/pos/key': 1,
    '/api/invoice/constants': 1,
    '/api/invoice/limit/search': 1,
    ...(isFullMode(model) && { '/api/trans/constants': 1, '/api/order/constants': 1 }),
  })
})

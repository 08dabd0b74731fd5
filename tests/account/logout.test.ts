/*
 * Checks that signing out removes what belongs to the account, from localStorage, memory and the
 * kept screens, and leaves the rest. Where it leads depends on the screen it started from. A
 * session handed over by another app also ends in the background. The last two tests keep replies
 * to the first account back until a second one has logged in, then compare the state before and
 * after they arrive.
 */
import { expect, test, vi } from 'vitest'
import { arrivesAt, backend, phone, seen, settled, signedInAs, signOut, startApp } from '../world'
import { logIn, openLogin, showLogin } from './loginDialog'

const open = async (name: 'settingMng' | 'tab.management') => (await import('@/ui/navigation')).go(name)

/**
 * The pieces are joined, so each but the last needs its trailing space; without it two keys would
 * melt into one.
 */
const OF_THE_ACCOUNT =
  'USER_MODEL_BD MERCHANT_INVOICE_STATUS MERCHANT_INVOICE_STATUS_STR MERCHANT_ORDER_STATUS ' +
  'MERCHANT_ORDER_STATUS_STR MERCHANT_TRANS_STATUS MERCHANT_TRANS_STATUS_STR invoice_device_config ' +
  'orginfo unionMerchantId_g alias tags merchant_config merchantDetail hasSqsl sqslData jurStr NB_USER_TYPE ' +
  'localCheckInfo LOGIN_USER invoiceQuota smtWifiConfig crispelStore userProperty paymentMsg thirdOrderMsg'

test('what is stored of the account goes, all else stays', async () => {
  signedInAs('13800000002')
  await startApp()
  // `??=` fills only the gaps and keeps what the start has stored. The filler is valid JSON, so
  // that parsing it doesn't fail.
  for (const key of OF_THE_ACCOUNT.split(' ')) localStorage[key] ??= '"x"'
  // These four are not in the list above and must survive.
  Object.assign(localStorage, { platform: '10', posinfo_g: '{}', Account: '13800000002', paymentVoiceAlertsFlag: '0' })
  const before = Object.keys({ ...localStorage })
  const sent = backend.sent.length
  await signOut()
  const gone = before.filter((key) => localStorage.getItem(key) === null)
  // Compared as whole lists, so a key removed without being listed fails just like one forgotten.
  expect(gone.toSorted()).toEqual(OF_THE_ACCOUNT.split(' ').toSorted())
  expect(backend.sent).toHaveLength(sent)
  // The phone's copy is overwritten with an empty record, not removed.
  expect(phone.kept.getItem('native:logininfo')).toBe('{}')
  expect(seen()).toContain('退出登录成功')
  const { Account } = await import('@/account/remembered')
  expect(Account.value).toBe('13800000002')
})

test('it leads to 我的, or home from there, and nothing that the account saw is kept', async () => {
  signedInAs('13800000001')
  await startApp()
  const { screens, views } = await import('@/ui/navigation')
  await open('tab.management')
  await open('settingMng')
  await signOut()
  await arrivesAt('tab.management')
  expect(screens.behind).toBeUndefined()
  // Kept to be compared by identity: when the tab is opened again at the end, it must be a new
  // view, not this one with the old account's data.
  const [management] = views
  expect(views).toHaveLength(1)

  await signOut()
  await arrivesAt('tab.dash')
  expect(views).toHaveLength(1)
  await open('tab.management')
  expect(views).not.toContain(management)
})

test('what the account had in memory goes with it', async () => {
  await startApp()
  const { unread } = await import('@/state/unread')
  const { statisticSelected } = await import('@/state/statisticSelected')
  const { showDialog, dialogs } = await import('@/ui/dialogs')
  unread.sys_v2_msg = 1
  statisticSelected.value = { storeName: '灵桥店', unionStoreId: 301 }
  await showDialog('RegisterModal')
  // Whoever signs in next doesn't wait for an answer to the last one.
  const { overlay, holdLoading } = await import('@/ui/overlay')
  // Nobody releases this hold, so the overlay can only vanish because signing out drops it.
  holdLoading()
  await signOut()
  expect([unread.sys_v2_msg, statisticSelected.value, dialogs, overlay.shown]).toEqual([0, undefined, [], false])
})

test.each([
  ['channelAuth', true],
  [undefined, false],
])('in the background a login from %s ends: %s', async (source, ends) => {
  signedInAs('13800000001', { source })
  await startApp()
  phone.toBackground()
  await settled()
  expect(localStorage.getItem('USER_MODEL_BD') === null).toBe(ends)
})

test("account B after account A, with A's replies still on their way", async () => {
  const MALL = '/api/jsqdmall/rizi/register'
  await openLogin()
  await logIn('13800000001')
  localStorage.userProperty = '{"merchant":1}'
  const answerMall = backend.hold(MALL)
  const { loginCrispelStore } = await import('@/merchant/partnerMall')
  // Not awaited, since its answer is held back until the second account is in.
  void loginCrispelStore(1000101)
  await settled()
  // Without a request under way the rest would pass and prove nothing.
  expect(backend.sentTo(MALL)).not.toHaveLength(0)
  await signOut()
  await showLogin()
  await logIn('13800000004')
  // A copy, taken once the second login is complete. Any difference after the release comes from
  // the first account's reply.
  const before = { ...localStorage }
  answerMall()
  await settled()
  expect({ ...localStorage }).toEqual(before)
  expect(localStorage.USER_MODEL_BD).toContain('海风茶馆')
})

test.each([
  ['13800000001', '13800000004'],
  ['13800000004', '13800000001'],
])('whatever %s asked for at start and hears too late, %s sees nothing of it', async (first, second) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const late: (() => void)[] = []
  // Taken before the spy replaces it; otherwise the mock would call itself.
  const send = globalThis.fetch
  // Each request waits in `late` and is really sent only when its function there is called.
  const slow = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    await new Promise<void>((answer) => late.push(answer))
    return send(...request)
  })
  signedInAs(first)
  await openLogin()
  expect(late.length).toBeGreaterThan(10)
  // Requests from here on go straight out, while those already in `late` keep waiting.
  slow.mockRestore()
  await signOut()
  await showLogin()
  await logIn(second)

  const { newestMessages } = await import('@/push/messages')
  const { supportLines } = await import('@/merchant/supportLines')
  // Spreading copies the stores, so `before` doesn't change along with them.
  const state = () => [{ ...localStorage }, { ...newestMessages }, supportLines(), seen()]
  const before = state()
  // The late replies report success and carry a record, so that using one would leave a trace.
  backend.answer('*', { code: 0, totalCount: 1, result: [{}] })
  for (const answer of late) answer()
  await settled()
  expect(state()).toEqual(before)
})

/*
 * Starts the app under different logins on a fake phone and checks how it registers for push: the
 * alias and tags it sets, its reaction to a rejection or a missing registration, the permission
 * question, the badge and the spacing of messages. Most tests begin with startAs, which stops the
 * clock before the app starts, so time moves on by calls of pass. The phone records what the app
 * asks of JPush and emits events back to it, while localStorage holds what the app keeps between
 * steps.
 */
import { describe, expect, test, vi } from 'vitest'
import { PATCH_VERSION } from '@/platform/configuration'
import { backend, lost, pass, phone, seen, settled, signedInAs, startApp, stored, tap, usePhone } from '../world'

const MERCHANT = 'test_vovudOru_id_1000101'
const PROPERTY = '/api/merchant/get/property'
/**
 * These three tags lead the list for merchants and employees alike. The version comes from the
 * configuration, so a new one needs no change here.
 */
const COMMON = ['merchantId_1000101', 'uuid_86', `version_${PATCH_VERSION}`]

const tagsSet = () => phone.callsOf('JPush.setTagsWithAlias')

/**
 * Intervals and promises stay real. The clock must stop before the app starts, or timers set
 * during the start would run in real time and escape pass.
 */
const stopClock = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })

async function startAs(login: string, more?: Record<string, unknown>) {
  stopClock()
  signedInAs(login, more)
  // Stored before the start, so that the tag uuid_86 can be predicted.
  localStorage.setItem('uuid', '86')
  await startApp()
}

describe('the audience', () => {
  test('a merchant gets an alias, and tags of what the back end knows', async () => {
    // Values without meaning give no tag: the 0 of level_1 and the empty city are left out, while
    // level_2 becomes level2_12. The repeated tagId 9 appears once.
    const property = {
      channelId: 7,
      level_info: { level_1: 0, level_2: 12 },
      province: 33,
      city: '',
      categoryId: 5,
      merchant_tallys_info: [{ tagId: 9 }, { tagId: 9 }, { tagId: 4 }],
    }
    backend.answer(PROPERTY, { code: 0, result: property })
    await startAs('13800000001')
    expect(phone.callsOf('JPush.resumePush')).toHaveLength(1)
    // The tags wait for two seconds on the clock, so right after the start none have been set.
    expect(tagsSet()).toEqual([])
    await pass(2000)
    const known = ['channelId_7', 'level2_12', 'provice_33', 'categoryId_5', 'tagId_9', 'tagId_4']
    expect(tagsSet()).toEqual([{ alias: MERCHANT, tags: [...COMMON, MERCHANT, ...known] }])
    expect(stored('userProperty')).toEqual(property)
  })

  test('tags that arrive as a record with numbers as keys count as a list', async () => {
    // The values are taken in the order of their keys, 0 and then 3, and the gap between them does
    // not matter.
    backend.answer(PROPERTY, { code: 0, result: { merchant_tallys_info: { 0: { tagId: 9 }, 3: { tagId: 4 } } } })
    await startAs('13800000001')
    await pass(2000)
    expect(tagsSet()).toEqual([{ alias: MERCHANT, tags: [...COMMON, MERCHANT, 'tagId_9', 'tagId_4'] }])
  })

  // When the connection is lost, the property stored earlier supplies the tags. When the back end
  // refuses, its tags are left out, but the stored property stays as it was. In each case the
  // alias is set, so the merchant can be addressed.
  test.each([
    ['lost', lost, undefined, []],
    ['lost', lost, { channelId: 7, city: 3302 }, ['channelId_7', 'city_3302']],
    ['refused', { code: 1 }, { channelId: 7, city: 3302 }, []],
  ])('with an answer that is %s the merchant is still reached', async (_, reply, property, known) => {
    if (property) localStorage.userProperty = JSON.stringify(property)
    backend.answer(PROPERTY, reply)
    await startAs('13800000001')
    await pass(2000)
    expect(tagsSet()).toEqual([{ alias: MERCHANT, tags: [...COMMON, MERCHANT, ...known] }])
    expect(stored('userProperty')).toEqual(property ?? null)
  })

  // An employee's alias names the store, and each right adds a tag made of store and right: s301
  // with _r2 gives a tag ending in s301_r2. Without a store there is neither alias nor right tag,
  // and the text 'null' counts as no store. The employee's own tag depends on the id alone.
  test.each([
    ['13800000002', {}, 's301', ['_r2', '_r3'], 'u9002'],
    ['13800000004', {}, 's40301', ['_r1', '_r3'], 'u70302'],
    ['13800000002', { storeId: undefined }, undefined, [], 'u9002'],
    ['13800000002', { storeId: 'null', id: undefined }, undefined, [], undefined],
  ])('employee %s with %j', async (login, more, store, rights, own) => {
    await startAs(login, more)
    const prefix = 'test_vovudOru_id_'
    const tags = [...rights.map((right) => `${prefix}${store}${right}`), ...(own ? [prefix + own] : [])]
    expect(localStorage.getItem('alias')).toBe(store ? prefix + store : null)
    // The first three tags are those of COMMON, so the comparison starts behind them.
    expect(stored('tags').tags.slice(3)).toEqual(tags)
    expect(backend.sentTo(PROPERTY)).toEqual([])
  })

  test('an answer for an account that has signed out is dropped', async () => {
    // The reply is held back until release, so that the sign-out happens while the request is
    // still under way.
    const release = backend.hold(PROPERTY)
    await startAs('13800000001')
    const { beginSession } = await import('@/session/session')
    localStorage.clear()
    beginSession()
    release()
    // Three seconds exceed the two after which tags are set, so a late reply would have shown its
    // effect by now. The storage must stay empty, or data of the old account would leak into the
    // next session.
    await pass(3000)
    expect({ ...localStorage }).toEqual({})
    expect(phone.callsOf('JPush.resumePush')).toEqual([])
  })

  test('signed out, the phone stands for nobody and hears nothing', async () => {
    await startApp()
    // Signed out, the placeholder alias is set during the start itself, without the wait of two
    // seconds.
    expect(tagsSet()).toEqual([{ alias: 'abcdefg', tags: ['abcdefg'] }])
    expect(phone.callsOf('JPush.stopPush')).toHaveLength(1)
  })
})

test('a rejected alias is tried once more under another name, then logged', async () => {
  await startAs('13800000001')
  await pass(2000)
  const { AliLogSrv } = await import('@/services/AliLogSrv')
  const log = vi.spyOn(AliLogSrv, 'logger')
  const reject = async (alias: unknown) => {
    phone.emit('JPush', 'audienceSet', { alias, tags: [], resultCode: 6017 })
    await settled()
  }
  // A rejection that names another alias than the current one is ignored: after both of these
  // there is still the single call from the start.
  await reject('abcdefg')
  await reject('test_vovudOru_id_of-a-former-account')
  expect(tagsSet()).toHaveLength(1)

  // The retry keeps the tags and appends "special" and a number from 100 to 600 to the alias.
  // Splitting at that text leaves an empty first part and the number.
  await reject(MERCHANT)
  const [first, second] = tagsSet()
  expect(second.tags).toEqual(first.tags)
  const [, number] = second.alias.split(`${MERCHANT}special`)
  expect(Number(number)).toBeGreaterThanOrEqual(100)
  expect(Number(number)).toBeLessThanOrEqual(600)
  expect(log).not.toHaveBeenCalled()

  // The second name is rejected too, which ends the attempts: the count of calls stays at two and
  // one log entry is written.
  await reject(second.alias)
  expect(tagsSet()).toHaveLength(2)
  const refer = { sceneEntry: 'services_push', resultCode: 6017, alias: second.alias }
  const entry = { title: '设置tags and alias 失败', description: '该别名已注册超过十个设备', refer }
  expect(log.mock.calls).toEqual([[1, 4, entry]])
  // An event without an alias is logged as well, at level 5 instead of 4.
  await reject(undefined)
  expect(log.mock.lastCall).toMatchObject([1, 5, { description: 'catch级错误' }])
})

test('a phone that stays unregistered is asked eleven times more, then the user is told', async () => {
  phone.answer('JPush.getRegistrationID', { registrationId: '' })
  await startAs('13800000001')
  const asked = () => phone.callsOf('JPush.getRegistrationID').length
  expect(asked()).toBe(1)
  // One question at the start and one for each second make twelve in all. The notice must be
  // absent until the last of them, which is why it is looked for before each step.
  for (let second = 1; second <= 11; second++) {
    expect(seen()).not.toContain('推送设置异常')
    await pass(1000)
    expect(asked()).toBe(1 + second)
  }
  expect(seen()).toContain('推送设置异常,如要获取准确系统通知,请重启客户端')
  await tap('确定')
  // Five more seconds show that the asking has ended and does not go on behind the notice.
  await pass(5000)
  expect(asked()).toBe(12)
})

test.each([
  ['ANDROID', 'prompt', 1],
  ['ANDROID', 'granted', 0],
  ['ANDROID', 'denied', 0],
  ['IOS', 'prompt', 0],
] as const)('on %s with notifications at "%s" the user is asked %i times', async (platform, permission, times) => {
  usePhone({ platform })
  phone.answer('JPush.checkPermissions', { permission })
  let allow = () => {}
  // The answer stays open until allow is called, so the state during the question can be examined.
  // Where no question is asked, allow remains the empty function and calling it changes nothing.
  phone.answer('JPush.requestPermissions', () => new Promise<void>((resolve) => (allow = resolve)))
  await startAs('13800000001')
  const { isOwnScreenUp } = await import('@/platform/ownScreens')
  // The question pauses the app, which is no departure.
  expect([phone.callsOf('JPush.requestPermissions').length, isOwnScreenUp()]).toEqual([times, times > 0])
  allow()
  await settled()
  expect(isOwnScreenUp()).toBe(false)
})

test('push turned on again hears every event once', async () => {
  await startAs('13800000001')
  const { jpushResume } = await import('@/push/pushSwitch')
  localStorage.setItem('paymentVoiceAlertsFlag', '0')
  // This is the second registration after the one at the start. If the earlier listeners stayed,
  // the one message below would be shown twice.
  await jpushResume(1000101)
  phone.emit('JPush', 'messageReceived', { content: '今晚升级', extras: { message_type: 'systemUpgrade' } })
  await settled()
  expect(seen().match(/今晚升级/g)).toHaveLength(1)
  // With nothing stored the flag goes out as 1 at the start, and the stored '0' makes it 0 on the
  // second run.
  expect(phone.callsOf('JPush.setPaymentVoiceAlertsFlag')).toEqual([{ flag: 1 }, { flag: 0 }])
})

test('a phone without the push service starts as any other', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  usePhone({ platform: 'HTML' })
  await startAs('13800000001')
  // Longer than the eleven repeated questions take, so the notice about a failed registration
  // would have appeared by now.
  await pass(15_000)
  expect(seen()).not.toContain('温馨提示')
  expect(seen()).toContain('首页')
})

// The badge may arrive as text and is counted as a number, and it does not fall below zero.
test.each([
  ['3', 2],
  [0, 0],
])('the badge goes down from %s to %i', async (badge, expected) => {
  phone.answer('JPush.getBadgeNumber', { badge })
  const { reduceBadge } = await import('@/push/JPushService')
  await reduceBadge()
  expect(phone.callsOf('JPush.setBadgeNumber')).toEqual([{ badge: expected }])
})

// The time given, 999,999,600 ms, is rounded to 1,000,000 s. A last message 120 s earlier (999880)
// still blocks, one 121 s earlier (999879) does not. The same second blocks too, but a last time
// in the future or an unreadable one lets the message pass, so a wrong clock cannot silence the
// phone.
test.each([
  [null, true],
  ['999880', false],
  ['999879', true],
  ['1000000', false],
  ['1000001', true],
  ['?', true],
])('a message a million seconds after the epoch, the last one at %s: passes %s', async (last, passes) => {
  const { checkMessageTimeInterval } = await import('@/push/throttle')
  if (last) localStorage.setItem('lastValidMessageTimestamp', last)
  expect(checkMessageTimeInterval(999_999_600)).toBe(passes)
  // A message that passes stores its own second as the new start of the wait. A blocked one leaves
  // the old value, so a stream of blocked messages does not prolong the wait.
  expect(localStorage.getItem('lastValidMessageTimestamp')).toBe(passes ? '1000000' : last)
})

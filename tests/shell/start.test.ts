/*
 * Covers the start of the app on different phones, the permission it needs, the back key and the
 * loading of the screens. A start writes its values to localStorage and hands the user record to
 * the native side. The back key passes through a fixed order of takers, and the exit is watched
 * through the recorded `App.exitApp` calls.
 */
import { describe, expect, test, vi } from 'vitest'
import { PATCH_VERSION, VERSIONCODE } from '@/platform/configuration'
import { phone, seen, settled, signedInAs, startApp, tap } from '../world'

const exited = () => phone.callsOf('App.exitApp').length > 0

test('the app starts signed out, learns its phone and writes its start values over older ones', async () => {
  // A value from an older version, which the start must overwrite.
  localStorage.setItem('PATCH_VERSION', '1.0.0')
  await startApp({ model: 'K9' })
  expect(seen()).toContain('首页 报表 我的')
  expect({ ...localStorage }).toMatchObject({
    PLAT: 'ANDROID',
    PATCH_VERSION,
    VERSIONCODE,
    appName: 'vovudOru',
    appNameChinese: '铺易宝',
    MSG_TIME: '',
    HOST3: location.origin,
    VERSION: '5.2.0',
    SYSTEM_VERSION: '9',
    uuid: '860000000000001',
  })
  expect(JSON.parse(localStorage.deviceInfo)).toMatchObject({ model: 'K9', version: '9' })
  // With nobody signed in the native side gets an empty object as text, not null.
  expect(phone.kept.getItem('native:logininfo')).toBe('{}')
})

test("the signed-in user's record goes to the native side", async () => {
  signedInAs('13800000001')
  await startApp()
  expect(phone.kept.getItem('native:logininfo')).toBe(localStorage.USER_MODEL_BD)
})

test('without a native side the stand-by values apply and nothing is asked of it', async () => {
  await startApp({ platform: 'HTML' })
  expect(localStorage).toMatchObject({ PLAT: 'HTML', SYSTEM_VERSION: 'html_test', uuid: 'html01234567119' })
  expect(localStorage.getItem('deviceInfo')).toBeNull()
  // In HTML mode not a single native call is allowed, so the values above must come from the app
  // itself.
  expect(phone.calls).toEqual([])
})

// `posTypeShow` depends on the exact spelling: K9 switches it off, k9 doesn't. `intactMode` is
// true for both.
test.each([
  ['P1000', { intactMode: false, posTypeShow: true }],
  ['K9', { intactMode: true, posTypeShow: false }],
  ['k9', { intactMode: true, posTypeShow: true }],
])('the model %s gives %j', async (model, switches) => {
  await startApp({ model })
  const { phoneFeatures } = await import('@/platform/configuration')
  expect(phoneFeatures).toEqual({ ...switches, DEVICE_MODEL: model })
})

describe('the phone permission', () => {
  // After '确定' the first row is asked again and gets '86', so the app stays. A second refusal,
  // '取消' or `reject_no_ask` ends it, with no uuid stored.
  test.each([
    [['reject_permission', '86'], '确定', false, '86'],
    [['reject_permission', 'reject_no_ask'], '确定', true, null],
    [['reject_permission', 'reject_permission'], '确定', true, null],
    [['reject_permission'], '取消', true, null],
    [['reject_no_ask'], '确定', true, null],
  ])('answered with %j and "%s": the app ends %s', async (answers, button, ends, uuid) => {
    // Each question takes the next answer off the list, so the order in a row is the order of
    // asking.
    phone.answerAction('getUUID', () => answers.shift()!)
    await startApp()
    expect(seen()).toContain('当前应用缺少必要的电话权限')
    // The app may not end by itself; it waits for the button.
    expect(exited()).toBe(false)
    await tap(button)
    expect(exited()).toBe(ends)
    expect(localStorage.getItem('uuid')).toBe(uuid)
  })
})

describe('the back key', () => {
  async function open(name: string) {
    const { go } = await import('@/ui/navigation')
    await go(name as 'settingMng')
  }
  async function press() {
    phone.pressBack()
    await settled()
  }

  test('on the home tab two presses within two seconds leave the app', async () => {
    await startApp()
    await press()
    expect(seen()).toContain('再按一次退出')
    expect(exited()).toBe(false)
    // Just past the two seconds the first press has expired. The next one only arms the exit
    // again, and the one after it leaves. This wait runs on real time.
    await new Promise((resolve) => setTimeout(resolve, 2050))
    await press()
    expect(exited()).toBe(false)
    await press()
    expect(exited()).toBe(true)
  })

  test('it goes back from a screen but never from the other tabs, and an armed exit wins', async () => {
    await startApp()
    const { screens } = await import('@/ui/navigation')
    await open('settingMng')
    await press()
    expect(screens.current?.name).toBe('tab.dash')
    await open('tab.management')
    // This press stays on the tab but arms the exit. The next press comes within two seconds and
    // therefore leaves the app, although a screen is open that it could go back from.
    await press()
    expect(screens.current?.name).toBe('tab.management')
    await open('settingMng')
    await press()
    expect(exited()).toBe(true)
  })

  test('the overlay takes it first, then a popup, then the screen', async () => {
    await startApp()
    const { askConfirm } = await import('@/ui/popups')
    const { holdLoading } = await import('@/ui/overlay')
    await open('settingMng')
    // Overlay and question are open together. The first press is swallowed by the overlay, the
    // second answers the question with false, and neither leaves the screen.
    const release = holdLoading()
    const answer = vi.fn()
    void askConfirm('继续吗').then(answer)
    await press()
    expect(answer).not.toHaveBeenCalled()
    release()
    await press()
    expect(answer).toHaveBeenCalledWith(false)
    const { screens } = await import('@/ui/navigation')
    expect(screens.current?.name).toBe('settingMng')
  })
})

test('every screen of the table opens', async () => {
  await startApp()
  const { states } = await import('@/shell/states')
  // Only the modules are loaded, not shown; a row whose import fails or has no default export ends
  // the test.
  for (const row of Object.values(states)) expect(await row.load()).toHaveProperty('default')
})

/*
 * Opens the about screen, the service agreement and the customer-service screen in a started app
 * and compares their visible text. What they show depends on the signed-in record, the phone
 * model, the edition named in localStorage and the answers of the backend. Tests therefore prepare
 * sign-in and answers first, then open the screen and wait until it has settled. Links to help
 * pages are read from the recorded native calls.
 */
import { describe, expect, test } from 'vitest'
import { PATCH_VERSION } from '@/platform/configuration'
import { appears, backend, phone, seen, settled, signedInAs, startApp, tap } from '../world'

const PROTOCOL = '/api/merchant/protocol/getProtocolDetail'
const HIGHEST = '/api/merchant/protocol/getHighestVersion'

/**
 * `go` isn't awaited; the helper waits for a text that belongs to the wanted screen, then for what
 * is still running.
 */
async function open(name: 'aboutVovudoru' | 'customerService') {
  const { go } = await import('@/ui/navigation')
  void go(name)
  await appears(name === 'customerService' ? '工作时间' : 'Version')
  await settled()
}

describe('the about screen', () => {
  // The version follows the record: a null `protoVersion` together with `isKV: 1` gives 1.0, and
  // nobody signed in gets 1.3.
  test.each([
    ['13800000001', {}, '(1.2)'],
    ['13800000001', { isKV: 1, merchant_info: { protoVersion: null } }, '(1.0)'],
    ['13800000003', {}, '(1.3)'],
    [undefined, {}, '(1.3)'],
  ])('for %s with %j names the agreement %s', async (login, more, version) => {
    if (login) signedInAs(login, more)
    await startApp()
    await open('aboutVovudoru')
    expect(seen()).toContain(`铺易宝 Version ${PATCH_VERSION} 应用更新 产品说明 澈岭平台用户服务协议${version}`)
  })

  // The maker is hidden by `otherConfig` '1' on the MI 9 but by 0 on the A930. Without a setting,
  // or when the request fails, the A930 names it as well.
  test.each([
    ['MI 9', { channels_info: { otherConfig: 0 } }, true],
    ['MI 9', { channels_info: { otherConfig: '1' } }, false],
    ['A930', { channels_info: { otherConfig: 0 } }, false],
    ['A930', {}, true],
    ['A930', undefined, true],
  ])('on %s with %j names its maker: %s', async (model, result, named) => {
    const CHANNEL = '/api/vovudOru/getMerchantConfigInfo'
    if (result) backend.answer(CHANNEL, { code: 0, result })
    else backend.fail(CHANNEL)
    await startApp({ model })
    await open('aboutVovudoru')
    expect(seen().includes('示例科技')).toBe(named)
  })

  test('of the partner edition has neither agreement nor maker, and help pages of its own', async () => {
    await startApp()
    // Both names are set after `startApp`, because a start writes its own values over them.
    localStorage.setItem('appNameChinese', '青禾宝')
    localStorage.setItem('appName', 'lumaTide')
    await open('aboutVovudoru')
    expect(seen()).toContain(`青禾宝 Version ${PATCH_VERSION}`)
    expect(seen()).not.toMatch(/协议|示例科技/)
    await tap('产品说明')
    const [{ arguments: asked }] = phone.callsOf('AppVersion.openBrowserWithUrl')
    expect(asked).toEqual([`${location.origin}/lumaTide_help_doc/`, '产品说明'])
  })

  test('of a simplified terminal offers no update, and the short help page', async () => {
    await startApp({ model: 'P1000' })
    await open('aboutVovudoru')
    expect(seen()).not.toContain('应用更新')
    await tap('产品说明')
    expect(phone.callsOf('AppVersion.openBrowserWithUrl')[0].arguments[0]).toMatch(/\/vovudoru_help_doc2\/$/)
  })

  // All three replies carry version 1200, as text or number. Only the ANDROID case offers it; IOS
  // with `iosAlert: 0` and HTML say that there is no update.
  test.each([
    ['ANDROID', { latest: '1200' }, '最新版本号: 1.4.0 检测到新版本，是否升级 取消 确定'],
    ['IOS', { latest: 1200, iosAlert: 0 }, `当前版本号:${PATCH_VERSION} 暂无更新版本`],
    ['HTML', { latest: 1200 }, `当前版本号:${PATCH_VERSION} 暂无更新版本`],
  ] as const)('on %s answers to %j: %s', async (platform, reply, said) => {
    await startApp({ platform })
    // Version 1200 counts as offered nine times already. A check by hand offers it all the same
    // and must leave this record unchanged.
    const offered = { lastAlertVersionCode: 1200, alertedTimes: 9 }
    localStorage.setItem('versionAlertInfo', JSON.stringify(offered))
    backend.answer('/api/merchant/check/version', { code: 0, latestPatchVersion: '1.4.0', ...reply })
    await open('aboutVovudoru')
    await tap('应用更新')
    expect(seen()).toContain(said)
    expect(JSON.parse(localStorage.versionAlertInfo)).toEqual(offered)
  })

  test('says when it is offline', async () => {
    await startApp()
    backend.fail('/api/merchant/check/version')
    await open('aboutVovudoru')
    await tap('应用更新')
    expect(seen()).toContain('网络异常')
  })
})

describe('the service agreement', () => {
  const show = async () => {
    ;(await import('@/merchant/agreement')).showServiceContract()
    await appears('澈岭平台用户服务协议')
    await settled()
  }
  const shown = () => seen(document.querySelector('.van-popup .screen-body')!)

  test('comes as markup and stays until a newer one is there', async () => {
    await startApp()
    backend.answer(PROTOCOL, { code: 0, rows: '<h2>总则</h2>' })
    await show()
    expect(backend.sentTo(PROTOCOL)[0]!.fields.version).toBe('1.3')
    expect(shown()).toBe('总则')
    phone.pressBack()

    // Without the highest version the agreement is requested with an empty one.
    backend.fail(HIGHEST)
    backend.answer(PROTOCOL, { code: 1, rows: '<b>没有</b>' })
    // Holding the answer shows the time in between: the agreement loaded before stays visible
    // until the new reply is there.
    const release = backend.hold(PROTOCOL)
    await show()
    expect(shown()).toBe('总则')
    release()
    await settled()
    expect(backend.sentTo(PROTOCOL)[1]!.fields.version).toBe('')
    // The reply with code 1 appears with its tags as plain text, whereas the `<h2>` of the
    // accepted reply was rendered as markup.
    expect(shown()).toBe('<b>没有</b>')

    backend.fail(PROTOCOL)
    await show()
    expect(shown()).toBe('暂时无法获取协议，请稍候重试')
    // A failure text isn't kept like an agreement: the next opening shows the loading text while
    // its request is pending.
    backend.hold(PROTOCOL)
    await show()
    expect(shown()).toBe('正在获取协议')
  })

  test('of the partner edition lies in the app', async () => {
    await startApp()
    localStorage.setItem('appNameChinese', '青禾宝')
    // The start has sent requests of its own, so the list is emptied before the check that the
    // agreement needs none.
    backend.sent.length = 0
    await show()
    expect(shown()).toContain('法律声明')
    expect(backend.sent).toEqual([])
  })
})

test('the customer-service screen links to the numbers of who is signed in', async () => {
  signedInAs('13800000001')
  // The personal number is known only once this answer is there, and the open screen must then add
  // it without being opened again.
  const release = backend.hold('/api/merchant/merchantAppendInfo')
  await startApp()
  await open('customerService')
  expect(seen()).not.toContain('专属客服 139')
  release()
  await settled()
  expect(seen()).toContain('专属客服 13900000021 渠道客服 0574-00000022 平台客服 400-000-0000 如果')
  expect(document.querySelector('[href="tel:13900000021"]')?.textContent).toContain('专属客服')
  const { back } = await import('@/ui/navigation')
  await back()
  // Reopened without a record, the screen must drop the personal number loaded earlier and keep
  // the one of the platform.
  localStorage.removeItem('USER_MODEL_BD')
  await open('customerService')
  expect(seen()).not.toContain('专属客服 139')
  expect(seen()).toContain('平台客服 400-000-0000')
})

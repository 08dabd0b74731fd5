/*
 * Logs in through the dialog against a simulated backend and checks what is left in localStorage,
 * in the phone's own store and on screen. Each test starts with the app running and the login
 * dialog open. A test that needs another terminal record sets that answer before it calls `logIn`,
 * because the login itself asks for it. App modules are imported inside the tests, after the app
 * has started.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { backend, phone, seen, stored } from '../world'
import { logIn, openLogin } from './loginDialog'

const POS = '/api/posPlat/pos/info'

beforeEach(openLogin)

describe('what a login leaves in the store', () => {
  test('a merchant of the own platform', async () => {
    await logIn('13800000001')
    expect(stored('USER_MODEL_BD')).toMatchObject({
      isKV: '1',
      merchantId: 1000101,
      outMerchantId: '898330201000101',
      mchntFullName: '晨光便利店',
      platform: '1',
    })
    expect(stored('merchant_config')).toMatchObject({ pos_trans_2_invoice_direct: '0' })
    // `platform` is stored as JSON and so keeps its quotes, while `Account` is stored as plain
    // text.
    expect(localStorage).toMatchObject({ unionMerchantId_g: '1000101', Account: '13800000001', platform: '"1"' })
    expect(localStorage.getItem('orginfo')).toBeNull()
    expect(localStorage.getItem('jurStr')).toBeNull()
    // The phone's copy is compared as text, so even another order of the fields would fail.
    expect(phone.kept.getItem('native:logininfo')).toBe(localStorage.USER_MODEL_BD)
    expect(backend.sentTo('/api/merchant/deleteLoginFailRecord')[0]!.fields.merchantId).toBe('1000101')
  })

  test("an employee of the partner's", async () => {
    backend.answer(POS, { code: '0', level_1: '135', platform: 10 })
    await logIn('13800000004')
    const user = stored('USER_MODEL_BD')
    expect(user).toMatchObject({ isKV: '0', merchantId: 800301, showJvBanner: true, xml: { storeid: 40301 } })
    expect(user).not.toHaveProperty('platform')
    expect(stored('orginfo')).toEqual({ orgid: '1304221336041777', orgname: '海风茶馆' })
    expect(localStorage).toMatchObject({ unionMerchantId_g: '800301', jurStr: 'system_invoice system_order ' })
    const { isHX } = await import('@/session/user')
    expect(isHX()).toBe(true)
  })

  test('an employee may keep a weak password, and a merchant of the tax office gets its organisation', async () => {
    Object.assign(
      backend.shop.accounts.find(({ phone }) => phone === '13800000002')!,
      { password: 'abc' },
    )
    await logIn('13800000002', 'abc')
    expect(localStorage.jurStr).toBe('system_invoice system_pay ')

    const { logoutUser } = await import('@/account/logout')
    logoutUser()
    await openLogin()
    await logIn('13800000011')
    expect(stored('orginfo')).toEqual({ orgid: '1304221336041001' })
  })

  test('a terminal record without platform and switches leaves none behind', async () => {
    // The value of an earlier login. It must be removed, not merely left unwritten.
    localStorage.setItem('platform', '10')
    backend.answer(POS, { code: 0 })
    await logIn('13800000001')
    expect(localStorage.getItem('merchant_config')).toBeNull()
    expect(localStorage.getItem('platform')).toBeNull()
    // `setItem` turns undefined into the text "undefined", which a later reader would take for a
    // value.
    expect(Object.values({ ...localStorage }).filter((text) => text.includes('undefined'))).toEqual([])
  })
})

test('after a login the dialog is gone and the home tab is new', async () => {
  const { top } = await import('@/ui/navigation')
  const before = top.value
  await logIn('13800000001')
  expect(seen()).not.toContain('忘记密码')
  expect(seen()).toContain('登录成功')
  expect(top.value?.visit.name).toBe('tab.dash')
  // `toBe` compares identity: the tab has the same name as any home tab, but must be another
  // object than before the login.
  expect(top.value).not.toBe(before)
  const { loginUserModel } = await import('@/account/login/loginForm')
  expect(loginUserModel).toMatchObject({ email: '', password: '' })
})

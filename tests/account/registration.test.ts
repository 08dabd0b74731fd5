/*
 * Drives a registration from the invite code to the stored login, and then the screen for the
 * merchant's details. The invite code decides the way: our own platform creates an account and
 * goes on to the details, while the partner's takes an application and signs nobody in. The tests
 * act through placeholders and button texts, then compare the messages, the requests to the fake
 * backend and the record in `USER_MODEL_BD`. Steps within a test build on each other, because the
 * dialog keeps what was typed until it is closed.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import {
  backend,
  fillIn,
  lastTo,
  lost,
  openDialog,
  openScreen,
  phone,
  seen,
  settled,
  signedInAs,
  startApp,
  tap,
  told,
  typed,
} from '../world'
import { close, lastCode, openDialogs, openOn } from './smsDialogs'

const NAME = 'RegisterModal'
const PHONE = '13900000001'
const stored = () => JSON.parse(localStorage.USER_MODEL_BD ?? '{}')
const begin = (inviteCode: string, telnumber = PHONE) =>
  fillIn({ 请输入邀请码: inviteCode, '请输入账号(手机号)': telnumber })

/** Taps a field that offers a list, and takes the entry that it stands on, or the one with this text. */
async function pick(placeholder: string, text?: string): Promise<void> {
  document.querySelector<HTMLElement>(`input[placeholder="${placeholder}"]`)!.click()
  // The click has to be worked through first, or there would be no option in the page to read or
  // tap.
  await settled()
  await tap(text ?? document.querySelector('[role=option]')!.textContent!.trim())
}

describe('the registration', () => {
  beforeEach(() => openOn(NAME))

  test('finds out by the invite code which platform the merchant comes to', async () => {
    // A function and not a stored element, because the dialog is closed and opened again further
    // down and the button may then be another one.
    const register = () => [...document.querySelectorAll('button')].find((it) => it.textContent === '注册')!
    expect(await told('验证邀请码')).toBe('温馨提示: 请填写正确的邀请码')
    expect(backend.sentTo('/api/vovudoru/checkQdBD')).toEqual([])
    expect(register().disabled).toBe(true)
    // The button goes by filled fields, not by a verified code: `1` enables it, although the code
    // is refused right after.
    await begin('1')
    expect(register().disabled).toBe(false)
    expect(await told('验证邀请码')).toBe('温馨提示: 邀请码不正确')
    expect(seen()).not.toContain('获取验证码')

    await fillIn({ 请输入邀请码: '6688' })
    expect(await told('验证邀请码')).toBe('')
    expect(document.querySelector('input[placeholder=设置密码]')).toBeTruthy()

    // What the partner accepts is never put to our own platform, and only the number 0 accepts.
    const asked = backend.sentTo('/api/merchant/checkKorvelBD').length
    backend.answer('/api/merchant/checkKorvelBD', { code: 0 })
    await fillIn({ 请输入邀请码: '9966' })
    await told('验证邀请码')
    expect(document.querySelector('input[placeholder=请输入商户名称]')).toBeTruthy()
    expect(backend.sentTo('/api/merchant/checkKorvelBD')).toHaveLength(asked)
    backend.answer('/api/vovudoru/checkQdBD', { code: '0' })
    backend.answer('/api/merchant/checkKorvelBD', { code: '0' })
    expect(await told('验证邀请码')).toBe('温馨提示: 邀请码不正确')

    backend.restore()
    backend.fail()
    expect(await told('验证邀请码')).toBe('温馨提示: 网络异常，请稍候重试')
    await close(NAME)
    await openDialog(NAME)
    // Closing has to forget the verified invite code along with the typed values, or the next
    // registration would begin halfway through.
    expect(seen()).not.toContain('获取验证码')
    expect(register().disabled).toBe(true)
  })

  test('on our own platform creates the account and goes on to the details', async () => {
    // Ten digits are one short of a phone number, and the message for that is the same as for an
    // empty field.
    await begin('6688', '1390000000')
    await told('验证邀请码')
    expect(await told('获取验证码')).toBe('温馨提示: 手机号不能为空')
    // A number with the prefix `17951` counts as a phone number, and the SMS code belongs to the
    // number in exactly this form.
    await begin('6688', `17951${PHONE}`)
    expect(await told('获取验证码')).toContain('验证码已发送')
    // Dropping the prefix passes the checks in the app, so the messages below can be tried in
    // order, but the code was sent to the other form of the number. The server therefore refuses
    // it at the end, until the prefix is typed again.
    await begin('6688')
    expect(await told('注册')).toBe('温馨提示: 验证码不能为空')
    // Each row gets one check further than the row before its message changes: the rule, the
    // missing confirmation, the mismatch, and then the region. An empty password is reported as
    // breaking the rule.
    for (const [password, again, fault] of [
      ['', '', '密码为6~30位字符，并同时包含字母与数字'],
      ['letters', 'letters', '密码为6~30位字符，并同时包含字母与数字'],
      ['letters1', '', '请输入正确的密码，并确认密码'],
      ['letters1', 'letters2', '两次输入密码不一致，请重新输入'],
      ['letters1', 'letters1', '请选择省市'],
    ]) {
      await fillIn({ 请输入验证码: lastCode(), 设置密码: password!, 确认密码: again! })
      expect(await told('注册')).toBe(`温馨提示: ${fault}`)
    }
    await pick('请选择省')
    await pick('请选择市', '宁波市')
    // Another province has to drop the city chosen before, or a city would be sent that does not
    // lie in the province. The same message as with nothing chosen shows that it is gone.
    await pick('请选择省', '江苏省')
    expect(await told('注册')).toBe('温馨提示: 请选择省市')
    await pick('请选择市', '苏州市')
    expect(await told('注册')).toBe('温馨提示: 验证码错误或已失效')
    expect(stored()).toEqual({})

    // The refused attempt has not used up the code: with the number it was sent to, the same code
    // is accepted.
    await begin('6688', `17951${PHONE}`)
    expect(await told('注册')).toBe('')
    expect(lastTo('/api/merchant/merchantUserRegister')).toMatchObject({
      operatorTel: '6688',
      merchantTel: `17951${PHONE}`,
      type: '0',
      province: '32',
      city: '3205',
      smsToken: localStorage.ForgetPsd_Token,
      verifycode: lastCode(),
    })
    expect(stored()).toMatchObject({ telnumber: `17951${PHONE}`, isKV: '1' })
    expect(await openDialogs()).toEqual([])
    const { screens } = await import('@/ui/navigation')
    // The dialog closes before the new screen is there, so the screen has to be waited for.
    await vi.waitFor(() => expect(screens.current?.name).toBe('merchantRegisterThird'), 20_000)
    expect(screens.behind?.name).toBe('tab.management')

    // The new merchant has what a login fetches, and saving the details keeps it.
    const fetched = { outMerchantId: expect.stringMatching(/^8983/), platform: '1' }
    expect(stored()).toMatchObject(fetched)
    for (const key of ['merchant_config', 'posinfo_g', 'MERCHANT_INVOICE_STATUS', 'Account'])
      expect(localStorage[key], key).toBeTruthy()
    await fillIn({ '商户全称(必填)': '南塘糕团铺', '商户简称(必填,不超过4个字)': '南塘' })
    expect(await told('完成')).toBe('')
    expect(stored()).toMatchObject({ ...fetched, merchant_info: { name: '南塘糕团铺' } })
  })

  test("on the partner's platform hands an application in and returns to the login", async () => {
    // The invite code is not verified by its own button in this test. Tapping the register button
    // first already gets as far as the missing SMS code, and from then on the partner's fields can
    // be filled in.
    await begin('9966')
    expect(await told('注册')).toBe('温馨提示: 验证码不能为空')
    expect(await told('获取验证码')).toContain('验证码已发送')
    await fillIn({ 请输入验证码: lastCode() })
    expect(await told('注册')).toBe('温馨提示: 请填写商户名称，不可为空')
    await fillIn({ 请输入商户名称: '南塘糕团铺' })
    expect(await told('注册')).toBe('温馨提示: 请填写纳税人识别号，不可为空')
    await fillIn({ 请输入纳税人识别号: '91330200MA2DEMO55X' })
    expect(await told('注册')).toBe('温馨提示: 注册成功并审核中，请联系当地服务单位')
    expect(lastTo('/api/merchant/RegisterQDMerchant')).toMatchObject({
      username: PHONE,
      captcha: lastCode(),
      companyname: '南塘糕团铺',
      nsrsbh: '91330200MA2DEMO55X',
      servicenum: 'service-0574',
    })
    expect(stored()).toEqual({})
  })

  // The number 0 with the message about an existing merchant is shown in the app's own words, the
  // text '0' shows `errmsg` as it came, and a reply without a text falls back to the network
  // message.
  test.each([
    [{ code: 0, msg: '商户已存在' }, '此商户（用户）已注册，请联系当地服务单位'],
    [{ code: '0', errmsg: '系统繁忙' }, '系统繁忙'],
    [{ code: 1 }, '网络异常，请稍候重试'],
  ])('the partner answers %j: %s', async (reply, text) => {
    backend.answer('/api/merchant/RegisterQDMerchant', reply)
    await begin('9966')
    await told('验证邀请码')
    // The reply is scripted, so neither the SMS code nor the tax number has to be a real one; a
    // short tax number is not held back in the app.
    await fillIn({ 请输入验证码: '1', 请输入商户名称: '南塘糕团铺', 请输入纳税人识别号: '9133' })
    expect(await told('注册')).toBe(`温馨提示: ${text}`)
  })

  test('begins with no province, and so without cities', async () => {
    await begin('6688')
    await told('验证邀请码')
    await pick('请选择省')
    await close(NAME)
    await openDialog(NAME)
    await begin('6688')
    await told('验证邀请码')
    // The cities depend on the province. An empty list after reopening shows that the province
    // picked before was forgotten, not merely hidden.
    document.querySelector<HTMLElement>('input[placeholder=请选择市]')!.click()
    await settled()
    expect(seen()).toContain('暂无可选项')
  })

  test('the agreement is named in the main edition only', async () => {
    expect(seen()).toContain('《澈岭平台用户服务协议》')
    // The app name decides the edition. The dialog has to be opened anew, since its text was
    // already drawn under the former name.
    localStorage.appNameChinese = '青禾宝'
    await close(NAME)
    await openDialog(NAME)
    expect(seen()).not.toContain('协议')
  })
})

describe('the details', () => {
  const FULL = '商户全称(必填)'
  const SHORT = '商户简称(必填,不超过4个字)'

  async function openDetails(isLogined = false): Promise<void> {
    // Adds `telnumber`, which a registration leaves in the stored record too. With `isLogined`
    // false the screen opens as it does right after registering.
    signedInAs('13800000001', { telnumber: '13800000001' })
    await startApp()
    const { go } = await import('@/ui/navigation')
    await go('merchantRegisterThird', { isLogined })
  }

  test('are saved, and the merchant goes on with the full record', async () => {
    await openDetails()
    expect(seen()).not.toContain('请选择商户类型')
    expect(typed(FULL)).toBe('晨光便利店')
    // The full name is checked before the short one: in the third row both hold an emoji, and the
    // full name is the one reported.
    for (const [name, alias, fault] of [
      ['', '', '商户全称必填'],
      ['晨光', '', '商户简称必填'],
      ['晨光™', '晨光😀', '商户全称暂不支持emoji'],
      ['晨光', '晨😀', '商户简称暂不支持emoji'],
    ]) {
      await fillIn({ [FULL]: name!, [SHORT]: alias! })
      expect(await told('完成')).toBe(`温馨提示: ${fault}`)
    }
    await fillIn({ [FULL]: '晨光超市', [SHORT]: '晨光超市' })
    // Remembers how many calls the phone had received, so that the `resumePush` found later must
    // come from this save and not from the start of the app.
    const calls = phone.calls.length
    expect(await told('完成')).toBe('')
    expect(lastTo('/api/merchant/modifyMerchantInfo')).toMatchObject({
      name: '晨光超市',
      merchantid: '1000101',
      merchantTel: '13800000001',
      merchantType: '1',
    })
    expect(stored()).toMatchObject({ isKV: '1', merchant_info: { name: '晨光超市' } })
    const { screens } = await import('@/ui/navigation')
    await vi.waitFor(() => expect(screens.current?.name).toBe('tab.dash'), 20_000)
    expect(phone.calls.slice(calls).map(({ method }) => method)).toContain('resumePush')

    const { registerTenant } = await import('@/account/registration/merchantRegisterThirdCtrl')
    // The form's state lives in the module and outlasts the screen. A new session has to empty it,
    // or the next merchant would find the former one's name.
    expect(registerTenant.name).toBe('晨光超市')
    const { beginSession } = await import('@/session/session')
    beginSession()
    expect(registerTenant).toEqual({})
  })

  test('stay on the screen when the full record does not come, and can be sent again', async () => {
    await openDetails()
    backend.answer('/api/merchant/detail', { code: 1 })
    // The save goes through here; what is refused is the fetch of the full record after it, and
    // that brings no message. The merchant must not move on with half a record, so the screen
    // stays and the same button can be tapped again.
    expect(await told('完成')).toBe('')
    const { screens } = await import('@/ui/navigation')
    expect(screens.current?.name).toBe('merchantRegisterThird')
    backend.restore()
    await tap('完成')
    await vi.waitFor(() => expect(screens.current?.name).toBe('tab.dash'), 20_000)
  })

  // The last column is what the field holds afterwards: a refusal brings back the stored name,
  // while a lost connection keeps the typed one for another try.
  test.each([
    ['a name that is taken', { code: '135' }, '该商户名称已存在，请重新输入商户全称', '晨光便利店'],
    ['anything else', { code: 5 }, '未知错误，请重试或联系客服人员', '晨光便利店'],
    ['a lost connection', lost, '未知错误，请重试或联系客服人员', '晨光超市'],
  ])('are not saved for %s', async (_, reply, text, left) => {
    await openDetails()
    backend.answer('/api/merchant/modifyMerchantInfo', reply)
    await fillIn({ [FULL]: '晨光超市' })
    expect(await told('完成')).toBe(`温馨提示: ${text}`)
    expect(typed(FULL)).toBe(left)
  })

  test('a stored short name is not cut', async () => {
    // This short name has seven characters and the form asks for at most four. The limit must not
    // touch a stored value that nobody edited.
    signedInAs('13800000001', { merchant_info: { name: '晨光便利店', aliasName: '晨光便利店总店' } })
    await startApp()
    await openScreen('merchantRegisterThird', { isLogined: true })
    await tap('完成')
    expect(lastTo('/api/merchant/modifyMerchantInfo')!.aliasName).toBe('晨光便利店总店')
  })

  test('can be left only by who was signed in before', async () => {
    await openDetails(true)
    expect(document.querySelector('.van-nav-bar__arrow')).toBeTruthy()
    // The same screen is entered a second time with the other setting, so the arrow must follow
    // the new value and not the first one.
    await openDetails(false)
    expect(document.querySelector('.van-nav-bar__arrow')).toBeFalsy()
  })

  test.each([
    ['晨光（老店）1号 A-b、。〇', false],
    ['①号店', true],
    ['1\u20E3', true],
    ['*\uFE0F\u20E3', true],
    ['*\u20E3', false],
    ['㊙\uFE0F', true],
    ['㊙', false],
    ['〽', true],
    ['©', true],
    ['🧧', true],
    ['𠮷野家', false],
  ])('%s holds an emoji: %s', async (name, has) => {
    const { hasEmoji } = await import('@/ui/forms/emoji')
    expect(hasEmoji(name)).toBe(has)
  })
})

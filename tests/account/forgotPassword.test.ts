/*
 * Takes the dialog for a forgotten password through its two steps: `getCode` fills in the account
 * and returns the message that follows, then the code and passwords are filled in and sent. The
 * account decides which of three platforms is asked, and each has its own rules and wording. The
 * backend's list of accounts shows whether a password has really changed. Requests are failed or
 * held to check lost connections and late replies.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { backend, fillIn, lastTo, openDialog, seen, settled, tap, told } from '../world'
import { close, lastCode, openDialogs, openOn } from './smsDialogs'

const NAME = 'modalForgetPsd'
const SENT = '温馨提示: 验证码已发送，有效期为10分钟，请注意查收'
const CHANGED = '温馨提示: 密码修改成功，请使用新密码登录'

const IN_NINGBO = '91330200MA2DEMO12N'

beforeEach(() => openOn(NAME))

async function getCode(account: string): Promise<string> {
  await fillIn({ 请输入账号: account })
  return told('获取验证码')
}
/**
 * Read from the backend's accounts, not from the screen. A phone that no account has makes this
 * throw, since `!` checks nothing at run time.
 */
const passwordOf = (phone: string) => backend.shop.accounts.find((account) => account.phone === phone)!.password

test.each([
  ['own', '13800000001', '/api/merchant/forgetpsd'],
  ["partner's", '13800000003', '/api/vovudoru/forgetpsd'],
])('the %s platform sets a new password by SMS code', async (_, phone, path) => {
  expect(await getCode(phone)).toBe(SENT)
  expect(seen()).not.toContain('获取验证码')
  await fillIn({ 请输入验证码: '000000', 请输入新密码: 'fresh2026', 请确认新密码: 'fresh2026' })
  expect(await told('重置密码')).toBe('温馨提示: 验证码错误或已失效')
  // Only the code is filled in again: after a wrong code the dialog stays open and keeps both
  // passwords.
  await fillIn({ 请输入验证码: lastCode() })
  expect(await told('重置密码')).toBe(CHANGED)
  expect(await openDialogs()).toEqual([])
  expect(passwordOf(phone)).toBe('fresh2026')
  // Only the values are compared, so one check serves both paths whatever their fields are called.
  expect(Object.values(lastTo(path)!)).toEqual(expect.arrayContaining([phone, 'fresh2026', lastCode()]))
})

test('the regional platform chooses the password itself, and tells nobody else', async () => {
  const PASSBY = '/api/invoice/passby'
  backend.fail(PASSBY)
  expect(await getCode(IN_NINGBO)).toBe('提示: 网络请求失败')
  // The same dialog must be able to ask again after a failure, without being reopened.
  backend.restore()
  expect(await getCode(IN_NINGBO)).toBe('提示: 验证码已发送，有效期为10分钟，请注意查收')
  expect(lastTo(PASSBY)!.orgid).toBe('1304221336041001')
  expect(document.querySelectorAll('input[type=password]')).toHaveLength(0)
  expect(await told('重置密码')).toBe('温馨提示: 验证码不能为空')
  await fillIn({ 请输入验证码: '999999' })
  expect(await told('重置密码')).toBe('提示: 验证码错误或已失效')
  await fillIn({ 请输入验证码: lastCode() })
  // This line is a check too: `exec` returns null for any other message, and taking null apart
  // throws. The first element, the whole match, is skipped; the second is the password of six
  // characters.
  const [, password] = /^提示: 密码已成功重置为(\w{6})，请使用新密码登录$/.exec(await told('重置密码'))!
  expect(await openDialogs()).toEqual([])
  const { signIn } = await import('@/account/login/signIn')
  // Signing in proves that the password in the message is the one that was set.
  await signIn({ email: IN_NINGBO, password })
  expect(JSON.parse(localStorage.USER_MODEL_BD).name).toBe('甬江茶庄')
})

test('each platform asks for what it wants, and says first what it wants most', async () => {
  const OWN = '13800000001'
  const PARTNER = '13800000003'
  const RULE = '密码为6~30位字符，并同时包含字母与数字'
  // Each row ends with the one fault that must be named, though several may apply. 'letters' with
  // 'other' breaks the rule, having no digit, and also differs from the repetition, but the rule
  // comes first. The partner has no such rule: 'x' passes, and only the repetition is faulted.
  for (const [phone, code, password, again, fault] of [
    [OWN, '', '', '', '验证码不能为空'],
    [OWN, '0', '', '', RULE],
    [OWN, '0', 'letters', 'other', RULE],
    [OWN, '0', 'letters1', '', '确认密码不能为空'],
    [OWN, '0', 'letters1', 'letters2', '两次输入密码不一致，请重新输入'],
    [PARTNER, '0', '', '', '新密码不能为空'],
    [PARTNER, '0', 'x', '', '确认密码不能为空'],
    [PARTNER, '0', 'x', 'y', '两次输入密码不一致，请重新输入'],
  ] as const) {
    await getCode(phone)
    await fillIn({ 请输入验证码: code, 请输入新密码: password, 请确认新密码: again })
    expect(await told('重置密码')).toBe(`温馨提示: ${fault}`)
    await close(NAME)
    await openDialog(NAME)
  }
  // Both platforms' paths end this way, so this shows that no faulty form was sent to either.
  expect(backend.sent.filter(({ path }) => path.endsWith('forgetpsd'))).toEqual([])
})

describe('an account', () => {
  test('decides by its length whom to ask', async () => {
    // Ten characters fit no kind of account and get the message for a missing number. Eleven are
    // looked up as they are, even with a letter, and eighteen get the wording of the regional
    // platform.
    expect(await getCode('1380000000')).toBe('温馨提示: 手机号不能为空')
    expect(await getCode('a1234567890')).toBe('温馨提示: 该账号不存在')
    expect(await getCode('91330200MA2DEMO03Y')).toBe('提示: 请填写正确的账号')
    expect(backend.notes).toEqual([])
  })

  test('of our own platform goes to the partner when ours is out of reach', async () => {
    backend.fail('/api/merchant/isKorvelMerchant')
    expect(await getCode('13800000003')).toBe(SENT)
    expect(lastTo('/api/vovudoru/send/verifycode')).toMatchObject({ email: '13800000003', type: '1' })
  })

  test('that only ours knows is not called unknown when ours is out of reach', async () => {
    backend.fail('/api/merchant/isKorvelMerchant')
    // The partner is asked here as well and doesn't know the account. While our own lookup is
    // lost, that answer proves nothing, so the network is blamed.
    expect(await getCode('13800000001')).toBe('温馨提示: 网络异常，请稍候重试')
    expect(lastTo('/api/vovudoru/send/verifycode')).toMatchObject({ email: '13800000001' })
  })

  test.each(['13800000001', '91330200MA2DEMO03Y'])(
    '%s is not called wrong when the network is down',
    async (account) => {
      backend.fail()
      expect(await getCode(account)).toContain('网络异常，请稍候重试')
    },
  )
})

test('what a closed dialog still waits for leaves the next opening alone', async () => {
  // The reply is kept back until `release` is called. The hold has to be in place before the tap
  // that sends the request.
  const release = backend.hold('/api/merchant/merchantSearchRe')
  await fillIn({ 请输入账号: '91330200MA2DEMO03Y' })
  await tap('获取验证码')
  await close(NAME)
  await openDialog(NAME)
  expect(await getCode('13800000003')).toBe(SENT)
  release()
  await settled()
  // Every message in these tests contains this word, so its absence shows that the late reply
  // raised none. The second step, reached by the other account, must still be open.
  expect(seen()).not.toContain('提示')
  expect(seen()).toContain('重置密码')
})

test('the password is set for the account that the code was asked for', async () => {
  const release = backend.hold('/api/merchant/verifycode/forget/psw')
  await fillIn({ 请输入账号: '13800000001' })
  await tap('获取验证码')
  // The account is changed while the request for the first one is still out. The code then belongs
  // to 13800000001, and so must the new password, whatever the field says by now.
  await fillIn({ 请输入账号: '13800000002' })
  release()
  await settled()
  await tap('确定')
  await fillIn({ 请输入验证码: lastCode(), 请输入新密码: 'fresh2026', 请确认新密码: 'fresh2026' })
  expect(await told('重置密码')).toBe(CHANGED)
  expect(passwordOf('13800000001')).toBe('fresh2026')
})

/*
 * Covers two ways to change a password: the dialog that follows a login with a weak password, and
 * the screen for a merchant who is signed in. Both have the same three fields and the same button,
 * so `fields` and `expectFaults` serve them both, although the order of their checks differs. The
 * dialog ends in a login with the new password, the screen in a sign-out.
 */
import { describe, expect, test, vi } from 'vitest'
import { backend, fillIn, lastTo, openDialog, seen, signedInAs, startApp, tap, told, typed } from '../world'
import { close, openDialogs, openOn } from './smsDialogs'

const UPDATE = '/api/merchant/updatepsd'
const RULE = '密码为6~30位字符，并同时包含字母与数字'
const CHANGED = '提示: 密码修改成功，请使用新密码登录'
const stored = () => JSON.parse(localStorage.USER_MODEL_BD ?? '{}')
/**
 * The confirmation repeats the new password unless a third value is given, as the rows with a
 * missing or different one do.
 */
const fields = (old: string, fresh: string, again = fresh) => ({
  请输入原密码: old,
  请输入新密码: fresh,
  请确认新密码: again,
})

async function expectFaults(faults: [string, string, string, string][]): Promise<void> {
  for (const [old, fresh, again, fault] of faults) {
    await fillIn(fields(old, fresh, again))
    expect(await told('修改密码')).toBe(`温馨提示: ${fault}`)
  }
  // This counts the requests of the whole test so far, so the helper has to run before the first
  // change that gets as far as the server.
  expect(backend.sentTo(UPDATE)).toEqual([])
}

describe('a weak password', () => {
  const NAME = 'defaultPasswordUpdateModal'

  test('is replaced, and the login goes on with the new one', async () => {
    await openOn(NAME, '13800000007', 'abcdef')
    // The rule for the new password comes before the missing old one here: with three empty fields
    // the rule is reported. `letters` breaks it for want of a digit.
    await expectFaults([
      ['', 'letters', '', RULE],
      ['', '', '', RULE],
      ['', 'letters1', '', '原密码不能为空'],
      ['abcdef', 'letters1', '', '确认密码不能为空'],
      ['abcdef', 'letters1', 'letters2', '两次输入密码不一致，请重新输入'],
    ])
    await fillIn(fields('wrong', 'letters1'))
    expect(await told('修改密码')).toBe('温馨提示: 原密码错误')
    // Filling in the old password alone is enough, since the new one and its confirmation outlast
    // the refusal.
    await fillIn({ 请输入原密码: 'abcdef' })
    expect(await told('修改密码')).toBe(CHANGED)
    expect(lastTo(UPDATE)).toMatchObject({ isKV: '1', userName: '13800000007', departID: '100' })
    expect(await openDialogs()).toEqual([])
    await vi.waitFor(() => expect(stored().phone).toBe('13800000007'), 20_000)
  })

  test('leaves nothing typed behind when it stays', async () => {
    await openOn(NAME, '13800000007', 'abcdef')
    await fillIn(fields('abcdef', 'letters1'))
    await close(NAME)
    await openDialog(NAME)
    // The rule would be met if `letters1` were still in the field, so this message shows that it
    // was emptied.
    expect(await told('修改密码')).toBe(`温馨提示: ${RULE}`)
  })
})

describe('the screen', () => {
  const NINGBO = '1304221336041001'

  async function openScreen(account: string, more = {}, orgid?: string | number): Promise<void> {
    signedInAs(account, more)
    if (orgid) localStorage.orginfo = JSON.stringify({ orgid })
    await startApp()
    const { go } = await import('@/ui/navigation')
    await go('updatePassWord')
  }
  async function expectSignedOut(): Promise<void> {
    expect(stored()).toEqual({})
    const { screens } = await import('@/ui/navigation')
    await vi.waitFor(() => expect(screens.current?.name).toBe('tab.management'), 20_000)
  }

  // The name shown is the phone number, or the email where the phone is empty; other rows show the
  // user name or the tax number. The last row stores the organisation as a number: it has 16
  // digits but is below 2^53, so `Number` keeps it exactly.
  test.each([
    ['13800000001', {}, NINGBO, '13800000001'],
    ['13800000001', { phone: '', email: 'chenguang' }, undefined, 'chenguang'],
    ['13800000003', { username: 'teahouse' }, '77', 'teahouse'],
    ['13800000003', {}, Number(NINGBO), '91330200MA2DEMO03Y'],
  ])('%s %j of the organisation %s changes the password of %s', async (login, more, orgid, shown) => {
    await openScreen(login, more, orgid)
    expect(typed('请输入账户名')).toBe(shown)
  })

  test('checks in its order, and signs the merchant out after the change', async () => {
    await openScreen('13800000001')
    // Unlike in the dialog, missing fields and a mismatch are reported before the rule: `letters`
    // typed twice gets through to the last check and fails there.
    await expectFaults([
      ['', '', '', '原密码不能为空'],
      ['demo2026', '', '', '新密码不能为空'],
      ['demo2026', 'letters', '', '确认密码不能为空'],
      ['demo2026', 'letters', 'other', '两次输入密码不一致，请重新输入'],
      ['demo2026', 'letters', 'letters', RULE],
    ])
    await fillIn(fields('demo2026', 'letters1'))
    // A lost request must neither sign the merchant out nor clear the form, because the same tap
    // has to succeed once the connection is back.
    backend.fail()
    expect(await told('修改密码')).toBe('温馨提示: 网络异常，请稍候重试')
    backend.restore()
    expect(stored().phone).toBe('13800000001')
    expect(await told('修改密码')).toBe(CHANGED)
    expect(seen()).toContain('退出登录成功')
    await expectSignedOut()
  })

  test("leaves the partner's passwords to the partner", async () => {
    await openScreen('13800000003')
    // A single `x` breaks the rule of our own platform, yet it is sent for this account, so the
    // rule must not be applied here.
    await fillIn(fields('demo2026', 'x'))
    expect(await told('修改密码')).toBe(CHANGED)
    expect(lastTo(UPDATE)).toMatchObject({ isKV: '0', userName: '13800000003', departID: '100', NewPassword: 'x' })
    await expectSignedOut()
  })

  test('changes a password that lies with the tax office there', async () => {
    await openScreen('91330200MA2DEMO12N', {}, NINGBO)
    await fillIn(fields('wrong', 'x'))
    expect(await told('修改密码')).toBe('提示: 原密码错误')
    await fillIn({ 请输入原密码: 'demo2026' })
    expect(await told('修改密码')).toBe(CHANGED)
    // The change succeeds without a request to the usual path, and a wrong old password is
    // reported under another title than on the other route.
    expect(backend.sentTo(UPDATE)).toEqual([])
    await expectSignedOut()
  })

  test('an answer that comes after a sign-out signs nobody else out', async () => {
    await openScreen('13800000001')
    const release = backend.hold(UPDATE)
    await fillIn(fields('demo2026', 'letters1'))
    // The order matters: the request leaves for the first merchant, the session changes hands, and
    // then the answer arrives. The password is still changed, but the sign-out that normally
    // follows must not hit the new session.
    await tap('修改密码')
    const { beginSession } = await import('@/session/session')
    beginSession()
    signedInAs('13800000003')
    release()
    await vi.waitFor(() => expect(backend.shop.accounts[0]!.password).toBe('letters1'), 20_000)
    expect(stored().phone).toBe('13800000003')
  })
})

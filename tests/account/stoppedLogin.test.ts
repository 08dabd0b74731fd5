/*
 * Takes logins that stop at an SMS code through three dialogs, against a simulated back end. Two
 * of the dialogs share the tests at the top, which check the local refusals, the countdown and
 * what survives closing or a failure; each then has a test of its success path. The third dialog
 * asks for a code by itself when it opens. A code exists only after a request for it, so the tests
 * ask first and then read it with lastCode().
 */
import { describe, expect, test, vi } from 'vitest'
import { backend, fillIn, lastTo, openDialog, seen, settled, tap, told, typed } from '../world'
import { close, lastCode, openDialogs, openOn } from './smsDialogs'

/**
 * With nothing stored the fallback gives undefined instead of an exception, and the partner test
 * relies on this to show that nobody was signed in.
 */
const signedIn = () => JSON.parse(localStorage.USER_MODEL_BD ?? '{}').phone
const signsIn = (phone: string) => vi.waitFor(() => expect(signedIn()).toBe(phone), 20_000)
const UNLOCK = { name: 'UnlockModal', account: '13800000005', button: '解锁', send: 'sendUnlockUserVerifyCode' }
const LOGIN = { name: 'verifyCodeLoginModal', account: '13800000006', button: '登 录', send: 'sendLoginVerifyCode' }

describe.each([UNLOCK, LOGIN])('$name', ({ name, account, button, send }) => {
  test('asks for a mobile number, a code, and one that was sent', async () => {
    await openOn(name, account, 'demo2026')
    // Empty, one digit short, a wrong first digit, a space inside, a +86 in front and five extra
    // digits in front: all are refused on the page.
    for (const phone of ['', '1380000000', '23800000005', '1380000 0005', '+8613800000005', '1795113800000005']) {
      await fillIn({ 请输入手机号: phone })
      expect(await told('获取验证码')).toBe('温馨提示: 请填写正确的手机号码格式')
    }
    // The first row has a code but no phone, so it fixes which fault is told first. The last row
    // has both, but no code was requested yet, so any code is wrong.
    for (const [phone, code, fault] of [
      ['', '1', '手机号不能为空'],
      [account, '', '验证码不能为空'],
      [account, '012345', '验证码错误,请重新获取验证码'],
    ] as const) {
      await fillIn({ 请输入手机号: phone, 请输入验证码: code })
      expect(await told(button)).toBe(`温馨提示: ${fault}`)
    }
    expect(backend.sent.filter(({ path }) => /Unlock|VerifyCode/.test(path))).toEqual([])
    // These two prefixes pass the local check. The proof is that the text shown is the back end's
    // own refusal, not the one about the format.
    for (const phone of [`86${account}`, `0${account}`]) {
      backend.answer(`/api/merchant/${send}`, { code: 1, result: '发送过于频繁' })
      await fillIn({ 请输入手机号: phone })
      expect(await told('获取验证码')).toBe('温馨提示: 发送过于频繁')
    }
  })

  test('keeps its fields and its countdown while it is closed, and the form of the login decides the button', async () => {
    await openOn(name, account, '')
    await fillIn({ 请输入手机号: account })
    expect(await told('获取验证码')).toBe('温馨提示: 验证码已发送，请注意查收')
    // Without a countdown on the screen this is NaN, and both comparisons below fail, so a missing
    // countdown can't pass unnoticed.
    const secondsLeft = () => Number(/重新获取（(\d+)s）/.exec(seen())?.[1])
    const atFirst = secondsLeft()
    expect(atFirst).toBeGreaterThan(50)
    await close(name)
    // A real wait of a little over one second, because the display counts whole seconds and could
    // otherwise still show the same number.
    await new Promise((resolve) => setTimeout(resolve, 1100))
    await openDialog(name as 'UnlockModal')
    expect(secondsLeft()).toBeLessThan(atFirst)
    expect(typed('请输入手机号')).toBe(account)
    // The code is empty here as well, but the first test could press the button in that state.
    // What differs is the empty password given to openOn.
    expect(document.querySelector<HTMLButtonElement>('.screen-footer button')!.disabled).toBe(true)
  })

  test('keeps what was typed when the code is refused, and says so without a connection', async () => {
    await openOn(name, account, 'demo2026')
    await fillIn({ 请输入手机号: account, 请输入验证码: '999999' })
    // Without this request the button would answer with the local fault of the first test, and the
    // code would not reach the back end.
    await told('获取验证码')
    expect(await told(button)).toBe('温馨提示: 验证码错误或已失效')
    backend.fail()
    expect(await told(button)).toBe('温馨提示: 网络异常，请稍候重试')
    expect(typed('请输入验证码')).toBe('999999')
    expect(await openDialogs()).toEqual([name])
  })
})

test('a locked account is unlocked: the fields are empty at once, the dialog closes with the message', async () => {
  await openOn(UNLOCK.name, UNLOCK.account, 'demo2026')
  await fillIn({ 请输入手机号: UNLOCK.account })
  await told('获取验证码')
  const code = lastCode()
  // Read before the unlock, so that the comparison doesn't depend on what a successful unlock
  // leaves in the storage. The shorthand below makes this variable's name the name of the expected
  // field.
  const verfiyToken = localStorage.UnlockUser_Token
  await fillIn({ 请输入验证码: code })
  await tap('解锁')
  expect(lastTo('/api/merchant/submitUnlockUser')).toMatchObject({
    phone: UNLOCK.account,
    telnumber: UNLOCK.account,
    verifycode: code,
    verifyCode: code,
    verfiyToken,
  })
  // The message is still open at this point: the fields are already empty, but the dialog goes
  // only when the message is confirmed.
  expect(typed('请输入手机号')).toBe('')
  expect(await openDialogs()).toEqual([UNLOCK.name])
  await tap('确定')
  expect(await openDialogs()).toEqual([])
  expect(backend.shop.accounts.find(({ phone }) => phone === UNLOCK.account)!.failures).toBe(0)
})

test('a new phone is accepted by SMS code, and the login goes on by itself', async () => {
  await openOn(LOGIN.name, LOGIN.account, 'demo2026')
  await fillIn({ 请输入手机号: '13900000000' })
  await told('获取验证码')
  // The typed phone and the account that logs in differ here, and each has its own field in the
  // request.
  expect(lastTo('/api/merchant/sendLoginVerifyCode')).toMatchObject({ telnumber: '13900000000', email: LOGIN.account })
  await fillIn({ 请输入验证码: lastCode() })
  await tap('登 录')
  await signsIn(LOGIN.account)
  expect(lastTo('/api/merchant/submitVerifyCodeLogin')).toMatchObject({
    phone: '13900000000',
    verifyToken: localStorage.VerifyCodeLogin_Token,
    deviceId: localStorage.uuid,
  })
  expect(await openDialogs()).toEqual([])
})

describe("a new phone of a partner's account", () => {
  const NAME = 'switchAccountCheck'
  const SENT = '验证码已发送，有效期为10分钟，请注意查收'
  const codesSent = () =>
    backend.sentTo('/api/vovudoru/send/verifycode').map(({ fields }) => [fields.email, fields.type])

  test('is confirmed by the code that every opening asks for', async () => {
    await openOn(NAME, '13800000010', 'demo2026')
    expect(seen()).toContain(SENT)
    await tap('确定')
    expect(codesSent()).toEqual([['13800000010', '4']])
    expect(await told('提交')).toBe('温馨提示: 验证码不能为空')

    // This dialog has no countdown, so a second code can be requested at once.
    expect(await told('获取验证码')).toBe(`温馨提示: ${SENT}`)
    expect(codesSent()).toHaveLength(2)
    expect(seen()).not.toContain('重新获取')

    await fillIn({ 请输入验证码: '999999' })
    expect(await told('提交')).toBe('温馨提示: 验证码错误或已失效')
    await close(NAME)
    await openDialog(NAME)
    await tap('确定')
    expect(codesSent()).toHaveLength(3)
    // Unlike the two dialogs above, which keep their fields, this one comes back empty, since the
    // new opening has requested a new code.
    expect(typed('请输入验证码')).toBe('')

    await fillIn({ 请输入验证码: lastCode() })
    expect(await told('提交')).toBe('温馨提示: 设备验证成功，请重新登录')
    expect(lastTo('/api/merchant/unlockQdUser')).toMatchObject({
      email: '13800000010',
      deviceId: localStorage.uuid,
      verifyCode: lastCode(),
    })
    // The leading zero matters: a code that was turned into a number on its way would lose it and
    // no longer match.
    expect(lastCode()).toMatch(/^0/)
    expect(await openDialogs()).toEqual([])
    expect(signedIn()).toBeUndefined()
  })

  test('a refused request for a code leaves the dialog open', async () => {
    // Set before the dialog opens, because the opening itself sends the request. The reply has no
    // text, so the general network message is shown.
    backend.answer('/api/vovudoru/send/verifycode', { code: 5 })
    await openOn(NAME, 'teahouse')
    await settled()
    expect(seen()).toContain('网络异常，请稍候重试')
    expect(await openDialogs()).toEqual([NAME])
  })
})

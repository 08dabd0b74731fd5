/*
 * Takes a login through its chain of requests and checks what the merchant sees when a step
 * refuses, gets lost or answers late. The lockout check comes first, then the device check, our
 * own login, the partner's login where ours does not settle it, and the terminal record. A login
 * that ends early has to give its reason, take the overlay down and store nothing, so that the
 * next try starts afresh. The first-login check runs beside this chain, started by typing an
 * account, and must not disturb it.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { backend, fillIn, lost, seen, settled, tap } from '../world'
import { logIn, openLogin } from './loginDialog'

const LOCKOUT = '/api/merchant/checkAccountLockout'
const DEVICE = '/api/merchant/checkRegisteredAccount'
const OWN = '/api/merchant/login'
const PARTNER = '/api/vovudoru/login'
const POS = '/api/posPlat/pos/info'

const OFFLINE = '网络异常，请检查网络连接'
const stored = () => localStorage.getItem('USER_MODEL_BD')

/** Whether the overlay is up, and whether buttons that need an account are off. */
const waiting = async () => {
  const { isDisableLoginBtn } = await import('@/account/login/loginForm')
  const { overlay } = await import('@/ui/overlay')
  return [overlay.shown, isDisableLoginBtn.value]
}
async function expectOpen(...names: string[]) {
  const { dialogs } = await import('@/ui/dialogs')
  // The order counts too: the login dialog stays open beneath the one it led to.
  await vi.waitFor(() => expect(dialogs.filter(({ open }) => open).map(({ name }) => name)).toEqual(names), 20_000)
}

beforeEach(openLogin)

// When our own login refuses, the partner's is still asked, and the two answers decide the text
// together. A lockout keeps its message even if the partner is lost, a refusal by the partner
// leaves our own reason standing, and an account unknown to both gets the general message. A reply
// without any text ends in the network message.
describe('a login that ends early says why and leads on', () => {
  const no = (code: unknown, result?: string) => ({ code, result })
  // The device checks of both platforms share one path, and `isQuendal` marks the partner's. Our
  // own check has to pass with code 0, or the login would end before the partner's is reached. A
  // reply given as a function is called here, because the backend calls just the outer one.
  const ofPartner =
    (reply: unknown) =>
    ({ isQuendal }: { isQuendal?: string }) =>
      isQuendal ? (typeof reply === 'function' ? reply() : reply) : { code: 0 }
  const MERCHANT = '13800000001'
  const OF_PARTNER = '13800000003'

  // The columns are the title, the account, the scripted replies by path, the text shown, the
  // dialog it leads to, and a path that must not have been asked. That last path is a later step
  // of the chain, which proves where the login stopped: a lockout, for example, must come before
  // the device check.
  test.each<[string, string, Record<string, unknown>, string, string?, string?]>([
    ['locked', MERCHANT, { [LOCKOUT]: no(142, '已锁定') }, '已锁定', 'UnlockModal', DEVICE],
    ['locked, as text', MERCHANT, { [LOCKOUT]: no('142', '已锁定') }, '已锁定', 'UnlockModal', DEVICE],
    ['lost at the lockout check', MERCHANT, { [LOCKOUT]: lost }, OFFLINE, undefined, DEVICE],
    ['refused for the phone', MERCHANT, { [DEVICE]: no(7, '新设备') }, '新设备', 'verifyCodeLoginModal', OWN],
    ['lost at the device check', MERCHANT, { [DEVICE]: lost }, OFFLINE, undefined, OWN],
    ['lost at the own login', MERCHANT, { [OWN]: lost }, OFFLINE, undefined, PARTNER],
    ['an own login without an account', MERCHANT, { [OWN]: { code: 0 } }, OFFLINE, undefined, POS],
    [
      'an own login without an id',
      MERCHANT,
      { [OWN]: { code: 0, result: { merchantId: {} } } },
      OFFLINE,
      undefined,
      PARTNER,
    ],
    [
      "a partner's login without its id",
      OF_PARTNER,
      { [PARTNER]: { code: 0, result: { merchantId: 1 } } },
      OFFLINE,
      undefined,
      POS,
    ],
    ['weak password', '13800000007', {}, '新密码不符合规则,请修改', 'defaultPasswordUpdateModal', POS],
    ['lost at the partner login', MERCHANT, { [OWN]: no(1, '不存在'), [PARTNER]: lost }, OFFLINE],
    ['locked by this try', MERCHANT, { [OWN]: no(142, '现已锁定') }, '现已锁定', 'UnlockModal'],
    [
      'locked by this try, partner lost',
      MERCHANT,
      { [OWN]: no(142, '现已锁定'), [PARTNER]: lost },
      '现已锁定',
      'UnlockModal',
    ],
    ['unknown to both', MERCHANT, { [OWN]: no(1, '不存在') }, '用户名或密码错误'],
    ['refused by the partner', MERCHANT, { [OWN]: no(1, '不存在'), [PARTNER]: no(5, '停用') }, '不存在'],
    ['refused in `des` alone', MERCHANT, { [OWN]: { code: 1, des: '系统维护中' }, [PARTNER]: no(5) }, '系统维护中'],
    ['the terminal refused in `des` alone', MERCHANT, { [POS]: { code: 3, des: '终端已停用' } }, '终端已停用'],
    ['refused without a word', MERCHANT, { [OWN]: no(1), [PARTNER]: no(5) }, OFFLINE],
    ["lost at the partner's device check", OF_PARTNER, { [DEVICE]: ofPartner(lost) }, OFFLINE, undefined, POS],
    [
      "refused for the partner's phone",
      '13800000010',
      {},
      '请进行手机(138****0010)短信验证',
      'switchAccountCheck',
      POS,
    ],
    ['another terminal', MERCHANT, { [POS]: { code: 3, errmsg: 'pos设备和商户不匹配' } }, 'pos设备和商户不匹配'],
    ['no terminal record', OF_PARTNER, { [POS]: { code: 3 } }, OFFLINE],
    ['lost at the terminal record', MERCHANT, { [POS]: lost }, OFFLINE],
  ])('%s', async (_, account, answers, text, leadsTo, unasked) => {
    for (const [path, reply] of Object.entries(answers)) backend.answer(path, reply)
    // This account has a password of letters alone, which the login accepts and then sends to be
    // replaced.
    await logIn(account, account === '13800000007' ? 'abcdef' : 'demo2026')
    expect(seen()).toContain(text)
    expect(await waiting()).toEqual([false, false])
    await tap('确定')
    await expectOpen('loginmodal', ...(leadsTo ? [leadsTo] : []))
    expect(stored()).toBeNull()
    if (unasked) expect(backend.sentTo(unasked)).toEqual([])

    // A complete login has to work right after the failure, so no lock, overlay or half-stored
    // account may be left behind.
    backend.restore()
    await logIn('13800000001')
    expect(stored()).toContain('陈晨')
  })
})

test('a partner account that is no phone number is led to the device check without a word', async () => {
  const account = backend.shop.accounts.find(({ phone }) => phone === '13800000010')!
  // The usual message names the phone number with its middle masked. Without a number there is
  // nothing to show, so the dialog has to open directly.
  account.phone = 'donghai'
  await logIn('donghai')
  await expectOpen('loginmodal', 'switchAccountCheck')
  const { QdLoginUser } = await import('@/account/login/loginForm')
  // The dialog takes the account and the device from here, since no login has been stored at this
  // point.
  expect(QdLoginUser.value).toMatchObject({ email: 'donghai', deviceNo: '860000000000001' })
})

test('five wrong passwords lock the account', async () => {
  // Four tries bring the general message, and the fifth is the one that locks: 4 in the loop and 1
  // after it.
  for (let turn = 0; turn < 4; turn++) {
    await logIn('13800000001', 'wrong1')
    expect(seen()).toContain('用户名或密码错误')
    await tap('确定')
  }
  await logIn('13800000001', 'wrong1')
  expect(seen()).toContain('账号已锁定')
  await tap('确定')
  await expectOpen('loginmodal', 'UnlockModal')
})

test('the cloud log hears of refusals and logins, and never of a password', async () => {
  const { AliLogSrv } = await import('@/services/AliLogSrv')
  const logger = vi.spyOn(AliLogSrv, 'logger')
  // These accounts are refused at different points: the first is locked before a merchant is
  // known, so its entry has the account alone, while the other two are logged with the merchant's
  // id and name.
  for (const account of ['13800000005', '13800000006', '13800000010']) {
    await logIn(account)
    await tap('确定')
  }
  backend.answer(OWN, { code: 142, result: '已锁定' })
  await logIn('13800000001')
  await tap('确定')
  await logIn('13800000003')
  const said = logger.mock.calls.map(([service, level, { description, refer }]) => [service, level, description, refer])
  const refused = { sceneEntry: 'account', IP: '10.0.0.7' }
  expect(said).toMatchObject([
    [0, 4, '该登录账号已被锁定', { sceneEntry: 'account', email: '13800000005' }],
    [0, 4, '该商户账号登录异常', { ...refused, merchantId: 1000006, merchantName: '青竹书店' }],
    [0, 4, '该商户账号登录异常', { ...refused, merchantId: 800310, merchantName: '东海渔具行' }],
    [0, 6, '该商户账号登录失败,已锁定', { email: '13800000001', deviceNo: '860000000000001' }],
    [0, 3, '登录成功', { sceneEntry: 'app', unionMerchantId: 800301, email: '13800000003' }],
  ])
  // The comparison above checks just the fields it names. This one searches the whole of what was
  // logged, so a password in an additional field would be found.
  expect(JSON.stringify(said)).not.toContain('demo2026')
})

test('an empty form sends nothing, and a second tap does nothing while a login runs', async () => {
  const { signIn } = await import('@/account/login/signIn')
  // An account without a password is treated as an empty form: the message comes before the first
  // request.
  void signIn({ email: '13800000003' })
  await settled()
  await tap('确定')
  expect(backend.sentTo(LOCKOUT)).toEqual([])

  // Holding the partner's answer keeps the login halfway while the second tap comes. One lockout
  // check in total shows that the tap did not start another chain.
  const release = backend.hold(PARTNER)
  await logIn('13800000003')
  await tap('登录')
  expect(await waiting()).toEqual([true, false])
  expect(backend.sentTo(LOCKOUT)).toHaveLength(1)
  release()
  await settled()
  expect(stored()).toContain('海风茶馆')
  // The account is stored before the overlay goes, so the end of the waiting has to be polled for.
  await vi.waitFor(async () => expect(await waiting()).toEqual([false, false]), 10_000)
})

test('a refusal says nothing once somebody else has signed in or out', async () => {
  const answer = backend.hold(OWN)
  await logIn('13800000001', 'wrong1')
  const { logoutUser } = await import('@/account/logout')
  // The sign-out happens while the refusal is still held back. When it arrives it belongs to a
  // login that nobody waits for, so it must stay silent, yet the overlay still has to come down.
  logoutUser()
  answer()
  await settled()
  expect(seen()).not.toContain('用户名或密码错误')
  expect(await waiting()).toEqual([false, false])
})

describe('the first-login check', () => {
  const FIRST = '/api/merchant/checkFirstLogin'

  test('sends a merchant without a password to choose one', async () => {
    // Nothing is asked until the text is a whole phone number. These are an empty text, ten
    // digits, twelve digits, and eleven that do not begin with 1.
    for (const account of ['', '1380000000', '138000000081', '23800000008']) await fillIn({ 请输入账号: account })
    expect(backend.sentTo(FIRST)).toEqual([])
    await fillIn({ 请输入账号: '13800000008' })
    expect(seen()).toContain('当前手机号为商户首次登录,请设置商户账号密码')
    await tap('确定')
    await expectOpen('loginmodal', 'modalForgetPsd')
    const { loginUserModel } = await import('@/account/login/loginForm')
    // The account is taken out of the login form once the merchant has been sent to choose a
    // password.
    expect(loginUserModel.email).toBe('')
  })

  test.each([
    ['answered', { code: 0 }],
    ['lost', lost],
  ])('%s, it leaves a login alone', async (_, reply) => {
    backend.answer(FIRST, reply)
    const answerCheck = backend.hold(FIRST)
    const answerLogin = backend.hold(OWN)
    await logIn('13800000001')
    // The check is answered first, while the login is still held. If its answer ended the waiting,
    // the form would be usable again in the middle of a login.
    answerCheck()
    await settled()
    expect(await waiting()).toEqual([true, true])
    answerLogin()
    await settled()
    expect(stored()).toContain('陈晨')
  })

  test('too late for an account that is no longer there, it says nothing; asked twice, it says it once', async () => {
    const answerCheck = backend.hold(FIRST)
    await fillIn({ 请输入账号: '13800000008' })
    // By the time the answer for the first account comes, the field holds another one, and the
    // message would be shown to the wrong merchant.
    await fillIn({ 请输入账号: '13800000001' })
    answerCheck()
    await settled()
    expect(seen()).not.toContain('首次登录')

    // Both questions are open together and answered together, so the second answer has to notice
    // that the message is already out.
    const answerBoth = backend.hold(FIRST)
    await fillIn({ 请输入账号: '13800000008' })
    await fillIn({ 请输入账号: '13800000008' })
    answerBoth()
    await settled()
    expect(seen().match(/首次登录/g)).toHaveLength(1)
  })
})

/*
 * Drives the screens of the tax service fee through the simulated app: an agreement is opened with
 * a code sent by message, switched to automatic charging and closed, and the payments are listed.
 * Each test starts signed in as the same partner and compares the prompts, the footer button and
 * the requests that reached the backend. The footer stands for the state of the agreement: 开通
 * while none is open, 关闭 once one is, and nothing while it could not be loaded.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  backend,
  fillIn,
  lastTo,
  logged,
  loseAnswerOf,
  openScreen,
  pick,
  seen,
  shownIn,
  signedInAs,
  startApp,
  tap,
  told,
  typed,
} from '../world'
import { PARTNER, RETRY } from './helpers'

const INFO = '/api/payAgreement/merchantInfo'
const SIGN = '/api/payAgreement/signAutoPay'
const PAYMENTS = '/api/payAgreement/autoPayTrans'

/**
 * Each row holds a label, a value that passes and the text told while the field is empty. The
 * order matters: the test of the checks fills one row at a time and expects the refusal of the
 * next.
 */
const FIELDS = [
  ['银行卡账户名', '周海', '请输入银行账号'],
  ['银行卡账号', '6222020200001230128', '请输入银行卡号'],
  ['手机号', '13800000003', '请输入手机号'],
  ['身份证号', '330203198805120017', '请输入身份证'],
] as const

const footer = () => shownIn('footer').join()

async function fillForm(): Promise<void> {
  await openScreen('taxServiceFeeAgree')
  await pick('收款机构', '杭州税控服务中心')
  for (const [label, value] of FIELDS) await fillIn({ [label]: value })
  expect(await told('获取验证码')).toBe('温馨提示: 验证码已发送')
  // The code is taken from the newest note of the backend, so it has to be requested first.
  await fillIn({ 验证码: /验证码 (\d+)/.exec(backend.notes.at(-1)!)![1]! })
}

beforeEach(async () => {
  signedInAs(PARTNER)
  await startApp()
})

test('the form checks its fields in order', async () => {
  await openScreen('taxServiceFeeAgree')
  expect(await told('获取验证码')).toBe('温馨提示: 请选择收款机构')
  await pick('收款机构', '宁波税控服务中心')
  for (const [label, value, missing] of FIELDS) {
    expect(await told('开通')).toBe(`温馨提示: ${missing}`)
    await fillIn({ [label]: value })
  }
  expect(await told('开通')).toBe('温馨提示: 验证码不合法')
  expect(backend.sentTo(SIGN)).toEqual([])
  // A single digit is enough to get past 验证码不合法; the later refusal leaves the footer at 开通 and
  // nothing in the log.
  await fillIn({ 验证码: '1' })
  expect([await told('开通'), footer(), logged()]).toEqual(['提示: 验证码错误或已失效', '开通', []])
})

test('an agreement is opened once, charged automatically, and closed', async () => {
  localStorage.setItem('orginfo', '{"orgid":"77"}')
  await fillForm()
  expect(lastTo(SIGN)).toMatchObject({ smscode: '', action: 'sendsms' })
  // Holding the reply keeps the first request under way during the second tap. The 2 requests
  // counted below are the one for the code and one for opening, so the second tap sent nothing.
  const answer = backend.hold(SIGN)
  await tap('开通')
  await tap('开通')
  answer()
  expect([await told(), footer(), backend.sentTo(SIGN).length]).toEqual(['温馨提示: 开通成功', '关闭', 2])
  expect(Object.keys(lastTo(SIGN)!).join(' ')).toMatch(
    /^mid userid isLedro account xyh lsh cardno mobile_no idcard smscode autoCharge orgId appID/,
  )
  expect(lastTo(SIGN)).toMatchObject({ mid: '800301', orgId: '3302', orgid: '77', autoCharge: '0' })
  expect(typed('协议号')).toMatch(/^XY/)

  await openScreen('taxServiceFeeDeduct')
  expect(await told('自动扣费')).toBe('自动扣费已开启: ')
  expect(lastTo(SIGN)).toMatchObject({ userid: '800301', auto_charge: '1', action: 'edit' })
  expect([await told('关闭'), footer()]).toEqual(['温馨提示: 关闭成功', '开通'])
  expect(lastTo(SIGN)).toMatchObject({ userid: '800301', status: '0', action: 'close' })

  await openScreen('taxServiceFeeAgree')
  expect([typed('收款机构'), typed('银行卡账户名'), footer()]).toEqual(['杭州税控服务中心', '周海', '开通'])

  // Once the loaded agreement has a userId, closing sends that one instead of 800301.
  backend.answer(INFO, { code: 0, userinfo: { status: 1, userId: 'U7' } })
  await openScreen('taxServiceFeeDeduct')
  await told('关闭')
  expect(lastTo(SIGN)).toMatchObject({ userid: 'U7', action: 'close' })
})

test('after a lost answer the agreement tells what happened, and typed values stay', async () => {
  await fillForm()
  // The status 0 comes with another account name, which must not replace the typed 周海.
  backend.answer(INFO, { code: 0, userinfo: { status: 0, account: '旧名' } })
  backend.fail(SIGN)
  expect([await told('开通'), typed('银行卡账户名')]).toEqual(['提示: 网络异常，请稍候重试', '周海'])
  loseAnswerOf(SIGN)
  expect([await told('开通'), footer()]).toEqual(['温馨提示: 开通成功', '关闭'])
})

test.each(['taxServiceFeeAgree', 'taxServiceFeeDeduct'] as const)(
  '%s shows no form until a lost agreement is loaded by the retry',
  async (screen) => {
    await fillForm()
    await told('开通')
    backend.fail(INFO)
    // fillForm leaves taxServiceFeeAgree open, and asking for the open screen does nothing, so
    // another one comes between.
    await openScreen('taxServiceFee')
    await openScreen(screen)
    expect([await told(), footer(), seen().includes(RETRY)]).toEqual(['提示: 网络异常，请稍候重试', '', true])
    expect([await told(RETRY), footer(), seen().includes(RETRY)]).toEqual(['提示: 网络异常，请稍候重试', '', true])
    backend.restore()
    await tap(RETRY)
    expect([typed('银行卡账户名'), footer(), seen().includes(RETRY)]).toEqual(['周海', '关闭', false])

    // A refusal is not a lost answer: with code 1 the form appears with 开通 and offers no retry.
    backend.answer(INFO, { code: 1, errmsg: '系统维护' })
    await (await import('@/ui/navigation')).reload()
    expect([await told(), footer(), seen().includes(RETRY)]).toEqual(['提示: 系统维护', '开通', false])
  },
)

test('the payments are listed, and a failure is told', async () => {
  backend.answer(PAYMENTS, {
    code: 0,
    result: { rows: [{ status: 'p', orgnization: { name: '中心' } }, { amt: 280 }] },
  })
  await openScreen('taxServiceFeeTotal')
  expect(lastTo(PAYMENTS)).toMatchObject({ username: '800301', begin_time: '2019-01-01', pageSize: '1000' })
  expect(seen()).toMatch(/收款方 中心 .*交易状态 待支付 .*金额 280 交易状态 成功/)
  backend.answer(PAYMENTS, { code: 1, des: '系统维护' })
  await (await import('@/ui/navigation')).reload()
  expect(await told()).toBe('提示: 系统维护')
})

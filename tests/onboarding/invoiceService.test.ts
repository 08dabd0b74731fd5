/*
 * Runs the invoice service of a merchant from application to closing and reopening, against the
 * simulated back end. An application sends up to three requests in a fixed order, and a failure
 * stops those that would follow. The state on the phone lives in localStorage, as the user model
 * with the taxpayer id and as a status with its caption, and the screens both read and update it.
 * Many tests therefore compare three things at once: what was sent, what was stored and which
 * screen is shown.
 */
import { describe, expect, test, vi } from 'vitest'
import { REFUSED_TAXPAYER_ID } from '../../simulator/backend/invoiceService.ts'
import {
  appears,
  arrivesAt,
  backend,
  deviceChosen,
  fillIn,
  lastTo,
  loseAnswerOf,
  lost,
  openScreen,
  pass,
  screenName,
  seen,
  settled,
  signedInAs,
  signOut,
  startApp,
  tap,
  tapRow,
  told,
  typed,
} from '../world'

const STATUS = '/api/merchant/app/qd/invoice/status'
const DETAIL = '/api/merchant/detail'
const BY_ID = '/api/merchant/id/detail'
const CONTACTS = '/api/user/getQDcontacts'
const CORRECT = '/api/user/invoiceBiz/updatemng'
const SUBMIT = '/api/user/update/merchant/nsrsbh'
const REGISTER = '/api/invoiceBind/invoice/register/app'
const SWITCH = '/api/merchant/invoice/closebussiness'

const OWN = '13800000001'
const PARTNER = '13800000003'
const NOT_APPLIED = '13800000026'
const ID = '纳税人识别号'
const NO_ID = '暂无纳税人识别号,请完善后进行进件'
const SUCCESS = '温馨提示: 发票业务进件(修改)成功!'
const CALL_SUPPORT = '请联系后台维护人员完成税控发票业务开通'

/**
 * Keeps the order of sending, so a comparison also proves that no step was skipped, repeated or
 * swapped.
 */
const steps = () => backend.sent.map(({ path }) => path).filter((path) => [CORRECT, SUBMIT, REGISTER].includes(path))
const RETRY = '加载失败，点击重试'

const storedId = () => JSON.parse(localStorage.USER_MODEL_BD).merchant_info?.nsrsbh
const storedStatus = () => `${localStorage.MERCHANT_INVOICE_STATUS} ${localStorage.MERCHANT_INVOICE_STATUS_STR}`
const buttons = () => [...document.querySelectorAll('footer button')].map((button) => seen(button)).join(' ')
const hasStatus = (invoiceStatusValue: unknown) =>
  backend.answer(STATUS, { code: 0, result: { invoiceStatusValue, invoiceStatusStr: '状态' } })

/**
 * Starts the app before signing in. isModify reaches only ticketApply, where it makes the
 * application a correction.
 */
async function open(name: 'ticketApply' | 'ticketBusiness', login: string, user = {}, isModify?: boolean) {
  await startApp()
  signedInAs(login, user)
  await (name === 'ticketApply' ? openScreen(name, { isModify }) : openScreen(name))
}

describe('the application', () => {
  test('opens the service, and the same entry then leads to the invoice home', async () => {
    signedInAs(NOT_APPLIED)
    await startApp()
    await openScreen('tab.management')
    // Opening this tab brings up a message, which has to be read before the entry is tapped.
    await told()
    await tap('发票管理')
    await arrivesAt('ticketApply')
    expect(seen()).toContain('周工 固话 0574-00000041 手机 13900000041')

    // Spaces alone count as an empty id. In the next try the outer spaces are cut off and the
    // inner one stays, so ' 9133 NEW ' is sent and stored as '9133 NEW'.
    await fillIn({ [ID]: '   ' })
    expect(await told('提交')).toBe('温馨提示: 请填写纳税人识别号')
    await fillIn({ [ID]: ' 9133 NEW ' })
    expect(await told('提交')).toBe(SUCCESS)
    // A first application skips the CORRECT step, which belongs to a correction only.
    expect(steps()).toEqual([SUBMIT, REGISTER])
    expect(lastTo(SUBMIT)).toMatchObject({ nsrsbh: '9133 NEW', merchantId: '1000026', platform: '1' })
    expect(lastTo(REGISTER)).toMatchObject({ nsrsbh: '9133 NEW', isMid: '1', channelId: '7', platform: '1' })
    expect(storedId()).toBe('9133 NEW')

    await arrivesAt('tab.management')
    // The phone must know the new status by now, or the entry would lead to ticketApply again.
    await tap('发票管理')
    await arrivesAt('naviInvoice')
  })

  // A channel that is missing, null, an empty object or an empty array must not break the request;
  // each gives platform '0'.
  test.each([undefined, null, {}, []])('as a correction takes three steps; channel %j is platform 0', async (info) => {
    await open('ticketApply', OWN, { channel_info: info }, true)
    expect(typed(ID)).toBe('91330200MA2DEMO01X')
    await fillIn({ [ID]: 'NEW' })
    expect(await told('提交')).toBe(SUCCESS)
    expect(steps()).toEqual([CORRECT, SUBMIT, REGISTER])
    expect(lastTo(CORRECT)).toMatchObject({ taxpayerId: 'NEW', merchantId: '1000101', platform: '0' })
    // The correction names the id taxpayerId, while the other two steps call it nsrsbh.
    expect(lastTo(CORRECT)).not.toHaveProperty('nsrsbh')
  })

  // The last two columns are the number of requests sent and the id stored afterwards. A refused
  // correction leaves the old id. Once the correction is accepted the new id is stored, so it
  // stays although SUBMIT or REGISTER fails later. A refusal of REGISTER is told in fixed words,
  // not with the '别的' of the reply.
  test.each([
    [CORRECT, undefined, '该纳税人识别号已被其他商户使用', 1, '91330200MA2DEMO01X'],
    [SUBMIT, lost, '网络异常，请稍候重试', 2, 'NEW'],
    [REGISTER, { code: 1, des: '别的' }, '无法获取商户信息,开通失败', 3, 'NEW'],
    [REGISTER, lost, '无法获取商户信息,开通失败', 3, 'NEW'],
  ])('ends at a failure of %s', async (path, reply, alert, count, id) => {
    if (reply) backend.answer(path, reply)
    await open('ticketApply', OWN, {}, true)
    // Without a canned reply the simulator itself refuses this special id.
    await fillIn({ [ID]: reply ? 'NEW' : REFUSED_TAXPAYER_ID })
    expect(await told('提交')).toBe(`温馨提示: ${alert}`)
    expect([steps().length, storedId(), await screenName()]).toEqual([count, id, 'ticketApply'])
  })

  test('keeps what was typed before the registered id arrives, and does without contacts', async () => {
    // The registered id arrives only after the typing and must not overwrite it. The lost contacts
    // are no error either: the page shows the support notice in their place.
    const release = backend.hold(DETAIL)
    backend.fail(CONTACTS)
    await open('ticketApply', OWN)
    await fillIn({ [ID]: 'TYPED' })
    release()
    await settled()
    expect(typed(ID)).toBe('TYPED')
    expect(seen()).toContain(CALL_SUPPORT)
  })

  test('offers a retry after a lost load, which keeps what was typed', async () => {
    backend.fail(DETAIL)
    await open('ticketApply', OWN, {}, true)
    // The first retry fails as well and must leave the button there for the second.
    await tap(RETRY)
    backend.restore()
    await tap(RETRY)
    expect([typed(ID), seen().includes(RETRY)]).toEqual(['91330200MA2DEMO01X', false])

    backend.fail(DETAIL)
    backend.fail(CONTACTS)
    await open('ticketApply', OWN)
    await fillIn({ [ID]: 'TYPED' })
    backend.restore()
    // One retry repeats both lost loads: it brings the contacts and leaves the typed id alone.
    await tap(RETRY)
    expect(typed(ID)).toBe('TYPED')
    expect(seen()).toContain('周工')
    expect(seen()).not.toContain(RETRY)
    expect(await told('提交')).toBe(SUCCESS)
  })

  test('is sent once, and goes back only from its own page', async () => {
    await open('ticketApply', OWN)
    const release = backend.hold(SUBMIT)
    await tap('提交')
    await tap('提交')
    // Leaves the page while SUBMIT is held. The remaining step and the message still come, but the
    // return to the previous screen is dropped, since it would move the user away from
    // customerService.
    await openScreen('customerService')
    release()
    expect(await told()).toBe(SUCCESS)
    expect(steps()).toEqual([SUBMIT, REGISTER])
    expect(await screenName()).toBe('customerService')
  })

  test("of the partner's merchant sends the id as it is, without a platform", async () => {
    await open('ticketApply', PARTNER)
    expect(document.querySelector('.taxpayer input')).toHaveProperty('readOnly', true)
    expect(seen()).toContain(CALL_SUPPORT)
    expect(await told('提交')).toBe(SUCCESS)
    expect(lastTo(SUBMIT)).toMatchObject({ nsrsbh: '91330200MA2DEMO03Y', merchantId: '800301' })
    expect(lastTo(REGISTER)).toMatchObject({ isMid: '0' })
    // Both bodies are merged, so a platform in either of them would show up.
    expect({ ...lastTo(SUBMIT), ...lastTo(REGISTER) }).not.toHaveProperty('platform')
    expect(storedId()).toBeUndefined()
  })

  // Each of these values is shown as -- and blocks the application at both places: the button on
  // ticketBusiness only gives the message, and ticketApply has no submit button at all.
  test.each([null, {}, ''])("can't be made by the partner's merchant whose id is %j", async (nsrsbh) => {
    hasStatus('98')
    await open('ticketBusiness', PARTNER, { nsrsbh })
    expect(seen()).toContain('纳税人识别号: --')
    expect(await told('进件')).toBe(`温馨提示: ${NO_ID}`)
    await openScreen('ticketApply')
    expect(seen()).toMatch(new RegExp(`发票业务进件 ${NO_ID} .*${CALL_SUPPORT}`))
    expect(seen()).not.toContain('提交')
  })

  test("with the partner's platform stores the id only when it is accepted", async () => {
    const path = '/api/merchant/RegisterQDMerchant'
    await open('ticketBusiness', OWN)
    await tap('修改')
    const { QdMerchantRegister } = await import('@/onboarding/invoiceService/submission')
    const before = storedId()
    backend.answer(path, { code: 1, errmsg: '税号已注册' })
    // Called directly, while the app stands on ticketApply. A refusal keeps the stored id and the
    // screen. Acceptance stores the new id and leads to ticketBusiness, the screen before.
    await QdMerchantRegister('91NEW', () => true)
    expect([await told(), storedId(), await screenName()]).toEqual(['温馨提示: 税号已注册', before, 'ticketApply'])

    backend.answer(path, { code: 0 })
    await QdMerchantRegister('91NEW', () => true)
    expect([await told(), storedId()]).toEqual(['温馨提示: 发票业务进件成功,请等待审核', '91NEW'])
    await arrivesAt('ticketBusiness')
    const { merchantId, merchant_info } = JSON.parse(localStorage.USER_MODEL_BD)
    // The ids go out as strings, and an operatorId that is missing becomes ''.
    expect(lastTo(path)).toMatchObject({
      username: OWN,
      companyname: '晨光便利店',
      nsrsbh: '91NEW',
      merchantId: String(merchantId),
      servicenum: String(merchant_info.operatorId ?? ''),
    })
  })
})

describe('a service that was opened on another phone', () => {
  const STATUSES = '/api/bizApp/getMerchantStatus'
  const storedPlatform = () => JSON.parse(localStorage.USER_MODEL_BD).platform

  /** The app runs and knows the service as not opened, which then changes at the back end. */
  async function openedElsewhere(): Promise<void> {
    signedInAs(NOT_APPLIED)
    await startApp()
    const account = backend.shop.accounts.find(({ phone }) => phone === NOT_APPLIED)!
    account.merchant = { platformCode: '11' }
    account.record.merchant_info = { ...account.record.merchant_info, nsrsbh: '9133 NEW' }
    await openScreen('tab.management')
    await told()
    backend.sent.length = 0
  }

  test.each([false, true])(
    'leads to the invoice home, with its number and platform (refused: %s)',
    async (isRefused) => {
      await openedElsewhere()
      // The number is already on the phone in this case, so a refused lookup of the merchant by id
      // doesn't stop the way to the invoice home.
      if (isRefused) {
        ;(await import('@/account/login/renewServices')).storeNsrsbh('9133 NEW')
        backend.answer(BY_ID, { code: 1 })
      }
      await tap('发票管理')
      await arrivesAt('naviInvoice')
      expect([storedId(), storedPlatform()]).toEqual(['9133 NEW', '11'])
    },
  )

  // The last column says how often STATUSES is asked. The number and the platform must both be
  // found first: if either lookup fails, the statuses aren't requested and the platform stays '1'.
  // If only the statuses are lost, the platform '11' has been stored already, yet the status
  // remains 98.
  test.each([
    [BY_ID, lost, 0],
    [BY_ID, { code: 1 }, 0],
    [BY_ID, { code: 0 }, 0],
    ['/api/posPlat/pos/info', { code: 1 }, 0],
    ['/api/posPlat/pos/info', { code: 0 }, 0],
    [STATUSES, lost, 1],
  ])('stays as it was while %s answers %j', async (path, reply, asked) => {
    await openedElsewhere()
    backend.answer(path, reply)
    await tap('发票管理')
    await arrivesAt('ticketApply')
    expect([storedStatus(), backend.sentTo(STATUSES).length]).toEqual(['98 未开通', asked])
    expect(storedPlatform()).toBe(asked ? '11' : '1')
  })

  test.each([
    ['tab.dash', signOut],
    ['settingMng', () => openScreen('settingMng')],
  ])('opens nothing once the user is on %s', async (name, leave) => {
    await openedElsewhere()
    // The answer arrives after the user has signed out or moved on. It must not open a screen over
    // the one they are on.
    const release = backend.hold(STATUSES)
    await tap('发票管理')
    await leave()
    release()
    await settled()
    expect(await screenName()).toBe(name)
  })

  test('is waited for 5 s at most', async () => {
    await openedElsewhere()
    // Faked only after the app has started, so that the start runs on real timers. BY_ID is never
    // released: at 4900 ms the tab is still waiting, and 100 ms later the limit of 5000 ms sends
    // the user to the application and takes the overlay away.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    backend.hold(BY_ID)
    await tap('发票管理')
    await pass(4900)
    expect(await screenName()).toBe('tab.management')
    await pass(100)
    await arrivesAt('ticketApply')
    expect(document.querySelector('.overlay')).toBeNull()
  })

  // After -1, the status of a failed query, the services are asked even though the number or
  // platform can't be found. In each row one request is enough to show the service as opened.
  test.each([
    ['98', BY_ID, undefined],
    ['-1', BY_ID, lost],
    ['-1', BY_ID, { code: 1 }],
    ['-1', '/api/posPlat/pos/info', { code: 1 }],
  ])('shows in the list of services after status %s, if %s answers %j', async (status, path, reply) => {
    await openedElsewhere()
    localStorage.MERCHANT_INVOICE_STATUS = status
    if (reply) backend.answer(path, reply)
    await openScreen('serviceApply')
    expect(seen()).toContain('发票业务 已开通')
    expect(backend.sentTo(STATUSES)).toHaveLength(1)
  })

  test("doesn't bring the tax device of another counter along", async () => {
    signedInAs(OWN)
    deviceChosen(OWN)
    localStorage.merchant_config = '{"vovudoru_invoice_device":"mine","pos_trans_2_invoice_direct":"1"}'
    await startApp()
    await openScreen('serviceApply')
    // The flag going from '1' to '0' proves that the configuration was refreshed, while the device
    // chosen at this counter stays 'mine'.
    expect(JSON.parse(localStorage.merchant_config)).toMatchObject({
      vovudoru_invoice_device: 'mine',
      pos_trans_2_invoice_direct: '0',
    })
  })
})

describe('the page of the service', () => {
  // The status may come as a number or as a string. The partner's merchant gets no 修改, 98 and 99
  // both offer the application, and 1 offers nothing.
  test.each([
    [OWN, 2, '修改 关闭'],
    [OWN, '3', '修改 开通'],
    [PARTNER, '2', '关闭'],
    [OWN, 98, '进件'],
    [OWN, '99', '进件'],
    [OWN, 1, ''],
  ])('offers %s at status %j: %s', async (login, status, offered) => {
    hasStatus(status)
    await open('ticketBusiness', login)
    expect(buttons()).toBe(offered)
    expect(storedStatus()).toBe(`${status} 状态`)
  })

  test('opens from the list of services, closes the service and opens it again', async () => {
    signedInAs(OWN)
    await startApp()
    await tap('我的')
    await tap('业务申请')
    await appears('发票业务')
    await tapRow('发票业务')
    await arrivesAt('ticketBusiness')
    expect(seen()).toContain('商户编号: 1000101 商户全称: 晨光便利店 纳税人识别号: 91330200MA2DEMO01X 开通状态: 已开通')
    expect(await told('关闭')).toBe('温馨提示: 发票业务已关闭')
    // Here status is the wanted state, 3 for closed, and the member is written merchantid, unlike
    // the merchantId of the application.
    expect(lastTo(SWITCH)).toMatchObject({ merchantid: '1000101', status: '3', type: 'invoice' })
    expect(storedStatus()).toBe('3 已关闭')
    expect(await told('开通')).toBe('温馨提示: 发票业务已开通')
    expect(buttons()).toBe('修改 关闭')

    await tap('修改')
    await arrivesAt('ticketApply')
    await tap('提交')
    // 修改 opens the page as a correction, so the first request must be CORRECT.
    expect(steps()[0]).toBe(CORRECT)
  })

  test('shows the true status after a refusal', async () => {
    await open('ticketBusiness', OWN)
    // The service is closed behind the page's back. The refused closing then makes the page query
    // again, and its buttons follow the answer.
    backend.shop.accounts[0]!.merchant = { statuses: { ticket: 3 } }
    expect(await told('关闭')).toBe('温馨提示: 商户发票业务可能在其他终端上已关闭,页面已刷新')
    expect(buttons()).toBe('修改 开通')
  })

  test('tells a lost closing as unknown, and shows the true status', async () => {
    await open('ticketBusiness', OWN)
    // The back end carries out the closing and only its answer is lost, so the new query finds the
    // service closed. With fail() nothing is carried out and it stays closed. The page can't tell
    // these apart, so the message is the same.
    loseAnswerOf(SWITCH)
    expect(await told('关闭')).toBe('温馨提示: 网络异常，结果未知')
    expect(buttons()).toBe('修改 开通')
    backend.fail(SWITCH)
    expect(await told('开通')).toBe('温馨提示: 网络异常，结果未知')
    expect(buttons()).toBe('修改 开通')
  })

  // A lost request can be repeated, so it gets the button, also after a retry that fails. A
  // refusal is an answer: the page shows a placeholder in the field concerned and offers no retry.
  test.each([STATUS, DETAIL])('offers a retry when %s is lost, but not when it is refused', async (path) => {
    backend.fail(path)
    await open('ticketBusiness', OWN)
    expect(seen()).not.toContain('纳税人识别号: --')
    await tap(RETRY)
    backend.restore()
    await tap(RETRY)
    expect(seen()).toContain('纳税人识别号: 91330200MA2DEMO01X 开通状态: 已开通')
    expect([seen().includes(RETRY), buttons()]).toEqual([false, '修改 关闭'])

    backend.answer(path, { code: 1 })
    await (await import('@/ui/navigation')).reload()
    await settled()
    expect(seen()).toContain(path === STATUS ? '开通状态: 状态查询 网络超时' : '纳税人识别号: --')
    expect(seen()).not.toContain(RETRY)
  })

  test('takes a response without a status for a failed query', async () => {
    backend.answer(STATUS, { code: 0, result: [] })
    await open('ticketBusiness', OWN)
    expect(storedStatus()).toBe('-1 状态查询 网络超时')
  })

  test('stores a failed query on entry, but not after an action', async () => {
    await open('ticketBusiness', OWN)
    // After an action the failed query is ignored and the last known status and buttons stay. On
    // entry the same failure is stored as -1, which leaves no buttons.
    backend.fail(STATUS)
    await told('关闭')
    expect([storedStatus(), buttons()]).toEqual(['2 已开通', '修改 关闭'])

    await (await import('@/ui/navigation')).reload()
    await settled()
    expect([storedStatus(), buttons()]).toEqual(['-1 状态查询 网络超时', ''])
    expect(seen()).toContain('开通状态: 状态查询 网络超时')
  })
})

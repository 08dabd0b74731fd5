/*
 * Drives an application for electronic invoices through the screens: choice of device and type,
 * the check, the form, then the upload of a copy. `check` and `fillForm` walk that path, so a test
 * states just what differs. The shared `backend` can hold, fail or replace an answer, and later
 * lines compare the documents it received with the alerts shown. The last group deals with
 * applications whose result is unknown, which must be looked up before anything is sent again.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { deviceAnswers, documents, PASSBY, refusal, setClock, startAs } from '../invoice/maintenance/helpers'
import {
  arrivesAt,
  backend,
  choices,
  fillIn,
  goBackTo,
  lastTo,
  logged,
  lost,
  openScreen,
  pick,
  screenName,
  seen,
  settled,
  signedInAs,
  startApp,
  tap,
  told,
  typed,
} from '../world'
import {
  APPLICANT,
  BOX,
  deviceOf,
  interfere,
  kindsSent,
  lastLog,
  loseAnswerTo,
  noResultYetOf,
  PARTNER,
  RETRY,
  SERVER,
} from './helpers'

const ACCOUNT = '/api/invoice/passby/account'
const DETAIL = '/api/posPlat/queryDeviceInfo'
const UPLOAD = '/api/invoice/data/apply'
const UNKNOWN = '提示: 申领结果未知，请在申领发票管理中查询'

/**
 * Keeps the applications made on the day that the clock is set to, in the device's own order,
 * which some tests rely on by index.
 */
const applications = () => deviceOf(1000121).applications.filter(({ slsj }) => slsj.startsWith('20280301'))

/**
 * Returns the alert that follows the tap, so a caller can assert a refusal; on success the form
 * opens instead. Opening `onlineApply` first puts it below the verify screen, and that is where a
 * successful application returns to.
 */
async function check(): Promise<string> {
  await openScreen('onlineApply')
  await openScreen('onlineApplyVerify')
  await pick('机身设备', SERVER)
  await pick('发票类型', '增值税电子普票')
  return told('下一步')
}

/**
 * The default description contains `<`, `>` and `&`, so it arrives intact only if the app escapes
 * it when writing the XML.
 */
async function fillForm(quantity = '20'): Promise<void> {
  await check()
  await arrivesAt('onlineApplyDetail')
  await pick('经办人姓名', '李小雨')
  await fillIn({ 申领数量: quantity, 申领说明: '日常 <经营> & 备用' })
}

// Query periods and application times are asserted literally, such as 20280301090507, so the clock
// has to stand still before the app starts.
beforeEach(() => setClock('2028-03-01'))

describe('the choice of a device', () => {
  test('lists each key once, chooses nothing, and asks for the types of what is chosen', async () => {
    await startAs(APPLICANT)
    await openScreen('onlineApplyVerify')
    // The request carries 800121, the merchant's id on the partner's platform, and not 1000121,
    // which the same merchant has elsewhere.
    expect(lastTo(ACCOUNT)!.xml).toMatch(/<type>4<.*<searchtype>1<.*<searchid>800121<.*<merchantid>800121</)
    expect(await choices('机身设备')).toEqual(['请选择', BOX, SERVER])
    expect(await told('下一步')).toBe('温馨提示: 请选择申领发票设备')

    await pick('机身设备', SERVER)
    expect(lastTo(DETAIL)).toMatchObject({ jsbh: SERVER, whbz: '' })
    await pick('发票类型', '增值税平推普票')
    expect(await told('下一步')).toBe('温馨提示: 目前只支持电子发票申领')
    await pick('机身设备', BOX)
    // A type had been picked for SERVER. That BOX asks for one again shows that a change of device
    // discards the type.
    expect(await told('下一步')).toBe('温馨提示: 请选择发票类型')
    await pick('机身设备', '请选择')
    expect(await choices('发票类型')).toEqual(['请选择'])
    // Three picks made two requests: going back to the placeholder asks for nothing. The refused
    // taps sent no document either.
    expect([backend.sentTo(DETAIL).length, kindsSent()]).toEqual([2, []])
  })

  test("sends nothing for a merchant without an id on the partner's platform", async () => {
    await startAs('13800000001')
    await openScreen('onlineApplyVerify')
    expect([backend.sentTo(ACCOUNT), await told()]).toEqual([[], ''])
  })

  test('tells and logs its failures', async () => {
    await startAs(APPLICANT)
    backend.shop.taxDevices.refusals.TERMINALMANAGE = refusal('查无数据')
    await openScreen('onlineApplyLGTBCX')
    expect(await told()).toMatch(/^提示: 您的开票设备查询未成功/)
    expect(lastLog()).toMatchObject({
      level: '5',
      description: '查无数据',
      refer: { sceneEntry: 'onlineApplyLGTBCXCtrl' },
    })

    // This answer arrives in good order but lists no device that the screen can use, so the text
    // differs from that for a refusal.
    backend.shop.taxDevices.refusals.TERMINALMANAGE = { list: { group: { devicetype: '9' } } }
    await openScreen('onlineApplyManage')
    expect(await told()).toBe('提示: 您的开票设备不存或没有正确设置')

    // With `undefined` the simulated device answers by itself again. The device list has to load
    // here, or there would be no device whose detail could fail.
    backend.shop.taxDevices.refusals.TERMINALMANAGE = undefined
    backend.answer(DETAIL, { code: 1, msg: '00D103:发票已用完' })
    await openScreen('onlineApplyVerify')
    await pick('机身设备', BOX)
    expect(await told()).toBe('提示: 00D103:发票已用完')
    expect(lastLog()).toMatchObject({ level: '5', title: '申领电子发票岫联平台设备详情查询失败', refer: { jsbh: BOX } })
  })

  test('never shows the types of the device that was chosen before', async () => {
    await startAs(APPLICANT)
    await openScreen('onlineApplyVerify')
    // The no-op satisfies the compiler. A Promise runs its executor at once, so `answerFirst` is
    // the real resolver before it is called.
    let answerFirst = (_reply: object) => {}
    const first = new Promise((resolve) => (answerFirst = resolve))
    backend.answer(DETAIL, ({ jsbh }: { jsbh: string }) =>
      jsbh === BOX ? first : { code: 0, data: { fplxdm: '02699900' } },
    )
    await pick('机身设备', BOX)
    await pick('机身设备', SERVER)
    // BOX was asked first but answers last. Its 004 must be dropped, or the list would offer a
    // type that belongs to a device no longer chosen.
    answerFirst({ code: 0, data: { fplxdm: '004' } })
    await settled()
    expect(await choices('发票类型')).toEqual(['请选择', '增值税电子普票'])
  })
})

describe('after a lost answer the choice of a device', () => {
  beforeEach(() => startAs(APPLICANT))

  test.each([
    ['onlineApplyVerify', '机身设备'],
    ['onlineApplyManage', '申领发票设备'],
    ['onlineApplyLGTBCX', '开票设备'],
  ] as const)('on %s is loaded again by the retry', async (screen, label) => {
    // Both replies count as a network failure: no answer at all, and a code 1 that has `errmsg`
    // but no `msg`. A code 1 with a `msg` is told in its own words in the test of failures above.
    for (const reply of [lost, { code: 1, errmsg: '转发失败' }]) {
      backend.answer(ACCOUNT, reply)
      await openScreen(screen)
      expect([await told(), seen().includes(RETRY)]).toEqual(['提示: 网络请求失败', true])
      expect([await told(RETRY), seen().includes(RETRY)]).toEqual(['提示: 网络请求失败', true])
      backend.restore()
      expect([await told(RETRY), seen().includes(RETRY)]).toEqual(['', false])
      expect([typed(label), await choices(label)]).toEqual(['请选择', ['请选择', BOX, SERVER]])
      await openScreen('onlineApply')
    }
  })

  test('asks again for the types of the chosen device alone', async () => {
    await openScreen('onlineApplyVerify')
    backend.fail(DETAIL)
    await pick('机身设备', BOX)
    expect([await told(), seen().includes(RETRY)]).toEqual(['提示: 网络请求失败', true])
    // Without a chosen device there is nothing to repeat, so the retry has to vanish along with
    // the choice.
    await pick('机身设备', '请选择')
    expect(seen()).not.toContain(RETRY)
    await pick('机身设备', SERVER)
    await told()
    backend.restore()
    await tap(RETRY)
    // The request lost first was for BOX, yet the retry asks for SERVER: it repeats the question
    // for the current choice, not the first one that failed.
    expect([typed('机身设备'), seen().includes(RETRY), lastTo(DETAIL)!.jsbh]).toEqual([SERVER, false, SERVER])
    expect(await choices('发票类型')).toContain('增值税电子普票')
    // One request for the device list means that the retry left the list, and the choice made in
    // it, alone.
    expect(backend.sentTo(ACCOUNT)).toHaveLength(1)
  })
})

describe('the check', () => {
  beforeEach(() => startAs(APPLICANT))

  test('asks three questions in turn, and a return starts anew', async () => {
    await check()
    await arrivesAt('onlineApplyDetail')
    expect(kindsSent()).toEqual(['FPSLZTCX', 'JBRCX', 'FPSLZBXXCX'])
    // The period reaches back 30 days: from 31 January over the 29 days of February 2028 to 1
    // March.
    expect(documents('FPSLZTCX')).toEqual([
      { jsbh: SERVER, fplxdm: '026', slqssj: '20280131', sljzsj: '20280301', slxh: '', clzt: '0' },
    ])
    await tap('返回')
    await arrivesAt('onlineApplyVerify')
    // The second account request shows that the list was loaded afresh on return, and the former
    // choice is gone with it.
    expect([typed('机身设备'), backend.sentTo(ACCOUNT).length]).toEqual(['请选择', 2])
  })

  // The last column counts the documents sent up to the stop. A refused JBRCX gives 2, because
  // FPSLZTCX went before it and FPSLZBXXCX is no longer asked.
  test.each([
    ['FPSLZTCX', { slxx: { group: { slxh: '1' } } }, '正在申领中', 1],
    ['FPSLZTCX', refusal('00D103:发票已用完'), '00D103:发票已用完', 1],
    ['JBRCX', refusal('无经办人'), '无经办人', 2],
    ['FPSLZBXXCX', refusal('未核定'), '未核定', 3],
  ])('stops when %s answers %j', async (kind, answer, text, sent) => {
    backend.shop.taxDevices.refusals[kind] = answer
    expect(await check()).toBe(`提示: ${text}`)
    expect(kindsSent()).toHaveLength(sent)
    // An application under way is a regular answer and leaves no log entry, while a refusal is
    // logged at level 5.
    expect(logged().map(({ level }) => level)).toEqual('slxx' in answer ? [] : ['5'])
  })
})

describe('the form', () => {
  beforeEach(() => startAs(APPLICANT))

  test('sends one application, uploads its copy after the alert, and goes back two screens', async () => {
    await fillForm()
    // With the answer held back, the second tap falls into the time when the first is still under
    // way.
    const answer = backend.hold(PASSBY)
    await tap('提交')
    await tap('提交')
    answer()
    await settled()
    const sent = {
      jsbh: SERVER,
      fplxdm: '026',
      fpzldm: '11',
      slsl: '20',
      slsj: '20280301090507',
      zjlx: '201',
      zjhm: '330203199609230029',
      jbrxm: '李小雨',
      slfs: '1',
      slsm: '日常 <经营> & 备用',
    }
    // `toMatchObject` compares the length of arrays too, so this also proves that the second tap
    // sent nothing.
    expect(documents('FPSL')).toMatchObject([sent])
    expect(lastTo(UPLOAD)).toBeUndefined()

    // The upload is set to fail once it is released. The application has succeeded by then, so the
    // user still gets back to `onlineApply`, sees no further alert, and no unsettled request stays
    // in storage.
    backend.fail(UPLOAD)
    const upload = backend.hold(UPLOAD)
    expect(await told()).toBe('温馨提示: 申领成功')
    expect(seen()).toContain('提交中...')
    // The form must stay locked during the upload as well; a further application would show in the
    // count below.
    await tap('提交')
    upload()
    await arrivesAt('onlineApply')
    expect(lastTo(UPLOAD)).toMatchObject({
      ...sent,
      sjrxm: '',
      slxh: applications()[0]!.slxh,
      unionMerchantId: '1000121',
    })
    expect([applications().length, await told(), localStorage.getItem('unsettledRequests')]).toEqual([1, '', null])
  })

  // The copy belongs to the merchant who applied. It may still go out while nobody is signed in,
  // but not once another merchant is.
  test.each([
    ['is uploaded after a sign-out', undefined, { slsl: '20', unionMerchantId: '1000121' }],
    ["isn't uploaded under another merchant", PARTNER, undefined],
  ])('the copy %s', async (_, next, copy) => {
    await fillForm()
    const answer = backend.hold(PASSBY)
    await tap('提交')
    ;(await import('@/account/logout')).logoutUser()
    answer()
    await settled()
    // The account changes after the answer and before the alert is dealt with, so the merchant has
    // to be compared when the upload is due, not when the answer arrives.
    if (next) signedInAs(next)
    expect(await told()).toBe('温馨提示: 申领成功')
    if (copy) expect(lastTo(UPLOAD)).toMatchObject(copy)
    else expect(lastTo(UPLOAD)).toBeUndefined()
  })

  test('checks its fields in order', async () => {
    await check()
    await arrivesAt('onlineApplyDetail')
    expect(await told('提交')).toBe('温馨提示: 请选择经办人')
    await pick('经办人姓名', '陈晨')
    // Each value gets one step further than the last kind of mistake: 12.7 is refused rather than
    // rounded, 51 exceeds the limit, and 5x0 passes the quantity checks and so reaches the empty
    // description.
    for (const [quantity, text] of [
      ['', '申领数量不能为空'],
      ['0', '请输入正确的申领数量'],
      ['12.7', '请输入正确的申领数量'],
      ['51', '申领数量不能超过限额'],
      ['5x0', '申领说明不能为空'],
    ] as const) {
      await fillIn({ 申领数量: quantity })
      expect(await told('提交')).toBe(`温馨提示: ${text}`)
    }
    await pick('经办人姓名', '请选择经办人')
    expect(await told('提交')).toBe('温馨提示: 请选择经办人')
    // Agent and kind are both missing now, and the alert names the kind, so that is checked first.
    await pick('发票种类名称', '请选择发票种类')
    expect(await told('提交')).toBe('温馨提示: 请选择发票种类')
    expect(documents('FPSL')).toEqual([])
  })

  test('keeps namesakes apart, has no limit without kind 11, and logs no document number', async () => {
    // The agents share name and document type and differ in number alone. Picking the first must
    // send E111.
    const agent = (zjhm: string) => ({ jbrxm: '王伟', zjlx: '208', zjhm })
    // Both kinds have `fpzldm` 12, so their `mcfpxe` of 5 must not serve as the limit: the screen
    // shows dashes, and 999 goes out. Of the two, just the one whose `fplxdm` equals the screen's
    // `fplx` is offered.
    const kind = (fplxdm: string, fpzlmc: string) => ({ fplxdm, fpzldm: '12', fpzlmc, mcfpxe: '5' })
    const pzhdxx = { group: [kind('007', '纸票'), kind('026', '电票')] }
    await openScreen('onlineApplyDetail', {
      fpslobj: { jsbh: BOX, fplx: '026', jbrxx: [agent('E111'), agent('E222')], pzhdxx },
    })
    expect(await choices('发票种类名称')).toEqual(['请选择发票种类', '电票'])
    expect(seen()).toContain('（限额--）')
    await pick('经办人姓名', '王伟')
    await fillIn({ 申领数量: '999', 申领说明: '备用' })
    deviceAnswers(() => refusal('超出核定'))
    expect(await told('提交')).toBe('提示: 超出核定')
    expect(documents('FPSL')).toMatchObject([{ fpzldm: '11', slsl: '999', zjhm: 'E111' }])
    // The document itself carried E111; its copy in the log has the number masked.
    expect(lastLog().refer.olineApplyFPSLXMl).toContain('<zjhm>***</zjhm>')

    // A refusal is a definite result, so the next tap sends again at once, without the lookup that
    // follows a lost answer.
    await told('提交')
    expect(kindsSent()).toEqual(['FPSL', 'FPSL'])
  })
})

describe('an application whose answer is lost', () => {
  beforeEach(async () => {
    await startAs(APPLICANT)
    await fillForm()
  })

  // In both cases the device has done its work. Either no answer comes back, or one that says the
  // result couldn't be obtained, and the app must treat both as unknown.
  test.each([
    ['网络请求失败', loseAnswerTo],
    [expect.stringMatching(/^获取操作结果失败/), noResultYetOf],
  ])('is found by the next try, and not sent again: %s', async (description, interfereWith) => {
    interfereWith('FPSL')
    expect(await told('提交')).toBe(UNKNOWN)
    expect(lastLog()).toMatchObject({ title: '申领电子发票发票申领失败', description })
    // The stored entry outlives the session, so the agent's document number must not be in it.
    expect(localStorage.getItem('unsettledRequests')).not.toContain('330203199609230029')

    // The next try starts with a lookup. If that is lost too, the result stays unknown and nothing
    // is sent; the try after it finds the application.
    backend.fail(PASSBY)
    expect(await told('提交')).toBe('提示: 网络请求失败')
    backend.restore()
    expect(await told('提交')).toBe('温馨提示: 申领成功')
    expect(documents('FPSL')).toHaveLength(1)
    expect(lastTo(UPLOAD)!.slxh).toBe(applications()[0]!.slxh)
  })

  test("or comes under another account, is kept for its merchant's return", async () => {
    const answer = backend.hold(PASSBY)
    await tap('提交')
    ;(await import('@/account/logout')).logoutUser()
    signedInAs(PARTNER)
    // The answer reaches an app in which PARTNER is signed in, so it may neither be told nor cause
    // an upload there.
    answer()
    expect([await told(), lastTo(UPLOAD)]).toEqual(['', undefined])

    await startAs(APPLICANT)
    await openScreen('onlineApplyDetail', { fpslobj: { jsbh: SERVER, fplx: '026' } })
    // Although the device had answered with a success, nobody was told, so the applicant sees the
    // application as unsettled.
    expect(seen()).toContain('上次申领（20 份）结果未知')
  })

  test('is no success of a form with other values, which stays and is sent by the next tap', async () => {
    loseAnswerTo('FPSL')
    await told('提交')
    backend.restore()
    await fillIn({ 申领数量: '35' })
    const answer = backend.hold(PASSBY)
    // Two taps during the lookup must lead to one alert. If the second were queued, it would send
    // the 35 without the user having read about the 20.
    await tap('提交')
    await tap('提交')
    answer()
    expect(await told()).toBe('温馨提示: 上次申领（20 份）已成功，本次未提交')
    expect(documents('FPSL')).toHaveLength(1)
    // The copy holds the 20 that the device accepted, not the 35 that now stands in the form.
    expect(lastTo(UPLOAD)).toMatchObject({ slsl: '20', slxh: applications()[0]!.slxh })
    expect([typed('申领数量'), typed('经办人姓名'), seen().includes('结果未知')]).toEqual(['35', '李小雨', false])

    expect(await told('提交')).toBe('温馨提示: 申领成功')
    expect(applications().map(({ slsl }) => slsl)).toEqual(['20', '35'])
    expect(lastTo(UPLOAD)).toMatchObject({ slsl: '35', slxh: applications()[1]!.slxh })
  })

  // Equal values don't prove that the user means the same application. A form entered anew may be
  // a second one, so the earlier success is told first and the next tap sends, which makes two.
  test('is no success of a form that was entered again, even with the same values', async () => {
    loseAnswerTo('FPSL')
    await told('提交')
    backend.restore()
    await openScreen('onlineApply')
    await goBackTo('onlineApplyDetail')
    await pick('经办人姓名', '李小雨')
    await fillIn({ 申领数量: '20', 申领说明: '日常 <经营> & 备用' })
    expect(await told('提交')).toBe('温馨提示: 上次申领（20 份）已成功，本次未提交')
    expect(await told('提交')).toBe('温馨提示: 申领成功')
    expect(applications()).toHaveLength(2)
  })

  test('is found after a restart on the next day, and its copy holds what was sent', async () => {
    loseAnswerTo('FPSL')
    await told('提交')
    backend.restore()
    // The restart loses what was in memory; what the app still knows about the application comes
    // from `localStorage`.
    vi.setSystemTime(new Date('2028-03-02T08:00'))
    await startApp()
    await fillForm('35')
    await pick('经办人姓名', '陈晨')
    expect(seen()).toContain('上次申领（20 份）结果未知')
    expect(await told('提交')).toBe('温馨提示: 上次申领（20 份）已成功，本次未提交')
    // The lookup starts on the day of the lost application, not 30 days back, and ends today. It
    // asks for both values of `clzt`, since the application may have been settled overnight.
    expect(documents('FPSLZTCX').slice(-2)).toMatchObject([
      { slqssj: '20280301', sljzsj: '20280302', clzt: '0' },
      { slqssj: '20280301', sljzsj: '20280302', clzt: '1' },
    ])
    expect(documents('FPSL')).toHaveLength(1)
    // The form names another agent and 35 by now. The copy has the original agent, including the
    // document number that the stored entry doesn't contain.
    expect(lastTo(UPLOAD)).toMatchObject({
      slsl: '20',
      slsj: '20280301090507',
      jbrxm: '李小雨',
      zjhm: '330203199609230029',
    })
    expect([await screenName(), typed('申领数量')]).toEqual(['onlineApplyDetail', '35'])
  })

  test.each([lost, () => ({ code: 1 })])(
    'is sent again if it never arrived, unless another is under way',
    async (reply) => {
      // Unlike `loseAnswerTo`, this doesn't call `handle`, so the device hasn't received the
      // application.
      interfere((kind) => (kind === 'FPSL' ? reply() : undefined))
      expect(await told('提交')).toBe(UNKNOWN)
      backend.restore()
      // Its time, 08:00:00, differs from the 09:05:07 of the lost one, so it must not be mistaken
      // for it. While its `clzt` is 0 it blocks a new application; with 1 the lost one is sent
      // again.
      const other = { fplxdm: '026', clzt: '0', slsj: '20280301080000', slxh: '7' }
      deviceOf(1000121).applications.push(other)
      expect(await told('提交')).toBe('提示: 正在申领中')
      other.clzt = '1'
      expect(await told('提交')).toBe('温馨提示: 申领成功')
      expect(applications().map(({ slsj }) => slsj)).toEqual([other.slsj, '20280301090507'])
    },
  )
})

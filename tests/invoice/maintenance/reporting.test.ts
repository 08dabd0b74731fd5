/*
 * Covers periodic reporting: under which number a device reports, when a report is due, and the
 * two steps 抄报 and 反写 on the invoiceCB screen. Two tables call deviceNumber and isZQN directly;
 * the other tests go through the screen, which asks for the types one after another and shows a
 * card for those answered. The enabled button of a card is the state to follow: 抄报 while a report
 * is due, 反写 once it is sent, none after the write-back. Tests that depend on the day call
 * setClock before startAs.
 */
import { expect, test } from 'vitest'
import { deviceNumber } from '@/invoice/maintenance/reporting/deviceNumber'
import { isZQN } from '@/invoice/maintenance/reporting/period'
import {
  arrivesAt,
  backend,
  deviceChosen,
  logged,
  lost,
  openScreen,
  seen,
  settled,
  tap,
  tapIn,
  told,
} from '../../world'
import {
  BY_DOCUMENT,
  deviceAnswers,
  documents,
  IN_JSON,
  PASSBY,
  PLATFORM_11,
  refusal,
  setClock,
  startAs,
  textsOf,
} from './helpers'

const OUTSIDE = '税控盘当前时间不在征期内，网络抄报不可用'
/**
 * The period of December 2026 as a device answers it. By the table for isZQN it is due on 1 and 31
 * January 2027, but not on the day before or the day after.
 */
const DECEMBER = { kpjzsj: '20270115', bsqsrq: '20261201', bszzrq: '20261231' }

const card = (fplxdm: string) => document.querySelector(`[data-type="${fplxdm}"]`)
/**
 * An empty list means that nothing can be pressed, which also holds for a card that is missing or
 * has no buttons.
 */
const enabled = (fplxdm: string) => textsOf(`[data-type="${fplxdm}"] button:not([disabled])`)

// The joined number needs sblx '1', a filled sksbbh and a user type other than '0'; otherwise the
// device's own number is used. An explicit undefined in a row overrides the default 'disk' in the
// spread below.
test.each([
  [{ sblx: '' }, undefined, 'box'],
  [{ sblx: '0' }, undefined, 'box'],
  [{ sblx: '1' }, undefined, 'tax~~disk'],
  [{ sblx: '1' }, '0', 'box'],
  [{ sblx: '1', sksbbh: '' }, undefined, 'box'],
  [{ sblx: '1', sksbbh: undefined }, undefined, 'box'],
])('the device %j of a Ningbo user of type %s reports as %s', (device, userType, number) => {
  if (userType) localStorage.setItem('NB_USER_TYPE', userType)
  expect(deviceNumber({ device: 'box', nsrsbh: 'tax', sksbbh: 'disk', ...device })).toBe(number)
})

// The rows fit a comparison by month: bszzrq lies in the month before now and kpjzsj in the month
// of now. So 20270131 is still due although 20270115 has passed, and December to January counts as
// one step across the year. A missing kpjzsj or a missing clock gives false.
test.each([
  ['20261231', DECEMBER, false],
  ['20270101', DECEMBER, true],
  ['20270131', DECEMBER, true],
  ['20270201', DECEMBER, false],
  ['20270310', { kpjzsj: '20270315', bszzrq: '20270228' }, true],
  ['20270310', { kpjzsj: '20270228', bszzrq: '20270228' }, false],
  ['20270310', { kpjzsj: '20270315', bszzrq: '20270131' }, false],
  ['20270110', { bszzrq: '20261231' }, false],
  [undefined, DECEMBER, false],
])('on %s a report of %j is due: %s', (now, data, isDue) => {
  expect(isZQN({ fplxdm: '026', ...data }, now)).toBe(isDue)
})

test('report, write back, and both buttons go dark', async () => {
  setClock('2027-01-08')
  await startAs(IN_JSON, { fplxes: ['007', '026'] })
  await openScreen('invoiceCB')
  // The questions follow the stored order, 007 first, while the card of 026 is shown first.
  expect(backend.sentTo('/api/invoice/jksjcx').map(({ fields }) => fields.fplxdm)).toEqual(['007', '026'])
  expect(textsOf('[data-type]')[0]).toBe(
    '发票类型 增值税电子普票(026) 开票截止日期 2027-01-15 数据报送起始日期 2026-12-01 ' +
      '数据报送终止日期 2026-12-31 最新报税日期 2026-12-03 上传截止日期 15号 抄报 反写',
  )
  expect(seen()).not.toContain(OUTSIDE)

  await tapIn(card('026'), '抄报')
  // The report has succeeded, but the buttons change only after its popup has been answered.
  expect(enabled('026')).toEqual(['抄报'])
  expect(await told()).toBe('提示: 增值税电子普票抄报成功')
  expect(enabled('026')).toEqual(['反写'])

  await tapIn(card('026'), '反写')
  // The write-back is followed by a new query for this type alone. It goes out as a document even
  // though this account's first queries were in JSON, and it waits until the popup is closed.
  expect(documents('JKSJCX')).toEqual([])
  expect(await told()).toBe('提示: 增值税电子普票反写成功')
  expect(documents('JKSJCX')).toEqual([{ sblx: '1', jsbh: '91330200MA2DEMO01X~~01', fplxdm: '026' }])
  expect([enabled('026'), enabled('007')]).toEqual([[], ['抄报']])

  // Both steps send the dates that the query brought. The closing day, called kpjzsj in DECEMBER,
  // goes out as kpjzrq.
  const period = {
    jsbh: '91330200MA2DEMO01X~~01',
    fplxdm: '026',
    bsqsrq: '20261201',
    bszzrq: '20261231',
    kpjzrq: '20270115',
  }
  for (const kind of ['SJCB', 'JKHC']) expect(documents(kind)).toMatchObject([{ ...period, sblx: '1' }])
})

test('one question at a time, one popup for all failures, and none for a refused 028', async () => {
  setClock('2027-01-08')
  await startAs(BY_DOCUMENT, { sblx: '0', fplxes: ['028', '007', '004', '026'] })
  deviceAnswers(({ fplxdm }) => (fplxdm === '026' ? DECEMBER : fplxdm === '004' ? lost() : refusal(`无${fplxdm}`)))
  // With the first answer held back, a second document would show that the types are asked in
  // parallel.
  const release = backend.hold(PASSBY)
  await openScreen('invoiceCB')
  expect(documents('JKSJCX')).toHaveLength(1)
  expect(seen()).toContain('数据请求中...')
  release()
  // Three types fail, but only one popup appears. 028 was refused first and is merely logged, so
  // the popup names 007; the lost 004 comes third in the log.
  expect(await told()).toBe('提示: 无007')
  expect(logged().map(({ description }) => description)).toEqual(['无028', '无007', '网络请求失败'])
  expect(textsOf('[data-type]')).toHaveLength(1)
  expect(enabled('026')).toEqual(['抄报'])
  expect(seen()).not.toContain('数据请求中...')
})

test('the popup of a failed type waits until the overlay has gone', async () => {
  await startAs(BY_DOCUMENT, { fplxes: ['007', '026'] })
  let release = () => {}
  deviceAnswers(({ fplxdm }) => {
    if (fplxdm !== '007') return DECEMBER
    // Set while 007 is being answered, the hold catches the next request, the one for 026. At that
    // point two documents are out and 007 has already failed, yet no popup may appear.
    release = backend.hold(PASSBY)
    return refusal('无007')
  })
  await openScreen('invoiceCB')
  expect([documents('JKSJCX').length, await told()]).toEqual([2, ''])
  release()
  expect(await told()).toBe('提示: 无007')
})

test('in JSON only a refusal is logged, and the screen can be retried', async () => {
  await startAs(IN_JSON, { fplxes: ['026', '007'] })
  // Both types fail here, but the lost 007 leaves no entry in the log, unlike a lost document in
  // the test above.
  backend.answer('/api/invoice/jksjcx', ({ fplxdm }: any) => (fplxdm === '026' ? { code: 1, errormsg: '忙' } : lost()))
  await openScreen('invoiceCB')
  expect(await told()).toBe('提示: 忙')
  expect(logged()).toMatchObject([{ title: '发票抄报监控数据查询失败', description: '忙', level: '5' }])
  backend.restore()
  await tap('加载失败，点击重试')
  expect(textsOf('[data-type]')).toHaveLength(2)
})

test("a server goes by its own clock and its disk's number", async () => {
  setClock('2027-01-01')
  await startAs(BY_DOCUMENT, { sblx: '1', nsrsbh: 'A&B', sksbbh: '77', fplxes: ['026'] })
  // By the clock of the test, 1 January, December would be due. The device's dqsz still says 31
  // December, one minute before midnight, and that decides.
  deviceAnswers(() => ({ ...DECEMBER, dqsz: '20261231235900' }))
  await openScreen('invoiceCB')
  // The & has to survive writing and reading the XML. The stored sblx 1 is sent as 2.
  expect(documents('JKSJCX')).toEqual([{ sblx: '2', jsbh: 'A&B~~77', fplxdm: '026' }])
  expect(enabled('026')).toEqual([])
  expect(seen()).toContain(OUTSIDE)
})

test('a failed step changes no button', async () => {
  await startAs(IN_JSON, { fplxes: ['026'] })
  await openScreen('invoiceCB')
  // The same answer reads differently for each step: 抄报 shows the general network text, 反写 the
  // errmsg.
  backend.answer(PASSBY, { code: 500, errmsg: '网关超时' })
  expect(await told('抄报')).toBe('提示: 网络请求失败')
  expect(enabled('026')).toEqual(['抄报'])
  backend.restore()
  await told('抄报')
  backend.answer(PASSBY, { code: 500, errmsg: '网关超时' })
  expect(await told('反写')).toBe('提示: 网关超时')
  expect(logged().map(({ title, description }) => `${title} ${description}`)).toEqual([
    '发票数据抄报失败 网络请求失败',
    '发票数据反写失败 网关超时',
  ])

  // The write-back succeeds with a message of its own, but the query after it is refused. That
  // gives a second popup and leaves 反写 enabled, so the step can be repeated.
  deviceAnswers((_, kind) => (kind === 'JKHC' ? { returnmsg: '好' } : refusal('设备忙')))
  expect(await told('反写')).toBe('提示: 好')
  expect(await told()).toBe('提示: 设备忙')
  expect(enabled('026')).toEqual(['反写'])
})

test('a lost type leaves the period open, and neither its retry nor a return loses a write-back', async () => {
  setClock('2027-01-08')
  await startAs(BY_DOCUMENT, { sblx: '0', fplxes: ['026', '007'] })
  // 026 answers without dates and 007 is lost. The message about being outside the period stays
  // away as long as one type is unknown.
  deviceAnswers(({ fplxdm }) => (fplxdm === '007' ? lost() : {}))
  await openScreen('invoiceCB')
  await told()
  expect([seen().includes(OUTSIDE), seen().includes('加载失败')]).toEqual([false, true])

  // The last told() closes the popup that the still lost 007 causes on each return.
  const leaveAndReturn = async () => {
    await openScreen('settingMng')
    void (await import('@/ui/navigation')).back()
    await arrivesAt('invoiceCB')
    await told()
  }
  // With another device stored, the return brings 026 its dates, and 抄报 becomes available.
  deviceChosen(BY_DOCUMENT, { device: 'another', sblx: '0', fplxes: ['026', '007'] })
  deviceAnswers(({ fplxdm }) => (fplxdm === '007' ? lost() : DECEMBER))
  await leaveAndReturn()
  await told('抄报')
  await leaveAndReturn()
  // These dates alone would offer 抄报 for both types. 026 has been reported already and must keep
  // 反写 through the return and the retry.
  deviceAnswers(() => DECEMBER)
  await tap('加载失败，点击重试')
  expect([enabled('026'), enabled('007'), seen().includes('加载失败')]).toEqual([['反写'], ['抄报'], false])
})

test('platform 11 only shows dates', async () => {
  setClock('2027-01-08')
  await startAs(PLATFORM_11, { fplxes: ['028', '025'] })
  await openScreen('invoiceCB')
  // 028 gets no card, and 025 has no buttons although the day lies within the period.
  expect(textsOf('[data-type]')).toEqual([
    '发票类型 增值税卷式普票(025) 开票截止日期 2027-01-15 数据报送起始日期 2026-12-01 最新报税日期 2026-12-03',
  ])
})

test('without types nothing is asked, and 确定 leads back', async () => {
  await startAs(IN_JSON, { fplxes: [] })
  await openScreen('invoiceCB')
  await settled()
  expect(seen()).toContain(OUTSIDE)
  // Closing this popup is what leads back to tab.dash.
  expect(await told()).toBe('提示: 税控盘的发票类型为空，请先去发票配置页面配置开票信息')
  await arrivesAt('tab.dash')
  expect(backend.sentTo('/api/invoice/jksjcx')).toEqual([])
})

/*
 * Checks what the invoice home offers to different accounts and devices, and where it gets the
 * device from when none is stored. prepare sets up account, device and storage, openHome then
 * opens the screen, and issuing and tools read its entries back as one string, so that their order
 * and completeness are tested too. Without a stored device the screen asks CONFIG for one and, for
 * some accounts, DETAIL for its types. The later tests let those replies fail, come late or meet a
 * changed state.
 */
import { describe, expect, test } from 'vitest'
import {
  arrivesAt,
  backend,
  currentScreen,
  deviceChosen,
  lastTo,
  logged,
  lost,
  openScreen,
  seen,
  settled,
  signedInAs,
  startApp,
  tap,
  told,
} from '../../world'

const CONFIG = '/api/posPlat/merchant/config'
const DETAIL = '/api/posPlat/queryDeviceInfo'
const MERCHANT = '13800000001'
const PLATFORM_10 = '13800000022'
const PARTNER_EMPLOYEE = '13800000004'
const ALL = ['026', '007', '004', '025', '028']
const NO_DEVICE = '提示: 请先去开票配置页面选择开票设备'

const texts = (selector: string) => [...document.querySelectorAll(selector)].map((element) => seen(element)).join(' ')
const issuing = () => texts('.tiles button')
const tools = () => texts('.tools .van-cell')
/**
 * Gives null when nothing is stored, which the tests below use as the sign that no device was
 * kept.
 */
const stored = () => JSON.parse(localStorage.getItem('invoice_device_config') ?? 'null')

interface Given {
  user?: Record<string, unknown>
  /** Changes to the first merchant's device; without them no device is stored. */
  device?: Record<string, unknown>
  store?: Record<string, string>
}

/** The account is signed in after the start, so that only the invoice home looks for its device. */
async function prepare(login: string, { user, device, store }: Given = {}) {
  await startApp()
  signedInAs(login, user)
  // The device is stored as the first merchant's whoever is signed in, so an employee's test
  // differs in the account alone.
  if (device) deviceChosen(MERCHANT, device)
  for (const [key, value] of Object.entries(store ?? {})) localStorage.setItem(key, value)
}

async function openHome(login: string, given?: Given, params = {}) {
  await prepare(login, given)
  await openScreen('naviInvoice', params)
}

const NINGBO = { orginfo: '{"orgid":"1304221336041001"}' }
const on = (devicetype: string, more: Given = {}): Given => ({ device: { devicetype, fplxes: ALL }, ...more })
/**
 * Builds the labels of entries that carry the suffix for issuing by prior application.
 */
const early = (...labels: string[]) => labels.map((label) => `${label}（预申请开票）`).join(' ')

describe('the issuing entries', () => {
  // Most rows give the device the same five types, so the differences come from devicetype and the
  // account: '2' loses the roll invoice and '1' the two flat ones. Some accounts keep the flat
  // ones under a label with the suffix, and a device without types leaves a SIM-key user a single
  // entry.
  test.each<[string, string, Given, string]>([
    ['a merchant with a server', MERCHANT, on('0'), '电子普票 电子专票 自助开票 卷式发票 平推普票 平推专票 发票审核'],
    ['a merchant with a box', MERCHANT, on('2'), '电子普票 电子专票 自助开票 平推普票 平推专票 发票审核'],
    ['a merchant with a cloud printer', MERCHANT, on('1'), '电子普票 电子专票 自助开票 卷式发票 发票审核'],
    [
      'a user without a department, in Ningbo',
      MERCHANT,
      on('0', { store: NINGBO, user: { departID: undefined } }),
      `电子普票 电子专票 自助开票 ${early('平推普票', '平推专票')} 发票审核`,
    ],
    ['a RIZI merchant', '13800000023', on('0'), `电子普票 电子专票 自助开票 ${early('平推普票', '平推专票')} 发票审核`],
    [
      'a RIZI employee',
      PARTNER_EMPLOYEE,
      on('0', { user: { tag: 'rizi' } }),
      `电子发票 自助开票 ${early('卷式发票', '平推普票', '平推专票', '电子专票')} 发票审核`,
    ],
    ['an employee with a cloud printer', '13800000033', on('1'), '电子发票 自助开票 卷式发票 发票审核'],
    ['a seller of oil', '13800000032', { device: { fplxes: ['026'] } }, '电子普票 自助开票 成品油电子普票 发票审核'],
    ['a SIM-key user without types', '13800000027', { device: { fplxes: undefined } }, 'SIMKEY开票'],
  ])('of %s', async (_who, login, given, entries) => {
    await openHome(login, given)
    expect(issuing()).toBe(entries)
    expect(seen()).toContain('发票开具')
    // A stored device is enough, so the server is not asked for one.
    expect(backend.sentTo(CONFIG)).toEqual([])
  })

  test('have no title when only the electronic special invoice is listed', async () => {
    await openHome(MERCHANT, { device: { fplxes: ['028'] } })
    expect(issuing()).toBe('电子专票')
    expect(seen()).not.toContain('发票开具')
  })

  test('do nothing while the device counts as not configured', async () => {
    await openHome(MERCHANT, { device: { hasConfig: false } })
    expect(texts('.greyed')).toBe('自助开票')
    // Only one entry looks greyed, yet the others tapped here do nothing either and don't say why.
    for (const entry of ['电子普票', '自助开票', '发票审核']) expect(await told(entry)).toBe('')
    expect((await currentScreen()).name).toBe('naviInvoice')
  })

  const payment = { item: '12.50', order_no: 'P1', order_type: 'trans' }
  const invoice = { fpqqlsh: 'S1' }
  // The amount arrives as a string: a missing item becomes '', but 0 must become '0' and not count
  // as missing. isCodeInvoice is a string as well, 'true' for issuing by code and 'false' on the
  // refined oil entry.
  test.each([
    ['平推专票', {}, 'invoiceJuan', { fplxdm: '004', kpje: '', tspz: '00', isCodeInvoice: undefined }],
    ['自助开票', payment, 'invoiceJuan', { kpje: '12.50', order_no: 'P1', order_type: 'trans', isCodeInvoice: 'true' }],
    ['电子普票', { item: 0, invoiceDetailInfo: invoice }, 'invoiceJuan', { kpje: '0', invoiceDetailInfo: invoice }],
    ['成品油电子普票', payment, 'invoiceIssued', { fplxdm: '026', kpje: '12.50', tspz: '08', isCodeInvoice: 'false' }],
  ] as const)('%s hands %j on to %s', async (entry, given, state, params) => {
    // This login sells refined oil, so all the entries of the table are there.
    await openHome('13800000032', { device: {} }, given)
    // The entry screen takes the invoice out of its parameters once it has the goods.
    backend.hold('/api/invoice/spbm')
    await tap(entry)
    await arrivesAt(state)
    expect((await currentScreen()).params).toMatchObject(params)
  })
})

describe('the tools', () => {
  const EMPLOYEES = '开票配置 开票人信息 发票查询 我的商品'
  test.each<[string, string, Given, string]>([
    [
      'a merchant',
      MERCHANT,
      {},
      '开票配置 我的商品 开票限额配置 企业销方信息设置 发票申领 发票修复 发票查询 开票人信息 发票上传及验签结果查询 发票查询统计 发票抄报 超额发票管理 空白发票作废 扫码台 扫码台无线配置',
    ],
    [
      'a tax-office merchant on platform 10',
      PLATFORM_10,
      { user: { tag: 'taxOffice' } },
      '开票配置 我的商品 开票申请查询 开票限额配置 企业销方信息设置 发票查询 开票人信息 发票上传及验签结果查询 超额发票管理 扫码台 扫码台无线配置',
    ],
    [
      "the partner's merchant who shares a device in Ningbo",
      '13800000024',
      { store: { ...NINGBO, NB_USER_TYPE: '0' } },
      '开票配置 我的商品 开票限额配置 企业销方信息设置 发票同步 发票查询 开票人信息 发票抄报 超额发票管理 空白发票作废 税控服务费',
    ],
    ['a SIM-key merchant', '13800000027', {}, ''],
    ['a SIM-key employee', PARTNER_EMPLOYEE, { user: { tag: 'simkey' } }, EMPLOYEES],
  ])('of %s', async (_who, login, given, entries) => {
    // An empty device stands for the first merchant's unchanged one, so that the rows differ in
    // account and storage only.
    await openHome(login, { device: {}, ...given })
    expect(tools()).toBe(entries)
  })

  // Both lists are joined, so a single comparison shows that neither has an entry.
  test.each(['1', '7', '8'])('and all else are missing for an employee on platform %s', async (platform) => {
    await openHome('13800000002', { device: {}, user: { platform } })
    expect(issuing() + tools()).toBe('')
  })

  test.each([
    ['发票申领', 'onlineApply'],
    ['空白发票作废', 'voidInvoiceInvalid'],
    ['开票申请查询', 'queryInvoiceList'],
    ['税控服务费', 'taxServiceFee'],
  ] as const)('lead to the tax office: %s', async (entry, screen) => {
    await openHome('13800000024', { device: {}, user: { tag: 'taxOffice' } })
    await tap(entry)
    await arrivesAt(screen)
  })

  test('that need a device or its disk number say so', async () => {
    // An empty device field is enough to count as no device, even though the rest of it is stored.
    await openHome('13800000032', { device: { device: '' } })
    const needsDevice =
      '成品油电子普票 我的商品 企业销方信息设置 发票修复 发票上传及验签结果查询 发票查询统计 发票抄报 空白发票作废 扫码台'
    for (const entry of needsDevice.split(' ')) expect(await told(entry), entry).toBe(NO_DEVICE)
    // Only this tool depends on the disk number. null stops it with a message, while the empty
    // string further down lets it open its screen.
    deviceChosen(MERCHANT, { sksbbh: null })
    expect(await told('扫码台无线配置')).toContain('税控盘盘号为空')
    expect((await currentScreen()).name).toBe('naviInvoice')

    deviceChosen(MERCHANT, { sksbbh: '' })
    await tap('扫码台无线配置')
    await arrivesAt('saoMaTaiWifi')
  })
})

describe('without a stored device', () => {
  test("the server's is stored, and the newer platforms and RIZI don't ask the device", async () => {
    for (const login of ['13800000021', '13800000023']) {
      // The first login leaves its device in storage, and the second would find it instead of
      // asking the server.
      localStorage.clear()
      await openHome(login)
      expect(stored()).toMatchObject({ hasConfig: true, devicetype: '0' })
      expect(issuing()).toContain('电子普票')
    }
    expect(backend.sentTo(DETAIL)).toEqual([])
  })

  test('the others take types and seller from the device, and keep the disk number', async () => {
    // The types come as one string and are cut into codes of three characters, '004025' into 004
    // and 025. The disk number differs on purpose: the one from the configuration has to stay.
    backend.answer(DETAIL, { code: 0, data: { fplxdm: '004025', nsrsbh: 'N', nsrmc: '新名', sksbbh: 'other' } })
    await openHome(PLATFORM_10)
    expect(lastTo(DETAIL)).toMatchObject({ jsbh: '91330200MA2DE00022~~01', whbz: '0' })
    expect(stored()).toMatchObject({ fplxes: ['004', '025'], nsrsbh: 'N', nsrmc: '新名', sksbbh: '661811300022' })
    expect(issuing()).toBe('平推专票')
  })

  // msg is preferred to errmsg, and the long text about a pending operation is shown as a busy
  // system but logged as it came. An answer without types is no failure: it offers nothing and
  // says nothing.
  test.each([
    [{ code: 1, msg: '设备不在线', errmsg: 'other' }, '提示: 设备不在线', '设备不在线'],
    [
      { code: 1, errmsg: '获取操作结果失败，请调用相应接口查询当前操作结果或稍后查询' },
      '当前系统繁忙',
      '获取操作结果失败',
    ],
    [lost, '提示: 网络请求失败', '网络请求失败'],
    [{ code: 0, data: {} }, '', undefined],
  ])('a device that answers %j offers no type on this visit only', async (reply, alert, description) => {
    backend.answer(DETAIL, reply)
    await openHome(PLATFORM_10)
    const said = await told()
    // Every string includes '', so the second value is what proves that no alert appeared.
    expect([said.includes(alert), !!said]).toEqual([true, !!alert])
    expect(issuing()).toBe('')
    expect(seen()).not.toContain('正在更新')
    const entry = logged().find(({ title }) => title === '查询设备信息失败')
    // Only the start of the logged text is compared. Where none is expected, slice gets undefined
    // and the description has to be missing.
    expect(entry?.description?.slice(0, description?.length)).toBe(description)

    // The failed answer must not be stored for good: on the next visit the entries are back.
    await (await import('@/ui/navigation')).reload()
    expect(issuing()).toContain('电子普票')
  })

  // A missing or unreadable device asks the user to turn to the head office, and for a store id
  // the text 'null' and an empty object count as none. That is not logged as a failure; a refused
  // or lost request is. The partner's employee gets no message at all.
  test.each([
    ['13800000026', undefined, '提示: 请联系总部管理员设置开票设备', 0],
    [PARTNER_EMPLOYEE, undefined, '', 0],
    ['13800000003', undefined, '提示: 请联系总部管理员设置开票设备', 0, 'null'],
    ['13800000003', undefined, '提示: 请联系总部管理员设置开票设备', 0, {}],
    [MERCHANT, { code: 0, data: { vovudoru_invoice_device: '{"jsbh' } }, '提示: 请联系总部管理员设置开票设备', 0],
    [MERCHANT, { code: 1 }, '', 1],
    [MERCHANT, lost, '提示: 网络请求失败', 1],
  ])('%s with the configuration %j reads "%s"', async (login, reply, alert, failures, storeid?: unknown) => {
    // Without a reply of its own, a row runs on the answers the backend gives by default.
    if (reply) backend.answer(CONFIG, reply)
    await openHome(login, storeid ? { user: { xml: { storeid } } } : {})
    expect(await told()).toBe(alert)
    expect(stored()).toBeNull()
    expect(seen()).not.toContain('正在更新')
    expect(logged().filter(({ title }) => title === '获取商户配置失败')).toHaveLength(failures)
  })

  // Runs once for each of the two requests, since the state can change while either of them is
  // under way.
  describe.each([CONFIG, DETAIL])('a late reply of %s', (path) => {
    async function arrivesAfter(meanwhile: () => unknown) {
      // The answer names 004 alone, so the stored types show whether the late reply was used.
      backend.answer(DETAIL, { code: 0, data: { fplxdm: '004' } })
      const release = backend.hold(path)
      // The reply is held back before the screen opens and let go only after meanwhile has run;
      // settled then gives the app time to handle it.
      await openHome(PLATFORM_10)
      expect(seen()).toContain('正在更新开票信息，请稍候...')
      await meanwhile()
      release()
      await settled()
      return stored()
    }

    test('is stored although the screen was left', async () => {
      expect(await arrivesAfter(() => openScreen('tab.management'))).toMatchObject({ fplxes: ['004'] })
    })

    test('stores nothing after a logout', async () => {
      expect(await arrivesAfter(async () => (await import('@/account/logout')).logoutUser())).toBeNull()
    })

    test('leaves a device alone that was chosen meanwhile', async () => {
      const device = await arrivesAfter(() => deviceChosen(MERCHANT, { device: 'other' }))
      // These are the types of the device chosen meanwhile. The late reply would have left only
      // 004.
      expect(device).toMatchObject({ device: 'other', fplxes: ['026', '007', '004'] })
      expect(issuing()).toContain('平推普票')
    })
  })
})

test('a merchant whom another app handed over has no way back, and can print after pairing a printer', async () => {
  await openHome(MERCHANT, { device: {}, user: { source: 'channelAuth' } })
  const { back, screens } = await import('@/ui/navigation')
  // Nothing lies behind the home for such a merchant, so the way back from the printer screen is
  // the one that is tried.
  expect(screens.behind).toBeUndefined()
  await openScreen('bluetoothMng')
  await back()
  expect(await told()).toContain('存在尚未打印的发票')
})

test('invoice types that were stored as a record are read as a list', async () => {
  // The keys have a gap, so the values have to be collected rather than the record read by
  // position.
  await prepare(MERCHANT, { device: { fplxes: { 0: '026', 2: '007' } } })
  // With the device request failing, the types can come only from the stored record.
  backend.fail(DETAIL)
  await openScreen('naviInvoice')
  expect(issuing()).toContain('电子普票')
})

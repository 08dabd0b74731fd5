/*
 * Drives the functionCheckView screen against a simulated backend and compares two things: the
 * lines it shows and the result stored under localCheckInfo. A case picks an account with startAs,
 * changes backend answers where needed, and then calls check(). In the stored result an absent key
 * means that a question stayed open, while false means that its answer showed a fault, so several
 * cases test for absence. Since startAs empties the list of sent requests, the request counts
 * cover only what follows the start.
 */
import { expect, test } from 'vitest'
import { arrivesAt, backend, lastTo, logged, lost, openScreen, seen, settled, stored, tap, told } from '../../world'
import { BY_DOCUMENT, documents, IN_JSON, PASSBY, PLATFORM_11, refusal, startAs, textsOf } from './helpers'

const COUNTS = '/api/invoice/gpxxcx'
const POS_INFO = '/api/posPlat/pos/info'

const lines = () => textsOf('.check-line')

/**
 * Opens the screen anew and returns what is stored once the requests have settled. settled() also
 * returns while a request is held back, which the sign-out test needs.
 */
async function check() {
  await openScreen('functionCheckView')
  await tap('一键检测')
  await settled()
  return stored('localCheckInfo')
}

test('a device in order: nothing is tested at first, and the result stays', async () => {
  await startAs(BY_DOCUMENT, { sblx: '1', fplxes: ['004', '026', '028'] })
  await openScreen('functionCheckView')
  // Opening the screen is enough to have an empty object stored; null is expected only after the
  // sign-out in the last test.
  expect(lines().every((line) => line.endsWith('未检测'))).toBe(true)
  expect(stored('localCheckInfo')).toEqual({})
  // The device holds 004, 026 and 028, so 025 and 007 get an empty text instead of a number. The
  // 24 of 028 is stored too, although the line checked below names only 026 and 004.
  expect(await check()).toEqual({
    isOnline: true,
    canInvoice: true,
    hasGoods: true,
    hasMoreInvoice: true,
    '026fp': '68',
    '025fp': '',
    '004fp': '25',
    '007fp': '',
    '028fp': '24',
    buttonName: '重新检测',
  })
  expect(documents('SPBM')).toHaveLength(1)
  const { device, nsrsbh, sksbbh } = stored('invoice_device_config')
  // The text is compared whole, so the order of the fields counts as well. 004 is asked first
  // because it leads fplxes, and sblx goes out as 2 although the device is stored with 1.
  expect(backend.sentTo(COUNTS)[0]!.body).toBe(
    `jsbh=${device}&fplxdm=004&sblx=2&fpzt=1&nsrsbh=${nsrsbh}&qtzd=${sksbbh}&lgqxx=`,
  )
  // Leaving and returning without a new check shows that the lines are rebuilt from the stored
  // result.
  await openScreen('settingMng')
  await openScreen('functionCheckView')
  expect(lines().pop()).toBe('税控盘可用发票检测 电子发票 余量 68 张 平推专票 余量 25 张')
  expect(seen()).toContain('重新检测')
})

// The wording of the refusal decides. It is no plain search for 该设备不在线: that text alone means
// offline, but after 错误： it counts as online. Each refusal is logged, and the check still goes on
// to the goods.
test.each([
  ['00F101:税控盘不存在', false],
  ['该设备不在线', false],
  ['错误：设备离线中', false],
  ['错误：该设备不在线', true],
])('the refusal "%s" means online: %s', async (text, isOnline) => {
  await startAs(IN_JSON)
  backend.shop.taxDevices.refusals.SKPXXCX = refusal(text)
  expect(await check()).toMatchObject({ isOnline, hasGoods: true })
  expect(logged()).toMatchObject([{ title: '税控盘信息查询', description: text }])
})

test('without a network the device is offline, and the rest stays untested', async () => {
  await startAs(IN_JSON)
  backend.fail()
  const result = await check()
  expect(result).toMatchObject({ isOnline: false })
  // A single boolean, isOnline, means that the other three flags are absent rather than false.
  expect(Object.values(result).filter((value) => typeof value === 'boolean')).toHaveLength(1)
  // A lost count ends the round, so the remaining types are not asked.
  expect(backend.sentTo(COUNTS)).toHaveLength(1)
  expect(lines()).toEqual([
    '税控盘在线 您的税控盘不在线，请联系您的业务员处理',
    '未被限制开票 未检测',
    '是否有开票商品信息 未检测',
    '税控盘可用发票检测 未检测',
  ])
})

test('platform 11 asks in JSON and has advice of its own', async () => {
  await startAs(PLATFORM_11, { fplxes: ['026'] })
  // Each of these four answers turns one flag to false, in the order online, allowed to invoice,
  // goods, blank invoices.
  backend.answer('/api/posPlat/queryDeviceInfo', { code: 1, errmsg: '忙' })
  backend.answer(POS_INFO, { code: 0, invoice_status: '1' })
  backend.answer('/api/invoice/spbm', { code: 0, spbm: [] })
  backend.answer(COUNTS, { code: 0, data: { zsyfs: 0 } })
  expect(await check()).toMatchObject({ isOnline: false, canInvoice: false, hasGoods: false, hasMoreInvoice: false })
  expect(lastTo(COUNTS)).toMatchObject({ sblx: '1', fpzt: '', nsrsbh: '', qtzd: '' })
  expect([...backend.sentTo(PASSBY), ...logged()]).toEqual([])
  expect(lines()[1]).toContain('请联系后台维护人员处理')
  expect(lines()[3]).toBe('税控盘可用发票检测 电子发票 余量 0 张 您税控盘中无可用发票，请去税局申领发票')
  await tap('现在添加')
  await arrivesAt('addInvoiceSPBMDetail')
})

test('on platform 11 refused goods are a fault, while lost ones stay untested', async () => {
  await startAs(PLATFORM_11)
  backend.answer('/api/invoice/spbm', { code: 1 })
  expect(await check()).toMatchObject({ isOnline: true, hasGoods: false })
  expect(lines()[2]).toContain('尚无可用开票商品')
  // The false of the first run must not survive: a lost request puts the line back to untested.
  backend.fail('/api/invoice/spbm')
  await tap('重新检测')
  expect(lines()[2]).toBe('是否有开票商品信息 未检测')
})

test('without blank invoices the advice leads to the application at the tax office', async () => {
  await startAs(IN_JSON, { fplxes: ['026'] })
  // The count is the text '0' here and the number 0 in the platform 11 test; both mean none left.
  backend.answer(COUNTS, { code: 0, data: { zsyfs: '0' } })
  await check()
  await tap('现在申领电子发票')
  await arrivesAt('onlineApplyVerify')
})

// One count above 0 is enough for true, whatever is refused or lost besides. False needs zeros: 0
// and 0 give false, but 0 and a lost count prove nothing. The third row asks only twice because
// the loss of 025 comes before 007.
test.each([
  [{ '026': 'refused', '025': '30' }, true, 2],
  [{ '026': '0', '025': '0' }, false, 2],
  [{ '026': '30', '025': 'lost', '007': '5' }, true, 2],
  [{ '026': '0', '025': 'lost' }, undefined, 2],
  [{ '026': '' }, undefined, 1],
])('the counts %j leave invoices: %s', async (counts: Record<string, string>, hasMoreInvoice, asked) => {
  // Object.keys keeps the written order here, since '026' with its leading zero is not an array
  // index.
  await startAs(IN_JSON, { fplxes: Object.keys(counts) })
  backend.answer(COUNTS, ({ fplxdm }: any) => {
    const zsyfs = counts[fplxdm]
    return zsyfs === 'lost' ? lost() : { code: zsyfs === 'refused' ? 1 : 0, data: { zsyfs } }
  })
  expect((await check()).hasMoreInvoice).toBe(hasMoreInvoice)
  expect(backend.sentTo(COUNTS)).toHaveLength(asked)
})

// The last two columns are the lines shown and the counts asked. The shared device has no line for
// blank invoices, while a device without types keeps all four lines but has nothing to count.
test.each([
  ['platform 10', '13800000022', undefined, ['026'], 2, 1],
  ['a shared device', '13800000024', '0', ['026'], 3, 0],
  ['no types', IN_JSON, undefined, undefined, 4, 0],
])('%s: fewer lines or fewer questions', async (_, login, userType, fplxes, shown, counted) => {
  if (userType) localStorage.setItem('NB_USER_TYPE', userType)
  await startAs(login, { fplxes })
  const result = await check()
  expect(result).toMatchObject({ hasGoods: true, buttonName: '重新检测' })
  expect([lines().length, backend.sentTo(COUNTS).length]).toEqual([shown, counted])
  expect(['isOnline' in result, 'hasMoreInvoice' in result]).toEqual([shown > 2, counted > 0])
})

test('without a device nothing is checked', async () => {
  await startAs(IN_JSON)
  // startAs has stored a device, so it has to be removed afterwards.
  localStorage.removeItem('invoice_device_config')
  expect(await check()).toEqual({})
  expect(await told()).toBe('提示: 请先绑定开票设备')
})

test('a check whose user signs out asks no more and stores nothing', async () => {
  await startAs(IN_JSON)
  // Holding this answer stops the check midway, so the sign-out falls between two of its
  // questions. The released answer must then lead to no further request.
  const release = backend.hold(POS_INFO)
  await check()
  const { logoutUser } = await import('@/account/logout')
  logoutUser()
  release()
  await settled()
  expect(stored('localCheckInfo')).toBeNull()
  expect([...documents('SPBM'), ...backend.sentTo(COUNTS)]).toEqual([])
})

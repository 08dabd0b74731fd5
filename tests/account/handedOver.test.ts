/*
 * Starts the app with a note in the phone's store, as another app would leave it, and checks who
 * is signed in afterwards. The merchant's number in the note decides which platform looks it up;
 * the device is reported as well. A hand-over replaces the earlier session, but a note without a
 * merchant or a phone without a device id leaves that session alone. The later tests cover replies
 * that are late, lost or empty, and how such a session ends when the app is left.
 */
import { describe, expect, test, vi } from 'vitest'
import { appears, arrivesAt, backend, phone, seen, settled, signedInAs, startApp, told } from '../world'
import { logIn, showLogin } from './loginDialog'

const SYNC = '/api/posPlat/syn/posdevice'
/**
 * Nobody signed in reads as the empty record, so `toEqual({})` below means signed out.
 */
const user = () => JSON.parse(localStorage.getItem('USER_MODEL_BD') ?? '{}')

async function startHandedOver(data: unknown): Promise<void> {
  // Text is stored as it is, which lets a test pass broken JSON. Anything else is wrapped: 1000101
  // becomes `{"data":1000101}`.
  phone.kept.setItem('native:jumpinfo', typeof data === 'string' ? data : JSON.stringify({ data }))
  await startApp()
  await settled()
}

test('another app hands a merchant of either platform over, in place of whoever was signed in', async () => {
  // An employee, so that leftovers would show: neither `jurStr` nor an `operatorId` may survive
  // into the merchant's session. The remembered `Account` is not part of the session and stays.
  signedInAs('13800000002')
  localStorage.Account = '13800000002'
  await startHandedOver(1000101)
  expect(user()).toMatchObject({ name: '陈晨', isKV: '1', source: 'channelAuth' })
  expect(localStorage.getItem('jurStr')).toBeNull()
  expect(localStorage.Account).toBe('13800000002')
  // The note is used up, or the next start would hand the same merchant over again.
  expect(phone.kept.getItem('native:jumpinfo')).toBeNull()
  await arrivesAt('naviInvoice')
  const { screens } = await import('@/ui/navigation')
  expect(screens.behind).toBeUndefined()
  expect(backend.sentTo('/api/bizApp/statistic/panel').pop()!.fields).not.toHaveProperty('operatorId')
  expect(backend.sentTo(SYNC)[0]!.fields).toMatchObject({
    deviceNo: '860000000000001',
    unionMerchantId: '1000101',
    terminalSymbol: '1',
    unionStoreId: '',
  })

  // Here the number comes as text, and `merchantId` keeps it as text.
  await startHandedOver('{"data":"800301"}')
  expect(user()).toMatchObject({
    merchantId: '800301',
    departID: 100,
    isKV: '0',
    name: '海风茶馆',
    channelId: 2,
    source: 'channelAuth',
    xml: { orgid: '1304221336041777' },
  })
  expect(JSON.parse(localStorage.orginfo)).toEqual({ orgid: '1304221336041777', orgname: '海风茶馆' })
})

test.each([1000101, 800301])('merchant %i is handed over with the group that the lookup names', async (id) => {
  // The two platforms keep the merchant's number in different fields, so the record is found by
  // either one.
  for (const { record } of backend.shop.accounts)
    if (record.merchantId === id || record.qdMerchantId === id) record.tag = 'taxOffice'
  await startHandedOver(id)
  expect((await import('@/session/user')).isTaxOfficeUser()).toBe(true)
})

describe('the invoice home of a merchant who is handed over', () => {
  const PARTNER = '13800000003'
  const openFor = async (storeid: unknown, devices: number) => {
    const { record } = backend.shop.accounts.find((account) => account.phone === PARTNER)!
    record.xml.body.output.storeid = storeid
    // Setting the length cuts the list in place: 0 leaves no device, 1 only the first.
    backend.shop.taxDevices.find({ merchantid: 800301 })!.terminals.length = devices
    await startHandedOver(800301)
    await arrivesAt('naviInvoice')
  }

  test.each(['null', {}])('shows the device that the search finds later; the store is %j', async (storeid) => {
    // Held before the app starts, so that the invoice home is reached while the search is still
    // running.
    const answer = backend.hold('/api/invoice/passby/account')
    await openFor(storeid, 1)
    expect(seen()).not.toContain('发票开具')
    answer()
    await appears('发票开具')
    // No message at all: a missing device must not be reported before the search has answered.
    expect(await told()).toBe('')
  })

  // 'null' is text here, not the value null. A search that is refused for lack of data must end
  // like one that finds an empty list.
  test.each([
    ['null', {}],
    ['null', { TERMINALMANAGE: { returncode: '1', returnmsg: '查无数据' } }],
    ['', {}],
  ])('says once that there is none; the store is %j, the search is refused with %j', async (storeid, refusals) => {
    Object.assign(backend.shop.taxDevices.refusals, refusals)
    await openFor(storeid, 0)
    await appears('请联系总部管理员设置开票设备')
    expect(await told()).toBe('提示: 请联系总部管理员设置开票设备')
  })
})

// The two sides of the border: numbers up to 1000000 are looked up at the partner's address, those
// from 1000001 at our own.
test.each([
  [1000000, '/api/merchant/merchantSearchRe'],
  [1000001, '/api/merchant/id/detail'],
])('merchant %i is looked up at %s, and may not be found', async (id, path) => {
  signedInAs('13800000001')
  await startHandedOver(id)
  expect(backend.sentTo(path)).toHaveLength(1)
  // The earlier session has ended although the new merchant wasn't found.
  expect(user()).toEqual({})
  expect(seen()).toContain('商户不存在')
})

test.each(['{}', 'no JSON', ''])('%j hands nobody over', async (text) => {
  signedInAs('13800000001')
  await startHandedOver(text)
  expect(user().name).toBe('陈晨')
  expect(backend.sentTo(SYNC)).toEqual([])
})

test('whoever signs in while a merchant is being handed over stays', async () => {
  // The lookup is still out while somebody logs in by hand. Its late reply must not replace the
  // newer login.
  const answer = backend.hold('/api/merchant/id/detail')
  await startHandedOver(1000101)
  await showLogin()
  await logIn('13800000003')
  answer()
  await settled()
  expect(user().name).toBe('海风茶馆')
})

// Each request that a hand-over depends on fails in turn, and the message is the same for all
// three.
test.each([SYNC, '/api/merchant/id/detail', '/api/posPlat/pos/info'])(
  'a hand-over lost at %s says so',
  async (path) => {
    backend.fail(path)
    await startHandedOver(1000101)
    expect(await told()).toBe('温馨提示: 网络异常，请检查网络连接')
  },
)

test('without a device id nobody is handed over, and nobody signed out', async () => {
  signedInAs('13800000002')
  // The empty id stops the hand-over before the device is reported and before the earlier session
  // is touched.
  phone.answerAction('getUUID', '')
  await startHandedOver(1000101)
  expect(user().name).toBe('李小雨')
  expect(backend.sentTo(SYNC)).toEqual([])
})

test("a pause under the app's own native screens is no departure; starting another app is", async () => {
  // The source matters: only a session handed over by another app ends when this one goes to the
  // background.
  signedInAs('13800000001', { source: 'channelAuth' })
  await startApp()
  const { scan } = await import('@/platform/scanner')
  const { NativeBridge } = await import('@/platform/native')
  // The comma expression sends the app to the background and back before it returns the result, as
  // if the native screen had covered the page meanwhile.
  phone.answer('BarcodeScanner.scan', () => (phone.toBackground(), phone.toForeground(), { text: '1' }))
  await scan()
  phone.answer('Camera.takePhoto', () => (phone.toBackground(), phone.toForeground(), {}))
  await (await import('@/platform/camera')).takePicture('camera')
  const getCurrentPosition = (found: (position: object) => void) => (phone.toBackground(), found({ coords: {} }))
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
  await (await import('@/services/CommonTools')).CommonTools.location()
  vi.unstubAllGlobals()
  // The browser excuses the pause that follows. The phone call below excuses none, and the session
  // ends on going to the background, before any return.
  await NativeBridge.ask('openBrowserWithUrl', 'https://a.example', '')
  phone.toBackground()
  phone.toForeground()
  expect(user().name).toBe('陈晨')
  await NativeBridge.ask('callLocalPhone', '400')
  phone.toBackground()
  expect(user()).toEqual({})
})

// Both replies report success with code 0 but lack the merchant's number. They must be treated
// like a lost connection, not stored as a user.
test.each([
  [1000101, '/api/merchant/id/detail', { code: 0, result: { name: '陈晨' } }],
  [800301, '/api/merchant/merchantSearchRe', { code: 0 }],
])('a lookup of %s that names no merchant signs nobody in', async (id, path, reply) => {
  backend.answer(path, reply)
  await startHandedOver(id)
  expect([await told(), user()]).toEqual(['温馨提示: 网络异常，请检查网络连接', {}])
})

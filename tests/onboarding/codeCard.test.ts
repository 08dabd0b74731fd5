/*
 * Drives the app through binding a code card: a tap on the home entry scans a QR code, the
 * registration, the card and the stores are checked, and a form then writes the chosen store and
 * employee to the card. The tests play both outer sides, backend for the server and phone for the
 * scanner plugin. An answer has to be in place before the step that asks for it. Reading a message
 * with told() also lets the app go on, so a repeated scan starts there and not at the tap before.
 */
import { describe, expect, test } from 'vitest'
import {
  arrivesAt,
  backend,
  choices,
  lastTo,
  loseAnswerOf,
  lost,
  phone,
  pick,
  screenName,
  seen,
  settled,
  signOut,
  tap,
  told,
} from '../world'
import { NO_CONNECTION, openAs, OWN, ownFields, PARTNER, tapHomeEntry } from './helpers'

const REGISTRATION = '/api/payRegister/detail'
const QUERY = '/api/misc/codecard/query'
const EDIT = '/api/misc/codecard/edit'
const STORES = '/api/bizApp/getThirdStore'
const LINK = 'https://pay.example.com/misc/codecard/jump'
const BLANK = `${LINK}?code=MP-1001`
const WRONG_CARD = '该二维码不正确或已经被绑定'
const NOT_REGISTERED = '请先完成二维码收款进件'
const NO_STORES = '商户目前暂无门店，请先创建门店后在进行此操作'
const FAILED = '温馨提示: 绑定出错，请联系业务员'
/**
 * Numbers in one entry and strings in the other: the check has to accept both forms. The first
 * entry alone isn't enough, as the first row of the scan table shows.
 */
const SET_UP = [
  { bankGateWay: 1, status: 5 },
  { bankGateWay: '6', status: '6' },
]

const scans = () => phone.callsOf('BarcodeScanner.scan').length

async function scanCard(text: string, login = OWN): Promise<void> {
  await openAs(login, 'tab.dash')
  // Set before the tap, since the tap itself starts the scanner and tapHomeEntry returns only once
  // the app has settled.
  phone.answer('BarcodeScanner.scan', { text })
  await tapHomeEntry('bindQR')
}

async function chooseStore(): Promise<void> {
  await scanCard(BLANK)
  await arrivesAt('bindQR')
  await pick('门店', '晨光便利店（灵桥店）')
}

describe('the scan', () => {
  test.each([
    [REGISTRATION, { code: 0, bankStatus: [{ bankGateWay: 5, status: 6 }, SET_UP[0]] }, NOT_REGISTERED],
    [REGISTRATION, { code: 0, bankStatus: SET_UP, merchant: {} }, NOT_REGISTERED],
    [REGISTRATION, { code: 10001, errmsg: '没有记录' }, '没有记录 或 商户尚未进行二维码进件'],
    [REGISTRATION, lost, NO_CONNECTION],
    [QUERY, { code: 1 }, WRONG_CARD],
    [QUERY, lost, NO_CONNECTION],
    [STORES, { code: 0, result: [] }, NO_STORES],
    [STORES, { code: 1 }, NO_STORES],
    [STORES, lost, NO_CONNECTION],
  ])('stops when %s answers %j', async (path, reply, message) => {
    backend.answer(path, reply)
    await scanCard(BLANK)
    // A wrong card starts another scan as soon as its message has been read. The cancelled answer
    // must be there by then, or the same card would be scanned again and the screen check would
    // meet one more message.
    phone.answer('BarcodeScanner.scan', { cancelled: true })
    expect([await told(), await screenName()]).toEqual([`温馨提示: ${message}`, 'tab.dash'])
  })

  test('is repeated after a wrong card, and decodes the first code that it finds', async () => {
    await scanCard(`${LINK}?code=MP-1000`)
    // Three scans run in a chain here. MP-1000 is refused, the link without a code is refused in
    // the same words, and each told() lets the next scan begin. The link to another host ends the
    // chain with a message of its own.
    phone.answer('BarcodeScanner.scan', { text: `${LINK}?id=1` })
    expect(await told()).toContain(WRONG_CARD)
    phone.answer('BarcodeScanner.scan', { text: 'https://example.com/?code=MP-1001' })
    expect(await told()).toContain(WRONG_CARD)
    expect(await told()).toBe('温馨提示: 该二维码不能用于绑定码牌')

    // The first "code=" is the tail of "qrcode=", so the later code=2 is ignored. Decoding turns
    // %u004D into M and %2D into a hyphen, and leaves the plus sign and the malformed %zz as they
    // are, which gives MP-1+%zz.
    phone.answer('BarcodeScanner.scan', { text: `${LINK}?qrcode=%u004DP%2D1+%zz&code=2` })
    await tapHomeEntry('bindQR')
    expect(lastTo(QUERY)!.code).toBe('MP-1+%zz')
    await tap('取消')
    // Three scans of the chain and one of the second tap; 取消 doesn't start a fifth.
    expect(scans()).toBe(4)
  })

  test('needs the payments right', async () => {
    await scanCard(BLANK, '13800000004')
    expect(await told()).toBe('温馨提示: 该账号没有支付权限')
  })

  test('ends with the session', async () => {
    await openAs(OWN, 'tab.dash')
    let finishScan = (_result: object) => {}
    // The promise stays open until finishScan is called, so the sign-out falls between the start
    // of the scan and its result. The late result must not lead to a query.
    phone.answer('BarcodeScanner.scan', () => new Promise((resolve) => (finishScan = resolve)))
    await tapHomeEntry('bindQR')
    await signOut()
    finishScan({ text: BLANK })
    await settled()
    expect([scans(), backend.sentTo(QUERY)]).toEqual([1, []])
  })

  test('does not start in a build without the payment host', async () => {
    await openAs(OWN, 'tab.dash')
    // Changed after the app has started, so the host has to be looked up at the tap. No scan may
    // begin without it.
    Object.assign((await import('@/platform/configuration')).SERVER_ENV, { CODE_CARD_HOST: undefined })
    await tapHomeEntry('bindQR')
    expect([await told(), scans()]).toEqual(['温馨提示: 当前版本不支持绑定码牌', 0])
  })
})

describe('the binding', () => {
  test.each([
    [OWN, '1000101', '301', '晨光便利店（灵桥店）', '9002', '李小雨'],
    [PARTNER, '800301', '40301', '海风茶馆（老外滩店）', '70302', '吴帆'],
  ])('of %s stores six texts in order, once', async (login, merchant, storeId, store, operatorId, operatorName) => {
    backend.answer(REGISTRATION, { code: 0, bankStatus: SET_UP, merchant: { outMerchantId: 898 } })
    await scanCard(BLANK, login)
    await arrivesAt('bindQR')
    expect(ownFields(REGISTRATION)).toEqual({ unionMerchantId: merchant, gateWay: '1' })
    expect(await told('绑定')).toBe('温馨提示: 请先选择门店，再进行绑定')
    await pick('门店', store)
    await pick('员工', operatorName)
    // With the first request held, the second tap comes while it is still under way; the single
    // entry in sentTo shows that it was dropped.
    const release = backend.hold(EDIT)
    await tap('绑定')
    await tap('绑定')
    release()
    await arrivesAt('bindQRSuccess')
    // Compared as JSON text, so the order of the members and their being strings both count: the
    // number 898 of the registration must come out as '898'.
    const params = {
      mid: '898',
      unionStoreId: storeId,
      unionMerchantId: merchant,
      mchntFullName: store,
      operatorId,
      operatorName,
    }
    expect(ownFields(EDIT)).toEqual({
      card_code: 'MP-1001',
      url: `${location.origin}/pay/dynamic_oneyard.php`,
      params: JSON.stringify(params),
    })
    expect(backend.sentTo(EDIT)).toHaveLength(1)
    phone.pressBack()
    await arrivesAt('tab.dash')
  })

  test("offers the store's enabled employees when they arrive, and another store clears the choice", async () => {
    backend.shop.accounts.find(({ record }) => record.id === 9004)!.record.isenable = 0
    // The employees are held back until the store has been chosen, so the picker has to fill
    // itself afterwards. 9004 is disabled and must be missing from it.
    const release = backend.hold('/api/merchant/get/Employee')
    await chooseStore()
    release()
    await settled()
    expect(await choices('员工')).toEqual(['请选择员工(非必选)', '李小雨', '赵敏'])
    await pick('员工', '赵敏')
    await pick('门店', '晨光便利店（鼓楼店）')
    await tap('绑定')
    expect(JSON.parse(lastTo(EDIT)!.params)).toMatchObject({ unionStoreId: '302', operatorId: '', operatorName: '' })
  })

  test('whose response was lost is a success if the card holds it', async () => {
    await chooseStore()
    // A failed save isn't taken at its word: the card decides. Here nothing reached it, so the
    // binding is told as failed. With loseAnswerOf the card does hold the binding and only the
    // response is missing, so the same tap succeeds.
    backend.fail(EDIT)
    expect(await told('绑定')).toBe(FAILED)
    loseAnswerOf(EDIT)
    await tap('绑定')
    await arrivesAt('bindQRSuccess')
  })

  test('is unknown while the card cannot be queried, and the next tap finds it out', async () => {
    await chooseStore()
    const release = backend.hold(QUERY)
    loseAnswerOf(EDIT)
    await tap('绑定')
    // The query is still held at this point, so it fails when released. Neither the save nor the
    // card can then tell what happened.
    backend.fail(QUERY)
    release()
    expect(await told()).toContain('暂时无法确认绑定结果')

    backend.restore()
    // The card already holds the binding without an employee. With 赵敏 chosen the form differs from
    // it, which counts as a failure; going back to no employee makes both agree, and the tap ends
    // in success.
    await pick('员工', '赵敏')
    expect(await told('绑定')).toBe(FAILED)
    await pick('员工', '请选择员工(非必选)')
    await tap('绑定')
    expect(seen()).toContain('绑定成功!')
  })
})

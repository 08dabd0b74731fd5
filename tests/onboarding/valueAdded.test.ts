/*
 * Buys services with Alipay and pays for orders that already exist, checking requests, messages
 * and the number of orders and payments. A purchase from the offers first creates an order, then
 * asks for the payment data and then starts Alipay; a record skips the first step. Results fall
 * into paid, failed and unknown, and the tests check that none of them leads to a second payment
 * by accident. The last group calls the payment modules directly. Held replies and faked clocks
 * must be set up before the step they are meant to influence.
 */
import { describe, expect, test, vi } from 'vitest'
import {
  arrivesAt,
  backend,
  lastTo,
  logged,
  loseAnswerOf,
  lost,
  openScreen,
  phone,
  screenName,
  seen,
  settled,
  signedInAs,
  signOut,
  tap,
  told,
} from '../world'
import {
  card,
  chooseAlipay,
  counts,
  EMPLOYEE,
  holdAlipay,
  NO_CONNECTION,
  openAs,
  ORDER,
  OWN,
  ownFields,
  PARTNER,
  PAY_INFO,
  tapCard,
} from './helpers'

const OFFERS = '/api/merchant/get/VAS'
const RECORDS = '/api/merchant/get/VASLog'
const PAID = '支付结果: 支付成功'
const UNPAID = '700006'
/**
 * Handed straight to payDemo() and pay(); tests that go through the screen get their offers from
 * the back end's list.
 */
const OFFER = {
  product_info: { productID: 501, productName: '短信通知', categoryID: 5 },
  specID: 5011,
  spec: '1000 条',
  price: '60.00',
  exchange: 1,
  commission: '0.50',
  unit: '份',
}

const failures = () => logged().filter(({ title }) => title === '支付业务商品购买失败')

async function openOffers(login = OWN): Promise<void> {
  await openAs(login, 'purchaseValueAddedService')
  await tap('服务充值')
}

/**
 * Opens the payment sheet from the card and chooses Alipay, then returns the text of the dialog
 * that follows.
 */
async function buy(): Promise<string> {
  await tapCard('1000 条')
  return told('支付宝支付')
}

describe('buying a service', () => {
  test.each([
    [
      OWN,
      {
        merchantId: '1000101',
        channelId: '7',
        salemanname: '晨光便利店',
        userId: '9001',
        userEmail: 'owner@example.com',
      },
    ],
    [PARTNER, { merchantId: '800301', channelId: '2', salemanname: '海风茶馆', userId: '70301', userEmail: PARTNER }],
  ])('%s orders, pays and finds the record', async (login, purchaser) => {
    await openAs(login, 'tab.management')
    for (const row of ['商户账房', '增值服务充值', '充值服务', '服务充值']) await tap(row)
    expect(ownFields(OFFERS)).toEqual({ page: '1', pageSize: '5', channelId: purchaser.channelId })
    expect(ownFields('/api/merchant/get/VASBalance')).toEqual({
      page: '1',
      pageSize: '5',
      merchantid: purchaser.merchantId,
    })

    // Only Date is faked, so timers keep running for the screens and waits. The half second
    // matters: 1800000000.5 seconds appear as 1800000001 in bizOrderNumber, rounded up and not cut
    // off.
    vi.useFakeTimers({ toFake: ['Date'], now: 1_800_000_000_500 })
    expect(await buy()).toBe(PAID)
    expect(ownFields(ORDER)).toEqual({
      ...purchaser,
      operationType: 'New',
      payMethod: 'offline',
      dataFrom: '1',
      storeId: '',
      number: '1',
      comments: '',
      productID: '501',
      specID: '5011',
      categoryID: '5',
      productName: '短信通知',
      spec: '1000 条',
      exchange: '1',
      commission: '0.00',
    })
    // The merchant and store ids are the same for both logins, so they do not come from the
    // purchaser. bizOrderNumber joins the new order's number 700007 to the time in seconds.
    expect(ownFields(PAY_INFO)).toEqual({
      merchantid: '000002',
      walletType: '1',
      srcAmt: '60.00',
      unionStoreId: '1000062',
      source: '4',
      goods_desc: '短信通知',
      unionMerchantId: '1000078',
      memo: '1000 条',
      bizOrderNumber: 'PL700007-1800000001',
      notifyUrl: `${location.origin}/callback/trans`,
    })

    await openScreen('logValueAddedService')
    // The records are asked for from 1970 up to the last second of the current day, so an order
    // made just now falls inside the range.
    expect(ownFields(RECORDS)).toEqual({
      page: '1',
      pageSize: '15',
      merchantid: purchaser.merchantId,
      createTime_start: '1970-01-01 00:00:00',
      createTime_end: '2027-01-15 23:59:59',
    })
    expect(seen(card('700007'))).toContain('支付状态： 已支付')
  })

  test('a failed page of the offers is asked again', async () => {
    await openOffers()
    backend.fail(OFFERS)
    await tap('加载更多')
    backend.restore()
    await tap('加载失败，点击重试')
    // The retry asks for page 2 again instead of moving on to page 3, and its rows are added below
    // those of page 1.
    expect(backend.sentTo(OFFERS).map(({ fields }) => fields.page)).toEqual(['1', '2', '2'])
    expect(seen()).toMatch(/1000 条.*云打印/)
    expect(seen()).not.toContain('加载更多')
  })

  test('a cancelled sheet orders nothing and is logged; after a failed payment the next tap is a new order', async () => {
    await openOffers()
    await tapCard('1000 条')
    expect(await told('取消')).toBe('支付失败: 已取消支付')
    // The order is sent after a way to pay has been chosen, so closing the sheet leaves no unpaid
    // order behind.
    expect(counts().orders).toBe(0)
    expect(failures()).toMatchObject([
      { description: '支付失败', service: '1', level: '5', refer: '{"sceneEntry":"app"}' },
    ])

    phone.alipayApp.does = 'cancels'
    expect(await buy()).toBe('支付失败: 用户取消支付')
    phone.answer('alipay.payment', { resultStatus: '4000' })
    expect(await buy()).toBe('支付失败: 支付未完成')
    // Each attempt that reached Alipay has its own order: one for the cancelled payment and one
    // for status 4000.
    expect(counts()).toEqual({ orders: 2, payments: 2 })
  })

  // A refused order is a plain failure. A lost reply, or a success without an order in it, may
  // still have created one, so the message points to the records instead of inviting a new
  // purchase. Once the order exists, missing payment data is a failure again, because no money can
  // have moved.
  test.each([
    [ORDER, { code: 1, des: '商品已下架' }, /^支付失败: 商品已下架$/],
    [ORDER, { code: 1 }, /^支付失败: 操作失败/],
    [ORDER, lost, /^温馨提示: .*订单可能已生成.*充值记录/],
    [ORDER, { code: 0 }, /^温馨提示: .*订单可能已生成.*充值记录/],
    [PAY_INFO, lost, new RegExp(`^支付失败: ${NO_CONNECTION}$`)],
    [PAY_INFO, { code: 0, json: { payString: {} } }, /^支付失败: ./],
  ])('%s answering %j never starts Alipay', async (path, reply, message) => {
    await openOffers()
    backend.answer(path, reply)
    expect(await buy()).toMatch(message)
    expect(counts()).toEqual({ orders: 1, payments: 0 })
  })

  test('an order whose response was lost is paid from the records', async () => {
    await openOffers()
    // The back end creates order 700007 although the app never learns its number, so the purchase
    // has to be finished from the records.
    loseAnswerOf(ORDER)
    await buy()
    await openScreen('logValueAddedService')
    await tapCard('700007')
    expect(await told('支付宝支付')).toBe(PAID)
    expect(backend.shop.alipay.paymentsOf(700007)).toHaveLength(1)
  })

  test('one purchase runs at a time, also on another screen', async () => {
    await openOffers()
    const answer = holdAlipay()
    const button = card('1000 条').querySelector('button')!
    // The two clicks come without a wait between them, before the screen can be drawn again, so
    // the guard cannot rely on a disabled or covered button.
    button.click()
    button.click()
    await settled()
    expect(document.querySelectorAll('.van-action-sheet')).toHaveLength(1)
    await chooseAlipay()
    await openScreen('logValueAddedService')
    await tapCard(UNPAID)
    const { popups } = await import('@/ui/popups')
    // The first payment is still open in Alipay, so tapping another order on another screen must
    // not even bring up a sheet.
    expect(popups.filter(({ open }) => open)).toEqual([])

    await answer('9000')
    expect(await told()).toBe(PAID)
    expect(counts()).toEqual({ orders: 1, payments: 1 })
    // The result belongs to the order that was paid: 700007 changes on a list opened while it was
    // unpaid, and the other record keeps its state.
    expect([seen(card('700007')), seen(card(UNPAID))]).toEqual([
      expect.stringContaining('已支付'),
      expect.stringContaining('未支付'),
    ])
  })

  test.each([
    [ORDER, 0],
    [PAY_INFO, 1],
  ])('after a sign-out during %s no further step starts', async (path, payRequests) => {
    await openOffers()
    // The reply is let go after another merchant has signed in. With the order held, no payment
    // data is requested; with the payment data held, that one request is already out, but Alipay
    // is not started. The new session sees no message either.
    const release = backend.hold(path)
    await buy()
    await signOut()
    signedInAs(PARTNER)
    release()
    expect(await told()).toBe('')
    expect([backend.sentTo(PAY_INFO).length, counts().payments]).toEqual([payRequests, 0])
  })

  test('nothing is sent for an employee', async () => {
    await openAs(EMPLOYEE, 'tab.management')
    expect(seen()).not.toMatch(/业务申请|POS管理|商户账房/)
    const { go } = await import('@/ui/navigation')
    // Counted after the first screen has opened, so that its own requests do not enter the
    // comparison.
    const before = backend.sent.length
    for (const name of [
      'purchaseValueAddedService',
      'logValueAddedService',
      'productList',
      'posApplyQuery',
      'orderBusiness',
    ] as const) {
      await go(name)
      expect(await screenName()).toBe('tab.management')
    }
    const { pay } = await import('@/onboarding/purchase/pay')
    // Calls pay() without a screen, which shows that the refusal does not depend on navigation
    // alone. It rejects with a text before sending anything.
    await expect(pay({ price: 1, settlementID: UNPAID }, 'POS', 'aliPay')).rejects.toBeTypeOf('string')
    expect(backend.sent.slice(before)).toEqual([])
  })
})

describe('paying a record', () => {
  // The two totals differ on purpose: the card shows 120.00, while 99.00 is the amount charged.
  const record = { order_info: [{ productName: '云打印', spec: '一年' }], total: '120.00', actualTotal: '99.00' }
  /** A back end that never hears of the payment. */
  async function openStaleRecords(changes = {}): Promise<void> {
    // The time 'x' is no date and appears as --. The changes are spread last, so a test can
    // replace each of these values.
    const rows = [
      { ...record, settlementID: UNPAID, payStatus: '0', payStatusName: '未支付', paytime: 'x', ...changes },
    ]
    backend.answer(RECORDS, { code: 0, total: 1, rows })
    await openAs(OWN, 'logValueAddedService')
  }
  const isOffered = () => !!card('云打印').querySelector('button')
  // Leaves the records and enters them again, which makes the screen request a new list.
  async function enterAgain(): Promise<void> {
    await openScreen('valueAddedService')
    await tap('充值记录')
    await arrivesAt('logValueAddedService')
  }

  test('pays the actual total without a new order, and is never offered again', async () => {
    await openStaleRecords()
    expect(seen(card('云打印'))).toMatch(/支付金额： 120.00元.*支付时间： --/)
    await tapCard('云打印')
    expect(await told('支付宝支付')).toBe(PAID)
    expect(lastTo(PAY_INFO)).toMatchObject({ srcAmt: '99.00', goods_desc: '云打印', memo: '一年' })
    expect(counts()).toEqual({ orders: 0, payments: 1 })
    expect(seen(card('云打印'))).toMatch(/已支付 支付时间： \d{4}-\d\d-\d\d \d\d:\d\d:\d\d/)

    // The back end still lists the order as unpaid, so the button is hidden by what the app itself
    // remembers, and that has to outlast the sign-out.
    await signOut()
    signedInAs(OWN)
    await enterAgain()
    expect(isOffered()).toBe(false)
  })

  // Without a number or an actual total the payment stops before its first request; it does not
  // fall back to the total of 120.00.
  test.each([{ settlementID: null }, { actualTotal: null }])('with %j nothing is sent', async (changes) => {
    await openStaleRecords(changes)
    await tapCard('云打印')
    expect(await told('支付宝支付')).toBe('支付失败: 订单信息不完整，无法支付')
    expect(backend.sentTo(PAY_INFO)).toEqual([])
  })

  test('an unknown result is no failure, and the order is offered again only by a new list', async () => {
    await openStaleRecords()
    phone.alipayApp.does = 'doesNotKnow'
    await tapCard('云打印')
    expect(await told('支付宝支付')).toMatch(/^支付结果: 暂时无法确认支付结果.*充值记录/)
    // Offering the order at once could make the merchant pay twice. A list requested after the
    // unknown result is newer evidence, and since it says unpaid, the button returns.
    expect(isOffered()).toBe(false)
    await enterAgain()
    expect(isOffered()).toBe(true)
  })

  test('silence ends the lock after 10 s, and a late answer still counts for its order', async () => {
    await openStaleRecords()
    const answer = holdAlipay()
    await tapCard('云打印')
    await chooseAlipay()
    // This list was requested before the result became unknown.
    await enterAgain()
    // The timers are faked just before the app comes to the foreground, because the wait of 10 s
    // starts there and a timer set earlier would not follow the faked clock.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    phone.toForeground()
    await vi.advanceTimersByTimeAsync(10_000)
    vi.useRealTimers()
    expect(await told()).toContain('暂时无法确认支付结果')
    // This list is older than the unknown result, so its 未支付 proves nothing and the button stays
    // away.
    expect(isOffered()).toBe(false)

    await enterAgain()
    // The second attempt is stopped between its sheet and Alipay, and the first payment's success
    // arrives in that gap. After the release it must not start Alipay, hence one payment in all,
    // and the message names the order because it answers an earlier attempt.
    const release = backend.hold(PAY_INFO)
    await tapCard('云打印')
    await chooseAlipay()
    await answer('9000')
    release()
    expect(await told()).toBe(`支付结果: 订单 ${UNPAID} 支付成功`)
    expect([counts().payments, isOffered()]).toEqual([1, false])
  })
})

describe('the ways that no screen offers', () => {
  test('payDemo orders by three other requests', async () => {
    await openAs(OWN, 'accountCenter')
    const { payDemo } = await import('@/onboarding/purchase/pay')
    expect(await payDemo(OFFER, 'VAS')).toMatchObject({ resultStatus: '9000' })
    expect(ownFields('/api/merchant/add/VAS')).toEqual({ merchantid: '1000101', categoryID: '5' })
    const line = { productID: '501', productName: '短信通知', specID: '5011', baseSpecID: '5011', spec: '1000 条' }
    // The line takes baseSpecID from the same 5011 as specID, and salecode repeats the product id.
    // The commission is the 0.50 of the offer, where the order from the screen sends 0.00.
    expect(ownFields('/api/merchant/get/order')).toEqual({
      channelId: '7',
      merchantId: '1000101',
      merchantName: '晨光便利店',
      storeId: '',
      warehouseID: '12',
      total: '60.00',
      trade_type: '0',
      comments: '',
      salecode: '501',
      customerName: '晨光便利店',
      contacts: '晨光便利店',
      mobile: OWN,
      address: '海曙区灵桥路 8 号',
      particialDelivery: '0',
      freightFee: '0',
      memo: '',
      shoppingList: [{ ...line, number: '1', exchange: '1', price: '60.00', unit: '份' }],
      salesmanName: '',
      categoryID: '5',
      commission: '0.50',
      userId: '9001',
      operator_account: 'owner@example.com',
    })
    // This way does not use the ordinary order request, so that count stays 0 although order
    // 700007 exists and is paid.
    expect([counts().orders, backend.shop.alipay.isPaid(700007)]).toEqual([0, true])
  })

  test("WeChat is refused before anything is ordered, and its service takes the caller's values", async () => {
    await openAs(OWN, 'accountCenter')
    const { pay } = await import('@/onboarding/purchase/pay')
    // The refusal has to come before the order request; otherwise each attempt would leave an
    // unpaid order.
    await expect(pay(OFFER, 'VAS', 'wechatPay')).rejects.toBe('暂不支持微信支付')
    expect(counts().orders).toBe(0)

    const { WeChatSrv } = await import('@/onboarding/purchase/WeChatSrv')
    const request = { partnerid: '1', prepayid: '2', noncestr: '3', timestamp: '4', sign: '5' }
    expect(await WeChatSrv.pay(request)).toBe('Success')
    // An empty value is rejected as a format error, while a complete request reaches the phone
    // unchanged.
    await expect(WeChatSrv.pay({ ...request, sign: '' })).rejects.toBe('参数格式错误')
    expect(phone.callsOf('Wechat.sendPaymentRequest')[0]).toEqual(request)
  })
})

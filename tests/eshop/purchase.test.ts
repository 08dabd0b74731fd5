/*
 * Follows a purchase from the product page over the confirmation page to Alipay, and the payment
 * of open orders from the order list. The usual path is confirming(), then submit(), which also
 * waits out the pause before the payment. Tests hold, lose or bend the replies of the back end and
 * of Alipay to put events in an awkward order. What they guard most is that an unknown outcome
 * doesn't lead to a second order or a second payment.
 */
import { describe, expect, test } from 'vitest'
import { backend, lastTo, pass, phone, seen, tap, tapRow, told } from '../world'
import {
  CART,
  DETAIL,
  goBack,
  MERCHANT,
  openMall,
  openPages,
  ORDER,
  ORDERS,
  PAY,
  payments,
  publishLogin,
  pushPage,
  SEARCH,
  toasted,
} from './mall'

const NETWORK = '网络异常，请稍后重试'
const orders = () => backend.sentTo(ORDER).length
/**
 * Takes the last request to the path and throws if there was none. The token differs from run to
 * run and is cut off only at the end of the body, so it has to be the last field.
 */
const withoutToken = (path: string) =>
  backend
    .sentTo(path)
    .pop()!
    .body.replace(/&token=[\da-f]{32}$/, '')

/** Goes from a product to its confirmation page. */
async function confirming(login = MERCHANT, pluses = 0): Promise<void> {
  await openMall('skuDetail?id=103', login)
  await tap('立即购买')
  // The sheet starts at 1, so two pluses order 3.
  for (let count = 0; count < pluses; count++) await tap('增加')
  await tap('下一步')
  await pass(400)
}

async function submit(): Promise<void> {
  await tap('提交订单')
  // The payment starts 1500 ms after the order was accepted; a shorter wait would end before
  // Alipay is asked.
  await pass(1500)
}

describe('the product page', () => {
  // A limit above 0 wins, even over a smaller rest: 5 and 2 give 5. With a limit of 0 the rest
  // decides, and if both are 0 one piece can still be chosen. Eleven taps from 1 reach 12, so 12
  // means that nothing held the quantity back.
  test.each([
    [{ limit: 3, rest: 10 }, '3'],
    [{ limit: '5', rest: '2' }, '5'],
    [{ limit: 0, rest: '2' }, '2'],
    [{ limit: '0', rest: '0' }, '1'],
    [{ limit: '10', rest: '' }, '10'],
    [{ limit: 0 }, '12'],
  ])('%o bounds the quantity at %s', async (bounds, most) => {
    backend.answer(DETAIL, { code: '0', result: { id: '103', ...bounds } })
    await confirming(MERCHANT, 11)
    expect(lastTo(CART)?.number).toBe(most)
  })

  test('each opening of the sheet starts at 1, and the back key only closes it', async () => {
    await openMall('skuDetail?id=103')
    await tap('立即购买')
    await tap('增加')
    await goBack()
    expect(seen()).not.toContain('购买数量')
    expect(backend.sentTo(CART)).toEqual([])
    await tap('立即购买')
    // The last 1 is the quantity. It was 2 when the sheet was closed, so the sheet has not kept
    // it.
    expect(seen()).toContain('剩余 800 个 1')
    await tap('下一步')
    expect(withoutToken(CART)).toBe('merchantId=1000101&specID=103&productID=P103&number=1')
  })

  test('nothing can be bought until the product is there; a reply without it can be retried', async () => {
    backend.answer(DETAIL, { code: 0 })
    await openMall('skuDetail?id=103', null)
    await tap('立即购买')
    expect([await toasted(), seen().includes('购买数量')]).toEqual([NETWORK, false])
    backend.restore()
    await tap('加载失败，点击重试')
    expect(seen()).toContain('19.99元/个 运费：0.00元 剩余：800个 铺易宝耗材店 卖家认证 担保交易 七天包退')
  })

  test('the second half of a double tap on "立即购买" orders nothing', async () => {
    await openMall('skuDetail?id=103')
    // Both clicks have the same position and no time passes between them, as when the sheet slides
    // under a finger that taps twice. The second one hits "下一步" and must be ignored.
    for (const name of ['立即购买', '下一步']) {
      const button = [...document.querySelectorAll('button')].find((it) => seen(it) === name)!
      button.dispatchEvent(
        new MouseEvent('click', { detail: 1, clientX: 9, clientY: 9, bubbles: true, cancelable: true }),
      )
      await pass(0)
    }
    expect([seen().includes('购买数量'), backend.sentTo(CART)]).toEqual([true, []])
  })

  test('a refused quantity is told and opens nothing', async () => {
    await openMall('skuDetail?id=116')
    await tap('立即购买')
    await tap('下一步')
    expect([await toasted(), await openPages()]).toEqual(['库存不足', ['skuDetail?id=116']])
  })

  test('"加入购物车" says so only after the back end has taken it', async () => {
    // The app has to be running before the switch is set: openMall resets the modules, so a switch
    // set earlier would belong to a discarded instance. The product page is pushed afterwards and
    // finds it on.
    await openMall('userCenter')
    ;(await import('@/eshop/api/env')).EnvConf.SHOW_CART = true
    await pushPage('skuDetail?id=103')
    const release = backend.hold(CART)
    await tap('加入购物车')
    await tap('确定')
    // The request is still held here, so a message now would claim a success that nobody has
    // confirmed.
    expect(await toasted()).toBe('')
    release()
    await pass(0)
    expect([await toasted(), (await openPages()).length]).toEqual(['已成功添加到购物车', 2])
  })
})

describe('the confirmation page', () => {
  // The second account orders with the merchant, contact and operator of the first. The third has
  // no address to show and sends its operator as an empty field.
  test.each([
    [
      MERCHANT,
      '晨光便利店 海曙区灵桥路 8 号 13800000001',
      'merchantId=1000101&specID=103&number=3&channelId=7&operatorId=501',
    ],
    [
      '13800000002',
      '晨光便利店 海曙区灵桥路 8 号 13800000001',
      'merchantId=1000101&specID=103&number=3&channelId=7&operatorId=501',
    ],
    ['13800000003', '海风茶馆 铺易宝耗材店', 'merchantId=800301&specID=103&number=3&channelId=2&operatorId='],
  ])('%s orders and pays', async (login, contact, fields) => {
    await confirming(login, 2)
    expect(seen()).toContain(contact)
    expect(seen()).toContain('x 3 合计： ¥59.97')
    await tap('提交订单')
    // One millisecond short of the pause: the order is accepted and its message shown, but no
    // payment has been requested. The next millisecond sends it.
    await pass(1499)
    expect([withoutToken(ORDER), await toasted(), backend.sentTo(PAY)]).toEqual([fields, '下单成功', []])
    await pass(1)
    expect(decodeURIComponent(withoutToken(PAY))).toMatch(
      /^merchantid=000002&walletType=1&srcAmt=59.97&source=4&goods_desc=亚克力收款码立牌&unionMerchantId=\d+&unionStoreId=&memo=铺易宝耗材店&bizOrderNumber=PL9\d{5}-\d{10}&notifyUrl=http.*\/callback\/trans$/,
    )
    expect(await told()).toBe('温馨提示: 支付成功')
    expect(await openPages()).toEqual(['skuDetail?id=103'])
  })

  test('one order for any number of taps, also after leaving and coming back; the left page pays nothing', async () => {
    await confirming()
    const release = backend.hold(ORDER)
    await tap('提交订单')
    await tap('处理中')
    await goBack()
    await pushPage('submitOrder?id=103')
    // The page is a new one, yet its button still reads "处理中", so the running order is remembered
    // outside the page.
    await tap('处理中')
    release()
    await pass(0)
    expect(await toasted()).toContain('我的订单')
    // Longer than the pause before a payment, to show that the order of the left page doesn't
    // start one later.
    await pass(2000)
    expect([orders(), payments(), (await openPages()).length]).toEqual([1, 0, 2])
  })

  // None of these replies tells whether an order was made, so the user is sent to the order list
  // and nothing is paid. They are bent after confirming(), so that only the order itself is
  // affected.
  test.each([
    ['lost', () => backend.fail(ORDER)],
    ['without pass', () => backend.answer(ORDER, { code: 0, des: '下单成功' })],
    ['without an order id', () => backend.answer(ORDER, { code: 0, pass: { price: '1.00' } })],
    ['without an amount', () => backend.answer(ORDER, { code: 0, pass: { price: 'null', settlementID: 1 } })],
    ['without a code', () => backend.answer(ORDER, { des: '维护中' })],
    ['an HTTP error', () => backend.answer(ORDER, Response.json({ code: 0 }, { status: 500 }))],
    ['never there', () => backend.hold(ORDER)],
  ])('an order whose response is %s may exist', async (_name, bend) => {
    await confirming()
    bend()
    await tap('提交订单')
    // The held reply needs this long wait, since only a time limit can end it.
    await pass(30_000)
    expect(await told()).toMatch(/订单可能已经生成.*我的订单/)
    expect([orders(), backend.sentTo(PAY)]).toEqual([1, []])
  })

  // Here the back end has clearly refused. "00" is not taken for success although it is zero as a
  // number, and without a text the network message stands in.
  test.each([
    [{ code: 1, des: '库存不足' }, '库存不足'],
    [{ code: '00' }, NETWORK],
  ])('the refusal %o is told', async (reply, text) => {
    await confirming()
    backend.answer(ORDER, reply)
    expect(await told('提交订单')).toBe(`温馨提示: ${text}`)
  })

  test('the merchant is read for each request', async () => {
    await confirming()
    // The login disappears while the page is open. A merchant remembered from the opening would
    // still send the order.
    publishLogin(null)
    expect([await told('提交订单'), orders()]).toEqual([`温馨提示: ${NETWORK}`, 0])
  })

  test('failed payments count across orders, failed pay strings do not, and the third closes the page', async () => {
    await confirming()
    phone.alipayApp.does = 'cancels'
    // A success without a pay string: the first order is made, but Alipay isn't called and no
    // failure is counted.
    backend.answer(PAY, { code: 0, json: {} })
    await submit()
    expect([await toasted(), payments()]).toEqual([NETWORK, 0])
    backend.restore()
    await submit()
    await tap('取消')
    await submit()
    expect(await told()).toBe('温馨提示: 支付失败，是否重新支付')
    expect(await told()).toContain('支付失败次数过多')
    const numbers = backend.shop.alipay.requests.map(({ fields }) => fields.bizOrderNumber as string)
    // The simulated back end made three pay strings, one for the second order and two for the
    // third. Each attempt has its own number, but the part before the hyphen is that of the order,
    // hence three numbers and two beginnings.
    expect([new Set(numbers).size, new Set(numbers.map((it) => it.split('-')[0])).size]).toEqual([3, 2])
    expect([orders(), payments(), await openPages()]).toEqual([3, 3, ['skuDetail?id=103']])
  })

  test.each(['doesNotKnow', 'neverAnswers'] as const)('when Alipay %s, no retry is offered', async (does) => {
    await confirming()
    phone.alipayApp.does = does
    await submit()
    // Gives an Alipay that stays silent enough time to be treated as unknown.
    await pass(10_000)
    expect(await told()).toMatch(/无法确认支付结果.*我的订单/)
    expect([payments(), await openPages()]).toEqual([1, ['skuDetail?id=103']])
  })

  test('a result that comes after the page was left is told and closes nothing', async () => {
    await confirming()
    let answer = (_reply: object) => {}
    phone.answer('alipay.payment', () => new Promise((resolve) => (answer = resolve)))
    await submit()
    await goBack()
    await pushPage('orders')
    // The result arrives two pages later. It is still told, but the order list that is now on top
    // must not be closed in place of the confirmation page.
    answer({ resultStatus: '9000' })
    expect(await told()).toBe('温馨提示: 支付成功')
    expect(await openPages()).toEqual(['skuDetail?id=103', 'orders'])
    expect(seen()).toContain('实付款：¥19.99 已付款')
  })

  // There is no page beneath to return to, so the page stays open, and it must then refuse the
  // second submit itself.
  test.each(['pays', 'doesNotKnow'] as const)(
    'as the first page it stays when Alipay %s, and orders no more',
    async (does) => {
      phone.alipayApp.does = does
      await openMall('submitOrder?id=103')
      await submit()
      await told()
      await submit()
      expect([orders(), await openPages()]).toEqual([1, ['submitOrder?id=103']])
    },
  )

  test.each([
    ['submitOrder', MERCHANT, '没有可结算的商品'],
    ['submitOrder?id=9', MERCHANT, '没有可结算的商品'],
    ['submitOrder?id=103', null, '请先登录'],
  ])('%s as %s orders nothing', async (page, login, text) => {
    await openMall(page, login)
    await submit()
    expect(seen()).toContain(text)
    expect(orders()).toBe(0)
  })

  // The first goods lack an id and the second a usable number.
  test.each([{ number: '1' }, { id: '101', number: null }])('the goods %j are not ordered', async (goods) => {
    backend.answer(SEARCH, { code: 0, rows: [{ goods: [{ price: '1.00', ...goods }] }] })
    await openMall('submitOrder?id=101')
    await submit()
    expect(seen()).toContain('没有可结算的商品')
    expect(orders()).toBe(0)
  })

  test('all goods count in the total, the first is ordered, and the amount paid is that of the order', async () => {
    // The number 3.9 counts as 3: 3 × 10.10 + 0.29 = 30.59. The payment still takes the 7 from the
    // order's reply and not this total.
    const goods = [
      { id: '101', price: '10.10', number: '3.9' },
      { id: '102', price: 0.29, number: 1 },
    ]
    backend.answer(SEARCH, { code: 0, rows: [{ goods }] })
    backend.answer(ORDER, { code: 0, pass: { price: 7, settlementID: 1 } })
    await openMall('submitOrder?id=101')
    expect(seen()).toContain('¥30.59')
    await submit()
    expect([lastTo(ORDER)?.specID, lastTo(PAY)?.srcAmt]).toEqual(['101', '7'])
  })
})

describe('paying from the order list', () => {
  test('one payment at a time, and none for an order that Alipay has reported paid', async () => {
    const order = (settlementID: string) => ({ settlementID, payStatus: '0', total: 100, goods: [] })
    backend.answer(ORDERS, { code: 0, rows: [order('1'), order('2')], total: 2 })
    await openMall('orders')
    const release = backend.hold(PAY)
    await tapRow('继续支付')
    // While the first order waits for its pay string, neither its own button nor that of the
    // second order starts another payment.
    await tap('支付中')
    await tap('继续支付')
    release()
    expect(await told()).toBe('温馨提示: 支付成功')
    expect([payments(), backend.sentTo(ORDERS).length]).toEqual([1, 2])
    // The back end still reports both orders as unpaid. The first is shown as paid because the app
    // remembers Alipay's result, even on a newly opened page.
    await pushPage('orders?status=0')
    expect(seen()).toMatch(/实付款：¥100 已付款，等待商家确认 共0件商品 实付款：¥100 继续支付/)
  })

  /** The user comes back from Alipay, which reports the result only when the returned function is called. */
  async function payWithoutAnswer(): Promise<(reply: object) => void> {
    let answer = (_reply: object) => {}
    phone.answer('alipay.payment', () => new Promise((resolve) => (answer = resolve)))
    await openMall('orders?status=0')
    await tapRow('继续支付')
    phone.toForeground()
    // After the return the app waits for a result and then reports it as unknown. The promise
    // stays open, so the returned function can still deliver a late answer.
    await pass(10_000)
    await told()
    return answer
  }

  describe('an order whose payment ended unknown offers no payment', () => {
    const RETRY = '加载失败，点击重试'
    // The labels of the first two orders from the top. One that is merely unpaid offers the
    // payment, one with an unknown result doesn't.
    const offers = () =>
      seen()
        .match(/结果未知|继续支付/g)!
        .slice(0, 2)
    const [UNKNOWN, UNPAID] = [
      ['结果未知', '继续支付'],
      ['继续支付', '继续支付'],
    ]
    async function payWith(button: string): Promise<void> {
      phone.answer('alipay.payment', { resultStatus: '8000' })
      await tapRow(button)
      await pass(1500)
      expect(await told()).toContain('无法确认支付结果')
      await pass(400)
    }

    // Each way is a reload that the user asks for, and each must bring the payment back in the
    // end, even when the first try fails.
    test.each([
      ['another tab', () => tap('全部')],
      [
        'another tab that loads at the second try',
        async () => {
          backend.fail(ORDERS)
          await tap('全部')
          backend.restore()
          await tap(RETRY)
        },
      ],
      ['the page is opened anew', async () => (await goBack(), await pushPage('orders?status=0'))],
    ])('after "继续支付", until %s', async (_, reload) => {
      await openMall('userCenter')
      await pushPage('orders?status=0')
      await payWith('继续支付')
      // The second request is the list's own reload after the payment. It must not lift the mark,
      // because the user hasn't asked for it.
      expect([offers(), backend.sentTo(ORDERS).length]).toEqual([UNKNOWN, 2])
      await reload()
      expect(offers()).toEqual(UNPAID)
    })

    test('after "提交订单", until the user has refreshed the list', async () => {
      await confirming()
      await payWith('提交订单')
      await pushPage('orders?status=0')
      expect(offers()).toEqual(UNKNOWN)
      // The second order now ends unknown too, and the reload after it fails, as does the first
      // retry. Only a list that really arrives clears both marks.
      backend.fail(ORDERS)
      await payWith('继续支付')
      await tap(RETRY)
      expect(offers()).toEqual(['结果未知', '结果未知'])
      backend.restore()
      await tap(RETRY)
      expect(offers()).toEqual(UNPAID)
    })

    test('until Alipay says that it failed', async () => {
      const answer = await payWithoutAnswer()
      expect(offers()).toEqual(UNKNOWN)
      // A late but definite failure lifts the mark at once, without a reload.
      answer({ resultStatus: '6001' })
      await told()
      expect(offers()).toEqual(UNPAID)
    })
  })

  test.each([{ total: 100 }, { settlementID: '1', total: null }])('the order %j starts no payment', async (order) => {
    backend.answer(ORDERS, { code: 0, rows: [{ payStatus: 0, ...order }], total: 1 })
    await openMall('orders')
    await tap('继续支付')
    expect(await told()).toContain('订单信息不完整')
    expect(backend.sentTo(PAY)).toEqual([])
  })

  test('nothing is paid again when Alipay reports the first payment late', async () => {
    const answer = await payWithoutAnswer()
    // The change of tab lifts the unknown mark, so the order can be paid again. The second pay
    // string is held until the first payment has been reported as successful, and then it must not
    // be used.
    await tap('全部')
    const release = backend.hold(PAY)
    await tapRow('继续支付')
    answer({ resultStatus: '9000' })
    expect(await told()).toBe('温馨提示: 支付成功')
    release()
    await pass(0)
    expect([backend.sentTo(PAY).length, payments()]).toEqual([2, 1])
  })

  test('each tap gets three tries', async () => {
    await openMall('userCenter')
    await tapRow('待支付')
    phone.alipayApp.does = 'fails'
    await tap('继续支付')
    await tap('取消')
    await tap('继续支付')
    await told()
    await told()
    expect(await told()).toContain('支付失败次数过多')
    // One failure before "取消" and three after the next tap make four. The count starts again with
    // each tap, unlike on the confirmation page, where it runs on across orders.
    expect([payments(), await openPages()]).toEqual([4, ['userCenter']])
  })

  test('a pay string that comes after the page was left starts nothing', async () => {
    await openMall('userCenter')
    await tapRow('我的订单')
    const release = backend.hold(PAY)
    await tap('继续支付')
    // The page is left before the pay string arrives, so Alipay must not open over the page
    // beneath.
    await goBack()
    release()
    await pass(0)
    expect(payments()).toBe(0)
  })
})

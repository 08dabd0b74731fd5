/*
 * Works the buttons of the order detail screen against the simulated back end, and checks what is
 * sent, told, logged, printed and loaded again. The table of roads feeds three tests with the same
 * taps: a success, a refusal and a lost response. The groups after it cover the lock on an order
 * under way, the choice of a delivery way, the tip, and the questions about exceptions. The counts
 * of requests include the load that opens the order, so a count of 2 for the detail means exactly
 * one reload.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { MERCHANT, startAs } from '../payment/counter'
import { backend, goBackTo, logged, loseAnswerOf, openScreen, phone, seen, settled, signOut, tap, told } from '../world'
import {
  count,
  DETAIL,
  footer,
  openOrder,
  openPopups,
  ORDER,
  orderOf,
  ownFields,
  pressBack,
  shown,
  typeAnswer,
  UNKNOWN,
} from './helpers'

const [ACCEPT, WAYS, TIP] = ['/api/order/accept', '/api/delivery/merchant/logistics', '/api/delivery/settip']
const [JD, REFUND, CANCEL] = ['/api/delivery/jdhome/', '/api/order/chargeback', '/api/order/jdhome/orderCancelOperate']
/**
 * The body is compared as one text, so the order of the fields counts: some operations send the
 * operator before the device, others the device first.
 */
const [OPERATOR, DEVICE] = ['&operatorId=1000101', '&device_id=860000000000001']
const BY = OPERATOR + DEVICE
/**
 * The letters ID are replaced by the id of the opened order before the comparison.
 */
const DECISION = `${DEVICE}&unionMerchantId=1000101&merchantInput=ID${OPERATOR}`

beforeEach(() => startAs(MERCHANT))

/** Taps each text; one that begins with "=" is typed. */
async function play(steps: string): Promise<void> {
  // Blanks part the steps, so neither a button's text nor a typed answer may contain one. Each
  // step is awaited because a later one can need what an earlier one opens: in "加价配送 =2.50 确认" the
  // amount goes into the prompt that the first tap brings up.
  for (const step of steps.split(' ')) await (step.startsWith('=') ? typeAnswer(step.slice(1)) : tap(step))
}

const sheet = () => [...document.querySelectorAll('.van-action-sheet')].pop()!

// Order, steps, path, fields behind the order's id, alert of a success, title of the log entry of a failure.
const ROADS = [
  [ORDER.new, '接单', ACCEPT, DECISION, '', '订单接单失败'],
  [ORDER.new, '拒单', '/api/order/reject', DECISION, '', '订单拒单失败'],
  [
    ORDER.accepted,
    '配送 达达配送 确定',
    '/api/delivery/confirm',
    `&deliveryNo=Dada00000001&deliveryWay=1${BY}`,
    '达达配送下单成功',
    '达达配送下单失败',
  ],
  [
    ORDER.accepted,
    '配送 顺丰配送 确定',
    '/api/delivery/create',
    `&deliveryWay=5${BY}`,
    '顺丰配送下单成功',
    '顺丰配送下单失败',
  ],
  [ORDER.withDada, '加价配送 =2.50 确认', TIP, '&amount=2.50', '', '加价配送下单失败'],
  [ORDER.crowdJd, '自行配送', `${JD}modifySellerDelivery`, BY, '已转为商家自送', '配送方式更改失败'],
  [ORDER.notPickedUp, '重新配送', `${JD}urgeDispatching`, BY, '已重新呼叫配送员', '重新配送失败'],
  [ORDER.ownJd, '配送成功', `${JD}deliveryEndOrder`, BY, '订单已妥投', '配送成功数据上报失败'],
  [ORDER.ownJd, '退货', `${JD}cancelAndRefund`, DEVICE + OPERATOR, '订单已取消并退款', '配送失败数据上报失败'],
  [ORDER.refused, '确定退货', `${JD}confirmReceiveGoods`, '', '已确认收到退货', '配送失败退货失败'],
  [
    ORDER.pickUpAudit,
    '拒绝 =已备好 确认',
    `${JD}receiveFailedAudit`,
    `&remark=已备好&isAgreed=false${BY}`,
    '审核成功',
    undefined,
  ],
  [ORDER.pickUpAudit, '同意', `${JD}receiveFailedAudit`, `&remark=&isAgreed=true${BY}`, '审核成功', undefined],
  [ORDER.cancellation, '同意', CANCEL, `&isAgreed=true${BY}`, '审核成功', undefined],
  [ORDER.cancellation, '拒绝', CANCEL, `&isAgreed=false${BY}`, '审核成功', undefined],
  [ORDER.refund, '同意', REFUND, DEVICE + OPERATOR, '已同意退款', undefined],
] as const

describe.each(ROADS)('order %s: %s', (number, steps, path, fields, success, logTitle) => {
  test('is sent, told, and followed by a reload without the ways', async () => {
    const id = await openOrder(number)
    const before = shown()
    await play(steps)
    // The path and the fields are checked from the id on, so an additional or a moved field fails
    // here as well.
    expect(ownFields(path)).toBe(`unionOrderId=${id}${fields.replace('ID', id)}`)
    // An empty success text stays empty in this expression, which then demands that no alert came
    // up at all, as for accepting and rejecting.
    expect(await told()).toBe(success && `温馨提示: ${success}`)
    // One operation, two loads of the detail, and one request for the ways: the reload must not
    // ask for the ways a second time.
    expect([count(path), count(DETAIL), count(WAYS), await openPopups()]).toEqual([1, 2, 1, []])
    expect(shown()).not.toBe(before)
  })

  test('a refusal shows whichever reason it has, and does not reload', async () => {
    await openOrder(number)
    // The reason comes under "errormsg" here, while other replies in these tests carry "errmsg";
    // the screen has to find it under both names.
    backend.answer(path, { code: 7, errormsg: '不行' })
    await play(steps)
    // Where the table has undefined as the title, the last log entry must have none either, which
    // is so when nothing was logged.
    expect([await told(), count(DETAIL), logged().pop()?.title]).toEqual(['温馨提示: 不行', 1, logTitle])
  })

  test('a lost response is told as unknown, and the order is loaded again', async () => {
    await openOrder(number)
    loseAnswerOf(path)
    await play(steps)
    // It is not known whether the operation went through, so the reload has to show the real
    // state. No receipt is printed, not even for an acceptance.
    expect([await told(), count(DETAIL), phone.printer.printed]).toEqual([UNKNOWN, 2, []])
  })
})

test('the main button keeps its place in the footer', async () => {
  await openOrder(ORDER.ownJd)
  expect(footer()).toEqual(['打印小票', '配送成功', '退货'])
})

describe('the lock', () => {
  test('holds across visits, and the one receipt is that of the accepted order', async () => {
    // The response is held back until release() is called, so the taps, the visit to the dashboard
    // and the second opening all happen while the first acceptance is still under way.
    const release = backend.hold(ACCEPT)
    const id = await openOrder(ORDER.new)
    await play('接单 接单 拒单')
    await goBackTo('tab.dash')
    await openOrder(ORDER.new)
    await play('接单')
    await openOrder(ORDER.newJd)
    release()
    await settled()
    expect([count(ACCEPT), count('/api/order/reject')]).toEqual([1, 0])
    // By now another order is on the screen, yet the receipt carries the id of the one that was
    // accepted, and the other still offers both of its buttons.
    expect(phone.printer.printed.map(({ title }) => title)).toEqual([`美团外卖 ${id}`])
    expect(footer()).toEqual(['拒单', '接单'])
  })

  test.each([
    ['接单', ACCEPT, '接单成功'],
    ['拒单', '/api/order/reject', '拒单成功'],
  ])('a late success of "%s" names its order over the next one', async (button, path, success) => {
    const { toast } = await import('@/ui/popups')
    const release = backend.hold(path)
    const id = await openOrder(ORDER.new)
    await tap(button)
    await openOrder(ORDER.newJd)
    release()
    await settled()
    // With another order on the screen, the bare text would seem to speak of that one, so the id
    // is added. The second tap acts on the order shown and gets the text without an id.
    expect(toast.text).toBe(`${success}\n（订单 ${id}）`)
    await tap(button)
    expect(toast.text).toBe(success)
  })

  test('stays until a reload succeeds; the receipt does not wait for it', async () => {
    await openOrder(ORDER.new)
    // Only the loads after the opening fail: the acceptance itself succeeds, and its reload does
    // not.
    backend.fail(DETAIL)
    await tap('接单')
    expect(seen()).toContain('接单成功')
    expect([await told(), phone.printer.printed.length]).toEqual(['温馨提示: 网络错误', 1])
    await play('接单 拒单')
    // The old buttons can still be tapped, but the lock makes them send nothing until the retry
    // below has loaded the order.
    expect([count(ACCEPT), count('/api/order/reject')]).toEqual([1, 0])
    backend.restore()
    await play('加载失败，点击重试 配送')
    expect(await openPopups()).toEqual(['请选择配送方式: '])
  })

  test('is not released by a load that began before the response', async () => {
    const { lockOrder, unlockAfterLoad, isLocked } = await import('@/orders/takeOut/orderLock')
    const lock = lockOrder('A')
    // A load takes its release function when it begins and calls it when it ends. This one began
    // before keepUntilLoaded(), so it may have read the order's old state and must not open the
    // lock; the next one began after it and does.
    const early = unlockAfterLoad('A')
    lock.keepUntilLoaded()
    early()
    expect(isLocked('A')).toBe(true)
    unlockAfterLoad('A')()
    expect(isLocked('A')).toBe(false)
  })

  test('nothing prints after a sign-out, and a late result names its order', async () => {
    const [accepted, tipped] = [backend.hold(ACCEPT), backend.hold(TIP)]
    // Held and failing together, the tip ends as unknown only once it is released, which is after
    // the sign-out.
    backend.fail(TIP)
    const id = await openOrder(ORDER.withDada)
    await play('加价配送 =1 确认')
    await openOrder(ORDER.new)
    await tap('接单')
    await signOut()
    for (const release of [accepted, tipped]) release()
    // The acceptance succeeds too late to print. The tip's alert still appears, with the id of the
    // order it belonged to, because that order is no longer on the screen.
    expect([await told(), phone.printer.printed]).toEqual([`${UNKNOWN}\n（订单 ${id}）`, []])
  })
})

describe('delivery ways', () => {
  test('京东 orders get their own two and order at once; the others get the rest, by number', async () => {
    await openOrder(ORDER.accepted)
    await tap('配送')
    expect(seen(sheet())).toBe('请选择配送方式 达达配送 蜂鸟配送 顺丰配送 自行配送 取消')
    await tap('达达配送')
    // The popup with the quote has no title, hence the leading colon. Cancelling it orders
    // nothing, and the ways can be opened again.
    expect(await openPopups()).toEqual([': 达达本单费用6.5元，配送距离2千米。'])
    await tap('取消')
    await play('配送 自行配送 确定')
    expect(await told()).toBe('温馨提示: 自行配送下单成功')
    expect(ownFields('/api/delivery/create')).toContain('&deliveryWay=100&')
    // The order still waits for acceptance in the shop, and would offer no delivery; it is changed
    // before the screen loads it.
    orderOf(ORDER.newJd).orderStatus = 1
    await openOrder(ORDER.newJd)
    await tap('配送')
    expect(seen(sheet())).toBe('请选择配送方式 京东-众包 京东-商家自送 取消')
    // One tap on the way is enough here: no quote and no confirmation come between.
    expect(await told('京东-众包')).toBe('温馨提示: 京东到家配送下单成功')
    expect(ownFields('/api/delivery/create')).toContain('&deliveryWay=6&')
    expect(count('/api/delivery/confirm')).toBe(0)
  })

  test('a store without ways, a refused quote and a lost one', async () => {
    const NOT_BOUND = '温馨提示: 达达业务尚未开通，请在管理后台绑定达达门店后使用'
    await openOrder(ORDER.storeWithoutWays)
    await tap('配送')
    expect(seen(sheet())).toBe('请选择配送方式 达达配送 取消')
    // Dada is offered even so, but the tap is answered on the spot, without a request for a quote.
    expect([await told('达达配送'), count('/api/delivery/precreate')]).toEqual([NOT_BOUND, 0])
    await openOrder(ORDER.accepted)
    // A refusal is always told as the missing binding, whatever reason it gives. A reply with code
    // 0 but an empty result holds no quote and counts as a failed request.
    for (const [reply, text] of [
      [{ code: 1, errmsg: '其他' }, NOT_BOUND],
      [{ code: 0, result: {} }, '温馨提示: 网络请求失败'],
    ]) {
      backend.answer('/api/delivery/precreate', reply)
      await tap('配送')
      expect(await told('达达配送')).toBe(text)
    }
  })

  test('ways that could not be fetched are asked for again', async () => {
    backend.fail(WAYS)
    await openOrder(ORDER.accepted)
    // The failure is told when the button is tapped; a later tap fetches the ways anew instead of
    // keeping the failure.
    expect(await told('配送')).toBe('温馨提示: 请求数据出错')
    backend.restore()
    await tap('配送')
    expect(seen(sheet())).toContain('蜂鸟配送')
  })
})

test('only a plain amount above 0 is a tip', async () => {
  await openOrder(ORDER.withDada)
  await tap('加价配送')
  // A third decimal empties the field at once, so this text never gets as far as the confirmation.
  expect(await typeAnswer('1.234')).toBe('')
  for (const text of ['', '0', '0.00', '-1', '1e3', '0x10', ' 2', '.5', 'Infinity']) {
    await typeAnswer(text)
    await tap('确认')
  }
  // The prompt stays open after a refused amount, which is what lets the loop type the next one
  // into it.
  expect([count(TIP), await openPopups()]).toEqual([0, ['加价配送金额:: 加价配送金额不能为零']])
})

describe('exceptions', () => {
  const [ASKS_REFUND, ASKS_RETURN] = ['退款理由: 无', '订单配送失败: 退货原因 : 配送失败']

  test('come one at a time, and the status line opens the last again', async () => {
    await openOrder(ORDER.twoExceptions)
    expect(await openPopups()).toEqual([ASKS_REFUND])
    await tap('拒绝')
    // Confirming without a reason leaves the prompt open and sends nothing.
    await tap('确认')
    expect(await openPopups()).toEqual(['拒绝原因:: '])
    // Leaving the prompt settles the first exception for this visit, so the next one in the queue
    // comes up.
    await pressBack()
    expect(await openPopups()).toEqual([ASKS_RETURN])
    await tap('取消')
    expect(await openPopups()).toEqual([])
    await tap('投递失败地址有误（点击退货）')
    expect([await openPopups(), count(REFUND)]).toEqual([[ASKS_RETURN], 0])
  })

  test('a reload replaces those that wait', async () => {
    // The second load meets a refund question that is open and a return question that waits.
    // Exactly one refund question may remain, and after the agreement the old return question must
    // not turn up.
    await openOrder(ORDER.twoExceptions)
    ;(await import('@/state/orderDetail')).initOrderDetail()
    await settled()
    expect(await openPopups()).toEqual([ASKS_REFUND])
    await tap('同意')
    expect([await told(), await openPopups()]).toEqual(['温馨提示: 已同意退款', []])
  })

  test('a refused refund carries its reason, even one of blanks', async () => {
    await openOrder(ORDER.refund)
    await tap('拒绝')
    await typeAnswer(' ')
    // A single blank is a reason and is sent as it is, whereas an empty answer keeps the prompt
    // open.
    expect([await told('确认'), ownFields(REFUND).endsWith('&reason= ')]).toEqual(['温馨提示: 已拒绝退款', true])
  })

  // Closing a popup without a choice must count neither as agreement nor as refusal, however it
  // comes about.
  test.each([
    ['the back key', pressBack],
    ['a tap outside', async () => [...document.querySelectorAll<HTMLElement>('.van-overlay')].pop()!.click()],
    ['a sign-out', signOut],
    ['another screen', () => openScreen('transListView')],
  ])('%s closes the popup and sends nothing', async (_, close) => {
    await openOrder(ORDER.cancellation)
    expect(await openPopups()).toEqual(['取消订单: 用户申请取消订单'])
    await close()
    await settled()
    expect([await openPopups(), count(CANCEL)]).toEqual([[], 0])
  })
})

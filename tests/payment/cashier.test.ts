/*
 * Runs the cashier from keypad to receipt against a simulated phone and back end, for payments by
 * scan, QR code and cash. Tests key in an amount or hand over an order, tap a way to pay, then
 * compare the alerts with the requests that went out and, where it matters, with the money that
 * arrived. Answers can be held, lost or garbled, since much of the behaviour concerns results that
 * come late or stay unknown. A plain sale is guarded only within one opening of the cashier,
 * whereas an order's state is kept in localStorage and outlasts reopening, restart and sign-out.
 * The later groups cover signature errors, orders and the invoices of SIM-key merchants.
 */
import { describe, expect, test, vi } from 'vitest'
import {
  appears,
  arrivesAt,
  backend,
  loseAnswerOf,
  fillIn,
  lastTo,
  lost,
  phone,
  seen,
  settled,
  signedInAs,
  startApp,
  tap,
  told,
  typed,
} from '../world'
import * as counter from './counter'
import { EMPLOYEE, handedTo, holdAction, MERCHANT, openCashier, SIMKEY_MERCHANT, startAs, watchMoney } from './counter'

const [SCAN, QR] = ['cashierScanForPay', 'cashierQRCodeForPay']
const [CASH, MARK] = ['/api/trans/add', '/api/order/updatePayStatus']
const REMARK = '添加备注(20字以内)'
const WAYS = ['扫一扫', '收款码', '现金']
/**
 * Amount and order number, in the order in which openCashier takes them.
 */
const ORDER: [string, string] = ['36.5', '20260311700012']
/**
 * Names 5.30, so it fits only tests that key in 530.
 */
const UNKNOWN = '温馨提示: 无法确认这笔 5.30 元的收款结果，如果客户已付款，请查询收款列表确认收款情况'
/**
 * The amount is fixed at 5.30 even where a test pays an order of 36.50; those tests look at the
 * marking or the lock, not at this figure.
 */
const success = (walletType = '2') => ({
  result: 'success',
  data: { bizOrderNumber: 'B1', walletType, totalSrcAmt: '5.30' },
})

const amount = () => document.querySelector('.cashier .amount')!.textContent
/**
 * Counts payments that were really requested. Opening the barcode scanner alone doesn't count.
 */
const started = () => handedTo(SCAN).length + handedTo(QR).length + backend.sentTo(CASH).length
const isOpen = async () => (await import('@/ui/dialogs')).isDialogShown('CashierModal')

/**
 * The first call taps 现金 and gets the question, the second gets the result, so the question has
 * been confirmed in between. Don't use it where another question comes first, such as the one
 * about a repeated order.
 */
async function payCash(): Promise<string> {
  expect(await told('现金')).toBe('温馨提示: 是否确认现金收款')
  return told()
}

describe('the amount', () => {
  test('fills from the cents side, up to exactly one million', async () => {
    await startAs(MERCHANT)
    const vibrate = vi.fn()
    Object.assign(navigator, { vibrate })
    await openCashier()
    const shown = []
    // Digits push in from the right and C takes the last one off: 5, 53, 530, then 53 again. AC
    // empties the amount, and C on an empty amount leaves it at zero.
    for (const key of ['5', '3', '0', 'C', 'AC', 'C']) shown.push(await tap(key).then(amount))
    expect(shown).toEqual(['¥0.05', '¥0.53', '¥5.30', '¥0.53', '¥0.00', '¥0.00'])

    await openCashier('10000000')
    // Entering the amount may already have vibrated, so the record is cleared first. From
    // 100000.00 a 1 would give 1000000.01, which is refused without vibration, while a 0 gives
    // exactly the limit and vibrates.
    vibrate.mockClear()
    expect(await told('1')).toBe('温馨提示: 输入的金额过大')
    expect([amount(), vibrate.mock.calls]).toEqual(['¥100000.00', []])
    await tap('0')
    expect([amount(), vibrate.mock.calls]).toEqual(['¥1000000.00', [[50]]])
  })

  test('loses no cent, whatever is keyed in or handed over', async () => {
    await startAs(MERCHANT)
    const { cashier_clearNumber, cashier_keyboardInput, cashier_minusNumber } = await import('@/payment/cashier/keypad')
    const { currentSale } = await import('@/payment/cashier/sale')
    // Grows by about one per cent a step, 101, 103, 105 and so on, to sample all sizes below one
    // million. It starts with three digits because the check after the deletion strips just one
    // leading zero: 101 becomes 0.10, then 010, then 10.
    for (let cents = 101; cents < 1e8; cents = Math.floor(cents * 1.01) + 1) {
      cashier_clearNumber()
      for (const digit of `${cents}`) cashier_keyboardInput(Number(digit))
      expect(currentSale().srcAmt).toBe(`${cents}`.replace(/..$/, '.$&'))
      cashier_minusNumber()
      expect(currentSale().srcAmt.replace('.', '').replace(/^0/, '')).toBe(`${cents}`.slice(0, -1))
    }
    // As a binary number 1.005 lies slightly below its decimal value, so plain rounding would give
    // 1.00; the expected 1.01 requires rounding by the decimal digits. Text that is no number
    // counts as zero.
    for (const [given, sent] of [
      ['1.005', '1.01'],
      [19.9, '19.90'],
      ['8.344', '8.34'],
      ['free', '0.00'],
    ] as const) {
      await openCashier('', [given, '7'])
      expect(currentSale().srcAmt).toBe(sent)
    }
  })
})

describe('before a payment', () => {
  test('each way has its own order of checks', async () => {
    await startAs('13800000028')
    await openCashier()
    const [noAmount, noService] = ['温馨提示: 需输入支付金额', '温馨提示: 尚未开通支付业务']
    // With no amount, scan and cash complain about the amount first, but the QR code complains
    // about the missing service. Once an amount is there, the service is what stops them all.
    expect([await told('扫一扫'), await told('收款码'), await told('现金')]).toEqual([noAmount, noService, noAmount])
    await tap('5')
    for (const way of WAYS) expect(await told(way)).toBe(noService)
    expect(started()).toBe(0)

    // On this platform the same merchant can take cash without the payment service.
    await startAs('13800000028', { platform: 'HTML' })
    await openCashier('5')
    expect(await payCash()).toBe('温馨提示: 收款成功')
  })

  test('an emoji in the remark stops every way, with one alert', async () => {
    await startAs(MERCHANT)
    await openCashier('5')
    // Pairs each remark with a different way to pay. The circled digit and the arrow are refused
    // under the same message as a real emoji.
    for (const [at, remark] of ['好😀', '①号桌', '→'].entries()) {
      await fillIn({ [REMARK]: remark })
      expect(await told(WAYS[at])).toBe('温馨提示: 备注暂不支持emoji，请重新输入')
    }
    expect(started()).toBe(0)
    await tap('清除备注')
    expect(await payCash()).toBe('温馨提示: 收款成功')
  })

  test.each([
    [{ text: '28123', cancelled: 1 }, ''],
    [{ text: '' }, '温馨提示: 扫描内容无效'],
    [{ text: '16123' }, '温馨提示: 暂不支持此扫码内容（16123）'],
    [{ text: '<b>29</b>' }, '温馨提示: 暂不支持此扫码内容（<b>29</b>）'],
    [lost, ''],
  ])('the scan %j starts nothing', async (scanned, message) => {
    await startAs(MERCHANT)
    await openCashier('5')
    phone.answer('BarcodeScanner.scan', scanned)
    await tap('扫一扫')
    // A scanned text is quoted in the alert. Were it inserted as markup, the last text would leave
    // a b element in the dialog.
    expect(document.querySelector('.van-dialog b')).toBeNull()
    expect([await told(), started()]).toEqual([message, 0])
  })
})

describe('a payment', () => {
  test('arrives by each way, and the next tap is a new one', async () => {
    await startAs(MERCHANT)
    const taken = watchMoney()
    await openCashier('530')
    await fillIn({ [REMARK]: ' 3 号桌 ' })
    expect(await told('扫一扫')).toBe('收款成功: 成功收款5.30元，来自微信支付')
    expect(await told('收款码')).toBe('')
    expect(seen()).toContain('微信已收 ¥5.30')
    expect([await payCash(), await payCash()]).toEqual(['温馨提示: 收款成功', '温馨提示: 收款成功'])
    // Two cash payments in a row both count, so four times 530 cents arrive. Without an order
    // there is nothing to mark as paid.
    expect([taken(), amount(), backend.sentTo(MARK)]).toEqual([4 * 530, '¥5.30', []])

    await tap('AC')
    expect(seen()).not.toContain('已收 ¥')

    expect(phone.callsOf('BarcodeScanner.scan')).toEqual([
      { style: 'QQ', naviTitle: '扫码收款', type: 'Receipt_Scan', actualAmt: '5.30' },
    ])
    const [[scan], [qr]] = [handedTo(SCAN), handedTo(QR)]
    // Joins the keys in sequence, so a field that is added, dropped or moved fails the test, even
    // if the values stay right.
    expect(Object.keys(scan.data).join(' ')).toBe(
      'unionOrderId walletType bizOrderNumber qrcode goods_desc srcAmt unionMerchantId operatorId unionStoreId merchantInput source User-Agent discount_way membership_discount operatorName memberId cooperator memo',
    )
    expect(Object.keys(qr.data).join(' ')).toBe(
      'unionOrderId bizOrderNumber srcAmt unionMerchantId operatorId unionStoreId merchantInput source User-Agent operatorName merchantid cooperator notifyUrl memo discount_way',
    )
    const cooperator = '898330201000101'
    expect(scan).toMatchObject({
      data: { walletType: '2', srcAmt: '5.30', memo: '3 号桌', operatorId: '', cooperator },
      encryptParams: { tranCode: 'KVZF003', cooperator },
    })
    expect(qr).toMatchObject({ data: { merchantid: cooperator }, encryptParams: { tranCode: 'KVZF010' } })
    expect(lastTo(CASH)).toMatchObject({ walletType: '4', txnStatus: 's', srcAmt: '5.30', memo: '3 号桌' })
    // The number starts with the device's own, followed by 13 digits.
    expect(lastTo(CASH)!.bizOrderNumber).toMatch(/^860000000000001\d{13}$/)
  })

  test('leaves its amount and remark for a repeat, and the next key begins the next sale', async () => {
    await startAs(MERCHANT)
    const taken = watchMoney()
    await openCashier('3800')
    await fillIn({ [REMARK]: '3 号桌' })
    for (let times = 0; times < 2; times++) expect(await payCash()).toBe('温馨提示: 收款成功')
    expect([taken(), lastTo(CASH)!.memo]).toEqual([7600, '3 号桌'])
    // After a success the amount and remark stay for a repeat, and the next digit drops both:
    // 38.00 becomes 0.05, not 380.05.
    await tap('5')
    expect([amount(), typed(REMARK)]).toEqual(['¥0.05', ''])

    await payCash()
    // Written after the payment, this remark belongs to the next sale, so neither C nor the
    // following digit may erase it.
    await fillIn({ [REMARK]: '4 号桌' })
    await tap('C')
    expect([amount(), typed(REMARK)]).toEqual(['¥0.00', '4 号桌'])
    await tap('5')
    backend.answer(CASH, { code: 7 })
    expect(await payCash()).toBe('温馨提示: 收款失败')
    // A refused payment doesn't end the sale, so the digit is appended: 0.05 becomes 0.50.
    await tap('0')
    expect([amount(), typed(REMARK)]).toEqual(['¥0.50', '4 号桌'])
  })

  test.each([
    ['', 'cancel', '5', '¥0.05'],
    ['', 'failed', '5', '¥0.05'],
    ['AC 1', 'cancel', '2 5 0', '¥12.50'],
    ['AC 3 8 0 0', 'cancel', '5', '¥380.05'],
  ])('with the keys "%s" before its answer, then a repeat that is "%s" and the keys "%s", shows %s', async (...row) => {
    // Without keys before the answer, the paid amount is still on show and the next digit starts
    // afresh, even if a repeat was cancelled or failed. Keys pressed before the answer already
    // belong to the next sale: 1 followed by 2 5 0 gives 12.50. Retyping the same 38.00 counts as
    // new too, so 5 gives 380.05; comparing amounts alone would not tell these cases apart.
    const [before, repeat, after, shown] = row
    await startAs(MERCHANT)
    await openCashier('3800')
    await fillIn({ [REMARK]: '3 号桌' })
    const reply = holdAction(QR)
    await tap('收款码')
    for (const key of before.split(' ').filter(Boolean)) await tap(key)
    await reply(success())
    phone.answerAction(QR, JSON.stringify({ result: repeat }))
    await told('收款码')
    for (const key of after.split(' ')) await tap(key)
    expect([amount(), typed(REMARK)]).toEqual([shown, ''])
  })

  test('of an earlier opening, of an order or of another amount leaves the one on show to the next key', async () => {
    await startAs(MERCHANT)
    await openCashier('530')
    const reply = holdAction(QR)
    await tap('收款码')
    // The same amount in a new opening is another sale. The late answer must not mark it as
    // finished, so 0 turns 5.30 into 53.00.
    await openCashier('530')
    await reply(success())
    await tap('0')
    expect(amount()).toBe('¥53.00')
    await openCashier('', ORDER)
    await payCash()
    await tap('0')
    expect(amount()).toBe('¥365.00')

    // Another key was quicker than the scanner.
    await openCashier('530')
    // Presses 0 while the scanner is open, so 53.00 is on show when the code comes back. The
    // payment still takes the 5.30 from the moment of the tap, and the next 0 makes 530.00.
    phone.answer('BarcodeScanner.scan', async () => (await tap('0'), { text: '13123' }))
    await tap('扫一扫')
    expect(await told()).toContain('成功收款5.30元')
    await tap('0')
    expect(amount()).toBe('¥530.00')
  })

  test('of an employee names their store and themselves', async () => {
    await startAs(EMPLOYEE)
    await openCashier('530')
    phone.customer.wallet = '1'
    expect(await told('扫一扫')).toBe('收款成功: 成功收款5.30元，来自支付宝支付')
    expect(handedTo(SCAN)[0].data).toMatchObject({
      walletType: '1',
      unionStoreId: 301,
      operatorId: 9002,
      operatorName: '',
    })
  })

  test.each([
    ['扫一扫', SCAN, '扫码收款'],
    ['收款码', QR, '收款码收款'],
  ])('by %s that brings no money, or no answer, says which', async (way, action, name) => {
    await startAs(MERCHANT)
    const taken = watchMoney()
    await openCashier('530')
    phone.customer.does = 'hasNoMoney'
    expect(await told(way)).toBe('温馨提示: 顾客账户余额不足')
    phone.customer.does = 'takesLong'
    expect(await told(way)).toBe(`温馨提示: ${name}查询结果超时，如果客户已付款，请查询收款列表确认收款情况`)
    expect(taken()).toBe(0)
    // The customer pays after the query has timed out and the money does arrive, which is why the
    // alert sends the user to the payment list instead of reporting a failure.
    await phone.customer.late[0]!.pay()
    expect(taken()).toBe(530)

    // A cancel is a definite outcome and passes silently. The replies below are empty, cut off or
    // of no final kind, so they must be reported as unknown rather than failed.
    phone.answerAction(action, '{"result":"cancel"}')
    expect(await told(way)).toBe('')
    for (const garbled of ['', '<html>', '{"result":"pending"}', '{"result":"timeout"}', '{"resu']) {
      phone.answerAction(action, garbled)
      expect(await told(way)).toBe(UNKNOWN)
    }
    counter.failAction(action)
    expect(await told(way)).toBe(UNKNOWN)
    expect(seen()).toContain('¥5.30 结果未知')
  })

  test('in cash is looked up when its answer is lost', async () => {
    await startAs(MERCHANT)
    const taken = watchMoney()
    await openCashier('530')
    await tap('现金')
    await tap('取消')
    expect(started()).toBe(0)

    // The payment is recorded but its reply disappears; looking it up turns the outcome into a
    // success.
    loseAnswerOf(CASH)
    expect([await payCash(), taken()]).toEqual(['温馨提示: 收款成功', 530])
    // Here nothing was recorded, so the lookup finds no payment. That doesn't prove a failure, and
    // the result stays unknown, as it does when the lookup returns an empty list.
    for (const reply of [lost, '<html>']) {
      backend.answer(CASH, reply)
      expect(await payCash()).toBe(UNKNOWN)
    }
    backend.answer('/api/trans/detail', { code: 0, result: [] })
    expect(await payCash()).toBe(UNKNOWN)
    // An explicit refusal needs no lookup and is reported as failed.
    backend.answer(CASH, { code: 7 })
    expect([await payCash(), taken()]).toEqual(['温馨提示: 收款失败', 530])
  })

  test('that is unanswered lets no other start, until the cashier is opened anew', async () => {
    await startAs(MERCHANT)
    await openCashier('530')
    const reply = holdAction(SCAN)
    // Taps during an open payment are ignored without a message, so six taps start one payment.
    for (const way of [...WAYS, ...WAYS]) expect(await told(way)).toBe('')
    expect(started()).toBe(1)
    expect(seen()).toContain('正在收款')

    await openCashier('100')
    expect(await payCash()).toBe('温馨提示: 收款成功')
    // The answer to the earlier payment is still announced, but the line on show keeps the 1.00
    // taken in cash since.
    await reply(success())
    expect(await told()).toBe('收款成功: 成功收款5.30元，来自微信支付')
    expect(seen()).toContain('现金已收 ¥1.00')
  })

  test.each([
    [{ result: 'failed', data: '余额不足' }, '余额不足'],
    [{ result: 'query_timeout' }, '扫码收款查询结果超时'],
  ])("that ends with %j during the next sale doesn't pass for that sale's", async (late, text) => {
    await startAs(MERCHANT)
    await openCashier('530')
    const reply = holdAction(SCAN)
    await tap('扫一扫')
    await openCashier('100')
    await payCash()
    await reply(late)
    // The pattern [^] also matches line breaks, so the note about the earlier 5.30 may stand on a
    // line of its own.
    expect(await told()).toMatch(new RegExp(`${text}[^]*此前一笔 5.30 元`))
    expect(seen()).toContain('现金已收 ¥1.00')
  })

  test('in cash is told also when its answer comes after a sign-out', async () => {
    await startAs(MERCHANT)
    await openCashier('530')
    const release = backend.hold(CASH)
    await told('现金')
    ;(await import('@/account/logout')).logoutUser()
    // With the lookup failing, the success can only come from the held answer itself.
    backend.fail('/api/trans/detail')
    release()
    expect(await told()).toContain('收款成功')
  })

  test("doesn't sign out a merchant whom another app handed over", async () => {
    // The session is written by hand before the start because its source has to differ from that
    // of an ordinary sign-in.
    signedInAs(MERCHANT, { source: 'channelAuth' })
    await startApp()
    await openCashier('530')
    const reply = holdAction(QR)
    await tap('收款码')
    phone.toBackground()
    await reply(success())
    expect(localStorage.getItem('USER_MODEL_BD')).not.toBeNull()
  })
})

describe('a bad signature', () => {
  const BAD = { result: 'failed', data: '签名错误' }
  // Counts only the calls that were handed true, which separates a repeated key upload from the
  // other requests for the key.
  const uploads = () => handedTo('getMerchantPubkey').filter((again) => again === true).length

  test('uploads the key and restarts the QR code three times at most, and never the scan', async () => {
    await startAs(MERCHANT)
    await openCashier('530')
    for (const action of [SCAN, QR]) phone.answerAction(action, JSON.stringify(BAD))
    expect([await told('扫一扫'), uploads()]).toEqual(['温馨提示: 签名错误', 0])
    await tap('收款码')
    await appears('签名错误')
    // One first attempt and three restarts make four, with a key upload before each restart. The
    // restarts run on their own, hence the waiting.
    await vi.waitFor(() => expect(handedTo(QR)).toHaveLength(4))
    expect([await told(), uploads()]).toEqual(['温馨提示: 签名错误', 3])
    expect(lastTo('/api/pos/key')).toMatchObject({ device_id: '860000000000001', merchantInput: '860000000000001' })
    await openCashier()
    expect(seen()).not.toContain('结果未知')
  })

  test('keeps the lock during the upload, and restarts nothing in a closed cashier', async () => {
    await startAs(MERCHANT)
    await openCashier('530')
    const reply = holdAction(QR)
    const release = backend.hold('/api/pos/key')
    await tap('收款码')
    await reply(BAD)
    // The QR code has already been answered, but its restart is pending until the upload ends, so
    // the silent tap shows that cash is still locked out.
    expect(await told('现金')).toBe('')
    // Closing comes before the upload is released. The error is then told, and the count stays at
    // the one payment started.
    phone.pressBack()
    release()
    expect([await told(), started()]).toEqual(['温馨提示: 签名错误', 1])
  })
})

describe('an order', () => {
  test.each([
    ['1', '3'],
    ['2', '2'],
    ['3', '6'],
    ['4', '7'],
    ['5', '-1'],
  ])('paid with wallet %s is marked with pay way %s', async (walletType, payWay) => {
    await startAs(MERCHANT)
    await openCashier('', ORDER)
    phone.answerAction(QR, JSON.stringify(success(walletType)))
    await tap('收款码')
    // The wallet number and the pay way are separate codes: wallet 1 becomes 3, and 2 stays 2. A
    // wallet outside the known four is sent as -1.
    expect(lastTo(MARK)).toMatchObject({ unionOrderId: ORDER[1], payStatus: '1', payWay, unionMerchantId: '1000101' })
  })

  test('is collected once, and marked again until the back end has it, also after a restart', async () => {
    await startAs(MERCHANT)
    const taken = watchMoney()
    // The money is collected but the marking fails, so the order has to be remembered on the
    // device.
    backend.fail(MARK)
    await openCashier('', ORDER)
    await payCash()
    expect(lastTo(CASH)).toMatchObject({ unionOrderId: ORDER[1], srcAmt: '36.50' })

    await startApp()
    backend.restore()
    await openCashier('', ORDER)
    for (const way of WAYS) expect(await told(way)).toBe('温馨提示: 已支付')
    // The two markings are the one that failed and the repeat after the restart. The money was
    // taken only once, 36.50, and the local record is emptied as soon as the back end has the
    // marking.
    expect([taken(), backend.sentTo(MARK).length]).toEqual([3650, 2])
    expect([...backend.shop.payments.paidOrders]).toEqual([[ORDER[1], '7']])
    expect(localStorage.getItem('collectedOrders')).toBe('{}')
  })

  describe('whose payment has an unknown result', () => {
    const REPEAT = '温馨提示: 这个订单可能已收款 36.50 元，请先查询收款列表确认收款情况。是否仍要收款？'
    const scans = () => phone.callsOf('BarcodeScanner.scan').length

    test.each(WAYS)('is collected again by %s only when the user says so, also after a restart', async (way) => {
      await startAs(MERCHANT)
      for (const action of [SCAN, QR]) holdAction(action)
      // Never settles, so the app is restarted while the payment is still open, and its outcome
      // remains unknown.
      backend.answer(CASH, () => new Promise(() => {}))
      await openCashier('', ORDER)
      await tap(way)
      if (way === '现金') await tap('确定')
      expect(started()).toBe(1)

      await startAs(MERCHANT)
      backend.restore()
      for (const action of [SCAN, QR]) phone.answerAction(action, JSON.stringify(success()))
      const scansBefore = scans()
      // A sale and another order in between use up nothing.
      for (const order of [undefined, [8, 'another'] as [number, string]]) {
        await openCashier('5', order)
        expect(await payCash()).toBe('温馨提示: 收款成功')
      }
      for (const again of WAYS) {
        await openCashier('', ORDER)
        await tap(again)
        // slice(6) cuts off the title with its colon and space. The doubt holds for the order, not
        // for the way, so each of the three must ask, and before the usual cash question.
        expect(seen()).toContain(REPEAT.slice(6))
        expect(seen()).not.toContain('是否确认现金收款')
        await tap('取消')
      }
      // The three are the unanswered payment and the two cash payments in between. The declined
      // repeats added none and didn't even open the scanner.
      expect([started(), scans()]).toEqual([3, scansBefore])

      expect(await told(way)).toBe(REPEAT)
      // The cash question, then the result.
      await told()
      await told()
      expect(started()).toBe(4)
      expect(await told(way)).toBe('温馨提示: 已支付')
    })

    test.each([
      ['扫一扫', '{"result":"query_timeout"}', true],
      ['收款码', 'garbled', true],
      ['收款码', lost, true],
      ['扫一扫', '{"result":"cancel"}', false],
      ['收款码', '{"result":"failed","data":"余额不足"}', false],
    ])('by %s with the reply %s asks: %s', async (way, reply, asks) => {
      await startAs(MERCHANT)
      for (const action of [SCAN, QR]) phone.answerAction(action, reply)
      await openCashier('', ORDER)
      await told(way)
      // Only an unknown outcome leaves a doubt behind. After a cancel or a refusal the second tap
      // goes straight to a new payment and gets that payment's own reply.
      expect(await told(way)).toBe(asks ? REPEAT : reply.toString().includes('cancel') ? '' : '温馨提示: 余额不足')
    })

    test('in cash asks after a lost answer, and not after a refusal or a recorded payment', async () => {
      await startAs(MERCHANT)
      await openCashier('', ORDER)
      backend.answer(CASH, { code: 7 })
      // A refusal settles the matter, so the next attempt starts with the ordinary cash question.
      // The failing back end then leaves the result open, and from there the repeat question comes
      // first.
      expect(await payCash()).toBe('温馨提示: 收款失败')
      backend.fail(CASH)
      expect(await payCash()).toContain('无法确认这笔 36.50 元的收款结果')
      expect(await told('现金')).toBe(REPEAT)
      loseAnswerOf(CASH)
      expect([await told(), await told()]).toEqual(['温馨提示: 是否确认现金收款', '温馨提示: 收款成功'])
      expect(await told('现金')).toBe('温馨提示: 已支付')
    })

    test('asks once for a QR code that restarts after a bad signature', async () => {
      await startAs(MERCHANT)
      await openCashier('', ORDER)
      phone.answerAction(QR, 'garbled')
      await told('收款码')
      const replies = ['{"result":"failed","data":"签名错误"}', JSON.stringify(success())]
      phone.answerAction(QR, () => replies.shift()!)
      expect(await told('收款码')).toBe(REPEAT)
      // The three requests are the garbled one, the one with the bad signature and its restart.
      // The user's consent covers the restart, so no second question appears.
      await vi.waitFor(() => expect(handedTo(QR)).toHaveLength(3))
      expect(await told()).toBe('')
      expect(await told('收款码')).toBe('温馨提示: 已支付')
    })
  })

  test.each([
    ['a sign-out', undefined, [{ unionOrderId: ORDER[1], payWay: '2', unionMerchantId: '1000101' }]],
    ['the sign-in of another merchant, in whose name it is not marked', SIMKEY_MERCHANT, []],
  ])('stays locked across openings, and gets its own late answer, even after %s', async (_, next, marks) => {
    await startAs(MERCHANT)
    const reply = holdAction(SCAN)
    await openCashier('', ORDER)
    await tap('扫一扫')
    await openCashier('', ORDER)
    // Unlike a plain sale, an order isn't released by opening the cashier anew, since the same
    // order could otherwise be paid twice.
    expect([await told('现金'), started()]).toEqual(['', 1])

    await openCashier('', [8, 'another'])
    ;(await import('@/account/logout')).logoutUser()
    if (next) signedInAs(next)
    // The marking can't reach the back end, so the 已支付 at the end must come from what the device
    // remembered.
    backend.fail(MARK)
    await reply(success())
    expect(await told()).toContain('收款成功')
    // toMatchObject also compares the length of arrays, so the empty list means that no marking
    // was sent in the other merchant's name.
    expect(backend.sentTo(MARK).map(({ fields }) => fields)).toMatchObject(marks)

    await startAs(MERCHANT)
    await openCashier('', ORDER)
    expect([await told('现金'), localStorage.getItem('unsettledRequests')]).toEqual(['温馨提示: 已支付', null])
  })
})

describe('a SIM-key merchant', () => {
  test('is asked, and the invoice is printed for the amount that was paid', async () => {
    await startAs(SIMKEY_MERCHANT)
    await openCashier('530')
    const release = backend.hold(CASH)
    await told('现金')
    // Changes the amount on show while the cash payment is open; the invoice must still name the
    // 5.30 that was paid.
    await tap('9')
    release()
    expect(await told()).toBe('温馨提示: 收款完成，是否开具发票')
    expect(handedTo('switchSimkeyInvoice')).toMatchObject([{ paymoney: '5.30', orderId: lastTo(CASH)!.bizOrderNumber }])
    expect(phone.printer.printed[0]!.lines).toContain('价税合计 5.30')
    expect(await isOpen()).toBe(true)
  })

  test('is told which sale the question is about once the cashier has been opened anew', async () => {
    await startAs(SIMKEY_MERCHANT)
    await openCashier('530')
    const reply = holdAction(SCAN)
    await tap('扫一扫')
    await openCashier('100')
    await reply(success())
    expect(await told()).toBe('温馨提示: 收款完成，是否开具发票\n（此前一笔 5.30 元的收款）')
  })

  test('who invoices directly is led to the printers when none is connected', async () => {
    await startAs(SIMKEY_MERCHANT)
    // With this setting nobody is asked. As no printer is connected, the cashier closes, the
    // printer screen opens and a flag remembers that the invoice is still to be printed.
    localStorage.setItem('merchant_config', '{"pos_trans_2_invoice_direct":"1"}')
    phone.printer.devices[0]!.state = 0
    await openCashier('530')
    expect(await told('扫一扫')).toBe('')
    await arrivesAt('bluetoothMng')
    const { pendingPrint } = await import('@/state/pendingPrint')
    expect([await isOpen(), pendingPrint.printSimekyInvoiceAgain]).toEqual([false, true])
  })

  test('gets one invoice for a payment at a time, and hears why it failed', async () => {
    await startAs(SIMKEY_MERCHANT)
    const { simKeyRequestInvoice } = await import('@/invoice/simkey/simkey')
    const reply = holdAction('switchSimkeyInvoice')
    // Not awaited, because the held action keeps the requests open. The second B1 meets one in
    // progress and is dropped, while B2 is another payment and goes through.
    for (const orderId of ['B1', 'B1', 'B2']) void simKeyRequestInvoice('5.30', orderId)
    await settled()
    expect(handedTo('switchSimkeyInvoice').map(({ orderId }) => orderId)).toEqual(['B1', 'B2'])
    await reply({ result: 'error', msg: '发票已用完' })
    expect(await told()).toBe('温馨提示: 发票已用完')
  })

  test("an employee's payment is invoiced without the right only where nobody is asked", async () => {
    await startAs(SIMKEY_MERCHANT)
    // Replaces the rights with a list that lacks the one for invoices. Payments then end like any
    // other merchant's, until the direct setting below skips the question and the invoice is
    // requested all the same.
    localStorage.setItem('jurStr', 'system_pay system_order')
    await openCashier('530')
    expect(await payCash()).toBe('温馨提示: 收款成功')
    expect([await told('扫一扫'), await told('收款码')]).toEqual(['收款成功: 成功收款5.30元，来自微信支付', ''])
    expect(handedTo('switchSimkeyInvoice')).toEqual([])
    localStorage.setItem('merchant_config', '{"pos_trans_2_invoice_direct":"1"}')
    expect([await payCash(), handedTo('switchSimkeyInvoice').length]).toEqual(['', 1])
  })

  test('on iOS is like any other', async () => {
    await startAs(SIMKEY_MERCHANT, { platform: 'IOS' })
    await openCashier('530')
    expect(await payCash()).toBe('温馨提示: 收款成功')
  })
})

test("the arrow refreshes the day's figures, the back key only hides", async () => {
  await startAs(MERCHANT)
  const refreshes = () => backend.sentTo('/api/bizApp/statistic/panel').length
  // The start of the app may already have loaded the figures, so only the difference counts.
  const before = refreshes()
  await openCashier()
  phone.pressBack()
  await settled()
  expect([await isOpen(), refreshes()]).toEqual([false, before])
  await openCashier()
  document.querySelector<HTMLElement>('.van-popup .van-nav-bar__left')!.click()
  await settled()
  expect([await isOpen(), refreshes()]).toEqual([false, before + 1])
})

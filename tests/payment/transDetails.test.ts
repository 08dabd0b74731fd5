/*
 * Checks the payment detail screen: its rows, refunds by both routes, and the invoices that a
 * payment or a refund leads to. Records are put straight into the simulated ledger of the
 * signed-in merchant, so startAs comes before add and open. Wallet refunds go to the native side
 * after a pause of one second, while cash and card refunds go to the back end; sent adds up both.
 * Timers are faked once the screen is open, and pass then moves through the pause and the
 * 90-second limit. Several tests restart the app to see which open refunds it still remembers.
 */
import { describe, expect, test, vi } from 'vitest'
import type { Trans } from '../../simulator/backend/payments/ledger.ts'
import {
  arrivesAt,
  backend,
  currentScreen,
  deviceChosen,
  fillIn,
  lastTo,
  logged,
  loseAnswerOf,
  lost,
  openScreen,
  pass,
  phone,
  seen,
  settled,
  signedInAs,
  signOut,
  tap,
  tapRow,
  told,
} from '../world'
import {
  EMPLOYEE,
  handedTo,
  holdAction,
  MERCHANT,
  merchantId,
  SIMKEY_MERCHANT,
  startAs,
  useTimers,
  watchMoney,
} from './counter'

const [DETAIL, REFUND, NATIVE] = ['/api/trans/detail', '/api/trans/refund', 'refundPayQRCode']
const [ALIPAY, WECHAT, CARD, CASH] = ['1', '2', '3', '4']
const [ZERO, TOO_MUCH] = ['温馨提示: 退款金额不能为0', '温馨提示: 退款金额不能大于实收金额']
const UNKNOWN = '温馨提示: 无法确认这笔 30 元的退款结果，请查询收款列表确认退款情况，不要重复退款'
const REPEAT = '温馨提示: 这笔收款可能已退款 30 元，请先查询收款列表确认退款情况。是否仍要退款？'

/**
 * Needs a signed-in merchant, whose id it reads. The default of 10,000 cents is a payment of
 * 100.00 yuan, and entries in more replace the defaults.
 */
const add = (walletType: string, more: Partial<Trans> = {}) =>
  backend.shop.payments.add({ merchantId: merchantId(), status: 's', walletType, cents: 10_000, device: 'D7', ...more })
/**
 * Takes the amount as a positive number and stores it negated: 5800 becomes -5800 cents, or 58.00
 * yuan returned. The parent ties it to its payment.
 */
const addRefund = ({ bizOrderNumber, walletType }: Trans, cents: number, more?: Partial<Trans>) =>
  add(walletType, { status: 'r', parent: bizOrderNumber, cents: -cents, ...more })

const open = ({ bizOrderNumber }: Trans) => openScreen('transDetailsView', { bizOrderNumber })
/**
 * The newest dialog comes last in the document. There must be one with an input, or the callers
 * fail on undefined.
 */
const prompt = () => [...document.querySelectorAll<HTMLInputElement>('.van-dialog input')].pop()!
/**
 * Counts in the app's own list of popups, so a closed prompt whose element is still in the
 * document does not count.
 */
const openPrompts = async () =>
  (await import('@/ui/popups')).popups.filter((it) => it.open && it.kind === 'text').length
/**
 * Covers both routes, so a test can prove that nothing left the app whichever one the wallet type
 * takes.
 */
const sent = () => backend.sentTo(REFUND).length + handedTo(NATIVE).length

/**
 * Setting a value from a script fires no event, so the input event is sent by hand; without it the
 * app would not learn of the text.
 */
async function enter(text: string): Promise<void> {
  prompt().value = text
  prompt().dispatchEvent(new Event('input'))
  await settled()
  await tap('确定')
}

async function refund(amount: string): Promise<void> {
  await tapRow('点击退款')
  await enter(amount)
}

/** Opens a payment of 100 yuan. */
async function startWith(walletType: string, login = MERCHANT): Promise<Trans> {
  // The timers are replaced last, so the start and the first load still run on real ones. That
  // first load is one of the detail requests that later tests count.
  await startAs(login)
  const payment = add(walletType)
  await open(payment)
  useTimers()
  return payment
}

describe('the detail', () => {
  test('shows the record and leads to its refunds, their payment and its order', async () => {
    await startAs(MERCHANT)
    const payment = add(WECHAT, { memo: '<i>靠窗</i>', operatorId: '9002', unionOrderId: '77' })
    // With two refunds the user has to choose one from a list, and picking the second shows that
    // the choice is respected.
    const [, second] = [addRefund(payment, 100), addRefund(payment, 200)]
    await open(payment)
    expect(seen()).toContain('收款详情 ¥ 100.00 支付成功')
    expect(seen()).toContain(`实收金额： 100.00元 应收金额： 100.00元 支付流水号： ${payment.bizOrderNumber} 复制`)
    // The memo contains tags that must appear as plain characters and not be rendered as markup.
    expect(seen()).toContain(
      '收款操作员： 李小雨 收款设备编号： D7 支付类型： 微信 结款方式： 收款台 支付状态： 支付成功 备注： <i>靠窗</i>',
    )
    await tap('复制')
    expect(handedTo('copy')).toEqual([payment.bizOrderNumber])

    await tapRow('查看退款详情')
    expect(seen()).toContain('请根据支付流水号选择退款记录')
    await tap(second.bizOrderNumber)
    await expect.poll(seen).toContain(`原支付流水号： ${payment.bizOrderNumber}`)
    await tapRow('查看父支付详情')
    await expect.poll(async () => (await currentScreen()).params).toEqual({ bizOrderNumber: payment.bizOrderNumber })
    await tapRow('查看订单详情')
    await arrivesAt('orderDetailsView')
  })

  test('has the rows that the record and the rights allow', async () => {
    await startAs(MERCHANT)
    const { linkRows } = await import('@/payment/records/detailRows')
    // Writes a row that can be tapped as its label alone and any other as label=text, so one
    // string shows the order, the rows and what is tappable.
    const rows = (record: object, parentInvoices: string[] = []) =>
      linkRows({ bizOrderNumber: '1', ...record }, parentInvoices, false)
        .map(({ label, text, action }) => (action ? label : `${label}=${text}`))
        .join(' ')
    const paid = { txnStatus: 's', ysStatusstr: '支付完成' }
    // walletType may be a number or text. The second case shows that a revoked payment loses its
    // refund row although its txnStatus is still "s".
    expect(rows({ ...paid, walletType: 1, fpqqlsh: '["A"]' })).toBe('退款 发票信息 发票详情')
    expect(rows({ ...paid, walletType: '1', ysStatusstr: '已撤销' })).toBe('发票信息')
    expect(rows({ ...paid, walletType: '4', txnStatus: 'ys' })).toBe('退款')
    expect(rows({ ...paid, walletType: '3' })).toBe('发票信息 现金退款')
    expect(rows({ txnStatus: 'r' })).toBe('')
    // One reversal for two parent invoices leaves the invoice row tappable, as another is still to
    // be reversed. With a single parent invoice the same record is finished, and the row is plain
    // text.
    expect(rows({ txnStatus: 'r', fpqqlsh: '["C"]' }, ['A', 'B'])).toBe('发票信息 发票详情')
    expect(rows({ txnStatus: 'r', fpqqlsh: '["C"]' }, ['A'])).toBe('发票信息=已开票 发票详情')
    // With only this right, the refund, order and invoice detail rows disappear, and the invoice
    // state remains without an action.
    localStorage.setItem('jurStr', 'system_pay ')
    expect(rows({ txnStatus: 's', fpqqlsh: '["A"]', unionOrderId: '7' })).toBe('发票信息=已开票')
  })

  test('that fails to load says so, logs it and can be retried', async () => {
    await startAs(MERCHANT)
    backend.fail(DETAIL)
    await open(add(CASH))
    expect(await told()).toBe('温馨提示: 网络错误')
    expect(logged()).toMatchObject([{ title: '查询收款详情失败', description: '网络错误', service: '1', level: '5' }])
    backend.restore()
    await tap('加载失败，点击重试')
    expect(seen()).toContain('100.00元')
  })
})

describe('a refund', () => {
  test.each([ALIPAY, WECHAT])('to wallet %s goes to the native side after a second', async (walletType) => {
    const { bizOrderNumber } = await startWith(walletType)
    const taken = watchMoney()
    await tapRow('点击退款')
    expect(prompt().value).toBe('100.00')
    // The third decimal is cut off, not rounded: 30.509 becomes 30.50, or 3050 cents. Nothing may
    // be sent until the one-second pause is over.
    await enter('30.509')
    expect([sent(), seen().includes('退款中...')]).toEqual([0, true])
    await pass(1000)
    expect([await told(), taken()]).toEqual(['温馨提示: 退款成功', -3050])
    expect(seen()).toContain('查看退款详情')
    await tapRow('点击退款')
    // The prompt offers what is left after the first refund: 100.00 - 30.50 = 69.50.
    expect(prompt().value).toBe('69.50')
    await tap('取消')
    expect(handedTo(NATIVE)[0].data).toEqual({
      cooperator: '898330201000101',
      bizOrderNumber,
      amount: '30.50',
      tradeType: '2',
      device: '860000000000001',
      unionMerchantId: '1000101',
      operatorId: '1000101',
      unionStoreId: '',
      'User-Agent': '',
      source: '4',
    })
  })

  test.each([CASH, CARD])('of wallet %s is recorded as cash, in parts, to the last cent', async (walletType) => {
    const { bizOrderNumber } = await startWith(walletType)
    const taken = watchMoney()
    // Empty, zero and negative input share one refusal, and one cent too many gets the other. In
    // no case may a prompt stay open or a request go out.
    for (const [amount, refusal] of [
      ['', ZERO],
      ['0.00', ZERO],
      ['-5', ZERO],
      ['100.01', TOO_MUCH],
    ]) {
      await refund(amount!)
      expect([await told(), await openPrompts(), sent()]).toEqual([refusal, 0, 0])
    }
    // The parts make exactly 100.00 yuan: 33.3 + 66.6 + 0.1. The last one passes only if the rest
    // is not spoiled by floating-point error. Leading zeros and a bare decimal point are tidied
    // before sending.
    for (const amount of ['33.3', '066.6', '.1']) {
      await refund(amount)
      expect(await told()).toBe('提示: 退款成功')
    }
    expect(backend.sentTo(REFUND).map(({ fields }) => fields.srcAmt)).toEqual(['33.3', '66.6', '0.1'])
    expect(lastTo(REFUND)).toMatchObject({
      bizOrderNumber,
      merchantInput: 'D7',
      device_id: '860000000000001',
      source: '4',
    })
    // A card refund is sent as wallet type 4, the one for cash; a cash refund leaves the field
    // out.
    expect([lastTo(REFUND)!.walletType, taken()]).toEqual([walletType === CARD ? '4' : undefined, -10_000])
    expect(seen()).toContain('查看退款详情')
  })

  test.each([-30, '30.00'])('counts an earlier one of %s against what is left', async (srcAmt) => {
    await startAs(MERCHANT)
    // The earlier refund comes once as a negative number and once as positive text. Both must
    // count as 30 yuan, leaving 70.
    const result = { bizOrderNumber: 'B1', txnStatus: 's', walletType: 3, srcAmt: 100, refunds: [{ srcAmt }] }
    backend.answer(DETAIL, { code: 0, result })
    backend.answer(REFUND, { code: 1, errmsg: '余额不足' })
    await openScreen('transDetailsView', { bizOrderNumber: 'B1' })
    await refund('70.01')
    // 70.01 is refused while the prompt is still open, so 70 can be entered there. The back end's
    // refusal then proves that the amount got past the app's own check.
    expect([await openPrompts(), seen().includes('退款金额不能大于实收金额')]).toEqual([1, true])
    await enter('70')
    expect([await told(), lastTo(REFUND)!.srcAmt]).toEqual(['温馨提示: 余额不足', '70'])
  })

  test.each([WECHAT, CASH])(
    'of wallet %s is counted from the record as it is right before sending',
    async (walletType) => {
      const payment = await startWith(walletType)
      // Added behind the back of the open screen, which still believes that 100 yuan are left.
      // Only 20 are, so a refund of 30 must be stopped by the fresh read.
      addRefund(payment, 8000)
      await refund('30')
      await pass(1000)
      expect(await told()).toBe(TOO_MUCH)
      // 10 yuan would fit, but without a fresh record nothing may be sent.
      backend.fail(DETAIL)
      await refund('10')
      await pass(1000)
      expect([await told(), sent()]).toEqual(['温馨提示: 网络错误', 0])
    },
  )

  test.each([WECHAT, CASH, CARD])(
    'of wallet %s is not sent when the record no longer offers one',
    async (walletType) => {
      const payment = await startWith(walletType)
      // The ledger's own record is changed, so the screen learns of it only from the read before
      // sending.
      payment.status = 'c'
      await refund('30')
      await pass(1000)
      expect([await told(), sent()]).toEqual(['温馨提示: 该笔收款的状态已变更，当前无法退款', 0])
      // Two detail requests are the first load and that check. The refund row is gone without a
      // third, so the check's answer also refreshes the screen.
      expect([seen().includes('点击退款'), backend.sentTo(DETAIL).length]).toEqual([false, 2])
    },
  )

  test('to a wallet is not sent after a sign-out during its pause', async () => {
    await startWith(WECHAT)
    await refund('30')
    await signOut()
    // Somebody else is signed in when the pause ends; the refund of the person who left must not
    // go out in that session.
    signedInAs(EMPLOYEE)
    await pass(1000)
    expect(sent()).toBe(0)
  })

  test.each([
    [WECHAT, 'the sign-out', signOut],
    [CASH, 'the sign-out', signOut],
    [WECHAT, 'the loss of the network', async () => backend.fail(DETAIL)],
    [CASH, 'the loss of the network', async () => backend.fail(DETAIL)],
  ])('of wallet %s is told also after %s, and nothing covers it', async (walletType, _, happens) => {
    await startWith(walletType)
    // Both routes are held because the wallet type decides which one is used; only the matching
    // one is let go below, after the disturbance.
    const [reply, release] = [holdAction(NATIVE), backend.hold(REFUND)]
    await refund('30')
    await pass(1000)
    await happens()
    await (walletType === CASH ? release() : reply({ result: 'success' }))
    // The two routes title their success differently, so the pattern accepts either. It is
    // anchored, so another message on top would fail the test.
    expect(await told()).toMatch(/^(温馨)?提示: 退款成功$/)
  })

  test.each([WECHAT, CARD])("of wallet %s asks an employee for the manager's password", async (walletType) => {
    await startWith(walletType, EMPLOYEE)
    const PASSWORD = '/api/pos/store/getStoreManager'
    await refund('30')
    expect(prompt().type).toBe('password')
    await enter('123456')
    expect(lastTo(PASSWORD)).toMatchObject({ storeId: '301', password: '123456' })
    expect(await told()).toBe('温馨提示: 密码不正确')
    // A password that could not be checked counts as not given: the refund stops even though
    // 888888 is the right one.
    backend.fail(PASSWORD)
    await refund('30')
    await enter('888888')
    await pass(1000)
    expect([await told(), sent()]).toEqual(['温馨提示: 网络请求失败', 0])

    backend.restore()
    await refund('30')
    await enter('888888')
    await pass(1000)
    expect(await told()).toContain('退款成功')
    // The manager's password permits the refund but does not change who made it. The wallet type
    // decides which request to look in, and String evens out number and text.
    expect(String((handedTo(NATIVE)[0]?.data ?? lastTo(REFUND)).operatorId)).toBe('9002')
  })

  test('asks the store manager for none', async () => {
    await startWith(CASH, '13800000031')
    await refund('30')
    expect(await told()).toBe('提示: 退款成功')
  })

  test('that is unanswered blocks the next, also on a new screen, which then shows the result', async () => {
    await startAs(MERCHANT)
    const payment = add(CASH)
    await open(payment)
    const release = backend.hold(REFUND)
    await refund('30')
    // The new screen has no memory of the tap, so the running refund has to be known outside the
    // screen.
    await (await import('@/ui/navigation')).reload()
    await settled()
    expect(seen()).toContain('退款 退款中...')
    const { refund: again } = await import('@/payment/records/refund')
    // Calls the refund directly, past the row that now only says it is running. It must return
    // without sending, which the count of 1 confirms.
    await again(payment, '30')
    release()
    expect([await told(), sent()]).toEqual(['提示: 退款成功', 1])
    await expect.poll(seen).toContain('查看退款详情')
  })

  test('in cash whose answer is lost is called unknown, and the record shows what happened', async () => {
    await startWith(CASH)
    // The refund is carried out and only its answer is lost. The app must therefore not call it
    // failed, and the reloaded record shows the refund.
    loseAnswerOf(REFUND)
    await refund('30')
    expect(await told()).toBe(UNKNOWN)
    expect(seen()).toContain('查看退款详情')

    // The second refund stays unanswered. At 89 seconds there is still no message; at 90 the
    // result is called unknown.
    backend.hold(REFUND)
    await refund('30')
    expect(await told()).toBe(REPEAT)
    await pass(89_000)
    expect(await told()).toBe('')
    backend.fail(DETAIL)
    await pass(1000)
    // The reload after an unknown result fails too, but it adds no second message; only the screen
    // says so.
    expect([await told(), await told()]).toEqual([UNKNOWN, ''])
    expect(seen()).toContain('加载失败')
  })

  // The columns are the native reply, the message, and the number of extra reads of the record. A
  // clear failure or cancel needs none, while an unknown outcome reads the record once more.
  test.each([
    [() => '{"result":"failed","data":"商户余额不足"}', '温馨提示: 商户余额不足', 0],
    [() => '{"result":"cancel"}', '', 0],
    [() => '{"result":"query_timeout"}', UNKNOWN, 1],
    [() => 'garbled', UNKNOWN, 1],
    [lost, UNKNOWN, 1],
    [() => new Promise<string>(() => {}), UNKNOWN, 1],
  ])('to a wallet with the reply of %s', async (reply, message, reloads) => {
    await startWith(WECHAT)
    phone.answerAction(NATIVE, reply)
    await refund('30')
    await pass(1000)
    await pass(90_000)
    // Two reads are always there, the first load and the check before sending, so they are
    // subtracted.
    expect([await told(), backend.sentTo(DETAIL).length - 2]).toEqual([message, reloads])
    expect(seen()).not.toContain('退款中')
    await refund('30')
    // Only an unknown outcome may hold up the next refund with a question.
    expect(await told()).toBe(reloads ? REPEAT : '')
  })

  test.each([WECHAT, CASH, CARD])(
    'of wallet %s that the app was killed over is repeated only when the user says so',
    async (walletType) => {
      const payment = await startWith(walletType)
      holdAction(NATIVE)
      // Neither route ever answers, so the refund is still open when the app starts again.
      backend.answer(REFUND, () => new Promise(() => {}))
      await refund('30')
      await pass(1000)
      // The restart runs on real timers, as the first start did.
      vi.useRealTimers()
      await startAs(MERCHANT)
      backend.restore()
      phone.answerAction(NATIVE, '{"result":"success"}')
      useTimers()

      // Another payment must not inherit the question: its refund goes out at once as the second
      // request.
      await open(add(walletType))
      await refund('1')
      await pass(1000)
      expect([await told(), sent()]).toEqual([expect.stringContaining('退款成功'), 2])

      await open(payment)
      await refund('20')
      expect(seen()).toContain('可能已退款 30 元')
      await tap('取消')
      await pass(1000)
      expect(sent()).toBe(2)
      await refund('20')
      expect(await told()).toBe(REPEAT)
      await pass(1000)
      expect([await told(), sent()]).toEqual([expect.stringContaining('退款成功'), 3])
      // The accepted repeat succeeded and settled the matter, so the next refund goes out without
      // a question.
      await refund('5')
      await pass(1000)
      expect([await told(), sent()]).toEqual([expect.stringContaining('退款成功'), 4])
    },
  )

  test('in cash that is refused leaves the question about an earlier one only', async () => {
    await startWith(CASH)
    backend.answer(REFUND, { code: 1, errmsg: '余额不足' })
    // Running twice shows that a refused refund leaves nothing behind: the second attempt is not
    // asked about either.
    for (const _ of [1, 2]) {
      await refund('5')
      expect(await told()).toBe('温馨提示: 余额不足')
    }
    backend.fail(REFUND)
    await refund('30')
    expect(await told()).toBe(UNKNOWN)
    backend.answer(REFUND, { code: 1, errmsg: '余额不足' })
    // These refusals concern the new refunds of 5 yuan and say nothing about the lost one of 30,
    // so the question must come back the second time.
    for (const _ of [1, 2]) {
      await refund('5')
      expect([await told(), await told()]).toEqual([REPEAT, '温馨提示: 余额不足'])
    }
  })
})

describe('invoices', () => {
  const INVOICE = '/api/invoice/detail'
  const NOT_REVERSIBLE = '温馨提示: 原发票已作废、已冲红或尚未开具，无法开具负数发票'
  const NOT_NEEDED = '提示: 该笔收款的开票金额未超出实收金额，无需冲红。是否仍要开具负数发票？'
  const invoice = { fpqqlsh: 'A', fplxdm: '026', status: '0', je: '58.00', fpdm: '0330', fphm: '801', groups: '[]' }

  async function openRefund(invoices: string[], login = MERCHANT): Promise<Trans> {
    await startAs(login)
    deviceChosen(login)
    // The payment is 100 yuan and 58 go back, leaving 42. The sample invoice of 58.00 then exceeds
    // what was kept, so reversing it raises no question about need.
    const returned = addRefund(add(CASH, { invoices }), 5800)
    await open(returned)
    return returned
  }

  test('of a payment are issued on the invoice home, and opened by their number', async () => {
    await startAs(MERCHANT)
    const payment = add(CASH, { invoices: ['FP1', 'FP2'] })
    const order = { order_no: payment.bizOrderNumber, order_type: 'trans' }
    await open(payment)
    await tapRow('查看开票详情')
    // Of two invoices the second is picked, so opening the first by default would be noticed. The
    // order goes along to the detail screen.
    await tap('FP2')
    await arrivesAt('invoiceDetailsView')
    expect((await currentScreen()).params).toMatchObject({ fpqqlsh: 'FP2', ...order })
    await open(payment)
    await tapRow('已开票')
    await arrivesAt('naviInvoice')
    expect((await currentScreen()).params).toMatchObject({ item: '100.00', ...order })
  })

  test('of a refund reverse the chosen one, unless it cannot be reversed', async () => {
    const { bizOrderNumber } = await openRefund(['A', 'B'])
    const SELF_SERVICE = '温馨提示: 原发票为自助开票，尚未完成开票或已作废，无法开具负数发票'
    // The reply has to be in place before the row is tapped. Invoice B is chosen from the list,
    // and the result is the message that follows, empty if there is none.
    async function reverse(reply: unknown): Promise<string> {
      backend.answer(INVOICE, reply)
      await tapRow('未开票，点击开票')
      expect(seen()).toContain('请根据发票流水号开具负数发票')
      return told('B')
    }
    expect(await reverse(lost)).toBe('温馨提示: 网络错误')
    expect(logged()).toMatchObject([{ title: '开具负数发票查询原发票失败', service: '2' }])
    expect(await reverse({ code: 0, data: null })).toBe('')
    // An answer with unusable fields is treated like a failed request, so no reversal starts from
    // half-read data.
    for (const garbled of [{ je: null }, { status: {} }])
      expect(await reverse({ code: 0, data: { ...invoice, ...garbled } })).toBe('温馨提示: 网络错误')
    // The status may arrive as a number or as text, and both must be recognised.
    for (const status of [6, '8']) expect(await reverse({ code: 0, data: { ...invoice, status } })).toBe(SELF_SERVICE)
    // Three signs that nothing is left to reverse: status 5, a remaining amount of zero, and
    // status 7 with zero left and a reversal listed.
    for (const gone of [{ status: 5 }, { syfpje: '0.00' }, { status: 7, syfpje: 0, fsfp_ids: ['N'] }])
      expect(await reverse({ code: 0, data: { ...invoice, ...gone } })).toBe(NOT_REVERSIBLE)
    expect((await currentScreen()).name).toBe('transDetailsView')

    for (const fplxdm of ['028', '004'])
      expect(await reverse({ code: 0, data: { ...invoice, fplxdm } })).toBe('温馨提示: 原发票不支持开具负数发票')
    expect(await reverse({ code: 0, data: { ...invoice, status: 9, fphm: null } })).toBe(NOT_REVERSIBLE)
    localStorage.setItem('NB_USER_TYPE', '0')
    // Marks where this attempt's queries begin, so that the check below reads its first one and
    // not one from the refusals above.
    const before = backend.sentTo(INVOICE).length
    // Type 028 was refused before the user type was stored and is accepted now. Status 7 alone
    // does not block a reversal when no remaining amount says that it is used up.
    await reverse({ code: 0, data: { ...invoice, fplxdm: '028', status: 7 } })
    await arrivesAt('invoiceJuan')
    expect(backend.sentTo(INVOICE)[before]!.fields.fpqqlsh).toBe('B')
    expect((await currentScreen()).params).toMatchObject({
      kpje: '-58.00',
      order_no: bizOrderNumber,
      order_type: 'trans',
      fphm: '801',
    })
  })

  test('of a SIM-key device are reversed once for two refunds, although the record lags', async () => {
    await startAs(SIMKEY_MERCHANT)
    const payment = add(CASH, { invoices: ['A'] })
    // This answer stays the same throughout and still claims 58.00 to be reversible after the
    // reversal, so the app has to rely on its own memory.
    backend.answer(INVOICE, { code: 0, data: { ...invoice, id: 'SIMKY', syfpje: '58.00' } })
    const reply = holdAction('switchRedSimkeyInvoice')
    const asked: string[] = []
    // Both refunds exist before the first is opened, so 100 - 30 = 70 yuan were kept. That covers
    // the invoice of 58, which explains the first question; the second refund meets a reversal
    // already under way.
    for (const refunded of [addRefund(payment, 1000), addRefund(payment, 2000)]) {
      await open(refunded)
      await tapRow('未开票，点击开票')
      asked.push(await told())
    }
    expect(asked).toEqual([NOT_NEEDED, ''])
    await reply({ result: 'success' })
    await tapRow('未开票，点击开票')
    expect([await told(), handedTo('switchRedSimkeyInvoice').length]).toEqual([NOT_REVERSIBLE, 1])

    // The knowledge of the reversal must survive a restart and hold for a refund made afterwards.
    await startAs(SIMKEY_MERCHANT)
    await open(addRefund(payment, 500))
    await tapRow('未开票，点击开票')
    expect(await told()).toBe(NOT_REVERSIBLE)
  })

  // The amount is the smaller of refund and invoice: 90 yuan back against an invoice of 50 gives
  // -50.00. The question comes when what was kept covers the invoice: 100 - 30 = 70 against 70.00
  // asks, against 80.00 does not.
  test.each([
    [1000, '100.00', '-10.00', ''],
    [10_000, '100.00', '-100.00', ''],
    [3000, '80.00', '-30.00', ''],
    [3000, '70.00', '-30.00', NOT_NEEDED],
    [9000, '50.00', '-50.00', ''],
  ])('of a refund of %i cents reverse only as much of %s yuan: %s', async (cents, je, kpje, question) => {
    await startAs(MERCHANT)
    deviceChosen(MERCHANT)
    const groups = [{ spmc: '茶', je, se: '0.00', sl: '0' }]
    backend.answer(INVOICE, { code: 0, data: { ...invoice, je, groups } })
    await open(addRefund(add(CASH, { invoices: ['A'] }), cents))
    await tapRow('未开票，点击开票')
    expect(await told()).toBe(question)
    await arrivesAt('invoiceJuan')
    expect((await currentScreen()).params).toMatchObject({ kpje })
    await fillIn({ 请输入手机号或邮箱: 'a@b.cn' })
    await tap('下一步')
    // The goods lines still add up to the whole invoice. A part such as -10.00 of 100.00 therefore
    // differs from them and is asked about, while a whole reversal matches and is not.
    const isPart = kpje !== `-${je}`
    expect(await told()).toBe(isPart ? `提示: 合计金额与商品累计金额不一致，是否以商品累计金额-${je}元开票？` : '')
  })

  test('of a SIM-key device can only be reversed as a whole, which is asked for a part', async () => {
    await startAs(SIMKEY_MERCHANT)
    backend.answer(INVOICE, { code: 0, data: { ...invoice, id: 'SIMKY', je: '100.00' } })
    await open(addRefund(add(CASH, { invoices: ['A'] }), 1000))
    await tapRow('未开票，点击开票')
    // 10 yuan went back, but the device would reverse all 100, so the user must agree first; the
    // cancel below hands nothing over.
    expect(seen()).toContain('本次退款10.00元，将冲红整张发票100.00元，是否继续？')
    await tap('取消')
    expect(handedTo('switchRedSimkeyInvoice')).toEqual([])
  })

  test('of a SIM-key device are reversed by the native side, whatever their type', async () => {
    const { bizOrderNumber } = await openRefund(['A'], SIMKEY_MERCHANT)
    // Type 004 is refused for other invoices, yet here the request gets as far as the device,
    // whose own failure is what the user sees.
    backend.answer(INVOICE, { code: 0, data: { ...invoice, id: 'SIMKY', fplxdm: '004' } })
    backend.answer('/api/invoice/add', { code: 1, errmsg: '设备离线' })
    await tapRow('未开票，点击开票')
    expect(await told()).toBe('温馨提示: 设备离线')
    expect(logged()).toMatchObject([{ title: 'Simkey开具负数发票失败', description: '设备离线' }])

    backend.restore()
    backend.answer(INVOICE, { code: 0, data: { ...invoice, id: 'SIMKY' } })
    await tapRow('未开票，点击开票')
    // The entry at index 1 is the second attempt; the refused first one left no question in its
    // way. The order is the refund's number, and the amount is positive, unlike the negative one
    // on the invoice form.
    expect(handedTo('switchRedSimkeyInvoice')[1]).toMatchObject({
      orderId: bizOrderNumber,
      InvoiceNumber: '801',
      TotalPriceTax: '58.00',
    })
    await expect.poll(seen).toContain('发票信息 已开票')
  })
})

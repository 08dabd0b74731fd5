/*
 * Tests the message cards on the home page and what can be done from them: opening a list,
 * deleting a kind, and making out an invoice for a payment. Login, phone model and stored device
 * decide which cards and choices appear, so most tests begin by setting these. The invoice tests
 * call the action directly and read the sheet it opens. The last test covers the offer to finish a
 * print that was left waiting.
 */
import { describe, expect, test } from 'vitest'
import {
  appears,
  arrivesAt,
  backend,
  currentScreen,
  deviceChosen,
  logged,
  openScreen,
  pass,
  phone,
  seen,
  shownIn,
  tap,
  tapIn,
  told,
  visible,
} from '../world'
import { deletions, longPress, MESSAGES, push, sheet, startAs } from './helpers'

const CONFIG = '/api/posPlat/merchant/config'
/**
 * The first word of each heading is the title, without count or button, so the result shows which
 * cards there are and in what order.
 */
const titles = () => shownIn('.news h2').map((text) => text.split(' ')[0])
const card = (title: string) => visible('.news').find((it) => seen(it).includes(title))!

describe('the cards', () => {
  // The payment card is missing on the K9, and the card for invoices over the limit is missing for
  // the employee.
  test.each([
    ['13800000001', 'MI 9', ['收款消息', '超额发票消息', '抄报税消息']],
    ['13800000001', 'K9', ['超额发票消息', '抄报税消息']],
    ['13800000002', 'MI 9', ['收款消息', '抄报税消息']],
  ])('%s on a %s has %j', async (login, model, shown) => {
    await startAs(login, { model })
    expect(titles()).toEqual(shown)
  })

  test('a push moves its card up and marks it, and a tap on the card opens its list', async () => {
    await startAs('13800000001')
    await push('超额发票')
    // The push brings up a prompt of its own, which has to be dismissed before the cards are
    // looked at.
    await tap('忽略')
    expect(titles()[0]).toBe('超额发票消息')
    expect(seen(card('超额发票'))).toMatch(/\[3条\] 查看更多 FP20260311000087 12800.00 今天/)
    expect(visible('.news .van-badge--dot')).toHaveLength(1)
    card('超额发票').click()
    await arrivesAt('quaryExcessInvoiceMsg')
    // Opening the list is what resets the count of unread messages.
    expect((await import('@/state/unread')).unread.excessInvoiceMsg).toBe(0)
  })

  test.each([
    ['收款消息', '查看更多', 'messageCenter', { tabNo: 1 }],
    ['抄报税消息', '查看', 'messageCenter', { tabNo: 4 }],
    ['超额发票消息', '审批', 'uploadAndCheckDetail', { record: expect.objectContaining({ status: '200' }) }],
  ] as const)('%s: "%s" opens %s', async (title, button, screen, params) => {
    await startAs('13800000001')
    await tapIn(card(title), button)
    await arrivesAt(screen)
    expect((await currentScreen()).params).toEqual(params)
  })

  // After a failure the card shows "--", since [0条] would claim that there are no messages.
  test('without an answer there is no count', async () => {
    backend.fail(MESSAGES)
    await startAs('13800000001')
    expect(seen(card('抄报税'))).toBe('抄报税消息 查看更多 --')
  })

  test('a long press deletes the kind, once the back end has done so', async () => {
    await startAs('13800000001')
    async function deleteAll() {
      await longPress(card('抄报税'))
      await tap('删除')
      expect(await told()).toBe('温馨提示: 确认删除所有系统消息')
    }
    // This answer doesn't count as a deletion, so the card must keep its two messages. The real
    // answer is restored for the second attempt.
    backend.answer(MESSAGES, { code: '0' })
    await deleteAll()
    expect(seen(card('抄报税'))).toContain('[2条]')
    backend.restore()
    await deleteAll()
    expect(deletions().pop()).toMatchObject({
      userName: 'test_vovudOru_id_1000101',
      keys: 'invoice_report_exceed,invoice_report_success',
      is_or_keys: 1,
    })
    expect(seen(card('抄报税'))).toBe('抄报税消息 [0条] 查看更多 暂无抄报税消息')
    // The press ends on a card that a tap would open, so the test makes sure that the list was not
    // opened as well.
    expect((await currentScreen()).name).toBe('tab.dash')
  })
})

describe('"开票" on a payment message', () => {
  // Opens the sheet for a payment and returns its choices; `undefined` means that no sheet came
  // up, while an empty list is a sheet without choices. `delKey` is the flow number that the later
  // screens receive.
  const invoice = async (srcAmt = '+12.50') => {
    const { invoiceActionSheet } = await import('@/home/messages/actions')
    invoiceActionSheet({ ext: '', srcAmt, delKey: '1000177', unionOrderId: '77' })
    return sheet()
  }

  // The choices depend on the login, the device type and the invoice kinds together. With type 2
  // and the kinds 026 and 004 the merchant gets the electronic, self-service and special invoice;
  // the employee with 026 and 007 gets just the electronic one, and with 007 alone nothing.
  test.each([
    ['13800000001', '2', ['026', '004'], ['电子发票', '自助开票', '平推专票']],
    ['13800000001', '1', ['025', '007', '026'], ['电子发票', '自助开票', '卷式发票']],
    ['13800000023', '0', ['026', '007'], ['电子发票', '平推普票（预申请开票）']],
    ['13800000027', '1', ['025'], ['卷式发票', 'simkey开票']],
    ['13800000002', '2', ['026', '007'], ['电子发票']],
    ['13800000002', '2', ['007'], []],
  ])('%s with a device of type %s and %j chooses from %j', async (login, devicetype, fplxes, choices) => {
    await startAs(login)
    deviceChosen(login, { devicetype, fplxes })
    expect(await invoice()).toEqual(choices)
  })

  // The sign is taken off the amount, so +12.50 arrives as 12.50. `isCodeInvoice` is set for the
  // self-service choice and not for the printed one.
  test.each([
    ['+12.50', '自助开票', { fplxdm: '026', kpje: '12.50', isCodeInvoice: 'true' }],
    ['3.00', '平推普票', { fplxdm: '007', kpje: '3.00', isCodeInvoice: undefined }],
  ])('%s as %s opens the entry screen for the whole flow number', async (amount, choice, params) => {
    await startAs('13800000001')
    await invoice(amount)
    await tap(choice)
    await arrivesAt('invoiceJuan')
    expect((await currentScreen()).params).toMatchObject({ ...params, order_no: '1000177', order_type: 'trans' })
  })

  test("a refund's message opens its payment detail", async () => {
    await startAs('13800000001')
    // A negative amount is a refund, for which no invoice can be chosen, so no sheet opens.
    expect(await invoice('-3.00')).toBeUndefined()
    await arrivesAt('transDetailsView')
    expect((await currentScreen()).params).toEqual({ bizOrderNumber: '1000177' })
  })

  test("a refund's message needs the payment right besides the invoice right", async () => {
    await startAs('13800000002')
    // Leaves the employee just the invoice right. That is enough to get past the first check, but
    // the refund leads to a payment screen, which is then refused.
    localStorage.setItem('jurStr', 'system_invoice ')
    await invoice('-3.00')
    expect(await told()).toBe('温馨提示: 该账号没有支付权限')
  })

  test('a refused query leaves the stored device in force; without one the user is sent to configure it', async () => {
    await startAs('13800000001')
    // The query for the device is refused throughout this test. The first attempt works from the
    // stored device, and the second has nothing to fall back on.
    backend.answer(CONFIG, { code: 1 })
    deviceChosen('13800000001')
    expect(await invoice()).toContain('电子发票')
    await tap('取消')
    localStorage.removeItem('invoice_device_config')
    expect(await invoice()).toBeUndefined()
    expect(await told()).toBe('提示: 请先去开票配置页面，配置开票设备,并保存')
    await arrivesAt('invoiceConfig')
  })

  test('a SIM-key user needs no device', async () => {
    await startAs('13800000027')
    backend.answer(CONFIG, { code: 1 })
    // Neither the back end nor the storage knows a device now, yet the choice must still be
    // offered.
    localStorage.removeItem('invoice_device_config')
    expect(await invoice()).toEqual(['simkey开票'])
    await tap('simkey开票')
    const [call] = phone.callsOf('AppVersion.switchSimkeyInvoice')
    expect(call.arguments[0]).toMatchObject({ paymoney: '12.50', orderId: '1000177' })
  })

  test.each([
    ['13800000001', '提示: 网络请求错误'],
    ['13800000030', '温馨提示: 该账号没有开票权限'],
  ])('without a network %s is told "%s"', async (login, alert) => {
    await startAs(login)
    // Without a path the whole back end fails. The second login is still told about its missing
    // right and not about the network, and neither case may leave a log entry.
    backend.fail()
    expect(await invoice()).toBeUndefined()
    expect(await told()).toBe(alert)
    expect(logged()).toEqual([])
  })
})

test('the home page offers a waiting print until it is printed, and not for a visit to the printer screen', async () => {
  const OFFER = '存在尚未打印的发票，是否继续打印？'
  await startAs('13800000027')
  const { pendingPrint } = await import('@/state/pendingPrint')
  const { back } = await import('@/ui/navigation')
  // Opens a screen and goes back from it, since it is the return to the home page that brings up
  // the offer.
  async function returnFrom(screen: 'bluetoothMng' | 'settingMng') {
    await openScreen(screen)
    await pass(400)
    void back()
    await arrivesAt('tab.dash')
    await pass(400)
  }
  await returnFrom('bluetoothMng')
  expect(seen()).not.toContain(OFFER)

  pendingPrint.printSimekyInvoiceAgain = true
  await returnFrom('settingMng')
  await appears(OFFER)
  // Declining leaves the flag set, so the offer has to come back at the next return.
  await tap('取消')
  phone.answerAction('printSimkeyInvoice', '{"result":"success"}')
  await returnFrom('settingMng')
  expect(await told()).toBe(`温馨提示: ${OFFER}`)
  // Only a print reported as successful clears the flag.
  await expect.poll(() => pendingPrint.printSimekyInvoiceAgain, { timeout: 20_000 }).toBe(false)
})

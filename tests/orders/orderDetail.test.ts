/*
 * Checks what the order detail screen shows and where its links lead: odd or missing fields, the
 * receipt, a failed load, the cashier, an employee's rights, and invoices. Tests that need a
 * special record answer the detail request themselves and open the order U1; the others open an
 * order of the simulated shop. Each test signs in first, and changes to the rights or to the
 * printer come before the step that reads them.
 */
import { describe, expect, test } from 'vitest'
import { EMPLOYEE, handedTo, holdAction, MERCHANT, startAs, useTimers } from '../payment/counter'
import {
  appears,
  arrivesAt,
  backend,
  currentScreen,
  deviceChosen,
  goBackTo,
  lastTo,
  logged,
  openScreen,
  pass,
  phone,
  screenName,
  seen,
  tap,
  tapRow,
  told,
} from '../world'
import { count, DETAIL, footer, openOrder, openRecord, ORDER, orderOf, shown } from './helpers'

/**
 * The form in which an order carries its goods: JSON, encoded as for a URI.
 */
const encoded = (items: unknown) => encodeURIComponent(JSON.stringify(items))

test('the text "null", empty and absent fields each show in their way, and the printer gets the whole reply', async () => {
  await startAs(MERCHANT)
  const menuItems = encoded([{ itemName: '<b>茶</b>', num: 2, price: 3.5 }])
  await openRecord({
    orderStatus: 1,
    menuItems,
    receiverContacts: 'null',
    receiverPhone: '',
    originDeliveryFee: 'null',
    title: 'null',
  })
  // The text "null" becomes "无" or, for the delivery fee, "0.00"; empty and absent ones show as
  // "-", and the absent write-off amount as 0. The tags in the goods' name must appear as text,
  // not take effect as markup.
  for (const text of [
    '名称 数量 单价 <b>茶</b> 2 3.5 核销金额： 0',
    '合计： -',
    '配送费： 0.00',
    '配送方式： 未选择',
    '联系人： 无 联系方式： - 配送地址： -',
  ])
    expect(shown()).toContain(text)
  await tap('打印小票')
  // The printer gets the replaced words, not the text "null", while the empty phone number stays
  // empty. The goods are added as rows of texts, and the total counts rows, not pieces: one row of
  // 2 gives 1.
  const result = {
    orderStatus: 1,
    menuItems,
    receiverContacts: '无',
    receiverPhone: '',
    originDeliveryFee: '0.00',
    title: '无',
  }
  // The unknown field "extra" beside the result must survive, since the whole reply is handed
  // over.
  expect(phone.callsOf('AppVersion.printOrderDetail')[0].arguments).toEqual([
    { code: 0, extra: 'kept', result: { ...result, goods: [['<b>茶</b>', '2', '3.5']], totalNumber: 1 } },
    1,
  ])
})

test('the delivery way is the one that the back end names', async () => {
  await startAs(MERCHANT)
  await openOrder(ORDER.ownJd)
  expect(shown()).toContain('配送方式： 京东-商家自送')
})

// Absent goods still print. The others fail at different steps: a cut-off escape cannot be
// decoded, an open bracket is no JSON, and a list of plain texts holds no goods. The broken
// invoice field must not stop the page either; it still reads as invoiced.
test.each([
  [null, '', 1],
  ['%E0%A4%A', '温馨提示: 商品信息无法读取，不能打印小票', 0],
  ['[1,2', '温馨提示: 商品信息无法读取，不能打印小票', 0],
  [encoded(['茶']), '温馨提示: 商品信息无法读取，不能打印小票', 0],
])('with the goods %j the rest shows, and printing says "%s"', async (menuItems, alert, receipts) => {
  await startAs(MERCHANT)
  await openRecord({ orderStatus: 1, menuItems, fpqqlsh: '{' })
  expect(shown()).toMatch(/配送费： 0 .*开票信息： 已开票/)
  expect([await told('打印小票'), handedTo('printOrderDetail').length]).toEqual([alert, receipts])
})

test('a printer without paper is told and logged; without a printer the pairing opens', async () => {
  await startAs(MERCHANT)
  await openOrder(ORDER.accepted)
  phone.printer.hasPaper = false
  expect(await told('打印小票')).toBe('温馨提示: 打印机缺纸')
  expect(logged().pop()).toMatchObject({ service: '3', title: '订单打印小票失败', description: '打印机缺纸' })
  // The paper is still missing at the second tap, yet the pairing screen opens instead of the
  // alert.
  phone.printer.isBluetoothOn = false
  await tap('打印小票')
  await arrivesAt('bluetoothMng')
})

test('a silent printer is told as unknown after 30 s, and holds neither the overlay nor the app', async () => {
  await startAs(MERCHANT)
  await openOrder(ORDER.accepted)
  // The clock is taken over only once the order is open, so that its loading runs in real time.
  useTimers()
  const reply = holdAction('printOrderDetail')
  await tap('打印小票')
  // One millisecond short of the limit the overlay still stands and nothing is told; the next one
  // makes it 30,000.
  await pass(29_999)
  expect([await told(), seen().includes('打印小票中...')]).toEqual(['', true])
  await pass(1)
  expect([await told(), seen().includes('打印小票中...')]).toEqual(['温馨提示: 打印结果未知，请查看打印机', false])
  const { isOwnScreenUp } = await import('@/platform/ownScreens')
  expect(isOwnScreenUp()).toBe(false)
  // The answer arrives after the user has been told that the result is unknown. It must neither
  // raise an alert nor lead away to the pairing.
  await reply({ result: 'needconnect' })
  expect([await told(), await screenName()]).toEqual(['', 'orderDetailsView'])
  await tap('打印小票')
  // The second tap reaches the printer, so the one that was given up blocks nothing.
  expect(handedTo('printOrderDetail')).toHaveLength(2)
})

test('a failed load is told, offers no button, and can be tried again', async () => {
  await startAs(MERCHANT)
  // A success code without a result counts as a failed load. The ways are not asked for then, and
  // no button is offered, as there is no order to act on.
  backend.answer(DETAIL, { code: 0, result: null })
  await openOrder(ORDER.new)
  expect([await told(), footer(), count('/api/delivery/merchant/logistics')]).toEqual(['温馨提示: 网络错误', [], 0])
  expect(logged().pop()).toMatchObject({ title: '查询订单详情失败', description: '网络请求失败' })
  backend.restore()
  await tap('加载失败，点击重试')
  expect(footer()).toEqual(['拒单', '接单'])
})

test('an unpaid order is collected at the cashier, and then shows as paid', async () => {
  await startAs(MERCHANT)
  const unionOrderId = await openOrder(ORDER.unpaid)
  await tap('未支付(点击收款)')
  await appears('收款码')
  await tap('扫一扫')
  // The payment takes its time, so the page is polled for up to ten seconds.
  await expect.poll(shown, { timeout: 10_000 }).toContain('支付状态： 已支付')
  expect(backend.shop.payments.of(1000101)[0]).toMatchObject({ unionOrderId, status: 's' })
})

test.each([
  ['system_order', [], false],
  ['system_order system_pay', ['未支付(点击收款)'], false],
  ['system_order system_invoice', ['无'], true],
])('an employee with %s can tap %j', async (rights, links, seesInvoices) => {
  await startAs(EMPLOYEE)
  // The rights are read from storage when the screen opens, so they are set after signing in and
  // before the order is opened.
  localStorage.setItem('jurStr', rights)
  await openOrder(ORDER.unpaid)
  const tappable = [...document.querySelectorAll('.facts button')].map((it) => seen(it))
  // The copy buttons are left out; what remains are the links that depend on a right.
  expect(tappable.filter((text) => text !== '复制')).toEqual(links)
  await openOrder(ORDER.invoiced)
  expect(shown().includes('查看开票详情')).toBe(seesInvoices)
})

test('without the orders right a message opens nothing, and stays', async () => {
  await startAs(EMPLOYEE)
  await openScreen('quaryThirdOrderMsg')
  await tapRow(orderOf(ORDER.new).unionOrderId)
  expect(await told()).toBe('温馨提示: 该账号没有订单权限')
  // The last request to this path is still the one for the list, so the refused tap sent nothing
  // more there.
  expect([count(DETAIL), lastTo('/api/push/send')!.apiKey]).toEqual([0, 'getNotificationList'])
})

describe('invoices', () => {
  test('what was paid is invoiced, on a new form each time', async () => {
    await startAs(MERCHANT)
    // The total and the paid amount differ on purpose: the form must get 28.00, not 30.
    await openRecord({ totalAmount: '30', paidAmount: '28.00' })
    await tap('无')
    expect(seen()).toContain('选择开票方式 电子发票 自助开票 平推普票 平推专票')
    await tap('自助开票')
    await arrivesAt('invoiceJuan')
    const first = (await currentScreen()).params
    expect(first).toMatchObject({
      fplxdm: '026',
      kpje: '28.00',
      order_no: 'U1',
      order_type: 'order',
      isCodeInvoice: 'true',
    })
    await goBackTo('orderDetailsView')
    await tap('无')
    await tap('平推专票')
    await arrivesAt('invoiceJuan')
    // Another stamp marks a new form, so nothing entered on the first one can come back.
    expect((await currentScreen()).params.datestamp).not.toBe(first.datestamp)
  })

  test('an amount of 0 is refused', async () => {
    await startAs(MERCHANT)
    // It is the total that is tested for 0; the 5 that was paid does not make up for it.
    await openRecord({ totalAmount: '0.00', paidAmount: '5' })
    expect(await told('无')).toBe('温馨提示: 订单金额为0，无法开票')
  })

  test('a lost query stops; after a refused one the stored device counts', async () => {
    const CONFIG = '/api/posPlat/merchant/config'
    await startAs(MERCHANT)
    await openRecord({ totalAmount: '5' })
    // A request that fails ends the matter with an alert. A reply that refuses, as below, falls
    // back on the device stored on the phone, and asks for the set-up when there is none.
    backend.fail(CONFIG)
    expect(await told('无')).toBe('提示: 网络请求错误')
    backend.answer(CONFIG, { code: 1 })
    localStorage.removeItem('invoice_device_config')
    await tap('无')
    expect(seen()).toContain('请先去开票配置页面，配置开票设备,并保存')
    await tap('取消')
    // The stored device knows a single type, so the sheet shrinks to that one.
    deviceChosen(MERCHANT, { fplxes: ['004'] })
    await tap('无')
    expect(seen()).toContain('选择开票方式 平推专票 取消')
  })

  test('one invoice opens at once, and of several one is chosen', async () => {
    await startAs(MERCHANT)
    await openOrder(ORDER.invoiced)
    await tap('查看开票详情')
    await arrivesAt('invoiceDetailsView')
    await appears('龙井茶')
    // The field holds its list as JSON text. With two entries a choice comes first, and the chosen
    // number is handed to the next screen.
    await openRecord({ fpqqlsh: '["A1","B2"]' })
    await tap('查看开票详情')
    await tap('B2')
    await arrivesAt('invoiceDetailsView')
    expect((await currentScreen()).params.fpqqlsh).toBe('B2')
  })
})

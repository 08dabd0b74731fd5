/*
 * Drives the invoice detail screen against a simulated backend and phone, from opening a record to
 * what its buttons set off. A test usually logs in, opens a record with openDetail, taps, and then
 * compares the dialogs, the footer and the requests that were sent. Records belong to the
 * simulated backend, so a void there shows up in the object that openDetail returned. Many tests
 * hold, falsify or lose an answer, because voiding and issuing must neither run twice nor claim a
 * result that isn't known. Time is moved on with pass, so waits of a minute cost nothing.
 */
import { describe, expect, test } from 'vitest'
import { arrivesAt, backend, lastTo, logged, lost, phone, seen, settled, tap, told } from '../../world'
import {
  answer,
  device,
  EMPLOYEE,
  ISSUE,
  ISSUE_NOW,
  MERCHANT,
  NINGBO,
  pass,
  PLATFORM_11,
  polls,
  startAs,
  tapAndWait,
  waitOut,
} from '../issue/confirming'
import { currentParams, DETAIL, DISCARD, footer, goBack, invoice, loseAnswer, open, openDetail } from './records'

const PRINT = '/api/invoice/print'
const NO_DEVICE = '提示: 请先去开票配置页面，配置开票设备,并保存'
const lastLog = () => logged().at(-1)

describe('what is shown', () => {
  test('prices and amounts include tax, and empty values leave no row', async () => {
    await startAs(MERCHANT)
    // First line: 88.50 + 11.50 gives 100.00, and 29.4985250737 × 1.13 gives 33.333333. The second
    // has no quantity, so its price is left out, and the text 'undefined' as spbmjc adds no
    // prefix. The last line brings hsdj and hsje, which are shown as they are instead of being
    // worked out from dj and je.
    const groups = [
      { fphxz: '2', spmc: '龙井', spbmjc: '茶', spsl: '3', dj: '29.4985250737', je: '88.50', se: '11.50', sl: '0.13' },
      { fphxz: 1, spmc: '龙井', spbmjc: 'undefined', spsl: '', dj: '5', je: '-8.85', se: '-1.15', sl: '0.13' },
      { fphxz: '0', spmc: '服务', spsl: '', dj: '10', je: '10', se: '0.6', sl: '0.06' },
      { fphxz: '0', spmc: '水', spsl: '1', dj: '1', hsdj: '2.000', hsje: '2.01', je: '1', se: '0', sl: '0' },
    ]
    // The text 'null' counts as empty, so the buyer gets no number row. With fplxdmstr empty, the
    // type name is still found, and tspz 08 adds its own prefix.
    await openDetail(invoice('007', '0', { groups, fplxdmstr: '', tspz: '08', ghdwsbh: 'null' }))
    expect(seen()).toContain('金额(含税) *茶*龙井 33.333333 3 100.00 龙井 -10.00 服务 10 10.60 水 2.000 1 2.01')
    expect(seen()).toContain('开票类型： 成品油增值税平推普票')
    expect(seen()).toContain('失败原因： 无')
    expect(seen()).not.toMatch(/识别码|备注|原发票详情|负数发票详情|点击发送|微信卡包/)
    await tap('复制')
    expect(phone.callsOf('AppVersion.copy')).toEqual([{ arguments: [invoice('007', '0').fpqqlsh] }])
  })

  test('an invoice under way has a notice and no buttons; a self-service invoice has its QR code', async () => {
    await startAs(MERCHANT)
    // An errmsg left from an earlier attempt must not be shown as the reason while the invoice is
    // under way.
    await openDetail(invoice('026', '100', { errmsg: '旧的原因' }))
    expect(seen()).toMatch(/预计24小时内开具完成.*开票状态： 开具中 失败原因： 无/)
    expect(footer()).toBe('')
    const { fpqqlsh } = await openDetail(invoice('026', '6'))
    expect(lastTo('/api/invoice/self_service/url')).toMatchObject({ fpqqlsh, shId: '1000101' })
    expect(document.querySelector<SVGElement>('.qr-code')!.dataset.text).toContain(fpqqlsh)
    expect(seen()).not.toContain('微信卡包')
  })

  test('a failed load is reported and can be repeated; a missing invoice says so', async () => {
    await startAs(MERCHANT)
    backend.fail(DETAIL)
    // The unreadable groups matter after the retry: the amount appears, but the footer stays empty
    // because no action may start from lines that can't be read.
    await openDetail(invoice('007', '0', { groups: 'no JSON' }))
    expect([await told(), footer()]).toEqual(['温馨提示: 网络错误', ''])
    expect(lastLog()).toMatchObject({ title: '发票详情查询失败', description: '网络错误', level: '5' })
    backend.restore()
    await tap('加载失败，点击重试')
    expect([seen().includes('发票金额： 268.00'), footer()]).toEqual([true, ''])
    // An unknown serial number gives an answer without a record, which is told apart from a failed
    // load and offers no retry text here.
    await openDetail({ fpqqlsh: '404' })
    expect(seen()).toContain('未查询到数据')
  })

  test('links lead to the negative invoices, back to the reversed one, and to what the user may see', async () => {
    await startAs(EMPLOYEE)
    const negative = device().invoices.find(({ yfphm }) => yfphm)!
    await openDetail(Object.assign(negative, { order_type: 'order', order_no: 'A1' }))
    // The record carries an order number, but this login isn't offered the link; the merchant in
    // the next test is.
    expect(seen()).not.toContain('查看订单详情')
    await tap('查看原发票详情')
    await pass(1400)
    // The negative invoice knows the reversed one by yfphm and yfpdm alone, so the request must go
    // by number and code. A serial number in it would be that of the wrong invoice.
    expect(lastTo(DETAIL)).toMatchObject({ fphm: negative.yfphm, fpdm: negative.yfpdm })
    expect(lastTo(DETAIL)).not.toHaveProperty('fpqqlsh')
    await tap('查看负数发票详情')
    await pass(1400)
    expect(seen()).toContain(`发票金额： ${negative.je}`)

    // With two serial numbers the link can't decide where to lead, so a list asks for one. Above,
    // the single negative invoice opened directly.
    const fsfp_ids = ['111', negative.fpqqlsh]
    await openDetail(invoice('007', '0', { fsfp_ids, order_type: 'trans', order_no: 'T1' }))
    await tap('查看负数发票详情')
    expect(seen()).toContain('请根据发票流水号选择发票记录')
    await tap('111')
    await pass(1400)
    expect(await currentParams()).toMatchObject({ fpqqlsh: '111' })
    await goBack()
    await tap('查看支付详情')
    await arrivesAt('transDetailsView')
    expect(await currentParams()).toMatchObject({ bizOrderNumber: 'T1' })
  })

  test("an order's invoice leads to the order", async () => {
    await startAs(MERCHANT)
    const { unionOrderId } = backend.shop.orders[0]!
    await openDetail(invoice('007', '0', { order_type: 'order', order_no: unionOrderId }))
    await tap('查看订单详情')
    await arrivesAt('orderDetailsView')
    expect(lastTo('/api/order/detail')).toMatchObject({ unionOrderId })
  })

  // Counts the requests for the detail: none for the handed-over record and none after the void,
  // then one when the user comes back from another screen.
  test('a record that was handed over is loaded only on a return', async () => {
    await startAs(MERCHANT)
    const { openInvoiceRecord } = await import('@/invoice/stored/openInvoice')
    // The promise is dropped on purpose, since arrivesAt does the waiting for the screen.
    void openInvoiceRecord({ ...invoice('007', '0'), scbz: '1' } as never)
    await arrivesAt('invoiceDetailsView')
    await told('作废发票')
    await told()
    await open('invoiceQuotaConfig')
    await goBack()
    expect([footer(), seen().includes('开票状态： 发票作废'), backend.sentTo(DETAIL).length]).toEqual([
      '复制开票',
      true,
      1,
    ])
  })
})

describe('voiding', () => {
  // The name in zfr comes from the record if it has one, as in the last row, from the kpr stored
  // for the shop in the second, and is '管理员' when neither exists.
  test.each([
    [MERCHANT, DISCARD, {}, {}, '管理员'],
    [MERCHANT, DISCARD, { Invoice_Info_Con1000101: { kpr: '小李' } }, {}, '小李'],
    [PLATFORM_11, '/api/invoice/fpzf', {}, { zfr: '老王' }, '老王'],
  ])('%s posts to %s once, however slow the device is', async (login, path, stored, changes, zfr) => {
    await startAs(login, stored)
    const record = await openDetail(invoice('007', '0', { je: '113.00', se: '13.00', ...changes }))
    // Keeps the request unanswered until release is called, which plays the slow device.
    const release = backend.hold(path)
    await tap('作废发票')
    expect(await told('作废发票')).toBe('温馨提示: 请仔细核对信息后再作废')
    await pass(60_000)
    // The second tap finds the void still running: it opens no dialog, hence the empty text, and
    // the caption shows the progress. A time limit that freed the button after a minute would
    // allow a second request.
    expect([await told('作废发票'), seen().includes('作废中...')]).toEqual(['', true])
    release()
    expect([await told(), footer(), record.status]).toEqual(['提示: 发票已作废', '复制开票', '5'])
    expect(seen()).toContain('开票状态： 发票作废')
    const { fphm, fpdm, jsbh } = record
    // toMatchObject compares the length of an array too, so this also proves that a single request
    // was sent. hjje is the amount without tax: 113.00 − 13.00 = 100.00.
    expect(backend.sentTo(path)).toMatchObject([
      { fields: { zflx: '', zfr, hjje: '100.00', fplxdm: '007', fphm, fpdm, jsbh } },
    ])
  })

  // The text '0' is no success, unlike the number 0. In the last row undefined means that no entry
  // with this title is expected in the log.
  test.each([
    [MERCHANT, { code: 1, errmsg: '已跨月' }, '已跨月', '已跨月'],
    [MERCHANT, { code: '0' }, '网络请求失败', ''],
    [MERCHANT, lost, '网络请求失败', ''],
    [PLATFORM_11, { code: 1, errmsg: '已跨月' }, '已跨月', '已跨月'],
    [PLATFORM_11, lost, '网络请求失败', undefined],
  ])('%s is told when it failed (%#)', async (login, reply, said, description) => {
    await startAs(login)
    await openDetail(invoice('007', '0'))
    // Both paths get the reply, so a row needn't say which one its login uses. The detail can
    // still be loaded, and as it shows the invoice unchanged, a lost answer can be reported as a
    // plain failure.
    for (const path of [DISCARD, '/api/invoice/fpzf']) backend.answer(path, reply)
    await told('作废发票')
    expect([await told(), footer()]).toEqual([`温馨提示: ${said}`, '补打发票 作废发票 负数发票 复制开票'])
    expect(logged().find(({ title }) => title === '作废发票失败')?.description).toBe(description)
  })

  test('a voided self-service invoice loses its QR code and its colour, and keeps the other buttons', async () => {
    await startAs(MERCHANT)
    // An electronic invoice with status 6 has no void button; changing the type to 007 gives the
    // self-service record one.
    await openDetail(invoice('026', '6', { fplxdm: '007' }))
    backend.answer(DISCARD, { code: 0 })
    await told('作废发票')
    await told()
    expect([document.querySelector('.qr-code'), footer()]).toEqual([null, '补打二维码 复制开票'])
    expect(document.querySelector('.summary div')!.getAttribute('style')).toContain('--app-soft')
  })

  // None of these reloads carries a status: one is lost, one is empty and one has just a number.
  // The screen then knows neither outcome and must warn instead of reporting a failure.
  test.each([lost, { code: 0, data: null }, { code: 0, data: { fphm: '1' } }])(
    'a lost answer and the reload %j leave it open whether the invoice is void',
    async (reload) => {
      await startAs(MERCHANT)
      await openDetail(invoice('007', '0'))
      backend.fail(DISCARD)
      backend.answer(DETAIL, reload)
      await told('作废发票')
      expect(await told()).toBe('温馨提示: 网络请求失败，发票可能已作废，请稍后在“发票查询”中核对')
    },
  )

  // Before the void this record offers the PC print button in place of the ordinary one, and
  // neither may remain.
  test("an invoice of the PC print assistant can't be printed once it is void", async () => {
    await startAs(MERCHANT)
    await openDetail(invoice('007', '0', { is_apply: '2' }))
    await told('作废发票')
    expect([await told(), footer()]).toEqual(['提示: 发票已作废', '复制开票'])
  })

  // loseAnswer lets the backend do the work and drops its reply. The reload finds the invoice
  // void, so success is reported and no error.
  test('after a lost answer the invoice is shown as it is', async () => {
    await startAs(MERCHANT)
    await openDetail(invoice('007', '0'))
    loseAnswer(DISCARD)
    await told('作废发票')
    expect([await told(), footer()]).toEqual(['提示: 发票已作废', '复制开票'])
  })
})

// A reply can have code 0 and still lack a usable link. A first good print sets the count of phone
// calls to 1, and it must stay there after the bad reply.
test.each([{ code: 0 }, { code: 0, url: '' }, { code: 0, url: {} }])(
  'the link reply %j prints no ticket',
  async (reply) => {
    await startAs(MERCHANT, { deviceInfo: { model: 'N910' } })
    await openDetail(invoice('026', '6'))
    await told('补打二维码')
    expect(await told()).toBe('温馨提示: 打印成功')
    backend.answer('/api/invoice/self_service/url', reply)
    await told('补打二维码')
    expect([phone.callsOf('AppVersion.printCodeInvoice').length, lastLog()?.title]).toEqual([1, '补打二维码失败'])
  },
)

test('a SIM-key ticket gets the text of its lines as it came', async () => {
  await startAs(MERCHANT)
  // Reading and writing this text again would turn the escape into the character and 1.50 into
  // 1.5. Comparing the exact string therefore shows that it was passed on untouched.
  const groups = '[{"spmc": "\\u8336", "je": 1.50}]'
  await openDetail(
    Object.assign(
      device().invoices.find(({ id }) => id === 'SIMKY')!,
      { groups },
    ),
  )
  await tap('打印小票')
  expect(phone.callsOf('AppVersion.printSimkeyInvoice')[0].arguments[0].groups).toBe(groups)
})

test('a reprint waits for a slow device, and falls back to the stored device number', async () => {
  await startAs(MERCHANT)
  const { fpqqlsh } = await openDetail(invoice('007', '0', { jsbh: '' }))
  // Code '0' as text counts as a failure here as well, and the button must be usable again
  // afterwards.
  backend.answer(PRINT, { code: '0' })
  await tap('补打发票')
  expect(await told('确认')).toBe('温馨提示: 网络请求失败')
  expect(lastLog()).toMatchObject({ title: '补打发票失败', description: '网络请求失败' })

  backend.restore()
  const release = backend.hold(PRINT)
  await tap('补打发票')
  await tap('确认')
  await pass(60_000)
  // Tapped while the first reprint is still held. The count of 2 below is made up of the failed
  // request and the slow one, so this tap sent nothing.
  await tap('补打发票')
  release()
  expect([await told(), backend.sentTo(PRINT).length]).toEqual(['提示: 发票已补打', 2])
  // The record has an empty jsbh, so the number must come from the stored configuration.
  expect(lastTo(PRINT)).toMatchObject({ fpqqlsh, jsbh: JSON.parse(localStorage.invoice_device_config).device })
  expect(seen()).toContain('开票状态： 开具成功')
})

describe('the hand-over to the entry screen', () => {
  test.each([
    ['026', '0', { tspz: '08' }, '复制开票', { tspz: '08', isCodeInvoice: undefined }],
    ['026', '7', {}, '复制开票', { tspz: undefined, isCodeInvoice: 'true' }],
    ['007', '101', {}, '编辑', { isEditInvoice: 'true' }],
  ])('type %s, status %s, %j: %s', async (fplxdm, status, changes, button, params) => {
    await startAs(MERCHANT)
    const [line] = JSON.parse(invoice(fplxdm, status).groups)
    const buyer = { ghdwmc: '海川贸易', ghdwsbh: '91330203MA2AF8Q13X', sprsjh: '13900000000' }
    // The lines go in as the JSON of one object, not of an array; the hand-over is expected to
    // bring them as an array with that object.
    const record = { ...changes, ...buyer, groups: JSON.stringify(line) }
    const { fpqqlsh } = await openDetail(invoice(fplxdm, status, record))
    await tap(button)
    await arrivesAt('invoiceJuan')
    const copyInvoiceInfo = { fpqqlsh, groups: JSON.stringify([line]) }
    expect(await currentParams()).toMatchObject({ fplxdm, copyInvoiceInfo, ...params })
    const { formData1 } = await import('@/invoice/form/invoiceForm')
    // The buyer of a self-service invoice fills in his own data.
    const none = { ghdwmc: '', ghdwsbh: '', sprsjh: '' }
    // Picks the expected form by the row: blank buyer fields when isCodeInvoice is set, otherwise
    // the buyer of the copied record.
    expect(formData1.value).toMatchObject('isCodeInvoice' in params && params.isCodeInvoice ? none : buyer)
  })

  test('a negative invoice needs a device and a positive amount, and takes the number of its sheet', async () => {
    await startAs(MERCHANT)
    // Status 7 offers the button even for −5.00, but a negative amount can't be reversed again:
    // the tap opens no dialog and the detail stays in place.
    await openDetail(invoice('026', '7', { je: '-5.00' }))
    expect([await told('负数发票'), await currentParams()]).toMatchObject(['', { fpqqlsh: expect.any(String) }])

    const { fpdm, fphm, je } = invoice('004', '0')
    // Opened by code and number with an empty serial number. The xxdbh given here must travel on
    // into minuInvoiceInfo, where the entry screen gets it.
    await open('invoiceDetailsView', { fpqqlsh: '', fpdm, fphm, xxdbh: '3302' })
    await pass(1000)
    const stored = localStorage.invoice_device_config
    // The configuration is read at the tap, so removing and restoring it between two taps changes
    // the outcome without a new load.
    localStorage.removeItem('invoice_device_config')
    await tap('负数发票')
    expect(await answer(false)).toBe(NO_DEVICE)
    localStorage.invoice_device_config = stored
    await tap('负数发票')
    await arrivesAt('invoiceJuan')
    expect(await currentParams()).toMatchObject({
      fplxdm: '004',
      kpje: `-${je}`,
      fpdm,
      fphm,
      minuInvoiceInfo: { xxdbh: '3302' },
    })
  })

  // Runs the whole reversal through the entry and issue screens, so the link and the missing
  // button depend on what the backend recorded, not on prepared fields.
  test('an invoice that was reversed links to its negative invoice and offers no second one', async () => {
    await startAs(MERCHANT)
    const record = await openDetail(invoice('026', '0'))
    await tap('负数发票')
    await arrivesAt('invoiceJuan')
    await pass(1000)
    await tap('下一步')
    await arrivesAt('invoicingNew')
    await pass(1000)
    await tapAndWait(ISSUE_NOW)
    await answer(false)
    await openDetail(record)
    expect(footer()).toBe('复制开票')
    await tap('查看负数发票详情')
    await pass(1400)
    expect(seen()).toContain(`发票金额： -${record.je}`)
  })
})

test('the negative invoice of a SIM-key device is asked for once, until it has failed', async () => {
  await startAs(MERCHANT)
  const { fphm } = await openDetail(device().invoices.find(({ id }) => id === 'SIMKY')!)
  // The phone gives no answer, so the device may have issued the invoice. The text has to say so,
  // and the log keeps the cause.
  phone.answerAction('switchRedSimkeyInvoice', lost)
  expect([await told('负数发票'), lastLog()]).toMatchObject([
    expect.stringContaining('发票可能已开具'),
    { title: '负数发票失败', description: '网络请求错误' },
  ])

  // Each call to the phone stores its own resolve in reply, which lets the test decide when the
  // device answers and with what.
  let reply = (_text: string) => {}
  phone.answerAction('switchRedSimkeyInvoice', () => new Promise((resolve) => (reply = resolve)))
  await told('负数发票')
  reply('{"result":"failed","msg":"设备忙"}')
  expect(await told()).toBe('温馨提示: 设备忙')

  // Third call: it is pending for five seconds, and the tap in between must not start a fourth.
  // The earlier two ended lost and failed, which allowed another try. Success takes the button
  // away.
  await told('负数发票')
  await pass(5000)
  await tap('负数发票')
  reply('{"result":"success"}')
  await settled()
  const calls = phone.callsOf('AppVersion.switchRedSimkeyInvoice')
  expect([calls.length, calls[2].arguments[0].fphm, footer()]).toEqual([3, fphm, '打印小票'])
})

describe('issuing a failed invoice again', () => {
  const groups = (count: number) =>
    JSON.stringify(Array.from({ length: count }, () => ({ spmc: '茶', je: '1', se: '0', sl: '0' })))

  // Nine lines give qdbz '1' and eight give '0', unless the record has a value: 0 and '0' both
  // stand with nine lines and are sent as text. The text 'null' in ghdwsbh is sent as empty.
  test.each([
    [MERCHANT, '0', { groups: groups(9) }, { qdbz: '1', xsfmc: '晨光便利店', nsrsbh: '91330200MA2DEMO01X' }],
    [MERCHANT, '2', { groups: groups(9), qdbz: 0 }, { qdbz: '0', device_type: '2' }],
    [MERCHANT, '0', { groups: groups(9), qdbz: '0' }, { qdbz: '0' }],
    [EMPLOYEE, '0', { groups: groups(8), tspz: '08' }, { qdbz: '0', tspz: '08', xsfmc: '晨光便利店', checkQuato: '1' }],
    [NINGBO, '0', { ghdwsbh: 'null' }, { xsfmc: '江厦干货行', nsrsbh: '91330200MA2DEMO24Y', ghdwsbh: '' }],
  ])('the request of %s on a device of type %s (%#)', async (login, devicetype, changes, fields) => {
    // The device number and type are those configured now, so the request must carry NOW as jsbh.
    await startAs(login, { invoice_device_config: { device: 'NOW', devicetype }, uuid: 'phone 1' })
    const { fpqqlsh, je, kprq } = await openDetail(invoice('007', '1', changes))
    await told('重新开具')
    expect(lastTo(ISSUE)).toMatchObject({
      fpqqlsh,
      je,
      jsbh: 'NOW',
      device_id: 'phone 1',
      auto_print: '0',
      tzdbh: '',
      ...fields,
    })
    // The date is renewed and may not lie before that of the failed attempt.
    expect(lastTo(ISSUE)!.kprq >= kprq).toBe(true)
    // Results of the failed attempt must not be sent along as if they belonged to the new one.
    expect(Object.keys(lastTo(ISSUE)!).filter((name) => ['status', 'fphm', 'errmsg'].includes(name))).toEqual([])
  })

  // Two ways to stop before the request: declining the question, and having no device when the
  // button is tapped. Both leave the list of sent requests empty.
  test('nothing is sent without a device or after "取消"', async () => {
    await startAs(MERCHANT)
    await openDetail(invoice('007', '1'))
    await tap('重新开具')
    expect(await answer(false)).toBe('温馨提示: 请仔细核对信息后再重新开具')
    localStorage.removeItem('invoice_device_config')
    await tap('重新开具')
    expect([await answer(false), backend.sentTo(ISSUE)]).toEqual([NO_DEVICE, []])
  })

  test('a lost answer makes no second invoice, and the detail follows the record that comes back', async () => {
    await startAs(MERCHANT)
    await openDetail(invoice('007', '1'))
    // The invoice is issued although the screen hears nothing of it. The later taps must find that
    // result, number 10387717, instead of posting again.
    loseAnswer(ISSUE)
    await told('重新开具')
    expect(await told()).toContain('网络请求失败')
    await told('重新开具')
    await tap('重新开具')
    await waitOut()
    expect(await answer(false)).toContain('是否打印发票号码为10387717')
    expect([backend.sentTo(ISSUE).length, footer()]).toEqual([1, '补打发票 作废发票 负数发票 复制开票'])
    expect(seen()).toContain('发票号码： 10387717')
  })

  test('an invoice that is accepted for later is not offered again, and keeps its lines', async () => {
    await startAs(MERCHANT)
    await openDetail(invoice('007', '1', { fplxdm: '026', groups: groups(1) }))
    // The polls report status 9, accepted but not finished. For type 026 that status offers the
    // negative invoice and the copy but no new issue, and the goods lines of the open record must
    // survive the update.
    polls('9', { fplxdm: '026' })
    await tap('重新开具')
    await answer()
    expect([await answer(), footer()]).toEqual([expect.stringContaining('预计24小时内'), '负数发票 复制开票'])
    expect(seen()).toContain('茶 1.00')
  })
})

/*
 * Walks the invoice entry form from opening to the confirmation screen. What it is opened with,
 * such as a payment, a copy, an edit or an invoice to reverse, is turned into one form object,
 * which the goods list, the tax device and the back end then complete. That same object is handed
 * to the confirmation, so the tests keep a reference and check it after each step. Answers are
 * often held or failed, because one that comes late must not change a form that has been handed
 * over.
 */
import { describe, expect, test } from 'vitest'
import { netLines } from '@/invoice/form/lineMath'
import { arrivesAt, backend, currentScreen, deviceChosen, fillIn, logged, openScreen, phone } from '../../world'
import { seen, settled, stored, tap, tapRow, told, typed } from '../../world'
import { BY_DOCUMENT, CONTACT, documents, goBack, heldForm, NAME, open, start, wait } from './entryScreen'

const SPBM = '/api/invoice/spbm'
const PASSBY = '/api/invoice/passby'

/**
 * The figures agree: 2 × 10.00 = 20.00 net, 13% of it is 2.60, together 22.60. That sum returns as
 * the payment in many tests below.
 */
const line = { fphxz: '0', spmc: '龙井茶', spbmjc: '茶', dj: '10.00', spsl: '2', je: '20.00', se: '2.60', sl: '0.13' }
/**
 * Mimics a stored record: the lines are JSON text and the missing taxpayer number is the word
 * null, which the form has to turn into an empty text. Fields in `more` come last and win.
 */
const invoice = (more: object = {}) => ({
  fpqqlsh: 'S1',
  fplxdm: '026',
  status: '101',
  fpdm: '0330',
  fphm: '4821',
  ghdwmc: '海川',
  ghdwsbh: 'null',
  sprsjh: '13800000000',
  bz: '三月',
  groups: JSON.stringify([line]),
  ...more,
})

/**
 * Takes the first row that contains the name, and reads the rows after the tap because the picker
 * has to be open.
 */
async function pick(name: string): Promise<void> {
  await tap('+新增商品')
  const rows = [...document.querySelectorAll<HTMLElement>('.goods-rows button')]
  rows.find((row) => row.textContent!.includes(name))!.click()
  await wait()
}

test('goods are picked, discounted and handed over, and a return shows the form as it was left', async () => {
  await start()
  const form = await open({ tspz: '00', isCodeInvoice: false })
  expect(seen()).toContain('增值税电子普票')
  expect(form).toMatchObject({ kpr: '管理员', xsfmc: expect.any(String), groups: [{ spmc: '餐费' }] })
  // The default item has to go first, or it would be part of the totals below.
  await tap('删除')
  await pick('龙井茶')
  await tapRow('龙井茶')
  await fillIn({ 含税单价: '50', 商品数量: '2', '商品折扣%': '10' })
  // A percentage above 100 is not taken over: the field keeps 10 and the amount stays at 2 × 50 =
  // 100.00.
  await fillIn({ '商品折扣%': '101' })
  expect([typed('含税金额'), typed('商品折扣%')]).toEqual(['100.00', '10'])
  await tap('确定')
  expect(seen()).toContain('-10.00')
  // 10% of 100.00 is taken off, which leaves 90.00. The tax is contained in it: 90 / 1.13 × 0.13 =
  // 10.35.
  expect(seen()).toContain('合计金额： 90.00 合计税额：10.35')

  await fillIn({ [NAME]: ' 海川 ', [CONTACT]: '13800000000' })
  // Both taps start before either is finished. One step back must reach the form again below, so
  // the second tap must not open another confirmation.
  await Promise.all([tap('下一步'), tap('下一步')])
  await arrivesAt('invoicingNew')
  // Compared by identity: the confirmation works on the form itself, not on a copy, and the return
  // finds the same object.
  expect((await currentScreen()).params.invoiceParams).toBe(form)
  expect(form).toMatchObject({ ghdwmc: '海川', hjje: '90.00', kplx: '0' })
  expect(form).not.toHaveProperty('tspz')

  await goBack()
  expect(await heldForm()).toBe(form)
  expect(typed(NAME)).toBe('海川')
  await pick('矿泉水')
  // The item adds 2.00 to the 90.00 that were left. One request for the goods serves both picks
  // and the return.
  expect(form.hjje).toBe('92.00')
  expect(backend.sentTo(SPBM)).toHaveLength(1)

  await goBack()
  expect(await open()).toMatchObject({ ghdwmc: '', hjje: '0.00' })
})

describe('the taxpayer number', () => {
  const DETAIL = '/api/merchant/id/detail'
  const OLD = '91330200MA2DEMO01X'
  const answerWith = (nsrsbh: unknown) => backend.answer(DETAIL, { code: 0, result: { merchant_info: { nsrsbh } } })
  const storedNumber = () => stored('USER_MODEL_BD').merchant_info?.nsrsbh

  // The last column is the number of requests. Null from the back end keeps the old number, and
  // the last account is not asked about at all.
  test.each([
    ['13800000001', 'NEW', 'NEW', 1],
    ['13800000002', 'NEW', 'NEW', 1],
    ['13800000001', null, OLD, 1],
    ['13800000024', 'NEW', '91330200MA2DEMO24Y', 0],
  ])('of %s, which the back end calls %j, is %s on the invoice', async (login, registered, expected, requests) => {
    await start(login)
    answerWith(registered)
    expect((await open()).nsrsbh).toBe(expected)
    expect(storedNumber()).toBe(requests ? expected : undefined)
    // With zero requests the expected array is empty, so this also proves that nothing was sent.
    expect(backend.sentTo(DETAIL).map(({ fields }) => fields.merchantId)).toEqual(Array(requests).fill('1000101'))
  })

  test('that arrives under the confirmation waits for the return to the form', async () => {
    await start()
    answerWith('NEW')
    const release = backend.hold(DETAIL)
    const form = await open({ isCodeInvoice: true, kpje: '5' })
    await tap('下一步')
    await arrivesAt('invoicingNew')
    release()
    await settled()
    // While the confirmation has the form, the new number goes to storage and the form keeps the
    // old one.
    expect([form.nsrsbh, storedNumber()]).toEqual([OLD, 'NEW'])
    // Held again, so that the number on the form after the return can only come from storage.
    backend.hold(DETAIL)
    await goBack()
    expect(form.nsrsbh).toBe('NEW')
  })
})

test('a second entry screen above the first has a form of its own', async () => {
  await start()
  const first = await open({ kpje: '100', order_no: 'T1', order_type: 'trans' })
  await open({ kpje: '7' })
  await goBack()
  // The second form must not have replaced the first, whose payment and order are still there.
  expect(await heldForm()).toBe(first)
  expect(first).toMatchObject({ hjje: '100.00', order_no: 'T1', order_type: 'trans' })
})

test('without a device nothing is asked, and "下一步" prompts again', async () => {
  await start()
  localStorage.removeItem('invoice_device_config')
  // No form is made without a device, so there is nothing to fill and no goods are requested.
  expect(await open()).toBeUndefined()
  await tap('取消')
  expect(backend.sentTo(SPBM)).toEqual([])
  expect(await told('下一步')).toBe('提示: 请先去开票配置页面选择开票设备,并保存')
  await arrivesAt('tab.dash')
})

describe('the checks', () => {
  // The checks stop at the first missing field, so the second row fills in the number to reach the
  // address. The last row expects two messages: the zero amount doesn't end the checks, and the
  // issuer's length is still tested after it.
  test.each([
    ['004', {}, '购货单位纳税人识别号不能为空'],
    ['004', { '购货单位纳税人识别号：': '9133' }, '购货单位地址，电话不能为空'],
    ['028', { [CONTACT]: ' ' }, '联系方式不能为空'],
    ['026', { [CONTACT]: '1280000000' }, '联系方式格式不正确'],
    ['007', { '开票人：': '名'.repeat(11) }, '单个商品金额不能为0 / 提示: 开票人过长'],
  ])('type %s with %o', async (fplxdm, fields, message) => {
    await start()
    await open({ fplxdm })
    await fillIn(fields)
    expect(await told('下一步')).toBe(`提示: ${message}`)
    expect((await currentScreen()).name).toBe('invoiceJuan')
  })

  test('without SMS a mobile number is no contact', async () => {
    backend.answer('/api/microsrv/invoice/issms', { code: 0, data: { sms_on_off: '0' } })
    await start()
    await open()
    // The same number passes as a contact in the first test. Here the switch is off, which leaves
    // mail as the accepted form.
    await fillIn({ '收票人邮箱：': '13800000000' })
    expect(await told('下一步')).toBe('提示: 联系方式格式不正确')
  })

  test('a self-service invoice has no buyer; without goods the picker opens', async () => {
    await start()
    await open({ isCodeInvoice: true, kpje: '0' })
    expect(seen()).toMatch(/自助开票.*请确认蓝牙打印机已正确连接/)
    expect(seen()).not.toContain('购货单位')
    expect(await told('下一步')).toBe('提示: 开票商品为空，请选择开票商品')
    expect(seen()).toContain('选择开票商品 ')
    // The back key closes the picker and must not leave the form beneath it.
    phone.pressBack()
    await wait()
    expect((await currentScreen()).name).toBe('invoiceJuan')
  })

  test('goods that differ from the payment are asked about', async () => {
    await start()
    await open({ fplxdm: '025', kpje: '100' })
    await pick('矿泉水')
    // The default item takes the payment of 100.00 and the picked one adds 2.00. The screen goes
    // on showing the payment, and the question names the 102.00 of the lines.
    expect(seen()).toContain('合计金额： 100.00')
    expect(seen()).not.toMatch(/备注|开户行/)
    await fillIn({ '开票人：': ' ' })
    expect(await told('下一步')).toBe('提示: 合计金额与商品累计金额不一致，是否以商品累计金额102.00元开票？')
    // The issuer is checked after the question has been answered, so both messages come from one
    // tap.
    expect(await told()).toBe('提示: 开票人不能为空')
    await fillIn({ '开票人：': '陈晨' })
    await told('下一步')
    await arrivesAt('invoicingNew')
  })

  test('a tax-office merchant is asked for a receiver only where the fields are shown', async () => {
    await start('13800000024', { tag: 'taxOffice' })
    localStorage.setItem('orginfo', JSON.stringify({ orgid: '1304221336041001' }))
    await open({ fplxdm: '007', kpje: '5' })
    expect(await told('下一步')).toBe('提示: 请输入收件人姓名')
    await fillIn({ 请输入收件人姓名: '叶青', 请输入收件人手机号: '12345' })
    expect(await told('下一步')).toBe('提示: 请填写正确的手机号码格式')
    // The default type passes without a receiver for the same merchant, so the rule depends on the
    // type as well as on the tag.
    await open({ kpje: '5' })
    await fillIn({ [CONTACT]: 'a@b.cn' })
    await tap('下一步')
    await arrivesAt('invoicingNew')
  })
})

describe('forms from an earlier invoice', () => {
  test('a negative line is edited without signs and keeps its rate', async () => {
    await start()
    // The record lacks its code, which the opening supplies as 0331, while the number still comes
    // from the record. The lines are an array here instead of text, and the name between the
    // asterisks becomes spbmjc.
    const repaired = invoice({ id: 'FIX1', fpdm: '', groups: [{ ...line, spmc: '*食品*苹果' }] })
    const form = await open({ kpje: '-22.60', minuInvoiceInfo: repaired, fpdm: '0331' })
    expect(form).toMatchObject({ kplx: '1', hjje: '-22.60', yfpdm: '0331', yfphm: '4821', ghdwsbh: '', bz: '' })
    expect(form.groups).toMatchObject([{ spbmjc: '食品', spmc: '苹果' }])
    expect(logged().map(({ title }) => title)).toContain('负数发票发票代码或号码为空')

    await tapRow('苹果')
    // The editor shows amounts without the sign, and the form gets it back on confirmation.
    expect([typed('商品数量'), typed('含税金额')]).toEqual(['2', '22.60'])
    await tapRow('商品税率')
    // The line's own rate is the sole choice, since a reversal keeps the rate of the invoice that
    // it reverses.
    expect(seen(document.querySelector('.van-action-sheet__content')!)).toBe('13%')
    await tap('13%')
    // Quantity and price must both be given or both be empty. Clearing one is refused and the
    // editor stays open for the correction.
    await fillIn({ 商品数量: '' })
    await tap('确定')
    expect(seen()).toContain('单价和数量必须同时为空或同时不为空')
    // 22.60 for two is 11.30 for one, which goes back into the form as -11.30.
    await fillIn({ 商品数量: '1' })
    await tap('确定')
    expect(form.hjje).toBe('-11.30')
  })

  test('a negative form without lines makes negative lines from the first one on', async () => {
    await start()
    // There are no lines to take the sign from, so it has to come from the form: 3 × 2.00 becomes
    // -6.00.
    const form = await open({ kpje: '-22.60', minuInvoiceInfo: invoice({ groups: [] }) })
    await pick('矿泉水')
    await tapRow('矿泉水')
    await fillIn({ 商品数量: '3' })
    await tap('确定')
    expect(form).toMatchObject({ kplx: '1', hjje: '-6.00' })
  })

  // The question needs both a listed partial reversal and a remainder below 22.60. An equal or a
  // null remainder is silent, and so is a smaller one without any listed reversal.
  test.each([
    [{ fsfp_ids: ['N1'], syfpje: '11.3' }, '提示: 原发票仅剩11.30元可冲红，是否继续？'],
    [{ fsfp_ids: ['N1'], syfpje: '22.60' }, ''],
    [{ fsfp_ids: ['N1'], syfpje: null }, ''],
    [{ fsfp_ids: [], syfpje: '20.00' }, ''],
  ])('reversing 22.60 of an invoice with %j asks "%s"', async (more, question) => {
    await start()
    await open({ kpje: '-22.60', minuInvoiceInfo: invoice(more) })
    expect(await told('下一步')).toBe(question)
    await arrivesAt('invoicingNew')
  })

  test('the edit of a negative pre-application stays what it was', async () => {
    await start()
    // The amounts don't follow from price and quantity: 5.5752212389 × 3.55 is 19.79, not 19.80.
    // They must therefore be taken over as stored and not calculated again.
    const groups = [{ ...line, dj: '5.5752212389', spsl: '-3.55', je: '-19.80', se: '-2.57' }]
    const original = { kplx: '1', yfpdm: '0329', yfphm: '4700', tzdbh: '3302' }
    const form = await open({ copyInvoiceInfo: invoice({ ...original, je: '-22.37', groups }), isEditInvoice: true })
    expect(form).toMatchObject({ ...original, fpslh: 'S1', hjje: '-22.37', hjse: '-2.57' })
    expect(netLines(form.groups, '026')).toMatchObject([{ dj: '5.5752212389', spsl: '-3.55', je: -19.8, se: -2.57 }])
  })

  test('a copied discount without its percentage stays when the line is confirmed, and follows a change', async () => {
    await start()
    // The goods come to 33.90 with tax and the discount to -11.30, which leaves 22.60. The missing
    // percentage is derived as 10 / 30, shown as 33.333333.
    const groups = [
      { ...line, fphxz: '2', spsl: '3', je: '30.00', se: '3.90' },
      { ...line, fphxz: '1', dj: '', spsl: '', je: '-10.00', se: '-1.30' },
    ]
    const form = await open({ copyInvoiceInfo: invoice({ groups }) })
    await tapRow('龙井茶')
    expect(typed('商品折扣%')).toBe('33.333333')
    await tap('确定')
    expect(form.hjje).toBe('22.60')
    await tapRow('龙井茶')
    // Six pieces cost 67.80. Less a third that is 45.20, so the discount grows with the quantity.
    await fillIn({ 商品数量: '6' })
    await tap('确定')
    expect(form.hjje).toBe('45.20')
  })

  test('a red-letter sheet locks the lines', async () => {
    await start()
    const form = await open({ kpje: '-22.60', minuInvoiceInfo: invoice({ xxdbh: '3302' }) })
    document.querySelector<HTMLElement>('.lines .line')!.click()
    await settled()
    // The number of the sheet moves from xxdbh to tzdbh. Once it is there, the click on the line
    // opens no editor.
    expect(form.tzdbh).toBe('3302')
    expect(seen()).not.toMatch(/删除|新增商品|商品信息修改/)
  })

  test('a stored line keeps its amount when other lines change', async () => {
    await start()
    // 3000 × 0.033 would be 99.00, so a total of 100.00 + 2.00 shows that the stored amount was
    // kept. The tax is 11.50 + 0.23.
    const groups = [{ ...line, hsdj: '0.033', spsl: '3000', hsje: '100.00', se: '11.50' }]
    const form = await open({ fplxdm: '025', copyInvoiceInfo: invoice({ fplxdm: '025', groups }) })
    await pick('矿泉水')
    expect(form).toMatchObject({ hjje: '102.00', hjse: '11.73' })
  })

  const application = { kvAppId: 'app', kvSeq: 7, fpqqlsh_3rd: 'VUVU1' }
  test.each([
    ['a copy', { copyInvoiceInfo: invoice(application) }, 'invoiceJuan', { bz: '三月', ghdwmc: '海川' }],
    ['an edit', { copyInvoiceInfo: invoice(), isEditInvoice: true }, 'invoiceJuan', { fpslh: 'S1', status: '101' }],
    ['an application', { copyInvoiceInfo: invoice(application) }, 'invoiceIssued', application],
    ['a conversion', { invoiceDetailInfo: invoice(), kpje: '22.6' }, 'invoiceJuan', { ghdwmc: '', yfphm: '4821' }],
  ] as const)('%s', async (_, opening, state, expected) => {
    await start()
    const form = await open(opening, state)
    expect(form).toMatchObject({ hjje: '22.60', yhlx: '0', ...expected })
    // Also checks absence: a plain copy must carry neither the old request number nor the
    // application's fields, or it would pass for the earlier invoice.
    for (const field of ['fpslh', 'kvAppId', 'yfphm']) expect(field in form).toBe(field in expected)
  })
})

test('refined oil is sold by the litre or the tonne', async () => {
  await start('13800000032')
  const form = await open({ tspz: '08' }, 'invoiceIssued')
  expect(seen()).toContain('成品油增值税电子普票')
  await pick('矿泉水')
  // The default item has its unit, the picked one has none. The blank is refused on 下一步.
  expect(form.groups.map(({ dw, jldw }) => [dw, jldw])).toEqual([
    ['升', undefined],
    ['', undefined],
  ])
  await fillIn({ [CONTACT]: 'a@b.cn' })
  expect(await told('下一步')).toBe('提示: 商品单位必须为"升"或"吨"')
  await tapRow('矿泉水')
  // Confirming the line without a change is enough to give it the unit 升.
  await tap('确定')
  await tap('下一步')
  await arrivesAt('invoicingNew')
  expect(form).toMatchObject({ tspz: '08', groups: [{ dw: '升' }, { dw: '升' }] })
})

describe('the goods list', () => {
  test('a lost one is told and can be asked for again', async () => {
    await start()
    backend.fail(SPBM)
    const form = await open({ kpje: '22.60' })
    expect(await told()).toBe('提示: 网络请求失败')
    // Without the list there is no default item to take the payment, so the form has no lines and
    // no rates are asked for. The retry makes up for it.
    expect(form.groups).toEqual([])
    expect(backend.sentTo('/api/invoice/sqslcx')).toEqual([])
    backend.restore()
    await tap('加载失败，点击重试')
    expect(form.hjje).toBe('22.60')
  })

  test('an edit is filled without it, and not again when it arrives', async () => {
    await start()
    backend.fail(SPBM)
    const form = await open({ copyInvoiceInfo: invoice(), isEditInvoice: true })
    await told()
    expect(form).toMatchObject({ fpslh: 'S1', hjje: '22.60' })
    // A mark made by hand: if the late list filled the form a second time, the copied buyer would
    // overwrite it.
    await fillIn({ [NAME]: '云栖' })
    backend.restore()
    await tap('加载失败，点击重试')
    expect([form.ghdwmc, form.groups.length]).toEqual(['云栖', 1])
  })

  test('waits for the answer about the reduced rate', async () => {
    await start('13800000025')
    // With both keys gone the app doesn't know the answer any more and has to ask. The list waits
    // for it, because the rate of the default item depends on it.
    localStorage.removeItem('MERCHANT_QYXZ')
    localStorage.removeItem('merchant_config')
    const release = backend.hold('/api/microsrv/invoice/qyxz')
    const form = await open()
    expect(seen()).toContain('商品编码请求中...')
    release()
    await settled()
    expect(form.groups).toMatchObject([{ spmc: '桂花糕', sl: '0.01', se: '0.30' }])
  })

  test("a store's late default goods never reach a form that was handed over", async () => {
    const SETTING = '/api/invoice/queryStoreInvoiceSetting'
    backend.answer(SETTING, { code: 0, result: { value: '{"bm":"103030801000000000001"}' } })
    await start('13800000031')
    expect((await open()).groups).toMatchObject([{ spmc: '龙井茶' }])

    // The setting is held until the form has been handed over. If it still added the default item,
    // the total would no longer be the 2.00 of the picked one.
    const release = backend.hold(SETTING)
    const form = await open({ fplxdm: '007' })
    await pick('矿泉水')
    await tap('下一步')
    await arrivesAt('invoicingNew')
    release()
    await settled()
    expect(form.hjje).toBe('2.00')
  })

  test('is paged and filtered, and loaded again without defaults after goods were added', async () => {
    // Of the 85 items the 43 with an even number are 绿茶, from 0 to 84. A page has 40 rows.
    const spbm = Array.from({ length: 85 }, (_, at) => ({
      spmc: `${at % 2 ? '红茶' : '绿茶'}${at}`,
      dj: '1',
      sl: '0.13',
    }))
    backend.answer(SPBM, { code: 0, spbm })
    await start()
    const form = await open()
    await tap('+新增商品')
    const rows = () => document.querySelectorAll('.goods-rows button').length
    const scrolled = async () => {
      document.querySelector('.goods-rows')!.dispatchEvent(new Event('scroll'))
      await settled()
      return rows()
    }
    // The elements are evaluated from left to right, so the scrolls follow one another. The fourth
    // finds nothing more to add.
    expect([rows(), await scrolled(), await scrolled(), await scrolled()]).toEqual([40, 80, 85, 85])
    await fillIn({ 请输入商品名称: ' 绿茶 ' })
    // The filter starts again with one page although 85 rows were drawn before.
    expect([rows(), await scrolled()]).toEqual([40, 43])
    await tapRow('绿茶84')
    expect(form.groups).toMatchObject([{ spmc: '绿茶84' }])

    await tap('+新增商品')
    await tap('+添加新商品')
    await arrivesAt('addInvoiceSPBMDetail')
    // From here the usual goods are served again, so finding 矿泉水 proves a new load. The form then
    // holds just the two picked items, hence no default was added.
    backend.restore()
    ;(await import('@/invoice/config/goods/handOver')).setFromInvoiceAddGoods(true)
    await goBack()
    await pick('矿泉水')
    expect(form.groups.map(({ spmc }) => spmc)).toEqual(['绿茶84', '矿泉水'])
  })
})

describe('the tax device', () => {
  test('names the blank invoice, which is emptied before it is asked again', async () => {
    await start('13800000024')
    const form = await open()
    expect(form.dqfphm).toMatch(/^\d+$/)
    expect(seen()).toContain(`发票号码： ${form.dqfphm}`)
    // Another screen on top and the step back make the form ask again. The refusal has to be set
    // in between.
    await openScreen('aboutVovudoru')
    backend.shop.taxDevices.refusals.DQFPXX = { returncode: '1', returnmsg: '00D103:发票已用完' }
    await goBack()
    // The earlier number must not remain, because the device has just refused to confirm one.
    expect(form.dqfphm).toBe('')
    expect(seen()).toContain('请注意：“00D103:发票已用完”，您可能无法正常开具发票。')
    expect(logged().pop()).toMatchObject({ title: '发票信息查询失败', level: '4' })
  })

  test('is asked for its rates once a day, for each device and type', async () => {
    await start(BY_DOCUMENT)
    const cached = () => Object.keys(JSON.parse(localStorage.hasSqsl))
    await open()
    await open({ fplxdm: '007' })
    const form = await open({ kpje: '106' })
    // Three openings, but two types: the third is answered from the cache.
    expect([documents('SQSLCX').length, documents('DQFPXX').length, cached()]).toEqual([2, 0, ['026', '007']])

    await tapRow('餐费')
    await tapRow('商品税率')
    await tap('13%')
    await tap('确定')
    // The 106 stay the amount with tax, so at 13% the tax is 106 / 1.13 × 0.13 = 12.19.
    expect(form.hjse).toBe('12.19')

    // An outdated day drops the whole cache and not just one entry: 007 is gone, and only the type
    // that was opened comes back.
    localStorage.sqslData = JSON.stringify({ ...JSON.parse(localStorage.sqslData), date: '20200101' })
    await open()
    expect([documents('SQSLCX').length, cached()]).toEqual([3, ['026']])
  })

  test('without its rates the line keeps its own, and the failure is logged', async () => {
    await start(BY_DOCUMENT)
    backend.shop.taxDevices.refusals.SQSLCX = { returncode: '1', returnmsg: '忙' }
    await open()
    backend.fail(PASSBY)
    await tapRow('餐费')
    await tapRow('商品税率')
    expect(seen(document.querySelector('.van-action-sheet__content')!)).toBe('6%')
    // Exactly one entry is expected across the refusal on opening and the later outage.
    expect(logged().filter(({ title }) => title === '授权税率查询获取失败')).toHaveLength(1)
  })

  test('its answer takes no rate from the open editor, and goods without a rate show 0%', async () => {
    const spbm = [
      { spmc: '红茶', dj: '1', sl: '0.13', kysl: '0.015、0.13', mrz: '1' },
      { spmc: '青菜', dj: '1', sl: '', mrz: '1' },
    ]
    backend.answer(SPBM, { code: 0, spbm })
    await start()
    await open()
    expect(seen()).not.toContain('undefined')
    await tapRow('红茶')
    await tap('取消')
    await wait()
    await tapRow('青菜')
    await tapRow('商品税率')
    // One query serves both lines. The empty rate of 青菜 has to lead its choices as 0%, with 1.5%
    // and 6% after it.
    expect(documents('SQSLCX')).toHaveLength(1)
    expect(seen(document.querySelector('.van-action-sheet__content')!)).toMatch(/^0%.*1\.5%.*6%/)
  })

  test('another device makes a new form', async () => {
    await start()
    const form = await open()
    await openScreen('aboutVovudoru')
    // The device changes while the form is covered, so the return has to notice it and drop the
    // form made for the former one.
    deviceChosen('13800000021')
    await goBack()
    expect((await heldForm())!.jsbh).not.toBe(form.jsbh)
  })
})

/*
 * Drives the confirmation screen from an opened form to its final state, against a simulated
 * backend. A tap may pass through the reduced-rate notice, the limit check, the issue request, an
 * approval and the result queries, and the tests look at what was sent, asked, logged and shown on
 * the way. startAs has to come first, because form() reads the device of the account it selects
 * and because it fakes the clock. After that, time moves through pass, tapAndWait and answer.
 * Backend answers must be set before the tap or answer that triggers the request.
 */
import { describe, expect, test } from 'vitest'
import { arrivesAt, backend, lastTo, logged, openScreen, seen, tap } from '../../world'
import {
  answer,
  APPROVE,
  confirmForm,
  EMPLOYEE,
  form,
  IN_NINGBO,
  ISSUE,
  ISSUE_NOW,
  learnReducedRate,
  LIMIT,
  LIMITED,
  line,
  lines,
  MERCHANT,
  NINGBO,
  NOTICE,
  OVER_LIMIT,
  pass,
  PLATFORM_11,
  polls,
  PRINTS_BY_PC,
  QUERY,
  REDUCED_RATE,
  RIZI,
  startAs,
  storedInvoice,
  tapAndWait,
} from './confirming'

/**
 * One goods line with its discount nested inside. Together they come to 100.00 - 10 = 90.00 with
 * tax 11.50 - 1.15 = 10.35, and they count as two lines on the invoice.
 */
const discounted = () =>
  line({ fphxz: 2, zkelectgroodsobj: line({ fphxz: 1, dj: '', spsl: '', je: -10, se: '-1.15' }) })
const lastLogged = () => logged().pop()
const deletedMessages = () =>
  backend.sentTo('/api/push/send').filter(({ fields }) => fields.apiKey === 'deleteMsgByKeys')

describe('the screen', () => {
  test('shows the form with tax, and sends a net copy of it', async () => {
    await startAs(MERCHANT, { uuid: 'phone-1' })
    // The empty buyer name turns into 个人, and the text 'null' as tax number must not show up
    // between the name and the goods heading.
    const sale = form({ ghdwmc: '', ghdwsbh: 'null', tspz: '08', hjje: '90.00', hjse: '10.35', groups: [discounted()] })
    await confirmForm(sale, { isCodeInvoice: false })
    expect(seen()).toContain('成 品 油 增 值 税 普 通 发 票(电子) 发 票 联')
    expect(seen()).toContain('购货单位名称 个人 商品名称')
    expect(seen()).toContain(
      '*茶及饮料*龙井茶 50.000000 2 100.00 *茶及饮料*龙井茶 -10.00 税额 10.35 合计金额（小写） 90.00',
    )

    await tapAndWait()
    const sent = lastTo(ISSUE)!
    expect(sent).toMatchObject({ ghdwmc: '个人', je: '90.00', se: '10.35', device_id: 'phone-1', tspz: '08' })
    // Net values: 50 / 1.13 = 44.2477876106 for the price, 100.00 - 11.50 = 88.50 for the goods
    // and -10 + 1.15 = -8.85 for the discount. The unit moves from jldw to dw, and the discount
    // becomes an entry of its own.
    expect(sent.groups).toMatchObject([
      { fphxz: '2', dj: '44.2477876106', je: '88.50', dw: '盒' },
      { fphxz: '1', dj: '', spsl: '', je: '-8.85' },
    ])
    // The totals travel as je and se, so their form names must not be sent too. For this plain
    // sale is_apply and checkQuato have to be absent, not merely empty.
    expect(Object.keys(sent).filter((name) => /^(hjje|hjse|is_apply|yhlx|checkQuato)$/.test(name))).toEqual([])
    expect(sent.kprq).not.toBe(sale.kprq)
    // The default buyer name is written back to the form itself, but the net amounts are not.
    // Otherwise a second tap would take the tax off twice.
    expect(sale).toMatchObject({ ghdwmc: '个人', groups: [{ je: '100.00' }] })
  })

  test('takes no tap on the issue button in its first 800 ms', async () => {
    await startAs(MERCHANT)
    await confirmForm()
    expect(document.querySelector('.ignores-taps')?.textContent).toContain(ISSUE_NOW)
    // confirmForm has already let 400 ms pass, so this step completes the 800 ms.
    await pass(400)
    expect(document.querySelector('.ignores-taps')).toBeNull()
  })

  test('looks issued after the alert, with the number that the invoice got', async () => {
    await startAs(MERCHANT)
    // The form carries 0814 as the expected number while the query reports 0815. The screen has to
    // show the number from the query.
    await confirmForm(form({ fplxdm: '025', dqfpdm: '3302', dqfphm: '0814' }))
    expect(seen()).not.toContain('已开票')
    polls('0')
    await tapAndWait()
    await answer()
    expect(seen()).toMatch(/发票号码 0815.*已开票 ¥100.00/)
  })

  test('leads home without a form', async () => {
    await startAs(MERCHANT)
    // Starting on another screen makes the arrival at tab.dash a real move.
    await openScreen('settingMng')
    void (await import('@/ui/navigation')).openUrl('/invoicingDetail/false/false/1')
    await arrivesAt('tab.dash')
  })

  test('"完成" drops the form and leaves no way back to the issue button', async () => {
    await startAs(MERCHANT)
    const { formData1, holdForm } = await import('@/invoice/form/invoiceForm')
    await confirmForm(holdForm({}, form()))
    await tapAndWait()
    // Declining the offer to save the invoice to WeChat still leaves the sale finished, so 完成 is
    // there to tap.
    await answer(false)
    await tap('完成')
    await arrivesAt('tab.dash')
    expect(formData1.value).toBeUndefined()
    expect((await import('@/ui/navigation')).screens.behind).toBeUndefined()
  })
})

describe('the flags of the request', () => {
  // Seven plain lines plus a discounted one make nine lines, although groups has eight entries.
  // That is one more than the eight that the next test expects to fit.
  const nine = () => [...lines(7), discounted()]
  // Nine lines alone do not set qdbz: 007 and 004 get it in some rows, while 025, 026 and device
  // kind 2 stay at '0'. An undefined is_apply stands for a field that was not sent, as in the 026
  // rows, which also keep the ordinary button for the NINGBO account.
  test.each([
    [PRINTS_BY_PC, {}, '007', '0', ISSUE_NOW, { is_apply: '2', qdbz: '1' }],
    [PRINTS_BY_PC, {}, '025', '0', ISSUE_NOW, { is_apply: '2', qdbz: '0' }],
    [PRINTS_BY_PC, {}, '026', '0', ISSUE_NOW, { is_apply: undefined, qdbz: '0' }],
    [MERCHANT, {}, '004', '2', ISSUE_NOW, { is_apply: undefined, qdbz: '0' }],
    [NINGBO, IN_NINGBO, '007', '0', '预 申 请 开 票', { is_apply: '1', qdbz: '0' }],
    [NINGBO, IN_NINGBO, '026', '0', ISSUE_NOW, { is_apply: undefined, qdbz: '0' }],
    [RIZI, {}, '004', '0', '预 申 请 开 票', { is_apply: '1', qdbz: '1' }],
  ])('%s %j, type %s on device %s with nine lines', async (login, stored, fplxdm, device_type, button, flags) => {
    await startAs(login, stored)
    await confirmForm(form({ fplxdm, device_type, groups: nine() }))
    await tap(button)
    const { is_apply, qdbz } = lastTo(ISSUE)!
    expect({ is_apply, qdbz }).toEqual(flags)
  })

  test('eight lines fit on the sheet and need no goods list', async () => {
    await startAs(PRINTS_BY_PC)
    await confirmForm(form({ fplxdm: '007', device_type: '0', groups: lines(8) }))
    await tap(ISSUE_NOW)
    expect(lastTo(ISSUE)).toMatchObject({ qdbz: '0' })
  })

  // The form starts with yhzcbs 9 on each line. Type 026 overwrites it with 0 or 1 and adds slbs 1
  // to 3 according to the policy text, while type 025 leaves the 9 and sends no slbs, which the
  // template string prints as "undefined".
  test.each([
    ['026', ISSUE_NOW, ['0/', '1/1', '1/2', '1/3']],
    ['025', '预 申 请 开 票', Array(4).fill('9/undefined')],
  ])("a RIZI merchant's lines of type %s carry their policy marks", async (fplxdm, button, expected) => {
    await startAs(RIZI)
    await confirmForm(
      form({ fplxdm, groups: ['', '免税', '不征税', '简易征收'].map((zzstsgl) => line({ zzstsgl, yhzcbs: 9 })) }),
    )
    await tap(button)
    const marks = lastTo(ISSUE)!.groups.map(({ yhzcbs, slbs }: Record<string, string>) => `${yhzcbs}/${slbs}`)
    expect(marks).toEqual(expected)
  })
})

describe('before sending', () => {
  test('the notice of the reduced rate is asked for under the overlay, and can end the tap', async () => {
    await startAs(REDUCED_RATE)
    await learnReducedRate()
    await confirmForm()
    // Holding the response keeps the tap waiting at the notice query, so the overlay can be
    // observed before anything else happens.
    const release = backend.hold(NOTICE)
    await tap(ISSUE_NOW)
    expect(seen()).toContain('开票中...')
    release()
    await tapAndWait()
    expect(await answer(false)).toContain('减按1%征收率')
    // The button has been tapped twice by now, yet one query is expected: the tap made right after
    // the release must not start a second run.
    expect(backend.sentTo(NOTICE).map(({ fields }) => [fields.type, fields.origin])).toEqual([['1', '3302']])

    backend.fail(NOTICE)
    await tapAndWait()
    expect(await answer()).toBe('提示: 网络请求失败')
    // Covers both earlier outcomes: neither the declined notice nor the failed query may reach the
    // limit check. Code 1 below means no notice, so that tap goes through without a question.
    expect(backend.sentTo(LIMIT)).toEqual([])
    backend.answer(NOTICE, { code: 1 })
    await tapAndWait()
    expect(backend.sentTo(ISSUE)).toHaveLength(1)
  })

  test("an empty organisation record of the partner's merchant is no origin for that notice", async () => {
    // The organisation id is an empty object here, so there is a record but no usable origin. The
    // tax answer is set before learnReducedRate so that its lookup can receive it.
    await startAs(NINGBO, { orginfo: { orgid: {} } })
    backend.answer('/api/microsrv/invoice/qyxz', { code: 0, data: { xsl: 1 } })
    await learnReducedRate()
    await confirmForm()
    await tapAndWait()
    expect(backend.sentTo(NOTICE)).toEqual([])
    // A missing origin skips the notice but does not block the sale.
    expect(backend.sentTo(ISSUE)).toHaveLength(1)
  })

  test.each([
    [20003, false, '已超出该商户配置的发票月开票限额(5000元/月)，请确认是否开票?'],
    [20004, false, '已超出该商户配置的发票季开票限额(元/季度)，请确认是否开票?'],
    [20004, true, '已超出本周期的开票限额，请联系商家或下个月再开具发票。'],
  ])('limit code %s (self-service: %s) needs the consent of the merchant', async (code, isCodeInvoice, question) => {
    // Just one quota amount is stored, so the monthly question shows 5000 while the quarterly one
    // has no number before its unit.
    await startAs(LIMITED, { invoiceQuota: { sum_invoice_quota: 5000 } })
    backend.answer(LIMIT, { code })
    await confirmForm(form({ hjje: '6000.00' }), { isCodeInvoice })
    const button = isCodeInvoice ? '生成自助开票二维码' : ISSUE_NOW
    await tapAndWait(button)
    expect(await answer(false)).toBe(`提示: ${question}`)
    expect(backend.sentTo(ISSUE)).toEqual([])
    await tapAndWait(button)
    await answer()
    // Consent is sent as checkQuato '0'. The amount comes from hjje, not from the lines, which add
    // up to 100.00.
    expect(lastTo(ISSUE)).toMatchObject({ checkQuato: '0', je: '6000.00' })
    expect(seen()).toContain('完成')
  })

  test('an unknown limit code goes on', async () => {
    await startAs(MERCHANT)
    backend.answer(LIMIT, { code: 500 })
    await confirmForm()
    await tap(ISSUE_NOW)
    expect(lastTo(ISSUE)).not.toHaveProperty('checkQuato')
  })
})

describe('a held invoice', () => {
  // Goods with this name make the backend hold the invoice. It is a function because form() needs
  // the account that startAs selects.
  const held = () => form({ fplxdm: '025', groups: [line({ spmc: '测试超限' })] })

  test('is sent again under its serial number and with a new time once the merchant approves', async () => {
    await startAs(MERCHANT)
    await confirmForm(held())
    await tapAndWait()
    // The approval is made to fail after the invoice is held but before the question is answered,
    // since the answer triggers the approval request. The merchant is then shown the serial
    // number, which is also logged.
    backend.answer(APPROVE, { code: 1 })
    expect(await answer()).toBe(OVER_LIMIT)
    const { fpqqlsh } = lastTo(APPROVE)!
    expect(await answer()).toBe(`提示: ${fpqqlsh}`)
    expect(lastLogged()).toMatchObject({ title: '超出发票月开票限额开票失败', description: fpqqlsh })

    backend.restore()
    await tapAndWait()
    // kprq is written to the second and the clock is faked, so time has to be moved on for the new
    // request to differ.
    await pass(2000)
    // The elements are awaited from left to right: the first answer approves, the second closes
    // the alert that follows.
    expect([await answer(), await answer()]).toEqual([OVER_LIMIT, '提示: 开票成功'])
    const [first, second] = backend.sentTo(ISSUE).map(({ fields }) => fields)
    // Spreading the first request demands that everything besides the serial number and the time
    // is sent unchanged.
    expect(second).toEqual({ ...first, fpqqlsh, kprq: expect.not.stringContaining(first!.kprq) })
  })

  test('is only told to an employee, who never sees a limit question', async () => {
    await startAs(EMPLOYEE)
    await confirmForm(held())
    await tapAndWait()
    expect(await answer()).toMatch(/^提示: 开票超出限额,发票请求流水号为:\d+$/)
    // The employee's request already carries checkQuato '1', and no limit check precedes it. The
    // held invoice ends with a message instead of an approval question.
    expect(lastTo(ISSUE)).toMatchObject({ checkQuato: '1', send_message: '1', unionStoreId: '301' })
    expect(backend.sentTo(LIMIT)).toEqual([])
    expect(seen()).toContain('继 续 开 票 完成')
  })
})

describe('polling', () => {
  test.each([
    [MERCHANT, {}, 14],
    [NINGBO, IN_NINGBO, 59],
  ])('of %s %j gives up after %i queries, the first after 2 s', async (login, stored, queries) => {
    await startAs(login, stored)
    backend.answer(QUERY, { code: 0, data: null })
    await confirmForm()
    await tap(ISSUE_NOW)
    // Stops just short of the 2 s at which the first query is due.
    await pass(1900)
    expect(backend.sentTo(QUERY)).toEqual([])
    // Leaves room for a few more queries than allowed. With 14 queries this is 33 s, enough for
    // about 16 at one every 2 s, so the exact count proves that polling stopped.
    await pass(queries * 2000 + 5000)
    expect(backend.sentTo(QUERY)).toHaveLength(queries)
    expect(await answer()).toBe('提示: 开票结果查询中，稍后请去开票详情中查看开票结果')
    expect(seen()).toContain('完成')
  })

  test('ends without a word when the account signs out', async () => {
    await startAs(MERCHANT)
    await confirmForm()
    await tap(ISSUE_NOW)
    ;(await import('@/session/session')).beginSession()
    // The session changes before the first query is due. Three intervals then pass without a
    // query, and answer gives '' because no popup is open.
    await pass(6000)
    expect([backend.sentTo(QUERY), await answer()]).toEqual([[], ''])
  })

  const PRINT = '是否打印发票号码为0815,发票代码为3302的发票'
  const ISSUED = '发票开具成功，发票号码为0815,发票代码为3302'
  const TERMINAL = `${ISSUED}，点击确定选择打印终端`
  const LATER = '发票开具中，预计24小时内开具完成，请勿重复提交相同申请，稍后请去开票详情中查看开票结果'

  // Status and is_apply may come as number or text, so both forms appear. With is_apply 2, the
  // MERCHANT account is sent to a terminal at status 0, while PLATFORM_11 gets the print question
  // at 0 and the terminal at 4. The WeChat offer appears for type 026 with kplx '0' and is gone
  // with kplx '1'.
  test.each([
    [MERCHANT, { fplxdm: '007' }, 0, '', PRINT, ''],
    [MERCHANT, { fplxdm: '007' }, '2', '', '开票成功', ''],
    [MERCHANT, { fplxdm: '004' }, '0', '4', ISSUED, ''],
    [MERCHANT, { fplxdm: '004' }, '0', 2, TERMINAL, '选择打印终端'],
    [PLATFORM_11, { fplxdm: '004' }, '0', '2', PRINT, ''],
    [PLATFORM_11, { fplxdm: '007' }, '4', '2', TERMINAL, '选择打印终端'],
    [MERCHANT, { fplxdm: '028' }, '0', '', '开票成功', ''],
    [MERCHANT, {}, '0', '', '开票成功，是否扫码保存电子发票至微信卡包', '扫码保存电子发票至微信卡包'],
    [MERCHANT, { kplx: '1' as const }, '0', '', '开票成功', ''],
    [MERCHANT, { fplxdm: '028' }, '9', '', LATER, ''],
    [MERCHANT, { fplxdm: '007' }, '101', '', '开票预申请保存成功', ''],
  ])('of %s %j ends at status %s, is_apply "%s"', async (login, sale, status, is_apply, said, link) => {
    await startAs(login)
    polls(status, { is_apply })
    await confirmForm(form({ ...sale, order_no: 'A1' }))
    await tapAndWait()
    expect(await answer(false)).toBe(`提示: ${said}`)
    const issued = ['9', '101'].includes(String(status)) ? '' : '已开票 ¥100.00'
    // Empty parts are dropped before joining, so the expected text is contiguous and also proves
    // that a link or issued mark that is not due is absent.
    expect(seen()).toContain(['复核人', link, issued, '继 续 开 票 完成'].filter(Boolean).join(' '))
    // Status 9 is still under way, so the order's message is kept. Status 101 counts as finished
    // and removes it.
    expect(deletedMessages().map(({ fields }) => fields.keys)).toEqual(status === '9' ? [] : ['A1'])
  })

  // The amount limit is logged at level 4 with the bare error text, the others at level 5. The
  // complaint about the original invoice also logs the request as JSON. Status 9 is a failure for
  // type 007, unlike for type 028 above.
  test.each([
    [{ status: '1', errmsg: '09D101:已超过单张发票开票金额限额' }, '本次开票金额超出', '4', /^09D101.*限额$/],
    [
      { status: '1', errmsg: '原发票代码号码格式有误' },
      '原发票代码',
      '5',
      /^原发票代码号码格式有误\{"auto_print".*"je":"100.00"/,
    ],
    [{ status: '9', statusstr: '开具中' }, '开具中', '5', /^$/],
  ])('fails at %j, and the button stays', async (record, said, level, description) => {
    await startAs(MERCHANT)
    polls(record.status, record)
    await confirmForm(form({ fplxdm: '007' }))
    await tapAndWait()
    expect(await answer()).toContain(said)
    expect(lastLogged()).toMatchObject({ title: '开票失败', level, description: expect.stringMatching(description) })
    expect(seen()).toContain(ISSUE_NOW)
  })
})

test.each(['101', '102'])('saving an edited pre-application of status %s leads home', async (status) => {
  await startAs(NINGBO, IN_NINGBO)
  // Has to follow startAs, because the invoice is put on the device of the account selected there.
  // Its serial number goes into the form as fpslh and must come back in the request as fpqqlsh, so
  // that the stored invoice is replaced rather than doubled.
  const { fpqqlsh } = storedInvoice(status)
  await confirmForm(form({ fplxdm: '007', fpslh: fpqqlsh, status, order_no: 'A1' }), { isEditInvoice: true })
  await tap('保 存')
  expect(seen()).toContain('保存中...')
  await pass(2000)
  expect(await answer()).toBe('提示: 开票预申请保存成功')
  await arrivesAt('tab.dash')
  expect(lastTo(ISSUE)).toMatchObject({ fpqqlsh })
  // Saving at status 101 keeps the order's message, and at 102 it is deleted.
  expect(deletedMessages()).toHaveLength(status === '101' ? 0 : 1)
})

test('an edited pre-application that needs approval is then sent and followed like a new one', async () => {
  await startAs(NINGBO, IN_NINGBO)
  const { fpqqlsh } = storedInvoice('101')
  const edited = form({
    fplxdm: '007',
    fpslh: fpqqlsh,
    status: '101',
    order_no: 'A1',
    groups: [line({ spmc: '测试超限' })],
  })
  await confirmForm(edited, { isEditInvoice: true })
  await tapAndWait('保 存')
  // Unlike the direct save above, the approved one stays on this screen with its finishing
  // buttons, and the order's message is deleted although the status was 101.
  expect([await answer(), await answer()]).toEqual([OVER_LIMIT, '提示: 开票预申请保存成功'])
  expect(seen()).toContain('继续预申请开票 完成')
  expect(deletedMessages()).toHaveLength(1)
})

test("a buyer's application is reported once, before the first query", async () => {
  await startAs(MERCHANT)
  await confirmForm(form({ kvAppId: 'app', kvSeq: 7, fpqqlsh_3rd: 'third' }))
  await tap(ISSUE_NOW)
  const reports = () => backend.sentTo('/api/invoice/issue/success/sync').map(({ fields }) => fields)
  // No time has passed since the tap, so the report cannot have waited for a query, the first of
  // which is due after 2 s. Matching against an array also fixes the number of reports at one.
  expect(reports()).toMatchObject([{ merchantId: '1000101', seq: '7', fpqqlsh_3rd: 'third' }])
  await pass(6000)
  expect(reports()).toHaveLength(1)
})

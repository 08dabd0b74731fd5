/*
 * Checks what happens after an invoice is issued: printing by the back end, by a chosen terminal,
 * by a cloud printer or on the phone's own printer, and the codes shown for electronic and
 * self-service invoices. Most tests issue first, through issueAndAgree() or saveCodeInvoice(), and
 * then work on the print dialog or code that follows. The newest invoice is read as
 * device().invoices[0] and compared with the request sent or with the ticket handed to the phone.
 */
import { describe, expect, test } from 'vitest'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { arrivesAt, backend, lastTo, logged, phone, seen, settled, tap } from '../../world'
import {
  answer,
  confirmForm,
  device,
  form,
  ISSUE,
  line,
  lines,
  MERCHANT,
  pass,
  PLATFORM_11,
  polls,
  PRINTS_BY_PC,
  QUERY,
  startAs,
  storedInvoice,
  tapAndWait,
} from './confirming'

const ZNPRINT = '/api/invoice/znprint'
const TERMINAL = '收银台电脑--09'
/**
 * The text behind each code is read from an attribute, so the tests can compare links without
 * decoding an image.
 */
const qrCodes = () => [...document.querySelectorAll<SVGElement>('.qr-code')].map((it) => it.getAttribute('data-text'))

/** Issues, and agrees to what is offered. */
async function issueAndAgree(login: string, sale: Parameters<typeof form>[0], stored = {}): Promise<void> {
  await startAs(login, stored)
  await confirmForm(form(sale))
  await tapAndWait()
  // Answers the first popup after the issue. What the app prints or offers next is left to the
  // test.
  await answer()
}

describe('a paper invoice', () => {
  test('is printed by the back end', async () => {
    await issueAndAgree(MERCHANT, { fplxdm: '007' })
    expect(await answer()).toBe('提示: 打印成功')
    expect(device().invoices[0]!.status).toBe('4')

    // The back end names a reason, but both the popup and the log entry carry the general text.
    backend.answer('/api/invoice/print', { code: 1, errmsg: '缺纸' })
    await confirmForm(form({ fplxdm: '007' }))
    await tapAndWait()
    await answer()
    expect(await answer()).toBe('提示: 打印失败')
    expect(logged().pop()).toMatchObject({ title: '打印发票失败', description: '打印失败' })
  })

  test('of platform 11 has a goods list from 8 lines on', async () => {
    // With 7 lines the dialog offers the invoice alone. With 8 lines, below, a goods list can be
    // chosen as well, and it is requested by the codes of the invoice just issued.
    await issueAndAgree(PLATFORM_11, { fplxdm: '007', groups: lines(7) })
    expect(seen()).toContain('请仔细核对信息后再补打 发票 取消')
    await tap('确认')
    expect(await answer()).toBe('提示: 打印成功')

    await confirmForm(form({ fplxdm: '007', groups: lines(8) }))
    await tapAndWait()
    await answer()
    await tap('清单')
    await tap('确认')
    expect(await answer()).toBe('提示: 清单已打印')
    const { jsbh, fplxdm, fpdm, fphm } = device().invoices[0]!
    expect(lastTo('/api/invoice/fpqddy')).toMatchObject({ jsbh, fplxdm, fpdm, fphm })
  })
})

describe('print terminals', () => {
  // Neither case leaves a goods list to print: type 007 has no more than 8 lines, and type 025
  // needs none even with 9. One tap therefore finishes the job.
  test.each([
    ['007', 8],
    ['025', 9],
  ])('print type %s with %i lines at one tap', async (fplxdm, count) => {
    await issueAndAgree(PRINTS_BY_PC, { fplxdm, groups: lines(count) })
    expect(seen()).not.toContain('一号收银台')
    await tap(TERMINAL)
    // The first tap may already have removed the button, so a failing second tap is ignored. If it
    // still lands, the single expected print request shows that it had no effect.
    await tap(TERMINAL).catch(() => {})
    expect(await answer()).toBe('提示: 打印数据发送成功')
    const { fpqqlsh, fphm } = device().invoices[0]!
    expect(backend.sentTo(ZNPRINT).map(({ fields }) => fields)).toMatchObject([
      { jsbh: '91330200MA2DEMO34Y~~09', fpqqlsh, fplxdm, dylx: '0', kpxx: [{ fphm }] },
    ])
    // Right after the issue the lookup uses cxfs 1 and no invoice code. Printing from the detail,
    // tested further down, uses cxfs 0 with code and number.
    expect(lastTo('/api/invoice/passby')!.xml).toContain('<cxfs>1</cxfs><fpdm></fpdm>')
  })

  test('stay open for the goods list above 8 lines', async () => {
    // Type 004 with 9 lines needs two prints, so the dialog has to survive the first. The invoice
    // goes out with dylx '0' and the goods list with '1'.
    await issueAndAgree(PRINTS_BY_PC, { fplxdm: '004', groups: lines(9) })
    await tap('发票')
    await answer()
    // The message arrives as an array, of which the first entry is told to the user.
    backend.answer(ZNPRINT, { code: 1, errmsg: ['终端离线', '其他'] })
    await tap('清单')
    expect(await answer()).toBe('提示: 终端离线')
    expect(backend.sentTo(ZNPRINT).map(({ fields }) => fields.dylx)).toEqual(['0', '1'])
  })

  test('that are missing or fail are told', async () => {
    await issueAndAgree(PRINTS_BY_PC, { fplxdm: '007' })
    // The invoice data has to be looked up before anything goes to a terminal, so this refusal
    // ends the print early. The empty list of print requests at the end covers both failures.
    backend.shop.taxDevices.refusals.FPCXDZ = { returncode: '1', returnmsg: '09D106:没有找到指定的数据' }
    await tap(TERMINAL)
    expect(await answer()).toContain('剩余数量为0')
    expect(logged().pop()).toMatchObject({ title: '发票信息查询失败', level: '4' })

    device().terminals.pop()
    await tap('选择打印终端')
    expect(seen()).toContain('没有查询到打印终端，请先登录电脑打印控件')
    expect(backend.sentTo(ZNPRINT)).toEqual([])
  })

  test('of the detail read the invoice by its number, from the stored device if it names none', async () => {
    await startAs(PRINTS_BY_PC)
    // The record is stored with a device number, but the copy that is printed has an empty one.
    // The number in the request must therefore come from the stored device, ending in 01, and not
    // from the terminal ending in 09.
    const record = { ...storedInvoice('0', { jsbh: device().skph }), jsbh: '', fpdm: '33', fphm: '08' }
    await (await import('@/invoice/issue/print/terminalPrint')).showPCPrint(record as InvoiceRecord, 'detail')
    await settled()
    await tap(TERMINAL)
    expect(lastTo('/api/invoice/passby')!.xml).toContain(
      '<jsbh>91330200MA2DEMO34Y~~01</jsbh><fplxdm>007</fplxdm><cxfs>0</cxfs><fpdm>33</fpdm><fphm>08</fphm>',
    )
  })
})

describe('an electronic invoice', () => {
  // Both logins show a code with the serial number of the invoice, but only the first fetches its
  // link through this request.
  test.each([
    [MERCHANT, 1],
    [PRINTS_BY_PC, 0],
  ])('of %s shows the code for the card package', async (login, jsonRequests) => {
    await issueAndAgree(login, {})
    expect(qrCodes()).toEqual([expect.stringContaining(`order=${device().invoices[0]!.fpqqlsh}&`)])
    expect(backend.sentTo('/api/invoice/sqylj')).toHaveLength(jsonRequests)
  })

  test('goes to the cloud printers that have a mailbox', async () => {
    // One printer is given a mailbox in the stored settings, and only that one may be offered.
    // Printing then means sending the invoice to this address.
    await issueAndAgree(MERCHANT, {}, { Invoice_Info_Con1000101: { yingmeiMail: 'p@print.example' } })
    await tap('关闭')
    expect(seen()).not.toContain('得实云')
    await tap('使用映美打印机打印电票')
    expect(await answer()).toBe('提示: 发送成功')
    const { fpqqlsh } = device().invoices[0]!
    expect(lastTo('/api/invoice/message/resend')).toMatchObject({ fpqqlsh, toUser: 'p@print.example' })
  })
})

describe('the self-service ticket', () => {
  const tickets = () => phone.callsOf('AppVersion.printCodeInvoice').map((call) => call.arguments[0])
  async function saveCodeInvoice(sale = form()): Promise<void> {
    await confirmForm(sale, { isCodeInvoice: true })
    await tapAndWait('生成自助开票二维码')
  }

  // The product name has 11 characters and is cut after every fifth, which gives three rows of 5,
  // 5 and 1. Price, quantity and amount stand in the first row alone (100.00 / 2 = 50), so the
  // ticket does not repeat them.
  test('is shown as a code, and printed with tax once in 3 s', async () => {
    await startAs(MERCHANT)
    await saveCodeInvoice(form({ groups: [line({ spmc: '西湖龙井特级礼盒装茶叶' })] }))
    const { fpqqlsh } = device().invoices[0]!
    const CodeUrl = `https://invoice.example.com/self?fpqqlsh=${fpqqlsh}`
    expect([await answer(), qrCodes(), lastTo(ISSUE)!.yhlx]).toEqual(['', [CodeUrl], '1'])
    expect(seen()).not.toContain('购货单位名称')

    await tap('打印二维码')
    // At 2.9 s the second tap is still ignored, hence the single ticket below. Another 0.2 s later
    // the 3 s are over, and the next tap gets as far as the missing paper.
    await pass(2900)
    await tap('打印二维码')
    expect(tickets()).toMatchObject([{ CodeUrl, totalPrice: '100.00', kpqqlsh: fpqqlsh, vuvu: '晨光便利店', shbz: '' }])
    expect(tickets()[0]!.group).toMatchObject([
      { spmc: '西湖龙井特', dj: '50.000000', spsl: 2, je: '100.00' },
      { spmc: '级礼盒装茶', dj: '', spsl: '', je: '' },
      { spmc: '叶', dj: '', spsl: '', je: '' },
    ])
    await pass(200)
    phone.printer.hasPaper = false
    await tap('打印二维码')
    expect(await answer()).toBe('温馨提示: 打印机缺纸')

    await pass(3000)
    // The printer never answers. After 30 s the app has to give up waiting and admit that it does
    // not know, because paper may have come out.
    phone.answerAction('printCodeInvoice', () => new Promise(() => {}))
    await tap('打印二维码')
    await pass(30_000)
    expect(await answer()).toBe('温馨提示: 打印结果未知，请查看打印机')
    expect(seen()).not.toContain('二维码打印中')
  })

  test("is never an earlier customer's", async () => {
    await startAs(MERCHANT)
    await saveCodeInvoice()
    // The second sale stays without a result, so it has no code yet. The print button must not
    // fall back on the ticket of the first sale, which was complete.
    polls('100')
    await saveCodeInvoice()
    await answer()
    await tap('打印二维码')
    expect(await answer()).toContain('暂无可打印的自助开票二维码')
    expect(tickets()).toEqual([])
  })

  test('keeps its link when the query was lost', async () => {
    await startAs(MERCHANT)
    backend.fail(QUERY)
    await saveCodeInvoice()
    await answer()
    backend.restore()
    // The second tap finds the invoice made by the first one and shows its code, so the customer's
    // link is not lost with the query.
    await tapAndWait('生成自助开票二维码')
    expect(qrCodes()).toEqual([expect.stringContaining(device().invoices[0]!.fpqqlsh)])
  })

  test('can be printed after a printer was paired', async () => {
    await startAs(MERCHANT)
    await saveCodeInvoice()
    // State 0 makes the print tap lead to the pairing screen, and state 2 lets it succeed after
    // the return. One ticket may come out, and the request to print again must be cleared, or it
    // would outlast this sale.
    phone.printer.devices[0]!.state = 0
    await tap('打印二维码')
    await arrivesAt('bluetoothMng')
    await pass(400)
    phone.printer.devices[0]!.state = 2
    void (await import('@/ui/navigation')).back()
    await arrivesAt('invoicingNew')
    await pass(400)
    await tap('打印二维码')
    expect(phone.printer.printed).toHaveLength(1)
    expect((await import('@/state/pendingPrint')).pendingPrint.printCodeInvoiceAgain).toBe(false)
  })

  // The stored printer decides together with the phone model. Without a stored name the first
  // model uses the printer it finds, with an unmatched name it asks for pairing, and the other
  // model takes the stored name as it is.
  test.each([
    ['MI 9', {}, 'PT-210'],
    ['MI 9', { name: 'BT-58 后厨' }, undefined],
    ['N910', { name: 'BT-58 后厨' }, 'BT-58 后厨'],
  ])('is printed again on a %s with the stored printer %j', async (model, bluetoothPrintDevice, deviceName) => {
    await startAs(MERCHANT, { bluetoothPrintDevice }, { model })
    const { handleReprintCodeInvoice } = await import('@/invoice/issue/print/reprintTicket')
    const record = storedInvoice('6') as InvoiceRecord
    // Left running while the test answers its popups. The ticket must show djShow and jeShow, 50
    // and 100, instead of dj and je, 44 and 88.
    void handleReprintCodeInvoice(record, [{ spmc: '茶', spsl: '2', dj: '44', je: '88', djShow: '50', jeShow: '100' }])
    await settled()
    if (!deviceName) return arrivesAt('bluetoothMng')
    expect([await answer(), await answer()]).toEqual(['温馨提示: 请仔细核对信息后再补打', '温馨提示: 打印成功'])
    expect(tickets()).toMatchObject([
      { deviceName, getkpjzsj: expect.stringMatching(/^\d{8}/), group: [{ dj: '50', je: '100' }] },
    ])
  })
})

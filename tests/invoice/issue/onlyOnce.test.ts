/*
 * Follows invoices through the real screens and checks that none can be issued twice by going
 * back, by an outdated record or by a list that still offers it. Most tests open a detail, menu,
 * message or application, go through the entry screen with goOnAndIssue(), leave the result and
 * then look at where they land and what is still offered. The tests on reversed originals open the
 * confirmation directly and change the original behind it. Counting the requests sent to the back
 * end shows whether a refusal came before the issue or after it.
 */
import { describe, expect, test } from 'vitest'
import type { Fields } from '../../../simulator/backend/fields.ts'
import {
  arrivesAt,
  backend,
  fillIn,
  lastTo,
  lost,
  phone,
  screenName,
  seen,
  shownIn,
  stored,
  tap,
  tapIn,
  tapRow,
  told,
} from '../../world'
import { textsOf } from '../maintenance/helpers'
import { currentParams, DETAIL, footer, goBack, invoice, open, openDetail } from '../records/records'
import {
  answer,
  confirmForm,
  DELETE,
  device,
  EMPLOYEE,
  form,
  IN_NINGBO,
  ISSUE,
  line,
  MERCHANT,
  NINGBO,
  pass,
  polls,
  QUERY,
  RIZI,
  startAs,
  storedInvoice,
  tapAndWait,
} from './confirming'

/**
 * Returns the text of the first popup and declines it, so the caller receives a question or a
 * result without having agreed to anything. Leaving out `button` falls back to the default of
 * tapAndWait().
 */
async function goOnAndIssue(entry: 'invoiceJuan' | 'invoiceIssued', button?: string): Promise<string> {
  await arrivesAt(entry)
  await pass(1000)
  await tap('下一步')
  await arrivesAt('invoicingNew')
  await pass(1000)
  await tapAndWait(button)
  return answer(false)
}

describe('a negative invoice', () => {
  async function reverseFrom(screen: 'invoiceDetailsView' | 'uploadAndCheckDetail'): Promise<void> {
    await startAs(MERCHANT)
    // The clone cuts the screen's record off from the invoice it was made from. Later changes
    // there reach the screen only by a reload, which the tests below let succeed or fail.
    await open(screen, { fpqqlsh: '', record: structuredClone(invoice('026', '0')) as never })
    await tap('负数发票')
    await goOnAndIssue('invoiceJuan')
  }

  // All three ways of leaving must skip the entry form and the confirmation and land on a detail
  // that has been reloaded, since the old record would still show the button for a negative
  // invoice.
  test.each([
    ['invoiceDetailsView', 'the button', () => tap('继 续 开 票')],
    ['uploadAndCheckDetail', 'the arrow', () => tap('返回')],
    ['uploadAndCheckDetail', 'the key', () => phone.pressBack()],
  ] as const)('from %s leads back there by %s, and is not offered again', async (screen, _, leave) => {
    await reverseFrom(screen)
    await leave()
    await pass(1400)
    expect([await screenName(), footer().includes('负数发票')]).toEqual([screen, false])
  })

  test.each(['invoiceDetailsView', 'uploadAndCheckDetail'] as const)(
    "isn't made from the outdated record of %s when the reload was lost",
    async (screen) => {
      await reverseFrom(screen)
      // With the reload lost, the screen keeps a record that looks reversible. The tap must then
      // reload by itself: it stops when that fails too, and learns of the reversal once the
      // network is back. The one issue request is that of reverseFrom().
      backend.fail(DETAIL)
      await goBack()
      expect(await told('负数发票')).toBe('提示: 网络请求失败')
      backend.restore()
      expect(await told('负数发票')).toContain('原发票已作废、已冲红或尚未开具')
      expect([await screenName(), backend.sentTo(ISSUE).length]).toEqual([screen, 1])
    },
  )

  test('that is only saved as a pre-application brings a question to the next one, until it is void', async () => {
    await startAs(RIZI)
    const original = storedInvoice('0', { kpr: '陈晨' })
    Object.assign(original, { fpdm: '3302', fphm: '0815' })
    await openDetail(original)
    await tap('负数发票')
    expect(await goOnAndIssue('invoiceJuan', '预 申 请 开 票')).toContain('开票预申请保存成功')

    // Starting again shows that the pre-application is remembered beyond the run that saved it.
    await startAs(RIZI)
    await openDetail(original)
    // The question must come whether the query is answered or lost, because a lost answer does not
    // prove that the pre-application is gone.
    for (const isLost of [false, true]) {
      if (isLost) backend.fail(QUERY)
      await tap('负数发票')
      expect(await answer(false)).toContain('已保存过负数发票预申请（合计：-100.00元）')
      expect(await screenName()).toBe('invoiceDetailsView')
    }

    backend.restore()
    // Once it is void, nothing stands in the way of a new negative invoice, and the tap leads
    // straight to the form.
    device().invoices[0]!.status = '102'
    await tap('负数发票')
    await arrivesAt('invoiceJuan')
  })
})

describe('a negative form whose original was reversed meanwhile', () => {
  const REVERSED = '温馨提示: 原发票已作废、已冲红或尚未开具，无法开具负数发票'
  const REST = '提示: 原发票仅剩40.00元可冲红，是否继续？'
  const ISSUED = '提示: 开票成功'

  /** Opens the confirmation of a negative invoice over the whole of its original. */
  async function confirmReversal(more: Fields = {}, mode = {}): Promise<Fields> {
    const original = Object.assign(storedInvoice('0'), { fpdm: '3302', fphm: '0815' })
    const total = {
      kplx: '1' as const,
      hjje: '-100.00',
      hjse: '-11.50',
      groups: [line({ spsl: -2, je: '-100.00', se: -11.5 })],
    }
    await confirmForm(form({ fplxdm: '025', ...total, yfpdm: '3302', yfphm: '0815', ...more }), mode)
    return original
  }

  // Each row gives a change to the original, a reply to its reload and the popups in order. With
  // 100.00 to reverse, 0.00 left is refused, 40.00 left asks first and 100.00 left issues at once.
  // A lost reply or a record without status stops the sale, while an original that the back end
  // does not know is no obstacle.
  test.each<[Fields, unknown, ...string[]]>([
    [{ syfpje: '0.00', fsfp_ids: ['N1'] }, undefined, REVERSED],
    [{ status: '5' }, undefined, REVERSED],
    [{ syfpje: '40.00', fsfp_ids: ['N1'] }, undefined, REST, ISSUED],
    [{ syfpje: '100.00', fsfp_ids: ['N1'] }, undefined, ISSUED],
    [{}, 'lost', '提示: 网络请求失败'],
    [{}, { code: 0, data: { fphm: '0815' } }, '提示: 网络请求失败'],
    [{}, { code: 0, data: null }, ISSUED],
    [{}, { code: 1, errmsg: '没有找到该发票' }, ISSUED],
  ])('with the original %j, and the reload answered %j', async (change, reply, ...said) => {
    await startAs(MERCHANT)
    // The change is made after the confirmation has opened, so the form cannot know of it and has
    // to reload the original when tapped.
    Object.assign(await confirmReversal(), change)
    if (reply)
      backend.answer(DETAIL, ({ fphm }: Fields) => {
        // The prepared reply is meant for the original, which is looked up by its number. A
        // request without fphm is answered with status '0', so the new invoice can still reach its
        // success.
        if (!fphm) return { code: 0, data: { status: '0' } }
        return reply === 'lost' ? lost() : reply
      })
    await tapAndWait()
    for (const text of said) expect(await answer()).toBe(text)
    expect(backend.sentTo(ISSUE)).toHaveLength(said.includes(ISSUED) ? 1 : 0)
    expect(backend.sentTo(DETAIL)[0]!.fields).toMatchObject({ fpdm: '3302', fphm: '0815' })
  })

  test('keeps the rest: "取消" sends nothing', async () => {
    await startAs(MERCHANT)
    Object.assign(await confirmReversal(), { syfpje: '40.00', fsfp_ids: ['N1'] })
    await tapAndWait()
    expect([await answer(false), backend.sentTo(ISSUE).length]).toEqual([REST, 0])
  })

  // The original has to be checked before the saved pre-application is deleted. In the reverse
  // order the user would lose it and get no invoice in exchange.
  test.each(['101', '102'])('leaves its pre-application of status %s alone', async (status) => {
    await startAs(NINGBO, IN_NINGBO)
    const { fpqqlsh } = storedInvoice(status, { kplx: '1', je: '-100.00' })
    const edited = { fplxdm: '007', fpslh: fpqqlsh, status }
    Object.assign(await confirmReversal(edited, { isEditInvoice: true }), { syfpje: '0.00', fsfp_ids: ['N1'] })
    await tapAndWait('保 存')
    expect([await answer(), backend.sentTo(DELETE).length, backend.sentTo(ISSUE).length]).toEqual([REVERSED, 0, 0])
  })

  test('is refused when a second form was open on the same original', async () => {
    await startAs(MERCHANT)
    const original = invoice('026', '0')
    for (const order_no of ['1', '2']) {
      await openDetail(original, { order_no })
      await tap('负数发票')
      await arrivesAt('invoiceJuan')
      await pass(400)
    }
    // The upper form uses up the original. Two steps back, past its detail, lies the first form,
    // which was filled in while the original was still whole.
    expect(await goOnAndIssue('invoiceJuan')).toBe(ISSUED)
    await goBack()
    await goBack()
    expect(await goOnAndIssue('invoiceJuan')).toBe(REVERSED)
    expect(backend.sentTo(ISSUE)).toHaveLength(1)
  })
})

describe('an invoice for a payment or an order', () => {
  const messages = () => shownIn('.paged-list .message')
  // The order number is part of the place because several menus of the same screen are open at
  // once and the screen name alone could not tell them apart.
  const place = async () => [await screenName(), (await currentParams()).order_no]

  async function issueElectronic(): Promise<string> {
    await arrivesAt('invoiceJuan')
    await fillIn({ 请输入手机号或邮箱: 'a@b.cn' })
    return goOnAndIssue('invoiceJuan')
  }

  // Three menus lie on top of each other: one without an order, then P2, then P1. The sale starts
  // from P1, so leaving must skip both the form and P1 and arrive at P2, and one more step back
  // reaches the first.
  test.each([
    ['0', '开票成功', () => tap('继 续 开 票')],
    ['9', '发票开具中', () => tap('返回')],
    ['100', '开票结果查询中', () => phone.pressBack()],
  ] as const)('leads past its form and its own menu at status %s', async (status, said, leave) => {
    await startAs(MERCHANT)
    for (const params of [{}, { order_no: 'P2' }, { order_no: 'P1' }])
      await open('naviInvoice', { item: '100', order_type: 'trans', ...params })
    await tap('电子普票')
    polls(status)
    expect(await issueElectronic()).toContain(said)
    await leave()
    await pass(1400)
    expect(await place()).toEqual(['naviInvoice', 'P2'])
    await goBack()
    expect(await place()).toEqual(['naviInvoice', undefined])
  })

  test('leads home when nothing lies behind its menu', async () => {
    await startAs(MERCHANT)
    // Adds one field to the stored user and keeps the rest. The menu is the first screen here, so
    // there is no earlier one to return to.
    localStorage.setItem('USER_MODEL_BD', JSON.stringify({ ...stored('USER_MODEL_BD'), source: 'channelAuth' }))
    await open('naviInvoice', { item: '100', order_no: 'P1', order_type: 'trans' })
    await tap('电子普票')
    expect(await issueElectronic()).toContain('开票成功')
    await tap('继 续 开 票')
    await pass(1400)
    expect(await screenName()).toBe('tab.dash')
  })

  test.each(['the message', 'its payment'])('leaves no message to invoice again, from %s', async (from) => {
    await startAs(MERCHANT)
    await open('messageCenter', { tabNo: 1 })
    // Read before the sale, because afterwards the second message has to stand in first place.
    const [first, second] = messages()
    if (from === 'the message') {
      await tapIn(document.querySelector('.paged-list .message'), '开票')
      await tap('电子发票')
    } else {
      await tapRow(first!)
      await arrivesAt('transDetailsView')
      await pass(400)
      await tapRow('发票信息')
      await arrivesAt('naviInvoice')
      await pass(400)
      await tap('电子普票')
    }
    expect(await issueElectronic()).toContain('开票成功')
    await tap('继 续 开 票')
    await pass(1400)
    // The sale that began at the payment returns to the payment, which needs one more step back to
    // the list.
    if (from === 'its payment') await goBack()
    expect([await screenName(), messages()[0]]).toEqual(['messageCenter', second])
  })
})

// The buyer's id is the four-letter text "null", which is truthy and would otherwise be sent as if
// it were a real id.
test('the approval issues a buyer\'s id "null" as empty', async () => {
  await startAs(MERCHANT)
  await open('uploadAndCheckDetail', { record: { ...invoice('026', '201'), ghdwsbh: 'null' } as never })
  await tap('开票')
  expect(lastTo(ISSUE)).toMatchObject({ ghdwsbh: '' })
})

describe("a buyer's application", () => {
  const [LIST, SYNC] = ['/api/invoice/apply/list', '/api/invoice/issue/success/sync']
  const isListed = () => textsOf('.application').some((text) => text.includes('13900000000'))
  const syncs = () => backend.sentTo(SYNC).length

  async function invoiceFirst(): Promise<string> {
    await open('invoiceApplyReview')
    expect(isListed()).toBe(true)
    await tapIn(document.querySelector('.application')!, '开票')
    const said = await goOnAndIssue('invoiceIssued')
    await tap('继 续 开 票')
    await pass(1400)
    expect(await screenName()).toBe('invoiceApplyReview')
    return said
  }

  // Covers the list and returns to it, which makes it load again.
  async function listAgain(): Promise<void> {
    await open('settingMng')
    await goBack()
  }

  // Each row gives the later status, whether the application is listed again and how many reports
  // are sent. An issued invoice is reported once and stays hidden, an approved one stays hidden
  // unreported, and with '202' the application returns to the list.
  test.each([
    ['0', false, 1],
    ['201', false, 0],
    ['202', true, 0],
  ])('that was held is hidden; with status %s it is then listed: %s', async (status, listed, reports) => {
    await startAs(EMPLOYEE)
    // Low enough for the sale to exceed it, so the invoice is held instead of issued.
    device().limitPerInvoice = 1
    expect(await invoiceFirst()).toContain('开票超出限额')
    expect([isListed(), syncs()]).toEqual([false, 0])

    device().invoices[0]!.status = status
    await startAs(EMPLOYEE)
    // None of these answers gives a status, so the application has to stay hidden. Showing it
    // would invite a second invoice, and a report would claim one that may not exist.
    for (const reply of [lost, { code: 0, data: null }, { code: 0, data: { status: null } }]) {
      backend.answer(QUERY, reply)
      await open('invoiceApplyReview')
      expect([isListed(), syncs()]).toEqual([false, 0])
      await open('settingMng')
    }
    backend.restore()
    await open('invoiceApplyReview')
    expect([isListed(), syncs()]).toEqual([listed, reports])
    if (reports)
      expect(backend.sentTo(SYNC)[0]!.body).toMatch(/^merchantId=\d+&seq=5001&fpqqlsh_3rd=VUVU\d+(&|$)(?!serial)/)
  })

  test('whose report was refused stays hidden, and is reported again only while the list brings it', async () => {
    await startAs(MERCHANT)
    backend.answer(SYNC, { code: 1 })
    await invoiceFirst()
    // The report is refused twice, the second time when the list brings the application again. It
    // stays hidden all the same, since the invoice exists.
    expect([isListed(), syncs()]).toEqual([false, 2])

    backend.answer(LIST, { code: 0, totalCount: 0, data: [] })
    await listAgain()
    expect(syncs()).toBe(2)

    backend.restore()
    for (let round = 0; round < 2; round++) {
      // The first round sends the third report, which is accepted, and the second adds none. The
      // visible 购方名称 shows that the list is filled, so the application is missing because it is
      // hidden.
      await listAgain()
      expect([isListed(), syncs(), seen().includes('购方名称')]).toEqual([false, 3, true])
    }
  })
})

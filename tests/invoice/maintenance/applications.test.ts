/*
 * Checks the list of buyers' applications: how one is shown, handed to the entry screen, deleted,
 * searched and paged, and how applications already invoiced are kept out of it. Most tests open
 * the screen through openReview and compare the cards with the requests sent to LIST. Reports of
 * invoiced applications go to SYNC; one that fails is kept and tried again before the list is
 * loaded, and until it is accepted its application is hidden on the device.
 */
import { expect, test } from 'vitest'
import { applicationFacts, toBuyerApplication } from '@/invoice/maintenance/applications/application'
import {
  appears,
  arrivesAt,
  backend,
  lastTo,
  openScreen,
  searchFor,
  settled,
  signedInAs,
  stored,
  tap,
  tapIn,
  told,
  typed,
} from '../../world'
import { IN_JSON, pickDay, startAs, textsOf } from './helpers'

const LIST = '/api/invoice/apply/list'
const DELETE = '/api/invoice/apply/delete'
const SYNC = '/api/invoice/issue/success/sync'
const SEARCH = '请输入购方名称'

const card = (at: number) => document.querySelectorAll('.application')[at]!
const cards = () => textsOf('.application')
const navigation = () => import('@/ui/navigation')

async function openReview(login = IN_JSON, device = {}): Promise<void> {
  await startAs(login, device)
  await openScreen('invoiceApplyReview')
}

// An empty name means a private buyer, while a missing one stays undefined. A name of 19
// characters is shown whole, one of 20 is cut to 15 and an ellipsis. Unknown codes show as ---,
// the application way may be number or text, and the mail address stands in for an empty phone
// number.
test.each([
  [{ ghdwmc: '' }, '购方名称', '个人'],
  [{}, '购方名称', undefined],
  [{ ghdwmc: '名'.repeat(19) }, '购方名称', '名'.repeat(19)],
  [{ ghdwmc: '名'.repeat(20) }, '购方名称', `${'名'.repeat(15)}…`],
  [{ applyWay: 8 }, '申请方式', '---'],
  [{ applyWay: '2' }, '申请方式', 'Brevix'],
  [{ fplxdm: '028' }, '发票类型', '---'],
  [{ fplxdm: '004', tspz: '08' }, '发票类型', '成品油增值税专用发票'],
  [{ tspz: '08' }, '发票类型', '成品油---'],
  [{ sprsjh: '', spryx: 'a@example.com' }, '手机号或邮箱', 'a@example.com'],
])('%j shows as %s %s', (request, label, value) => {
  expect(applicationFacts(toBuyerApplication({ seq: 1, ...request })).find((fact) => fact.label === label)!.value).toBe(
    value,
  )
})

test('开票 hands the application to the entry screen, and the return clears the filters', async () => {
  // The stored names belong to merchant 1000101. A filled one is used for the invoice and an empty
  // one is not: below, kpr is 陈晨 but fhr falls back to 管理员.
  localStorage.setItem('Invoice_Info_Con1000101', JSON.stringify({ kpr: '陈晨', fhr: '' }))
  await openReview()
  await tap('选择时间')
  await appears('请选择开始时间')
  for (const [button, day] of [
    ['请选择开始时间', '2020-01-01'],
    ['请选择结束时间', '2099-01-01'],
  ]) {
    await tap(button!)
    await pickDay(day!)
  }
  await tap('完成')
  await searchFor(SEARCH, '海川贸易')
  // The body is compared as a whole, so the order of the fields and the encoding of the name count
  // too. Both dates come last, and the return below relies on that.
  expect(backend.sentTo(LIST).pop()!.body).toBe(
    `merchantId=1000101&page=1&pageSize=20&applyStatus=0&storeId=&ghdwmc=${encodeURI('海川贸易')}` +
      '&startDate=2020-01-01&endDate=2099-01-01',
  )

  await tapIn(card(0), '开票')
  await arrivesAt('invoiceIssued')
  const { screens, back } = await navigation()
  const { fplxdm, tspz, kpje, copyInvoiceInfo } = screens.current!.params as Record<string, any>
  expect([fplxdm, tspz, kpje]).toEqual(['026', '00', '86.00'])
  // The groups travel as JSON text inside the application and are therefore parsed for the next
  // check.
  expect(copyInvoiceInfo).toMatchObject({
    id: 'APPLY',
    kvSeq: 5001,
    kvAppId: expect.stringMatching(/\w{32}/),
    fpqqlsh_3rd: expect.stringMatching(/^VUVU1000101\d{11,15}$/),
    jsbh: '91330200MA2DEMO01X~~01',
    xsfmc: '晨光便利店',
    ghdwmc: '宁波海川贸易有限公司',
    hjje: '86.00',
    kpr: '陈晨',
    fhr: '管理员',
  })
  expect(JSON.parse(copyInvoiceInfo.groups)).toMatchObject([{ spmc: '餐费' }])
  await appears('合计金额： 86.00')

  void back()
  await arrivesAt('invoiceApplyReview')
  expect(typed(SEARCH)).toBe('')
  // The body has to end with the empty name, which shows that the two dates are gone as well.
  expect(backend.sentTo(LIST).pop()!.body).toMatch(/&ghdwmc=$/)
})

test("an unsupported type asks for one of the device's", async () => {
  await openReview(IN_JSON, { fplxes: ['025', '007'] })
  await tapIn(card(3), '开票')
  // The sheet offers just the two types that this device was set up with.
  expect(textsOf('.van-action-sheet__item')).toEqual(['平推普票', '卷式发票'])
  await tap('卷式发票')
  await arrivesAt('invoiceIssued')
  // The choice must reach both places, the screen's own type and the one inside the application;
  // otherwise the form would hold two different types.
  expect((await navigation()).screens.current!.params).toMatchObject({
    fplxdm: '025',
    copyInvoiceInfo: { fplxdm: '025' },
  })
})

test("a missing device is fetched, an employee's from the store, and the list loads either way", async () => {
  await startAs('13800000002')
  localStorage.removeItem('invoice_device_config')
  backend.fail('/api/queryTerminalInvoiceConfig')
  await openScreen('invoiceApplyReview')
  expect(await told()).toBe('提示: 更新开票信息失败，请在开票配置页配置')
  // The failed fetch costs an alert but not the list: the first 20 cards are there, asked for with
  // the employee's store.
  expect([cards().length, lastTo(LIST)!.storeId]).toEqual([20, '301'])
  backend.restore()
  // Leaving and coming back opens the screen anew, which is what starts the second fetch.
  await openScreen('settingMng')
  await openScreen('invoiceApplyReview')
  expect(stored('invoice_device_config')).toMatchObject({ hasConfig: true, device: '91330200MA2DEMO01X~~01' })
})

test('a deleted card goes when the alert is closed, and paging skips nothing', async () => {
  await openReview()
  const [first, second] = cards()
  async function deleteFirst() {
    await tapIn(card(0), '删除')
    // The first told gives the question and accepts it. The card is still in place under the
    // result's alert and goes when the second told closes that one.
    expect(await told()).toBe('温馨提示: 确认删除该条信息')
    expect(cards()[0]).toBe(first)
    return told()
  }
  backend.fail(DELETE)
  expect(await deleteFirst()).toBe('温馨提示: 删除失败-网络异常')
  backend.answer(DELETE, { code: 1, errmsg: 'no' })
  expect(await deleteFirst()).toBe('温馨提示: 删除失败')
  backend.restore()
  expect(await deleteFirst()).toBe('温馨提示: 删除成功')
  // Encoded, this is selectedRows[]=5001.
  expect(backend.sentTo(DELETE).pop()!.body).toBe('selectedRows%5B%5D=5001')
  expect(cards()[0]).toBe(second)

  for (let page = 0; page < 3; page++) await tap('加载更多')
  // After the deletion page 1 is asked for again. The applications behind have moved up by one, so
  // going straight to page 2 would skip the one that slid into the first page.
  expect(backend.sentTo(LIST).map(({ fields }) => fields.page)).toEqual(['1', '1', '2', '3'])
  // The 45 applications less the deleted one, and none of them twice.
  expect([cards().length, new Set(cards()).size]).toEqual([44, 44])
})

test("an older search doesn't replace the newer list", async () => {
  await openReview()
  let answerOlder = (_reply: object) => {}
  // Keeps the resolver of the first search, so its reply can arrive after the second search has
  // finished.
  backend.answer(LIST, () => new Promise((resolve) => (answerOlder = resolve)))
  await searchFor(SEARCH, '海川')
  backend.restore()
  await searchFor(SEARCH, '云栖')
  // An empty list, so that the cards would vanish if the late reply were used.
  answerOlder({ code: 0, totalCount: 0, data: [] })
  await settled()
  expect(cards()[0]).toContain('云栖')
})

test('a lost report of an invoiced application is retried for its merchant, and the application stays hidden', async () => {
  await openReview()
  const [, second] = cards()
  const { reportInvoiced } = await import('@/invoice/stored/invoicedReports')
  backend.fail(SYNC)
  await reportInvoiced({ merchantId: 1000101, seq: 5001, fpqqlsh_3rd: 'VUVU1' })
  await searchFor(SEARCH, '')
  // The search tried the lost report a second time, and the application is hidden although the
  // backend still lists it.
  expect([cards()[0], backend.sentTo(SYNC).length]).toEqual([second, 2])

  backend.restore()
  signedInAs('13800000003')
  await searchFor(SEARCH, '')
  // Still 2: another merchant's search must not send this merchant's report.
  expect(backend.sentTo(SYNC)).toHaveLength(2)

  await openReview()
  // The report goes out before the list is asked for, so the backend can already leave the
  // application out.
  expect(backend.sent.map(({ path }) => path).filter((path) => [SYNC, LIST].includes(path))).toEqual([SYNC, LIST])
  expect(lastTo(SYNC)).toMatchObject({ merchantId: '1000101', seq: '5001', fpqqlsh_3rd: 'VUVU1' })
  await searchFor(SEARCH, '')
  // Accepted once, the report isn't sent again by the next search.
  expect([cards()[0], backend.sentTo(SYNC).length]).toEqual([second, 1])
})

// Whether a report is lost or refused makes no difference: in both cases it stays open and hides
// its application.
test.each([
  ['lost', 'fail', []],
  ['refused', 'answer', [{ code: 1 }]],
] as const)('a page whose applications all have %s reports is followed by the next one', async (_, act, reply) => {
  await startAs(IN_JSON)
  const { reportInvoiced } = await import('@/invoice/stored/invoicedReports')
  backend[act](SYNC, ...(reply as [object]))
  // Twenty reports cover exactly the first page, which would leave the screen empty if no further
  // page followed.
  for (let seq = 5001; seq <= 5020; seq++) await reportInvoiced({ merchantId: 1000101, seq, fpqqlsh_3rd: 'VUVU1' })
  await openScreen('invoiceApplyReview')
  const phones = () => cards().map((text) => Number(/1390000(\d{4})/.exec(text)![1]))
  // The last four digits of a card's phone number give its place in the backend's list. With 0 to
  // 19 hidden, 20 to 44 remain.
  const behind = Array.from({ length: 25 }, (_at, at) => 20 + at)
  expect(phones()).toEqual(behind.slice(0, 20))
  await tap('加载更多')
  expect(phones()).toEqual(behind)
  // Page 2 was fetched at once because page 1 had nothing to show, and the button then fetched
  // page 3.
  expect(backend.sentTo(LIST).map(({ fields }) => fields.page)).toEqual(['1', '2', '3'])

  // The reports are accepted at last, and their applications leave the list.
  backend.restore()
  await searchFor(SEARCH, '')
  // The backend now leaves the twenty out itself. The places must not change, or the hiding would
  // have been applied on top of it.
  expect(phones()).toEqual(behind.slice(0, 20))
  await tap('加载更多')
  expect(phones()).toEqual(behind)
})

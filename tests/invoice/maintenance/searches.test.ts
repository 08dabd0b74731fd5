/*
 * Exercises four search screens that share a form with an invoice type and days: invoicePatch,
 * invoiceRepair, invoiceQueryCount and invoiceUploadAndCheck. The helpers fill the form, then
 * told() or tap() submits it, and the tests look at the popup, the shown result and the log.
 * Depending on the account, statistics and upload status are asked by document through PASSBY or
 * through a JSON path. The two ways treat failures differently: a result may stay, be cleared, or
 * give way to another screen.
 */
import { describe, expect, test } from 'vitest'
import {
  arrivesAt,
  backend,
  choices,
  lastTo,
  logged,
  openScreen,
  pick,
  screenName,
  stored,
  tap,
  tapRow,
  told,
} from '../../world'
import { BY_DOCUMENT, deviceAnswers, IN_JSON, PASSBY, pickDay, PLATFORM_11, refusal, startAs, textsOf } from './helpers'

/**
 * Passing the placeholder 请选择发票类型 as the name takes the choice back.
 */
const chooseType = (name = '增值税电子普票') => pick('发票类型', name)

/**
 * The keys are the labels of the form rows. Each picker has to be answered before the next row is
 * tapped, so the days are chosen strictly in turn.
 */
async function chooseDays(days: Record<string, string>): Promise<void> {
  for (const [label, day] of Object.entries(days)) {
    await tapRow(label)
    await pickDay(day)
  }
}

const MARCH = { 起始日期: '2026-03-01', 终止日期: '2026-03-31' }

/**
 * Leaves the form ready to submit, with type 026 and all of March. An empty object for the days
 * leaves them unset.
 */
async function openFilled(name: Parameters<typeof openScreen>[0], login: string, days: Record<string, string> = MARCH) {
  await startAs(login)
  await openScreen(name)
  await chooseType()
  await chooseDays(days)
}

test('the form asks for type and days in turn, and accepts a single day', async () => {
  await startAs(IN_JSON)
  await openScreen('invoicePatch')
  expect(await told('发票同步')).toBe('温馨提示: 请选择发票类型')
  await chooseType()
  await chooseDays({ 起始日期: '2026-03-02' })
  expect(await told('发票同步')).toBe('温馨提示: 起始日期或终止日期不能为空')
  // The end lies one day before the start of 2026-03-02 and is refused; the same day for both is
  // accepted below.
  await chooseDays({ 终止日期: '2026-03-01' })
  expect(await told('发票同步')).toBe('温馨提示: 终止时间不能小于起始时间')
  // None of the three refused attempts may have reached the backend.
  expect(backend.sentTo('/api/invoice/nb/patch')).toEqual([])
  await chooseDays({ 终止日期: '2026-03-02' })
  expect(await told('发票同步')).toBe('温馨提示: 发票同步成功')
  expect(backend.sentTo('/api/invoice/nb/patch')[0]!.body).toBe(
    'jsbh=91330200MA2DEMO01X~~01&fplxdm=026&kprqStart=2026-03-02&kprqEnd=2026-03-02&unionMerchantId=1000101',
  )
  await chooseType('请选择发票类型')
  expect(await told('发票同步')).toBe('温馨提示: 请选择发票类型')
})

// Text without a comma is cut into groups of three, so '026007' gives 026 and 007 just as
// '026,007' does.
test.each(['026,007', '026007'])('types stored as the text %j are offered one by one', async (fplxes) => {
  await startAs(IN_JSON, { fplxes })
  await openScreen('invoiceRepair')
  expect(await choices('发票类型')).toEqual(['请选择发票类型', '增值税电子普票', '增值税平推普票'])
})

describe('repair', () => {
  const PATCH = '/api/invoice/patch'

  test('tells how many invoices were repaired, or why none were', async () => {
    await openFilled('invoiceRepair', BY_DOCUMENT, {})
    expect(await told('修复发票')).toBe('温馨提示: 请选择修复日期')
    await chooseDays({ 修复日期: '2026-03-02' })
    // A success without a count means that there was nothing to repair, so the code alone does not
    // decide the message.
    for (const [reply, text] of [
      [{ code: '0', count: '3' }, '修复发票成功，共修复3张发票'],
      [{ code: '0' }, '无可修复发票'],
      [{ code: '1', errmsg: '设备忙' }, '设备忙'],
    ]) {
      backend.answer(PATCH, reply)
      expect(await told('修复发票')).toBe(`温馨提示: ${text}`)
    }
    expect(lastTo(PATCH)).toMatchObject({ fplxdm: '026', xfrq: '2026-03-02' })
    backend.fail(PATCH)
    expect(await told('修复发票')).toBe('提示: 网络请求失败')
    // The list holds only the lost request, so the refusal 设备忙 before it was shown but not logged.
    expect(logged()).toMatchObject([{ title: '发票修复失败', description: '网络请求失败' }])
    expect(await screenName()).toBe('invoiceRepair')
  })

  test('a refusal of a newer platform leaves the screen', async () => {
    await openFilled('invoiceRepair', IN_JSON, { 修复日期: '2026-03-02' })
    backend.answer(PATCH, { code: 1, errmsg: '暂不支持' })
    // The title is 提示 here instead of 温馨提示, and closing the popup leaves the screen, whereas the
    // refusal in the test above keeps it open.
    expect(await told('修复发票')).toBe('提示: 暂不支持')
    await arrivesAt('tab.dash')
  })
})

describe('statistics', () => {
  const JSON_PATH = '/api/invoice/tjxxcx'
  // Gives an empty text when no card is shown, which the checks below use as the sign that it has
  // gone.
  const card = () => textsOf('.screen-body > .card .facts').join()

  test('by document: the card stays when the request is lost, and goes when it brings nothing', async () => {
    await openFilled('invoiceQueryCount', BY_DOCUMENT)
    const found = () => deviceAnswers(() => ({ tjxx: { group: { qckcfs: '50', zsfpljje: '12.5' } } }))
    found()
    await tap('查询')
    expect(lastTo(PASSBY)).toMatchObject({ orgid: '' })
    // The document is compared line by line, so the order of the elements is fixed. The days lose
    // their hyphens: 2026-03-01 becomes 20260301.
    expect(lastTo(PASSBY)!.xml.split('\n')).toEqual([
      '<?xml version="1.0" encoding="utf-8"?>',
      '<business id="TJXXCX">',
      '<body>',
      '<input>',
      `<jsbh>${stored('invoice_device_config').device}</jsbh>`,
      '<fplxdm>026</fplxdm>',
      '<qsrq>20260301</qsrq>',
      '<zzrq>20260331</zzrq>',
      '</input>',
      '</body>',
      '</business>',
    ])
    // Figures that the answer lacks keep their label with nothing behind it, as 领购发票份数 does.
    expect(card()).toMatch(/^期初库存份数 50 领购发票份数 退回.* 正数发票累计金额 12.5 正数/)

    for (const [change, alert, stays] of [
      [() => backend.answer(PASSBY, { code: 500 }), '提示: 网络请求失败', true],
      [() => deviceAnswers(() => ({ tjxx: '' })), '温馨提示: 发票查询统计获取失败', false],
      [() => deviceAnswers(() => refusal('不支持')), '温馨提示: 不支持', false],
    ] as const) {
      // Each round first brings the card back; otherwise a card cleared by the round before would
      // hide what this change does.
      found()
      await tap('查询')
      change()
      expect(await told('查询')).toBe(alert)
      expect(!!card()).toBe(stays)
    }
    expect(logged().map(({ description }) => description)).toEqual(['网络请求失败', '发票查询统计获取失败', '不支持'])
    expect(await screenName()).toBe('invoiceQueryCount')
  })

  test('in JSON: a refusal keeps the card, and "不支持" leaves the screen', async () => {
    await openFilled('invoiceQueryCount', PLATFORM_11)
    await tap('查询')
    backend.answer(JSON_PATH, { code: 1, errmsg: '忙' })
    expect(await told('查询')).toBe('提示: 忙')
    expect(card()).toContain('期末库存份数 68')
    backend.answer(JSON_PATH, { code: 0, data: { total: 0 } })
    // An answer without figures removes the card without a popup, unlike the empty tjxx by
    // document.
    expect([await told('查询'), card()]).toEqual(['', ''])
    // The text only has to contain 不支持. The screen stays until the popup is closed and leaves
    // then, which is why its name is read before told().
    backend.answer(JSON_PATH, { code: 1, errmsg: '该平台不支持统计' })
    await tap('查询')
    expect(await screenName()).toBe('invoiceQueryCount')
    await told()
    await arrivesAt('tab.dash')
    expect(logged()).toEqual([])
  })
})

describe('upload status', () => {
  const JSON_PATH = '/api/invoice/hqscbzyqbz'
  const row = (fphm: string, scbz: string, yqbz: string) => ({ fpdm: '033', fphm, kprq: '20260305081502', scbz, yqbz })
  // One row for each state: uploaded, not uploaded, and a flag of 2 that is shown as unknown.
  const ROWS = [row('1', '1', '0'), row('2', '0', '1'), row('3', '2', '2')]
  const rows = () => textsOf('.paged-list .facts')

  // Returns to the date tab after reading, so that the next query finds its form.
  async function counts(): Promise<string> {
    await tap('统计查询')
    const shown = textsOf('section.card.row').join()
    await tap('日期查询')
    return shown
  }

  // Gives the numbers of the rows left by the filter; the pattern reads a single digit, which
  // suits ROWS.
  async function filter(name: string): Promise<string[]> {
    await tap('筛选')
    await tap(name)
    return rows().map((text) => /发票号码 (\d)/.exec(text)![1]!)
  }

  test('in JSON: rows, counters and filter, which a failure or an empty result leaves alone', async () => {
    await openFilled('invoiceUploadAndCheck', IN_JSON)
    backend.answer(JSON_PATH, { code: 0, returndata: { fpxx: { group: ROWS } } })
    await tap('查询')
    // cxtj is both days without hyphens, joined with nothing between them.
    expect(backend.sentTo(JSON_PATH)[0]!.body).toBe('nsrsbh=91330200MA2DEMO01X&fplxdm=026&cxfs=1&cxtj=2026030120260331')
    expect(rows().map((text) => text.replace(/.*开票日期 /, ''))).toEqual([
      '2026-03-05 08:15:02 上传标志 已上传 验签标志 验签失败/未验签',
      '2026-03-05 08:15:02 上传标志 未上传 验签标志 验签成功',
      '2026-03-05 08:15:02 上传标志 未知 验签标志',
    ])
    // The unknown row 3 appears only under 全部. 上传失败 is chosen last on purpose, because the filter
    // has to survive the two queries that follow.
    expect([await filter('上传成功'), await filter('全部'), await filter('上传失败')]).toEqual([
      ['1'],
      ['1', '2', '3'],
      ['2'],
    ])

    backend.answer(JSON_PATH, { code: 1, errmsg: '忙' })
    expect(await told('查询')).toBe('提示: 忙')
    backend.answer(JSON_PATH, { code: 0 })
    expect(await told('查询')).toBe('提示: 未查询到发票')
    expect(rows()).toHaveLength(1)
    // The unknown row counts for neither side, so three rows add up to 2.
    expect(await counts()).toBe('已上传发票 1张 未上传发票 1张 合计发票 2张')

    // A given wscfpzs replaces the counted number of invoices not uploaded: 1 uploaded and 3 not
    // make 4, although only three rows came. The new result also drops the filter.
    backend.answer(JSON_PATH, { code: 0, returndata: { wscfpzs: 3, fpxx: { group: ROWS } } })
    await tap('查询')
    expect(rows()).toHaveLength(3)
    expect(await counts()).toBe('已上传发票 1张 未上传发票 3张 合计发票 4张')
    expect(logged()).toEqual([])
  })

  test('a retry asks for what the form shows by then', async () => {
    await openFilled('invoiceUploadAndCheck', IN_JSON)
    backend.fail(JSON_PATH)
    await told('查询')
    await chooseDays({ 终止日期: '2026-03-20' })
    await told('加载失败，点击重试')
    expect(lastTo(JSON_PATH)!.cxtj).toBe('2026030120260320')
  })

  test('by document: one row is a list, and a refusal empties everything', async () => {
    await openFilled('invoiceUploadAndCheck', BY_DOCUMENT)
    // A group with one entry arrives as an object instead of a list. The 9 in wscfpzs has no
    // effect here: the counter stays at the one row.
    deviceAnswers(() => ({ returndata: { wscfpzs: '9', fpxx: { group: ROWS[1] } } }))
    await tap('查询')
    backend.fail(PASSBY)
    expect(await told('查询')).toBe('提示: 网络请求失败')
    expect([rows().length, await counts()]).toEqual([1, '已上传发票 0张 未上传发票 1张 合计发票 1张'])
    // Unlike the lost request before it, a refusal clears the rows and sets the counters to 0.
    deviceAnswers(() => refusal('设备忙'))
    expect(await told('查询')).toBe('温馨提示: 设备忙')
    expect([rows().length, await counts()]).toEqual([0, '已上传发票 0张 未上传发票 0张 合计发票 0张'])
    expect(logged().map(({ description }) => description)).toEqual(['网络请求失败', '设备忙'])
  })

  test("platform 11 shows less, and a row opens its invoice with the row's flag", async () => {
    await openFilled('invoiceUploadAndCheck', PLATFORM_11)
    backend.answer(JSON_PATH, { code: 0, returndata: { fpxx: { group: [ROWS[0]] } } })
    await tap('查询')
    expect(rows()).toEqual(['发票代码 033 发票号码 1 开票日期 2026-03-05 上传标志 已上传'])
    expect(await counts()).toBe('未上传发票 0张 合计发票 1张')

    await tapRow('发票代码')
    expect(await told()).toBe('温馨提示: 非柯维系统开票')
    backend.answer('/api/invoice/detail', { code: 1 })
    await tapRow('发票代码')
    expect(await told()).toBe('提示: 未查询到数据')
    // The detail says scbz 0 while the tapped row says 1. The opened record must carry the 1 of
    // the row.
    backend.answer('/api/invoice/detail', { code: 0, data: { fpqqlsh: 'S1', fplxdm: '026', status: '0', scbz: '0' } })
    await tapRow('发票代码')
    await arrivesAt('invoiceDetailsView')
    const { screens } = await import('@/ui/navigation')
    expect(screens.current!.params.record).toMatchObject({ fpqqlsh: 'S1', scbz: '1' })
  })
})

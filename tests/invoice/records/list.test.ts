/*
 * Drives the invoice list by taps, typed text and going back, and compares the visible rows with
 * the requests the back end received. openList starts the app as the merchant and opens the list;
 * a test then changes the query and reads rows() and asked(). The clock is set before each test
 * because the date ranges are counted from it. backend.sent collects the requests, so a test
 * empties it where earlier ones would get into the comparison.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Period } from '@/reportList/period'
import { appears, arrivesAt, backend, lastTo, searchFor, seen, settled, tap, tapRow, told, typed } from '../../world'
import { device, MERCHANT, pass, startAs } from '../issue/confirming'
import { goBack, invoice, LIST, open } from './records'

const TOTAL = '/api/invoice/posStatistic'
const BOX = '请输入发票流水号/发票号码/购方关键字'
const TODAY = { createTime_start: '2026-05-17 00:00:00', createTime_end: '2026-05-17 23:59:59' }

// A Sunday.
beforeEach(() => void vi.setSystemTime(new Date(2026, 4, 17, 15)))

async function openList(queryType?: Period, stored = {}): Promise<void> {
  await startAs(MERCHANT, stored)
  await open('invoiceListView', { queryType })
}
const rows = () => [...document.querySelectorAll('.record')].map((row) => seen(row))
/**
 * One string per list request, in sending order. A field that was not sent becomes '-', while an
 * empty one stays empty.
 */
const asked = (...names: string[]) =>
  backend.sentTo(LIST).map(({ fields }) => names.map((name) => fields[name] ?? '-').join(' '))

async function loadMore(): Promise<void> {
  await tap('加载更多')
  await pass(1000)
}
/**
 * The choices are tapped in the order given, and tapping one twice takes it back. Without choices
 * the filter is just confirmed.
 */
async function filterBy(...choices: string[]): Promise<void> {
  for (const button of ['筛选', ...choices, '确定']) await tap(button)
  await pass(400)
}

// The week begins on Monday, so from this Sunday period 1 goes back six days to the 11th.
test.each<[Period | undefined, string]>([
  [undefined, '2026-05-17'],
  [1, '2026-05-11'],
  [2, '2026-05-01'],
  [6, '2026-04-01'],
])('period %s begins on %s', async (period, day) => {
  // One amount is text and the other a number, so both must be numbers before they are added: 0.1
  // + 1200.2 is shown as 1200.30.
  backend.answer(TOTAL, { code: 0, result: { list: [{ pay_count: '0.1' }, { pay_count: 1200.2 }] } })
  await openList(period)
  const fields = { ...TODAY, createTime_start: `${day} 00:00:00`, unionMerchantId: '1000101' }
  expect(lastTo(LIST)).toMatchObject({ ...fields, page: '1', pagesize: '15', order: { kprq: 'desc' } })
  expect(lastTo(TOTAL)).toMatchObject({ ...fields, statistics: '1' })
  // Comparing text works because the dates run from year to day, and a time after the same day
  // only makes the text greater.
  const count = device().invoices.filter(({ kprq }) => kprq >= day).length
  expect(seen()).toContain(`${day} 至 2026-05-17(开票额) 门店：所有门店 ¥ 1200.30 共 ${count} 张`)
})

test('rows have short names, and say when an invoice is under way', async () => {
  // A name of 19 characters stays whole, one of 20 is cut to 15 and an ellipsis. An empty name
  // reads 个人, and a number that is null or absent reads '---'.
  const list = [
    { fplxdm: '025', status: 4, ghdwmc: '一'.repeat(19), fphm: '0815' },
    { fplxdm: '026', tspz: '08', status: '100', statusstr: '查询中', ghdwmc: '二'.repeat(20), fphm: null },
    { fplxdm: '099', fplxdmstr: '其他', status: '5', statusstr: '发票作废', ghdwmc: '' },
  ].map((row, fpqqlsh) => ({ fpqqlsh, je: '1.00', kprq: '今天', ...row }))
  backend.answer(LIST, { code: 0, result: { count: 3, list } })
  await openList()
  expect(rows()).toEqual([
    `购方名称 ${'一'.repeat(19)} 价税合计 1.00 发票类型 卷式发票 发票状态 开具成功，打印成功 发票号码 0815 开票日期 今天`,
    `购方名称 ${'二'.repeat(15)}… 价税合计 1.00 发票类型 成品油电子普票 发票状态 开具中 发票号码 --- 开票日期 今天 预计24小时内开具完成，请勿重复提交相同申请`,
    '购方名称 个人 价税合计 1.00 发票类型 其他 发票状态 发票作废 发票号码 --- 开票日期 今天',
  ])
})

test('a lost page is asked for again, and a late one is not added to another query', async () => {
  await openList(6)
  backend.fail(LIST)
  await loadMore()
  expect(rows()).toHaveLength(15)
  backend.restore()
  await tap('加载失败，点击重试')
  // The failed request does not move the page on: page 2 is asked for twice, and 15 + 15 rows are
  // shown.
  expect([rows().length, asked('page')]).toEqual([30, ['1', '2', '2']])

  // The next page is still on its way when the filter changes the query. Released afterwards, its
  // rows must not join the new list.
  const release = backend.hold(LIST)
  await loadMore()
  await filterBy('发票作废')
  release()
  await settled()
  expect(rows()).toEqual([expect.stringContaining('发票作废')])
})

test('a search goes by buyer, or by serial number and then by invoice number', async () => {
  await openList(2)
  const { fpqqlsh, fphm } = invoice('007', '5')
  backend.sent.length = 0
  // Text with Chinese characters goes out as the buyer. The invoice number is tried as a serial
  // number first, and again as fphm once that finds nothing, hence four requests for three
  // searches.
  for (const text of ['海川a', fpqqlsh.slice(4), fphm]) await searchFor(BOX, text)
  expect(asked('ghdwmc', 'mhfpqqlsh', 'fphm')).toEqual([
    '海川a - -',
    `- ${fpqqlsh.slice(4)} -`,
    `- ${fphm} -`,
    `- - ${fphm}`,
  ])
  expect(lastTo(LIST)).toMatchObject({ createTime_start: '2026-05-01', createTime_end: '2026-05-17' })
  expect(rows()).toEqual([expect.stringContaining(fphm)])
  expect(seen()).not.toContain('开票额')

  await searchFor(BOX, 'abc')
  expect(seen()).toContain('没有找到符合条件的相关记录')
  await searchFor(BOX, '')
  expect([rows().length, seen().includes('开票额')]).toEqual([15, true])
})

test('further pages of a search by number are asked for by number', async () => {
  await openList()
  // With one number on all 18 invoices the search fills more than a page. Page 2 goes straight to
  // fphm, without trying the serial number again.
  for (const it of device().invoices) it.fphm = '7777'
  backend.sent.length = 0
  await searchFor(BOX, '7777')
  await loadMore()
  expect([rows().length, asked('page', 'mhfpqqlsh', 'fphm')]).toEqual([18, ['1 7777 -', '1 - 7777', '2 - 7777']])
})

test('the filter asks for its choices when they are missing, and replaces a search', async () => {
  await openList()
  await searchFor(BOX, '海川')
  backend.fail('/api/invoice/constants')
  await tap('筛选')
  backend.restore()
  await tap('加载失败，点击重试')
  // The second tap on 开票失败 undoes the first, so status goes out empty.
  for (const button of ['卷式普票', '开票失败', '开票失败', '确定']) await tap(button)
  await pass(400)
  expect(lastTo(LIST)).toMatchObject({ ...TODAY, fplxdm: '025', status: '' })
  expect([typed(BOX), rows().length, seen().includes('开票额')]).toEqual(['', 1, false])
  await filterBy('重置')
  expect(lastTo(LIST)).not.toHaveProperty('fplxdm')
  expect(seen()).toContain('共 18 张')
})

test('a return repeats what the list shows, with what was done to the invoice', async () => {
  await openList()
  const { reportDatePicker } = await import('@/ui/dates/dateRange')
  const { fphm } = invoice('007', '0')
  await tap('选择时间')
  await appears('请选择开始时间')
  // The dates are set on the picker's shared object, and must be there before 完成 takes them over.
  Object.assign(reportDatePicker, { startDate: '2026-05-14', endDate: '2026-05-14' })
  await tap('完成')
  const total = () => Number(/¥ ([\d.]+)/.exec(seen())![1])
  const before = total()

  await tapRow(fphm)
  await arrivesAt('invoiceDetailsView')
  await told('作废发票')
  await told()
  await goBack()
  expect(before - total()).toBeCloseTo(268)
  expect(seen(document.querySelector('.dimmed')!)).toContain(`发票状态 发票作废 发票号码 ${fphm}`)

  for (const narrow of [() => filterBy('发票作废'), () => searchFor(BOX, '海川')]) {
    await narrow()
    // Both the discarded status and the buyer still match this invoice, so its row is there to be
    // tapped in either round.
    const [shown, request] = [rows(), backend.sentTo(LIST).pop()!.body]
    await tapRow(fphm)
    await arrivesAt('invoiceDetailsView')
    // Emptied here so that only what the return itself sends is compared: one request, with the
    // same body as before.
    backend.sent.length = 0
    await goBack()
    expect([rows(), backend.sentTo(LIST).map(({ body }) => body)]).toEqual([shown, [request]])
  }

  document.querySelector<HTMLElement>('.van-nav-bar__left')!.click()
  await arrivesAt('tab.dash')
  await pass(400)
  await open('invoiceListView')
  expect([typed(BOX), lastTo(LIST)]).toMatchObject(['', TODAY])
})

// Stored text that is no array is replaced by a new list. 99 marks and a new one make 100 and all
// stay; 100 and a new one leave 51, without the oldest. The second visit in the loop must change
// nothing.
test.each([
  ['{"a":1}', 1],
  [JSON.stringify(Array.from({ length: 99 }, (_, at) => `${at}`)), 100],
  [JSON.stringify(Array.from({ length: 100 }, (_, at) => `${at}`)), 51],
])('opened invoices are marked once, and the oldest marks go (%#)', async (fpqqlshArray, length) => {
  await openList(0, { fpqqlshArray })
  for (let turn = 0; turn < 2; turn++) {
    await tapRow('12800.00')
    await arrivesAt('invoiceDetailsView')
    await goBack()
  }
  const marks = JSON.parse(localStorage.fpqqlshArray)
  expect([marks.length, marks.at(-1), marks.includes('0')]).toEqual([length, 'FP20260311000087', length === 100])
})

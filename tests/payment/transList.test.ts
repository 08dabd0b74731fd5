import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { transRow } from '@/payment/transRecord'
import { takings, yuanOf } from '../../simulator/backend/payments/ledger.ts'
import {
  appears,
  arrivesAt,
  backend,
  clearSearch,
  fillIn,
  goBackTo,
  lastTo,
  openScreen,
  phone,
  pullDown,
  searchFor,
  seen,
  settled,
  tap,
  tapRow,
  typed,
} from '../world'
import { MERCHANT, startAs } from './counter'

const [LIST, TOTAL] = ['/api/trans/listAll', '/api/trans/statistic']
const SEARCH = '请输入完整支付流水号'
const TODAY = { createTime_start: '2026-03-15 00:00:00', createTime_end: '2026-03-15 23:59:59' }
const RANGE = { createTime_start: '2026-02-03 00:00:00', createTime_end: '2026-02-04 23:59:59' }

const rows = () => document.querySelectorAll('.record').length
const ofToday = () => backend.shop.payments.of(1000101).filter(({ time }) => time >= TODAY.createTime_start)

beforeEach(async () => {
  // A Sunday.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 15, 16) })
  await startAs(MERCHANT)
})
afterEach(() => void vi.useRealTimers())

async function filterBy(...choices: string[]): Promise<void> {
  await tap('筛选')
  await appears('支付状态')
  expect(document.querySelector('.filter-sheet .van-icon-alipay')).not.toBeNull()
  for (const choice of ['重置', ...choices, '确定']) await tap(choice)
}

async function chooseRange(): Promise<void> {
  await tap('选择时间')
  await appears('完成')
  const { reportDatePicker } = await import('@/ui/dates/dateRange')
  Object.assign(reportDatePicker, { startDate: '2026-02-03', endDate: '2026-02-04' })
  await tap('完成')
}

test("today's payments come in pages, and add up to the total", async () => {
  await openScreen('transListView')
  expect(lastTo(LIST)).toMatchObject({
    ...TODAY,
    page: '1',
    pagesize: '15',
    order: { transDate: 'desc', transTime: 'desc' },
    ysStatus: 's,r,y,ys,yc,ysc',
    unionMerchantId: '1000101',
  })
  expect(lastTo(TOTAL)).toMatchObject({ ...TODAY, statistics: '1' })
  expect(lastTo(TOTAL)).not.toHaveProperty('walletType')
  expect(rows()).toBe(15)

  vi.useFakeTimers({ toFake: ['setTimeout'] })
  await tap('加载更多')
  await vi.advanceTimersByTimeAsync(1000)
  await settled()
  const cents = [...document.querySelectorAll('.record .amount')].map((it) => Math.round(Number(it.textContent) * 100))
  expect(cents.reduce((a, b) => a + b)).toBe(takings(ofToday()))
  expect(seen()).toContain(`2026-03-15 至 2026-03-15（交易额） 门店：所有门店 ¥ ${yuanOf(takings(ofToday()))}`)
  expect(seen()).not.toContain('加载更多')
})

test('only the row of a refund is marked as one', async () => {
  const { add } = backend.shop.payments
  const parent = add({ merchantId: '1000101', status: 's', walletType: '4', cents: 700 }).bizOrderNumber
  add({ merchantId: '1000101', status: 'r', walletType: '4', cents: -300, parent })
  await openScreen('transListView')
  const marked = [...document.querySelectorAll('.record')]
    .map((row) => seen(row))
    .filter((text) => text.includes('退款'))
  expect(marked).toContainEqual(expect.stringContaining('-3.00'))
  expect(marked.filter((text) => !/ -\d/.test(text))).toEqual([])
})

test.each([
  [1, '2026-03-09'],
  [2, '2026-03-01'],
  [6, '2026-03-15'],
] as const)('period %s begins on %s', async (queryType, day) => {
  await openScreen('transListView', { queryType })
  expect(lastTo(LIST)).toMatchObject({ ...TODAY, createTime_start: `${day} 00:00:00` })
})

test('on the next day a pull and a return to the app show the new day, but keep a chosen range', async () => {
  await openScreen('transListView')
  const nextDay = (day: number) => vi.setSystemTime(new Date(2026, 2, day, 9))
  const resume = () => (phone.toForeground(), settled())
  const header = () => /(\S+ 至 \S+)（交易额）.*?¥ (\S+)/.exec(seen())?.slice(1)
  const today = header()![1]

  await resume()
  expect([backend.sentTo(LIST).length, backend.sentTo(TOTAL).length]).toEqual([1, 1])
  nextDay(16)
  await pullDown()
  expect([header(), rows()]).toEqual([['2026-03-16 至 2026-03-16', '0'], 0])
  await searchFor(SEARCH, '7')
  backend.fail()
  nextDay(17)
  await resume()
  expect([lastTo(LIST), rows()]).toMatchObject([{ createTime_start: '2026-03-17', bizOrderNumber: '7' }, 0])
  backend.restore()

  await clearSearch(SEARCH)
  await chooseRange()
  for (const again of [pullDown, resume]) {
    nextDay(18)
    backend.sent.length = 0
    await again()
    expect([lastTo(LIST), lastTo(TOTAL)]).toMatchObject([RANGE, RANGE])
  }
  expect(today).not.toBe('0')
})

test('✕ ends a search and keeps its days; without a search it sends nothing', async () => {
  await openScreen('transListView')
  await chooseRange()
  const ofRange = rows()
  await searchFor(SEARCH, '404')
  expect(rows()).toBe(0)
  await clearSearch(SEARCH)
  expect([lastTo(LIST), rows()]).toMatchObject([RANGE, ofRange])

  await filterBy('支付成功')
  const before = backend.sent.length
  await fillIn({ [SEARCH]: '404' })
  await clearSearch(SEARCH)
  expect([backend.sent.length, typed(SEARCH), lastTo(LIST)]).toMatchObject([before, '', { ...RANGE, ysStatus: 's' }])
})

test('a search sends bare dates and no order, and an empty one returns to the period', async () => {
  await openScreen('transListView')
  const { bizOrderNumber } = ofToday()[0]!
  await searchFor(SEARCH, bizOrderNumber)
  expect(lastTo(LIST)).toMatchObject({ createTime_start: '2026-03-15', createTime_end: '2026-03-15', bizOrderNumber })
  expect(lastTo(LIST)).not.toHaveProperty('order')
  expect([rows(), backend.sentTo(TOTAL).length]).toEqual([1, 1])
  expect(seen()).toContain('（交易额）')

  await searchFor(SEARCH, '404')
  expect(seen()).toContain('没有找到符合条件的相关记录 请输入完整支付流水号重试')
  expect(seen()).not.toContain('（交易额）')
  await searchFor(SEARCH, '')
  expect(rows()).toBe(15)
})

test('a filter keeps the days, and only paid ones have a total', async () => {
  await openScreen('transListView')
  await filterBy('支付宝', '支付成功')
  expect(lastTo(LIST)).toMatchObject({ ...TODAY, ysStatus: 's', walletType: '1' })
  expect(lastTo(TOTAL)).toMatchObject({ ...TODAY, walletType: '1' })
  expect(seen()).toContain(`¥ ${yuanOf(takings(ofToday().filter((it) => it.walletType === '1')))}`)

  await filterBy('退款')
  expect(lastTo(LIST)).toMatchObject({ ysStatus: 'r', walletType: '' })
  expect(rows()).toBe(ofToday().filter(({ status }) => status === 'r').length)
  expect(seen()).not.toContain('（交易额）')

  await filterBy('退款', '银联刷卡')
  expect(seen()).toContain('没有找到符合条件的相关记录')
  expect(seen()).not.toContain('重试')
  await filterBy()
  expect(lastTo(LIST)).toMatchObject({ ysStatus: 's,r,y,ys,yc,ysc' })
})

test('a range outlasts a visit to the detail, a filter does not, and a fresh entry has neither', async () => {
  await openScreen('transListView')
  await chooseRange()
  await filterBy('支付成功')
  expect(lastTo(LIST)).toMatchObject({ ...RANGE, ysStatus: 's' })
  await tapRow('未开票')
  await arrivesAt('transDetailsView')
  await goBackTo('transListView')
  expect(lastTo(LIST)).toMatchObject({ ...RANGE, ysStatus: 's,r,y,ys,yc,ysc' })

  await goBackTo('tab.dash')
  await openScreen('transListView')
  expect(lastTo(LIST)).toMatchObject(TODAY)
})

test("a total that fails is shown as failed, never as the former period's", async () => {
  await openScreen('transListView')
  backend.fail(TOTAL)
  await chooseRange()
  expect(seen()).toContain('2026-02-03 至 2026-02-04（交易额） 门店：所有门店 加载失败，点击重试')
  expect(rows()).toBeGreaterThan(0)
  backend.answer(TOTAL, { code: 0, result: { list: [{ pay_count: '0.1' }, { pay_count: 0.2 }] } })
  await tap('加载失败，点击重试')
  expect(seen()).toContain('¥ 0.30')
})

test.each([
  ['transListView', LIST],
  ['transListView', TOTAL],
  ['orderListView', '/api/order/list'],
] as const)('%s offers a retry when %s answers without its record, and logs no error', async (screen, path) => {
  const error = vi.spyOn(console, 'error')
  backend.answer(path, { code: 0 })
  await openScreen(screen)
  expect(seen()).toContain('加载失败，点击重试')
  expect(error).not.toHaveBeenCalled()
})

test.each([
  ['s', { title: '微信', note: '26-03-15 09:05' }],
  ['ys', { title: '微信[状态]', note: '26-03-15 09:05' }],
  ['p', { title: '状态', note: '-' }],
  ['c', {}],
])('a row of status %s', (txnStatus, texts) => {
  const record = {
    bizOrderNumber: '1',
    txnStatus,
    walletTypestr: '微信',
    txnStatusstr: '状态',
    totalSrcAmt: 5.3,
    fpqqlsh: null,
  }
  expect(transRow({ ...record, transDate: '2026-03-15', transTime: '09:05:59' })).toEqual({
    ...texts,
    amount: 5.3,
    status: '未开票',
  })
})

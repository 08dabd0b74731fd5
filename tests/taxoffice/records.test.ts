/*
 * Checks the list of invoice applications and the detail behind a row: paging, the choice of
 * dates, search, and a new photo for a rejected application. List and detail are fetched from the
 * same path, so `requests` shows the order in which both were asked for. Most tests start with
 * `openList`, and what `rows` finds on screen is compared with the records of the simulated back
 * end.
 */
import { expect, test } from 'vitest'
import { formatDate } from '@/ui/dates'
import { pickDay } from '../invoice/maintenance/helpers'
import {
  appears,
  arrivesAt,
  backend,
  fillIn,
  lastTo,
  openScreen,
  seen,
  settled,
  shownIn,
  signedInAs,
  startApp,
  tap,
  tapRow,
} from '../world'
import { PARTNER } from './helpers'

const LIST = '/api/invoice/listAll'
const RETRY = '加载失败，点击重试'

const rows = () => shownIn('.record')
/**
 * Requests to this path can differ in `tax_mark`; those without the mark 1 are left out of the
 * counts.
 */
const requests = () =>
  backend
    .sentTo(LIST)
    .map(({ fields }) => fields)
    .filter(({ tax_mark }) => tax_mark === '1')

async function openList(login = '13800000011'): Promise<void> {
  signedInAs(login)
  await startApp()
  await openScreen('queryInvoiceList')
}

test('the page size grows by 10, also over a failure, and each answer replaces the list', async () => {
  await openList()
  const today = formatDate(new Date())
  expect(requests()).toMatchObject([{ unionMerchantId: '1000011', createTime_start: today, createTime_end: today }])
  expect(seen()).toContain('(发票申请) 25')

  backend.fail(LIST)
  await tap('加载更多')
  expect(rows()).toHaveLength(10)
  backend.restore()
  // The first record changes between two loads. Its new text in the first row proves that an
  // answer replaces the list instead of being appended.
  backend.shop.taxOfficeRecords[0]!.status = 302
  await tap(RETRY)
  expect([rows().length, rows()[0]]).toEqual([20, expect.stringContaining('信息已提交')])
  await tap('加载更多')
  expect([rows().length, seen().includes('加载更多')]).toEqual([25, false])

  await tap('选择时间')
  await appears('请选择开始时间')
  for (const field of ['请选择开始时间', '请选择结束时间']) {
    await tap(field)
    await pickDay('2020-01-02')
  }
  await tap('完成')
  // The sizes are those of the first load, the lost one, its retry, the next growth, and the new
  // start after the choice of dates. The retry repeats 20 rather than growing to 30.
  expect(requests().map(({ pagesize }) => pagesize)).toEqual(['10', '20', '20', '30', '10'])
  expect([lastTo(LIST)!.createTime_start, lastTo(LIST)!.page, rows()]).toEqual(['2020-01-02', undefined, []])
})

test('statuses are listed and searched by their texts', async () => {
  const delivery = { status: '9', address: 'Room B' }
  // Statuses arrive as strings, numbers or null, for the delivery too. A null must give an empty
  // text.
  const list = [
    { fpqqlsh: 'A', status: '4', delivery },
    { fpqqlsh: 'C', status: 0, delivery: { status: 1 } },
    { fpqqlsh: 'D', status: 303 },
    { fpqqlsh: 'E', status: null },
  ]
  backend.answer(LIST, { code: 0, result: { list, count: 4 } })
  await openList()
  const serials = () => rows().map((row) => row.replace('发票申请流水号:', ''))
  expect(serials()).toEqual(['A 开具成功后打印成功,取消订单', 'C 开票成功', 'D 驳回', 'E'])
  // The search ignores case and covers the address and the delivery's text, even where the row
  // doesn't show them. 303 finds nothing, because codes aren't searched, although D has that one.
  for (const [text, found] of Object.entries({ 驳回: 'D', 'room b': 'A', 已下单: 'C', 303: '' })) {
    await fillIn({ 搜索: text })
    expect(
      serials()
        .map((row) => row[0])
        .join(''),
    ).toBe(found)
  }
})

test("nothing is asked for a partner's merchant", async () => {
  await openList(PARTNER)
  expect(requests()).toEqual([])
})

test('a rejected application gets a new photo, and only its own detail is loaded again', async () => {
  await openList()
  const { fpqqlsh } = backend.shop.taxOfficeRecords[0]!
  backend.fail(LIST)
  await tapRow('驳回')
  await arrivesAt('queryInvoice')
  backend.restore()
  await tap(RETRY)
  expect(seen()).toContain('开票状态： 驳回 驳回原因： 附件模糊，请重新拍照')

  const before = requests().length
  const { getDetail } = await import('@/invoice/maintenance/photo/openDetail')
  // Another record's detail is asked for in between. After the upload, the reload must still use
  // the serial number of the record on screen.
  getDetail('another')
  await tap('重新拍照')
  await appears('开票状态： 附件已上传')
  await settled()
  expect(requests().slice(before)).toMatchObject([{ fpqqlsh }])
  expect(document.querySelector('.attachment img')!.getAttribute('src')).toContain('number=1')
  expect(seen()).not.toContain('重新拍照')
})

test('the detail shows a delivery whatever the status, and no attachment without a photo', async () => {
  await openList()
  await tapRow('开票成功')
  await arrivesAt('queryInvoice')
  expect(seen()).toContain('配送详情 配送费： 8.00 配送状态： 待创建')
  // This record has no photo, so there is no third heading for an attachment.
  expect(shownIn('h2')).toEqual(['开票详情', '配送详情'])
})

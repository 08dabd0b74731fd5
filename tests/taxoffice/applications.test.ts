/*
 * Follows applications for invoices from the search form to the list and on to the detail screen,
 * against a simulated tax device with four applications. The list sends one FPSLZTCX query per
 * status, and status '3' stands for querying 0, 1 and 2 in turn. `asked` shows these queries as
 * status/serial number, where serial 0 means that none was given. Failures are set through
 * `interfere` for single queries or through `refusals` for the whole document.
 */
import { beforeEach, expect, test } from 'vitest'
import { documents, pickDay, refusal, setClock, startAs } from '../invoice/maintenance/helpers'
import {
  arrivesAt,
  backend,
  fillIn,
  lost,
  openScreen,
  pick,
  searchFor,
  seen,
  shownIn,
  tap,
  tapRow,
  told,
  typed,
} from '../world'
import { APPLICANT, BOX, deviceOf, interfere, lastLog, RETRY } from './helpers'

const EMPTY = '未查询到申领记录'
const rows = () => shownIn('button.row')
const asked = () => documents('FPSLZTCX').map(({ clzt, slxh }) => `${clzt}/${slxh}`)

/**
 * Opens the list directly with the values the form would hand over, so these tests don't depend on
 * the form.
 */
function openList(slzt: string, [starttime, endtime] = ['20280301', '20280315']) {
  const applyManage = { kpsb: BOX, fplx: '026', slzt, starttime, endtime }
  return openScreen('applicationInvoiceListView', {
    applyManage,
    startDate_applyForData: starttime,
    endDate_applyForData: endtime,
  })
}

async function chooseDay(label: string, day: string): Promise<void> {
  await tapRow(label)
  await pickDay(day)
}

beforeEach(async () => {
  setClock('2028-03-15')
  await startAs(APPLICANT)
  const made = (slxh: string, clzt: string, clxx: string) => ({
    slxh,
    clzt,
    clxx,
    fplxdm: '026',
    slsl: '25',
    slsj: '20280310101500',
  })
  // Makes two ranges, 101 to 110 and 201 to 210, which the detail screen must show one after the
  // other.
  const group = [1, 2].map((at) => ({ fpdm: '0330', qshm: `${at}01`, zzhm: `${at}10`, fs: '10' }))
  // The applications are stored with the highest status first, so the order in the list can't come
  // from the device.
  deviceOf(1000121).applications = [
    made('C', '2', '超量'),
    { ...made('B', '1', '成功'), sljgmx: { group } },
    made('A1', '0', '受理'),
    made('A2', '0', '受理'),
  ]
})

test('the form checks its fields in order, hands them to the list, and is empty on the return', async () => {
  await openScreen('onlineApplyManage')
  // Each attempt names only the first field that is missing or wrong, so the form is filled step
  // by step in the order of its checks.
  expect(await told('下一步')).toBe('温馨提示: 请选择开票设备')
  await pick('申领发票设备', BOX)
  expect(await told('下一步')).toBe('温馨提示: 请选择开票类型')
  await pick('开票类型', '增值税电子普票')
  await pick('申领状态', '请选择')
  expect(await told('下一步')).toBe('温馨提示: 请选择申领状态')
  await pick('申领状态', '申领中')
  expect(await told('下一步')).toBe('温馨提示: 请选择开始时间')
  await chooseDay('申领起始日期', '2028-03-10')
  expect(await told('下一步')).toBe('温馨提示: 请选择结束时间')
  await chooseDay('申领结束时间', '2028-03-09')
  expect(await told('下一步')).toBe('温馨提示: 开始时间不能大于结束时间')
  // Start and end on the same day are allowed.
  await chooseDay('申领结束时间', '2028-03-10')
  expect(typed('申领结束时间')).toBe('2028-03-10')

  await tap('下一步')
  await arrivesAt('applicationInvoiceListView')
  // One chosen status makes one query. The days lose their dashes, and the serial number is sent
  // as '0'.
  expect(documents('FPSLZTCX')).toEqual([
    { jsbh: BOX, fplxdm: '026', slqssj: '20280310', sljzsj: '20280310', slxh: '0', clzt: '0' },
  ])
  await tap('返回')
  await arrivesAt('onlineApplyManage')
  expect(['申领发票设备', '申领起始日期', '申领状态'].map(typed)).toEqual(['请选择', '', '所有'])
})

test('all statuses are listed in turn, and a row opens its ranges', async () => {
  await openList('3')
  expect(rows()).toEqual(['A1 25 受理', 'A2 25 受理', 'B 25 成功', 'C 25 超量'].map((row) => `2028-03-10 ${row}`))
  await tapRow('成功')
  await arrivesAt('applicationInvoiceDetail')
  expect(seen()).toMatch(
    /增值税电子发票 申领序号： B .*20280310101500 处理状态： 申领成功 .*0330 101 110 10 0330 201 210 10/,
  )
})

// A refusal and a failed relay still let the other two statuses be queried; a lost answer stops
// after the first.
test.each([
  [
    'a refusal',
    () => ({ code: 0, xml: '<business><body><returncode>1</returncode><returnmsg>忙</returnmsg></body></business>' }),
    '忙',
    3,
  ],
  ['a failed relay', () => ({ code: 1 }), '网络请求失败', 3],
  ['a lost answer', lost, '网络请求失败', 1],
])('after %s of the first status', async (_name, reply, text, queries) => {
  interfere((_kind, { clzt }) => (clzt === '0' ? reply() : undefined))
  // These days lie before the applications of 10 March, so the statuses that do answer find
  // nothing.
  await openList('3', ['20280101', '20280102'])
  expect(await told()).toBe(`提示: ${text}`)
  expect(asked()).toHaveLength(queries)
  // A refusal counts as an answer and shows the empty text, while the other two failures offer the
  // retry.
  expect([seen().includes(EMPTY), seen().includes(RETRY)]).toEqual([text === '忙', text !== '忙'])
  expect(seen()).not.toContain('查询中...')
  expect(lastLog()).toMatchObject({
    level: '5',
    description: text,
    refer: { olineApplyZTCXXml: expect.stringContaining('FPSLZTCX') },
  })
})

test('a single status that fails shows the empty text', async () => {
  backend.shop.taxDevices.refusals.FPSLZTCX = refusal('通过统一受理平台查询数据失败:数据库中无该纳税人申领信息')
  await openList('1')
  expect([seen().includes(EMPTY), lastLog().level]).toEqual([true, '5'])
})

test('the retry repeats the query that was lost, and shows what a first load shows', async () => {
  const { applications } = deviceOf(1000121)
  for (const application of applications) application.slxh = ''
  // Only status 1 fails, so three of the four rows appear next to the retry line: two of status 0
  // and one of status 2.
  interfere((_kind, { clzt }) => (clzt === '1' ? { code: 1 } : undefined))
  await openList('3')
  await told()
  expect([rows().length, seen().includes(RETRY)]).toEqual([3, true])
  backend.restore()
  // Typed but not searched for: the retry must not send it.
  await fillIn({ 请输入申领序号: 'A2' })
  await tap(RETRY)
  expect([rows().length, seen().includes(RETRY)]).toEqual([4, false])
  // The first three queries are cut off. The retry runs all three statuses again with serial 0.
  expect(asked().slice(3)).toEqual(['0/0', '1/0', '2/0'])
})

test('the search repeats the queries with the serial number, and lists it once', async () => {
  await openList('3')
  await searchFor('请输入申领序号', ' A2 ')
  expect(rows()).toEqual(['2028-03-10 A2 25 受理'])
  // From here each status answers with the same application B, as a single object instead of an
  // array. Three equal answers must give one row.
  backend.shop.taxDevices.refusals.FPSLZTCX = { slxx: { _count: 1, group: { slxh: 'B' } } }
  await searchFor('请输入申领序号', '')
  expect(rows()).toEqual(['B'])
  // The blanks around A2 are gone in the queries, and clearing the field brings the serial back to
  // 0.
  expect(asked().slice(3)).toEqual(['0/A2', '1/A2', '2/A2', '0/0', '1/0', '2/0'])
})

/*
 * Checks how a verification result becomes an invoice face: first the table built by invoiceFace,
 * then the whole fpcyResult screen as text.
 */
import { expect, test } from 'vitest'
import { invoiceFace } from '@/invoice/maintenance/verification/invoiceFace'
import { openScreen, seen, startApp } from '../../world'

const LINE = { HWMC: '茶', DJ: '4.50', SL: '2', JE: '9.00', SE: '1.00', CPH: '浙B12345' }

// Kind 11 shows amounts with tax, so 9.00 and 1.00 give 10, and 0.1 and 0.2 give 0.3 without a
// floating-point tail. A '*' leaves the cell empty, a single DETAIL object counts as one row, and
// kind 03 has no table.
test.each([
  ['04', [LINE], ['商品名称 单价 数量 金额', '茶 4.50 2 9.00']],
  ['11', LINE, ['商品名称 单价(含税) 数量 金额(含税)', '茶 4.50 2 10']],
  ['11', [{ JE: '0.1', SE: '0.2' }, { SE: '3' }, { JE: '*' }], [expect.any(String), '0.3', '3', '']],
  ['14', [LINE], ['商品名称 车牌号 金额 税额', '茶 浙B12345 9.00 1.00']],
  ['03', [LINE], undefined],
])('the table of kind %s with %j', (FPZL, DETAIL, expected) => {
  const { table } = invoiceFace({ FPZL, DETAILLIST: { DETAIL } })
  expect(table && [table.headings, ...table.rows.map(Object.values)].map((cells) => cells.join(' ').trim())).toEqual(
    expected,
  )
})

// The blank BZ gets no row, and markup in a name appears as plain text.
test.each([
  [
    { FPZL: '10', JSHJ: '10.0', SLV: '', LSVBZ: '', ZFBZ: 'Y', TXFBZ: '99', BZ: '  ', GFMC: '<b>甲</b>', SKR: '乙' },
    '增 值 税 普 通 发 票(电子) 发 票 联 购货单位名称 <b>甲</b> 作废标志 是 通行费标志 零税率标志 非零税率 ' +
      '商品名称 单价 数量 金额 税率 价税合计 10.0 收款人 乙',
  ],
  [{ FPZL: '02', NSRSBH: 'A', XFSBH: 'B' }, '发 票 联 销方纳税人识别号 A 销方纳税人识别号 B'],
  [undefined, '发 票 联'],
])('the screen shows the rows that %j carries', async (fpcyResultParams, expected) => {
  await startApp()
  await openScreen('fpcyResult', { fpcyResultParams })
  expect(seen([...document.querySelectorAll('.screen-body')].pop())).toBe(expected)
})

/*
 * Covers negative invoices in three stages: computing the sheet from an invoice, filling it in and
 * uploading it, and querying the sheets sent before. fetchInvoiceDetail is called directly, while
 * the other tests run the app and look at the screen, the navigation and the documents sent to the
 * tax device. start() must come before a screen is opened, and it chooses a device unless told
 * otherwise. Answers come from the simulated device, from a refusal set on it, or from a fixed
 * reply put in its place.
 */
import { describe, expect, test, vi } from 'vitest'
import { fetchInvoiceDetail } from '@/invoice/issue/redLetter/redLetterSheet'
import { formatDate } from '@/ui/dates'
import {
  appears,
  arrivesAt,
  backend,
  deviceChosen,
  fillIn,
  lost,
  openScreen,
  screenName,
  seen,
  settled,
  signedInAs,
  startApp,
  tap,
  tapRow,
  told,
  typed,
} from '../../world'
import { documents } from '../maintenance/helpers'

const PASSBY = '/api/invoice/passby'
const MERCHANT = '13800000001'
const DEVICE = '661811300101'
const DEDUCTED = '购买方申请：已抵扣'

const line = (more = {}) => ({
  fphxz: '0',
  spmc: '茶',
  spsl: '1',
  dj: '100',
  je: '100.00',
  se: '13.00',
  sl: '0.13',
  ...more,
})
/**
 * A goods line followed by its discount line: 100 - 10 leaves 90, and the tax of 13 - 1.30 leaves
 * 11.70. The changes apply to the goods line alone.
 */
const discounted = (more = {}) => [
  line({ fphxz: '2', ...more }),
  line({ fphxz: '1', spsl: '', je: '-10.00', se: '-1.30' }),
]
/**
 * je includes the tax: 100 + 13 = 113. The tax number is the text 'null', which must be shown and
 * sent as empty.
 */
const invoiceOf = (lines: object[], more = {}) => ({
  fpqqlsh: 'S1',
  status: '0',
  fplxdm: '004',
  fpdm: '3302301011',
  fphm: '06120450',
  je: '113.00',
  se: '13.00',
  ghdwmc: '海川贸易',
  ghdwsbh: 'null',
  groups: JSON.stringify(lines),
  ...more,
})

/**
 * Two layers report success here: code 0 from the relay and returncode 0 from the device inside
 * the XML.
 */
const deviceAnswers = (body: string) =>
  backend.answer(PASSBY, { code: 0, xml: `<business><body><returncode>0</returncode>${body}</body></business>` })
const navigation = () => import('@/ui/navigation')

async function start({ device = true } = {}) {
  await startApp()
  signedInAs(MERCHANT)
  if (device) deviceChosen(MERCHANT, { device: DEVICE })
}

describe('the sheet of an invoice', () => {
  test.each([
    [[line()], '0', '0.13'],
    [[line(), line({ sl: '0.130' })], '0', '0.13'],
    [discounted(), '0', '0.13'],
    [[line(), line({ sl: '0.06' })], '1', ''],
  ])('marks several rates (%#)', (lines, dslbs, zhsl) => {
    // Rates are compared by value, so '0.13' and '0.130' are one rate. With 0.13 and 0.06
    // together, dslbs becomes '1' and zhsl stays empty.
    expect(fetchInvoiceDetail(invoiceOf(lines))).toMatchObject({ dslbs, zhsl })
  })

  test.each([
    [discounted(), { dj: '90.000000', spsl: '-1', je: '-90.00', se: -11.7, fphxz: 0 }],
    [discounted({ spsl: '' }), { spsl: '', je: -90, se: -11.7 }],
    [[line({ spmc: '*茶叶*龙井' })], { spbmjc: '茶叶', spmc: '龙井', dj: '100', je: '-100.00', se: '-13.00' }],
  ])('has negative lines that are net of tax (%#)', (lines, expected) => {
    // Matching an array also fixes its length, so the discount must have been merged into its
    // goods line. Amounts, tax and quantity change sign and the price stays positive: 90 / 1 gives
    // '90.000000' with quantity -1. Without a quantity, only the amounts are worked out.
    expect(fetchInvoiceDetail(invoiceOf(lines, { id: 'FIX' })).groups).toMatchObject([expected])
  })
})

describe('filling in a sheet', () => {
  const openSheet = (minuInvoiceInfo = invoiceOf([line()]), kpje = '-113.00') =>
    openScreen('HZInvoiceZhuang', { fplxdm: '004', kpje, isHZInvoice: true, minuInvoiceInfo })

  test('leads from the invoice to its negative one, and back to the same sheet', async () => {
    await start()
    const { HZInvoice } = await import('@/invoice/issue/redLetter/HZInvoice')
    // Not awaited, because the taps below have to answer what it opens.
    void HZInvoice(invoiceOf([line({ spbmjc: '茶叶' })]))
    await appears('发票号码： 06120450')
    await tap('销售方申请')
    await tap('确定')
    await arrivesAt('HZInvoiceZhuang')
    expect(seen()).toContain('购货单位名称： 海川贸易 购货单位纳税人识别号： 销方单位名称： 晨光便利店')
    expect(seen()).toContain('*茶叶*茶 100.000000 -1 -100.00 13%')
    expect(seen()).toContain('销项税额情况： 销售方申请')

    // An application by the seller needs a reason first, and the refusal leaves the screen open
    // for one.
    expect(await told('上传')).toBe('提示: 请选择申请理由')
    await tapRow('或开票有误等原因尚未交付')
    await fillIn({ 请输入联系电话: '0574123' })
    // Holding the answer keeps the first upload under way during the second tap, which must not
    // send another document.
    const release = backend.hold(PASSBY)
    await tap('上传')
    await tap('上传')
    expect(seen()).toContain('上传中...')
    release()
    expect(await told()).toBe('提示: 审核通过')
    // The totals are without tax, -113 + 13 = -100, and one entry proves that the double tap sent
    // one document.
    expect(documents('HZXXBSC')).toMatchObject([
      {
        jsbh: DEVICE,
        yfpdm: '3302301011',
        yfphm: '06120450',
        ghdwdm: '',
        xhdwdm: '91330200MA2DEMO01X',
        hjje: '-100',
        hjse: '-13',
        zhsl: '0.13',
        sqsm: '0000000100',
        sqly: '8',
        lxdh: '0574123',
        fyxm: { _count: '1', group: { spmc: '茶', spsl: '-1', je: '-100.00', hsbz: 'N' } },
      },
    ])

    await arrivesAt('invoiceJuan')
    const { screens, back } = await navigation()
    // The number the device gave the sheet has to travel on to the negative invoice, so it is read
    // from the device and not written down here.
    const { xxdbh } = backend.shop.taxDevices.find({ merchantId: 1000101 })!.sheets[0]!
    expect(screens.current!.params).toMatchObject({ kpje: '-113.00', fphm: '06120450', minuInvoiceInfo: { xxdbh } })

    await back()
    expect(typed('请输入联系电话')).toBe('0574123')
    await back()
    // Going back kept the typed phone number, but another invoice must begin with an empty sheet.
    await openSheet(invoiceOf([line()], { ghdwmc: '云栖茶业' }))
    expect(seen()).toContain('云栖茶业')
    expect(typed('请输入联系电话')).toBe('')
  })

  // A failure of the relay gets the general text, even when it brings its own errmsg, while a
  // refusal by the device is shown in its own words. An accepted upload without a sheet number
  // shows its status and does not lead on to the invoice.
  test.each([
    ['lost', () => backend.answer(PASSBY, lost), '网络请求失败'],
    ['not relayed', () => backend.answer(PASSBY, { code: 1, errmsg: '别的' }), '网络请求失败'],
    ['refused', () => (backend.shop.taxDevices.refusals.HZXXBSC = { returncode: '1', returnmsg: '不行' }), '不行'],
    ['without a number', () => deviceAnswers('<xxdbh/><xxbztms>待审核</xxbztms>'), '待审核'],
  ])('stays on the screen when the upload is %s', async (_how, arrange, text) => {
    await start()
    await openSheet()
    arrange()
    await tap(DEDUCTED)
    expect(await told('上传')).toBe(`提示: ${text}`)
    // Lets any navigation that is still pending happen before the screen is checked.
    await settled()
    expect(await screenName()).toBe('HZInvoiceZhuang')
  })

  test('sends nothing without an invoice to reverse', async () => {
    await start()
    // undefined selects the default invoice of openSheet, so the amount '-0' is what leaves
    // nothing to reverse.
    await openSheet(undefined, '-0')
    expect(seen()).not.toContain('海川贸易')
    await tap(DEDUCTED)
    expect(await told('上传')).toBe('提示: 没有需要红冲的发票')
    expect(documents('HZXXBSC')).toEqual([])
  })

  test('without a device asks for one, and again at the upload', async () => {
    await start({ device: false })
    await openSheet()
    // Dismisses the request for a device made on opening, so that the upload has to ask again.
    await tap('取消')
    expect(await told('上传')).toBe('提示: 请先去开票配置页面选择开票设备,并保存')
    await arrivesAt('tab.dash')
  })
})

describe('the query of sheets', () => {
  const sheet = (ghdwmc: string, xxbbh: string) =>
    `<group><ghdwmc>${ghdwmc}</ghdwmc><yfpdm>33</yfpdm><yfphm>06</yfphm><xxbbh>${xxbbh}</xxbbh>` +
    '<hjje>-100.00</hjje><hjse>-13.00</hjse><xxbztms>待审核</xxbztms></group>'

  async function openQuery(...sheets: string[]) {
    // Only Date is faked. Real timers keep running, so the waits in these tests can still end.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 15) })
    await start()
    // Set before the screen opens, since opening it already sends a query for today.
    deviceAnswers(`<hzxxbxl>${sheets.join('')}</hzxxbxl>`)
    await openScreen('HZXXBCX')
  }

  async function pick(row: string, day: Date) {
    await tapRow(row)
    await appears('选择日期')
    const { popups } = await import('@/ui/popups')
    // The callback throws until a popup is open, and waitFor repeats it until then. Answering the
    // popup directly avoids turning the date wheels.
    await vi.waitFor(() => popups.find(({ open }) => open)!.answer(day), 20_000)
    await vi.waitFor(() => expect(seen()).toContain(`${row} ${formatDate(day)}`))
  }

  test('lists them, and opens the invoice of one that has a number', async () => {
    // The first sheet has no number yet and a name long enough to be cut; the second has a number
    // and a name that just stays whole.
    await openQuery(sheet('长'.repeat(20), ''), sheet('短'.repeat(19), 'X1'))
    expect(seen()).toContain(`购方名称 ${'长'.repeat(15)}… 发票代码 33`)
    expect(seen()).toContain('价税合计 -113.00')
    await tapRow('长')
    expect(await told()).toBe('提示: 待审核')
    await tapRow('短'.repeat(19))
    await arrivesAt('invoiceDetailsView')
    const { params } = (await navigation()).screens.current!
    // A listed sheet carries no serial number, so the invoice is identified by its code and
    // number.
    expect(params).toMatchObject({ fpqqlsh: '', fpdm: '33', fphm: '06', xxdbh: 'X1' })
  })

  test('checks its range, keeps its list at a failure, and begins with today at every entry', async () => {
    await openQuery(sheet('海川贸易', 'X1'))
    await pick('填表终止日期', new Date(2026, 2, 14))
    expect(await told('查询')).toBe('温馨提示: 终止时间不能小于起始时间')
    await pick('填表起始日期', new Date(2026, 1, 28))
    // Removes the fixed reply so that the device itself answers, now with the refusal set below.
    backend.restore()
    backend.shop.taxDevices.refusals.HZXXBXZ = { returncode: '1', returnmsg: '09D106:没有找到指定的数据' }
    expect(await told('查询')).toBe('提示: 09D106:没有找到指定的数据')
    expect(seen()).toContain('海川贸易')

    backend.shop.taxDevices.refusals.HZXXBXZ = undefined
    await openScreen('customerService')
    await (await navigation()).back()
    await settled()
    expect(seen()).toContain('没有找到符合条件的相关记录')
    // Three queries: the first entry, the refused one and the second entry. The range that ended
    // before it began was never sent, and coming back resets both dates to today.
    expect(documents('HZXXBXZ').map(({ tkrq_q, tkrq_z }) => `${tkrq_q} ${tkrq_z}`)).toEqual([
      '2026-03-15 2026-03-15',
      '2026-02-28 2026-03-14',
      '2026-03-15 2026-03-15',
    ])
  })

  test('asks nothing without a device', async () => {
    await start({ device: false })
    await openScreen('HZXXBCX')
    expect(await told()).toBe('提示: 请先去开票配置页面选择开票设备')
    expect(documents('HZXXBXZ')).toEqual([])
  })
})

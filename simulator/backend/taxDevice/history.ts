/*
 * Fills a device with invented invoices, so that lists, details and totals have something to show.
 * Short plans name only what is special about an invoice; addHistory spreads them over today and
 * the 60 days before, then fills in goods, buyer, amounts and numbers by position. Because of
 * that, moving a plan changes the data of those after it. The device needs a range of blanks for
 * each type that the plans use, as their numbers are counted down from it.
 */
import { STATUS_TEXTS } from '@/invoice/stored/invoiceRecord'
import type { Fields } from '../fields.ts'
import type { Account } from '../shop.ts'
import { written } from './dates.ts'
import { merchantOf, TYPES, type TaxDevice } from './device.ts'
import { isElectronic } from './issuing.ts'

/**
 * The price includes tax, and the last member is the rate as a fraction.
 */
type Goods = [spbmjc: string, spmc: string, spbm: string, price: number, sl: number]

const WATER: Goods = ['软饮料', '矿泉水', '1030307040000000000', 2, 0.13]
const TEA: Goods = ['茶', '龙井茶', '1030308000000000000', 128, 0.13]
const MEAL: Goods = ['餐饮服务', '餐费', '3070401000000000000', 86, 0.06]
const GOODS = [MEAL, WATER, TEA]

/** A line as it is stored: without tax, except on a roll invoice. */
function line([spbmjc, spmc, spbm, price, sl]: Goods, quantity: number, fplxdm: string): Fields {
  const gross = price * quantity
  // The net amount is rounded first and the tax is the remainder, so the two add up to the gross:
  // two teas are 256.00, which gives 226.55 and 29.45.
  const net = (gross / (1 + sl)).toFixed(2)
  const amounts =
    fplxdm === '025'
      ? { hsdj: price.toFixed(3), hsje: gross.toFixed(2) }
      : { dj: (price / (1 + sl)).toFixed(10), je: net }
  const se = (gross - Number(net)).toFixed(2)
  return { fphxz: '0', spbmjc, spmc, spbm, spsl: `${quantity}`, ...amounts, se, sl: `${sl}` }
}

/** Tea with a tenth off: the discount line follows its line. */
const discounted = (fplxdm: string): Fields[] => [
  { ...line(TEA, 5, fplxdm), fphxz: '2' },
  { ...line(TEA, -0.5, fplxdm), fphxz: '1', dj: '', spsl: '' },
]

/**
 * Ordinary invoices take these in turn. The first is also the buyer on special invoices and on
 * those whose plan has its own lines.
 */
const BUYERS = [
  {
    ghdwmc: '宁波海川贸易有限公司',
    ghdwsbh: '91330200MA2DEMO21K',
    ghdwdzdh: '宁波市江北区人民路 132 号 0574-87000021',
    ghdwyhzh: '宁波银行江北支行 24010122000345678',
  },
  { ghdwmc: '个人', ghdwsbh: '' },
  { ghdwmc: '', ghdwsbh: '' },
]
const COMPANY = BUYERS[0]!

/** Today's invoices, the newest first: one of every kind that the detail treats in its own way. */
const TODAY: Fields[] = [
  { status: '200', fplxdm: '026', lines: [line(TEA, 100, '026')], held: 'FP20260311000087' },
  { status: '200', fplxdm: '007', lines: [line(WATER, 5225, '007')], held: 'FP20260309000054' },
  { status: '200', fplxdm: '004', lines: [line(MEAL, 70, '004')] },
  { status: '0', fplxdm: '026', lines: discounted('026'), bz: '会议用茶' },
  {
    status: '0',
    fplxdm: '007',
    lines: Array.from({ length: 9 }, (_, at) => line(GOODS[at % 3]!, 1, '007')),
    qdbz: '1',
  },
  { status: '1', fplxdm: '007', errmsg: '09D11F:超过离线开票限定时长' },
  { status: '5', fplxdm: '007' },
  { status: '0', fplxdm: '026', lines: [line(MEAL, -2, '026')], reversesNext: true },
  { status: '0', fplxdm: '026', lines: [line(MEAL, 2, '026')] },
  { status: '6', fplxdm: '026', ghdwmc: '', ghdwsbh: '', ghdwdzdh: '', ghdwyhzh: '' },
  { status: '4', fplxdm: '025' },
  { status: '0', fplxdm: '004' },
  { status: '9', fplxdm: '026', statusstr: '开具中' },
  { status: '201', fplxdm: '026', lines: [line(TEA, 45, '026')] },
  { status: '202', fplxdm: '007', lines: [line(TEA, 60, '007')] },
  { status: '101', fplxdm: '007', is_apply: '1' },
  { status: '0', fplxdm: '007', is_apply: '2' },
  { status: '0', fplxdm: '026', id: 'SIMKY', tqm: '7K2M9Q', tqm_url: 'https://invoice.example.com/t/7K2M9Q' },
]

/** The rarer kinds, which lie among the ordinary invoices of the days before. */
const EARLIER: Fields[] = [
  { status: '2', fplxdm: '007' },
  { status: '3', fplxdm: '025' },
  { status: '7', fplxdm: '026' },
  { status: '8', fplxdm: '026' },
  { status: '100', fplxdm: '026' },
  { status: '102', fplxdm: '007', is_apply: '1' },
  { status: '0', fplxdm: '028' },
  {
    status: '0',
    fplxdm: '026',
    tspz: '08',
    lines: [{ ...line(['汽油', '92号汽油', '1070101010100000000', 7.5, 0.13], 40, '026'), dw: '升' }],
  },
  { status: '0', fplxdm: '007', id: 'FIX', lines: [{ ...line(TEA, 1, '007'), spbmjc: '', spmc: '*茶*龙井茶' }] },
]

const DAYS = 60
/**
 * Statuses whose invoices carry a number, voided ones (5) included. The others get a null number,
 * an empty code and no link.
 */
const NUMBERED = ['0', '2', '4', '5', '7']
const ORDINARY_TYPES = ['026', '007', '026', '025', '004']
/**
 * Gives text with two decimals, as amounts are stored.
 */
const sum = (lines: Fields[], amount: (line: Fields) => unknown) =>
  lines.reduce((all, it) => all + Number(amount(it)), 0).toFixed(2)

/** The store of the merchant's first employee. */
function storeOf(accounts: Account[], { merchantId }: TaxDevice): Fields {
  const record = accounts.find((it) => merchantOf(it) === merchantId && String(it.record.departID) === '101')?.record
  if (!record) return {}
  // The store in the login's XML output goes before the one on the record itself.
  const { storeid = record.storeId, storemc = record.store_info?.storeName } = record.xml?.body.output ?? {}
  return { unionStoreId: String(storeid), store_info: { name: storemc } }
}

/** Adds two months of invoices behind those that the device has. Their numbers lie before its stock of blanks. */
export function addHistory(device: TaxDevice, accounts: Account[]): TaxDevice {
  const now = Date.now()
  const midnight = new Date().setHours(0, 0, 0, 0)
  const store = storeOf(accounts, device)
  // Today's 18 plans divide the time since midnight into 19 parts: at 09:30 they lie 30 minutes
  // apart, from 09:00 back to 00:30. Older ones step back a day at a time, less 4 to 12 times
  // 1:02:03, so the first falls at 19:51:48 yesterday. Both parts run from new to old, the order
  // in which a device keeps its invoices. The nine rarer plans take every second day, from the
  // first to the seventeenth.
  const plans = [
    ...TODAY.map((plan, at) => ({ ...plan, time: now - ((now - midnight) * (at + 1)) / (TODAY.length + 1) })),
    ...Array.from({ length: DAYS }, (_, at) => ({
      status: '0',
      fplxdm: ORDINARY_TYPES[at % 5],
      ...(at % 2 === 0 && EARLIER[at / 2]),
      time: midnight - at * 86_400_000 - (4 + (at % 9)) * 3_723_000,
    })),
  ]

  // `time`, `lines`, `held` and `reversesNext` only steer the building and stay off the record.
  // The rest of the plan is spread last and so overrides the defaults.
  const invoices = plans.map(({ time, lines, held, reversesNext, ...plan }: Fields, at): Fields => {
    const { status, fplxdm } = plan
    const groups: Fields[] = lines ?? [line(GOODS[at % 3]!, 1 + (at % 4), fplxdm)]
    // Always with tax: roll invoice lines store the gross amount, the others need their tax added.
    const je = sum(groups, (it) => it.hsje ?? Number(it.je) + Number(it.se))
    const kprq = written(new Date(time))
    const { fpdm, next } = device.blanks.find((it) => it.fplxdm === fplxdm)!
    // Counts down from the next blank, leaving a gap of at least ten, so that no later invoice
    // gets the same number. With 80150231 next, the fourth plan (`at` 3) becomes 80150218.
    const fphm = NUMBERED.includes(status) ? String(next - 10 - at).padStart(8, '0') : null
    const isSpecial = fplxdm === '004' || fplxdm === '028'
    return {
      // The sample messages of the first merchant name two of its held invoices.
      fpqqlsh:
        (device.merchantId === '1000101' && held) ||
        `${kprq.slice(0, 10).replace(/-/g, '')}${device.skph.slice(-4)}9${String(999 - at).padStart(7, '0')}`,
      fplxdmstr: TYPES[fplxdm],
      kplx: reversesNext ? '1' : '0',
      statusstr: STATUS_TEXTS[status],
      errmsg: '',
      fpdm: fphm ? fpdm : '',
      fphm,
      kprq,
      jsbh: device.skph,
      nsrsbh: device.nsrsbh,
      xsfmc: device.nsrmc,
      unionMerchantId: device.merchantId,
      ...(at % 4 !== 3 && store),
      order_no: '',
      order_type: '',
      je,
      se: sum(groups, (it) => it.se),
      syfpje: reversesNext ? '0' : je,
      ...(isSpecial || lines ? COMPANY : BUYERS[at % 3]),
      sprsjh: isElectronic(plan) ? '13900000086' : '',
      groups: JSON.stringify(groups),
      bz: '',
      kpr: '管理员',
      fsfp_ids: [],
      url: fphm && isElectronic(plan) ? `https://invoice.example.com/${fpdm}/${fphm}.pdf` : '',
      ...plan,
    }
  })

  // The plans of today come first and map keeps their order, so the index in TODAY is also the
  // index of the record. The reversed invoice has to stand directly after its reversal.
  const at = TODAY.findIndex((plan) => plan.reversesNext)
  const [negative, reversed] = [invoices[at]!, invoices[at + 1]!]
  Object.assign(negative, { yfpdm: reversed.fpdm, yfphm: reversed.fphm })
  // The two meals of 172.00 are reversed in full, so nothing is left to reverse.
  Object.assign(reversed, { syfpje: '0', fsfp_ids: [negative.fpqqlsh] })
  device.invoices.push(...invoices)
  return device
}

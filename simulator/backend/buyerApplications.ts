/*
 * Makes up a fixed set of invoice applications for each merchant and serves them filtered and page
 * by page. A merchant's list is built at the first request and kept, so an application that is
 * deleted or reported as invoiced stays gone. Both of those removals go through the same function,
 * which finds an application by its seq alone and therefore relies on seqs being unique across
 * merchants.
 */
import type { Fields } from './fields.ts'
import { rowsOfPage } from './paging.ts'
import type { Subject } from './subject.ts'
import { written } from './taxDevice/dates.ts'

const COUNT = 45
const TYPES = ['026', '007', '026', '004', '025', '028']
const COMPANIES = [
  ['宁波海川贸易有限公司', '91330200MA2DEMO21K'],
  ['杭州云栖茶业有限公司', '91330100MA2DEMO23C'],
  ['宁波海川船务有限公司', '91330200MA2DEMO22G'],
]
const GOODS = [
  { spmc: '餐费', spbmjc: '餐饮服务', spbm: '3070401000000000000', hsdj: '86.00', sl: '0.06' },
  { spmc: '龙井茶', spbmjc: '茶及饮料', spbm: '1030308010000000000', hsdj: '128.00', sl: '0.13', dw: '盒' },
]
const PETROL = { spmc: '92号汽油', spbmjc: '汽油', spbm: '1070101010100000000', hsdj: '7.50', sl: '0.13', dw: '升' }

/** What sets the newest applications apart from ordinary ones. */
const UNUSUAL: Fields[] = [
  {},
  { ghdwmc: '', ghdwsbh: '', ghdwdzdh: '', ghdwyhzh: '', sprsjh: '', spryx: 'buyer@example.com' },
  { ghdwmc: undefined },
  { fplxdm: '005', applyWay: 8 },
  { fplxdm: '026', ghdwmc: '宁波梅山保税港区海川国际供应链管理服务有限公司' },
  {},
  { fplxdm: '026', tspz: '08' },
]

/**
 * Derives everything from the position, so the same position gives the same application apart from
 * its time. Position 1 is two boxes of tea at 128.00: the total is 256.00, the net amount 226.55
 * and the tax 29.45.
 */
function application(at: number): Fields {
  const [ghdwmc, ghdwsbh] = COMPANIES[at % COMPANIES.length]!
  const goods = UNUSUAL[at]?.tspz ? PETROL : GOODS[at % GOODS.length]!
  const spsl = 1 + (at % 4)
  const total = spsl * Number(goods.hsdj)
  const net = total / (1 + Number(goods.sl))
  const [hsje, se] = [total.toFixed(2), (total - net).toFixed(2)]
  // A roll invoice reads the amounts with tax, the other types those without.
  const amounts = { dj: (net / spsl).toFixed(10), je: net.toFixed(2), hsje, se }
  // Applications lie 12 hours apart, so the 45 reach back 22 days. The unusual fields are spread
  // last to replace the ordinary ones, and an explicit undefined removes a value as well.
  return {
    applyWay: 1 + (at % 7),
    applyTime: written(new Date(Date.now() - at * 43_200_000)),
    fplxdm: TYPES[at % TYPES.length],
    tspz: '00',
    ghdwmc,
    ghdwsbh,
    ghdwdzdh: '宁波市江北区人民路 132 号 0574-87000021',
    ghdwyhzh: '宁波银行江北支行 24010122000345678',
    goods_info: [{ fphxz: '0', ...goods, zxbm: '01', spsl: String(spsl), ...amounts }],
    totalJe: hsje,
    totalSe: se,
    bz: at % 5 ? '' : '会议用',
    sprsjh: `139000000${String(at).padStart(2, '0')}`,
    spryx: '',
    ...UNUSUAL[at],
  }
}

/** The merchant centre, where buyers' applications wait until they are invoiced or deleted. */
export const buyerApplications: Subject = () => {
  /** By merchant, created at the first request. */
  const waiting = new Map<string, Fields[]>()

  function of(merchantId: string): Fields[] {
    // The map's size is read before the new list is added: the first merchant gets seqs 5001 to
    // 5045, the second 5101 to 5145. Ranges would overlap if COUNT exceeded 100.
    if (!waiting.has(merchantId))
      waiting.set(
        merchantId,
        Array.from({ length: COUNT }, (_, at) => ({ ...application(at), seq: 5001 + 100 * waiting.size + at })),
      )
    return waiting.get(merchantId)!
  }

  function takeOut(seqs: unknown[]) {
    for (const applications of waiting.values()) {
      // Seqs are compared as text, so the caller has to pass strings.
      const at = applications.findIndex(({ seq }) => seqs.includes(String(seq)))
      if (at < 0) continue
      applications.splice(at, 1)
      return { code: 0 }
    }
    return { code: 1, errmsg: '申请不存在' }
  }

  return {
    '/api/invoice/apply/list'({ merchantId, page, pageSize, storeId, ghdwmc, startDate = '', endDate = '9' }) {
      // Dates are compared as text and both ends are included. The default end '9' sorts after any
      // date that starts with 2. The buyer's name can be undefined, hence the fallback.
      const found = of(merchantId).filter((it) => {
        const day = it.applyTime.slice(0, 10)
        // Two in three were made in a store.
        const isInStore = !storeId || it.seq % 3 !== 2
        return isInStore && (it.ghdwmc ?? '').includes(ghdwmc) && day >= startDate && day <= endDate
      })
      // The count covers all matches, not just the page.
      return { code: 0, totalCount: found.length, data: rowsOfPage(found, page, pageSize) }
    },
    '/api/invoice/apply/delete': ({ selectedRows }) => takeOut(selectedRows),
    '/api/invoice/issue/success/sync': ({ seq }) => takeOut([seq]),
  }
}

import { fullCode, type GoodsRecord } from '@/invoice/config/goods/goods'
import type { Amount, InvoiceLine } from '@/invoice/form/invoiceForm'
import { amountOf, taxOf, toPrice, withTax } from '@/invoice/form/lineMath'
// Turns goods of the device into lines of the form.
import { toDecimal2, toDecimal6 } from '@/ui/amounts'
import { isEmpty } from '@/ui/values'
import { withDiscount } from '../lines/formLines'

export const withReducedRate = (goods: GoodsRecord[]) =>
  goods.map((it) => (it.sl === '0.03' ? { ...it, sl: '0.01' } : it))

const isNet = ({ hsbz }: GoodsRecord) => hsbz === 'N'

function lineOf(goods: GoodsRecord, dj: Amount, spsl: Amount): InvoiceLine {
  const je = amountOf(dj, spsl)
  return { ...goods, hsbz: isNet(goods) ? 'Y' : goods.hsbz, fphxz: 0, spsl, dj, je, se: taxOf(je, goods.sl) }
}

/** The price with tax as the picker shows it: 2 decimals, or empty. */
export function pickerPrice(goods: GoodsRecord): string {
  const { dj = '0.00', sl } = goods
  return toDecimal2(isNet(goods) && dj ? withTax(dj, sl) : dj)
}

/** The line takes the price that the picker showed. */
export const pickedLine = (goods: GoodsRecord, isNegative: boolean) =>
  lineOf(goods, pickerPrice(goods) || '0.00', isNegative ? '-1' : 1)

// Whole numbers, because 1.1 / 0.1 is a little more than 11 in doubles and would add a twelfth piece.
const millionths = (value: Amount) => Math.round(Number(value) * 1e6)

/** A default line. For a requested amount it has as many pieces as reach it, and a discount for what is too much. */
export function defaultLine(goods: GoodsRecord, fplxdm: string, kpje = ''): InvoiceLine {
  const listed = isEmpty(goods.dj) ? '0.00' : toPrice(goods.dj, fplxdm)
  const dj = isNet(goods) ? toPrice(withTax(listed, goods.sl), fplxdm) : listed
  if (!kpje) return lineOf(goods, dj, 1)
  if (!Number(dj)) return lineOf(goods, kpje, 1)
  const spsl = Math.ceil(millionths(kpje) / millionths(dj))
  const full = Number(dj) * spsl
  const spzk = toDecimal6((100 * (full - Number(kpje))) / full)
  const line = lineOf(goods, dj, spsl)
  return Number(spzk) > 0 ? withDiscount({ ...line, spzk }) : line
}

/** Those that the merchant has marked, or the only goods there are. */
export const merchantDefaults = (goods: GoodsRecord[]) => goods.filter(({ mrz }) => mrz === '1' || goods.length === 1)

/** The goods that the store names by `bm`. Else the merchant's first default, or the last if the store's are gone. */
export function storeDefaults(goods: GoodsRecord[], bm: string | undefined): GoodsRecord[] {
  if (bm === undefined) return merchantDefaults(goods).slice(0, 1)
  const named = goods.find((it) => fullCode(it) === bm)
  return named ? [named] : merchantDefaults(goods).slice(-1)
}

import { amountText } from '@/ui/amounts'
import type { MallGoods, MallShopGroup } from '../api/records'

/** In yuan. The sum is rounded once, not line by line. It is unknown when a price or a quantity is no number. */
export function goodsTotal(groups: MallShopGroup[], counts: (goods: MallGoods) => boolean = () => true): string {
  let cents = 0
  for (const group of groups)
    for (const { price, number } of group.goods.filter(counts))
      cents += Number.parseFloat(price) * 100 * Number.parseInt(String(number), 10)
  return Number.isFinite(cents) ? amountText(Math.round(cents)) : '--'
}

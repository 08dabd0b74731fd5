import { fullCode, type GoodsRecord } from '../goods'

export interface ListedGoods extends GoodsRecord {
  isStoreDefault?: boolean
}

/**
 * The goods as the list shows them: the store's default, the merchant's default, then the rest. Defaults swap places
 * with the first goods, so that the others stay where they were.
 */
export function inDisplayOrder(goods: GoodsRecord[], storeDefault?: string): ListedGoods[] {
  const list: ListedGoods[] = [...goods]
  const swapWithFirst = (at: number) => ([list[0], list[at]] = [list[at]!, list[0]!])

  if (list[0]?.mrz !== '1') goods.forEach(({ mrz }, at) => mrz === '1' && swapWithFirst(at))

  const at = list.findIndex((other) => fullCode(other) === storeDefault)
  if (at < 0) return list
  list[at] = { ...list[at]!, isStoreDefault: true }
  if (at > 1) swapWithFirst(1)
  if (at > 0) swapWithFirst(at)
  return list
}

export const isMerchantDefault = ({ mrz }: ListedGoods) => mrz !== '0'

export const canBecomeDefault = (goods: ListedGoods) => !isMerchantDefault(goods) && !goods.isStoreDefault

import type { Cargo, DeliveryOrder } from '@/services/replies/orders'

/** Every same-city delivery goes to one platform, 达达. */
export const DELIVERY_WAY = 2

/** An order as the list hands it to the detail and to the entry screen. */
export interface ListedDelivery extends Omit<DeliveryOrder, 'cargos'> {
  /** Empty when they can't be read. */
  cargos?: Cargo[]
  /** The `changeCount()` when the order was requested. */
  readAt?: number
}

export const cargoOf = ({ cargos }: ListedDelivery): Cargo => cargos?.[0] ?? {}

const choices = (...rows: [code: number | string, text: string][]) =>
  rows.map(([code, text]) => ({ value: String(code), text }))

export const STATUS_CHOICES = choices(
  ['all', '全部'],
  [0, '待下单'],
  [1, '已下单'],
  [2, '已接单'],
  [3, '配送员已取货'],
  [4, '已收货'],
  [8, '订单被拒绝'],
  [9, '订单取消'],
  [11, '已过期'],
  [12, '指派单'],
  [13, '妥投异常返回中'],
  [14, '妥投异常返回完成'],
)

export const typeList = choices(
  ['', '请选择'],
  [1, '食品小吃'],
  [2, '饮料'],
  [3, '鲜花'],
  [8, '文印票务'],
  [9, '便利店'],
  [13, '水果生鲜'],
  [19, '同城电商'],
  [20, '医药'],
  [21, '蛋糕'],
  [24, '酒品'],
  [25, '小商品市场'],
  [26, '服装'],
  [27, '汽修零配'],
  [28, '数码'],
  [29, '小龙虾'],
  [5, '其他'],
)

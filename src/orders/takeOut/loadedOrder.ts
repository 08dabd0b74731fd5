import { required, type ServerReply } from '@/services/backend/reply'
import type { OrderDetail, OrderRecord } from '@/services/replies/orders'
import { textOf } from '@/ui/text'
import { isRecord } from '@/ui/values'
import { readList } from '../responses'

export type GoodsLine = [itemName: string, num: string, price: string]

/** An order as the detail shows and prints it. */
export interface LoadedOrder {
  order: OrderRecord
  /** Absent when the goods can't be read. */
  goods?: GoodsLine[]
  /** The whole response, for the native printer. Absent when the goods can't be read. */
  itemForPrint?: object
}

/** The replacement for the text "null". */
const NULL_TEXTS = {
  originDeliveryFee: '0.00',
  receiverAddress: '无',
  receiverContacts: '无',
  receiverPhone: '无',
  title: '无',
}

function goodsOf({ menuItems }: OrderRecord): GoodsLine[] | undefined {
  if (!menuItems) return []
  try {
    const items = readList<Record<string, unknown>>(
      typeof menuItems === 'string' ? decodeURIComponent(menuItems) : menuItems,
    )
    return items?.map(({ itemName, num, price }) => [textOf(itemName), textOf(num), textOf(price)])
  } catch {
    return undefined
  }
}

/** Throws unless the response holds an order. */
export function readOrder(reply: ServerReply<OrderDetail>): LoadedOrder {
  const { result } = reply
  const order = { ...required(isRecord(result) && result) }
  for (const name of Object.keys(NULL_TEXTS) as (keyof typeof NULL_TEXTS)[])
    if (order[name] === 'null') order[name] = NULL_TEXTS[name]
  const goods = goodsOf(order)
  return { order, goods, itemForPrint: goods && { ...reply, result: { ...order, goods, totalNumber: goods.length } } }
}

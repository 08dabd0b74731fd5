// The mall's records, and how each is read from a response in which any field may be missing.
import { asList } from '@/services/backend/asList'
import { required, type Fields } from '@/services/backend/reply'
import { textOf } from '@/ui/text'
import { isEmptyObject, isObject, isString } from './MallRequestUtil'

/** A number, or its text. */
export type Numeric = number | string

export interface MallSkuCell {
  id?: string
  name: string
  src: string
  price: string
}

/** What an order or an application shows of its goods. */
export interface PicturedGoods {
  id?: string
  name: string
  thumbnail: string
}

export interface MallGoods extends PicturedGoods {
  /** The spec id. */
  id: string
  price: string
  number: Numeric
  /** The stock. */
  rest?: Numeric
  /** Above 0, it bounds the quantity in place of the stock. */
  limit?: Numeric
}

export interface MallShopGroup {
  merchantName: string
  goods: MallGoods[]
}

export interface SliderImage {
  src: string
  url?: string
}

/**
 * An image without `imageHeight` is one whose size the response didn't give, see `displaySize`.
 */
export type ContentItem =
  | { type: 'text'; text: string }
  | { type: 'image'; src: string; imageWidth: number; imageHeight?: number }

export interface MallSku extends Omit<MallGoods, 'number'> {
  productID: string
  unit: string
  freight: string
  showRest: boolean
  merchantName: string
  images: SliderImage[]
  contentItems: ContentItem[]
  shopInfo: Record<'showAuth' | 'showProtect' | 'showContract' | 'showRefund', boolean>
}

export interface MallSettlement {
  settlementID: string
  merchantName: string
  /** 0 unpaid, 1 paid. */
  payStatus: Numeric
  payStatusStr: string
  total: string
  goods: PicturedGoods[]
}

export interface MallPayParams {
  price: string
  desc: string
  memo: string
  settlementID: string
}

/**
 * Entries that aren't records, such as null, text or nested lists, are dropped before `read` is
 * called. A reader may therefore destructure its argument without a check.
 */
export const listOf = <Row>(value: unknown, read: (record: Fields) => Row) =>
  asList<unknown>(value).filter(isObject).map(read)

/**
 * Each name given is set in the result, also when the response lacks the field. The return type
 * follows from the names, so a reader can spread the result into a typed record and the compiler
 * notices a forgotten field.
 */
function texts<Name extends string>(record: Fields, ...names: Name[]) {
  const read = {} as Record<Name, string>
  for (const name of names) read[name] = textOf(record[name])
  return read
}

/**
 * `String` makes true and "true" alike, and 1 and "1". A missing field is off, and so is "TRUE",
 * as case counts.
 */
const isOn = (flag: unknown) => ['true', '1'].includes(String(flag))

export const readCell = (record: Fields): MallSkuCell => texts(record, 'id', 'name', 'src', 'price')

export const readPictured = (record: Fields): PicturedGoods => texts(record, 'id', 'name', 'thumbnail')

/**
 * `rest` stays undefined when the response has no stock or null, so an unknown stock can be told
 * from a stock of "0". The other fields go through `textOf` in any case.
 */
const readGoods = (record: Fields): MallGoods => ({
  ...texts(record, 'id', 'name', 'thumbnail', 'price', 'number', 'limit'),
  rest: record.rest === undefined || record.rest === null ? undefined : textOf(record.rest),
})

export const readShopGroup = (record: Fields): MallShopGroup => ({
  ...texts(record, 'merchantName'),
  goods: listOf(record.goods, readGoods),
})

export const readSettlement = (record: Fields): MallSettlement => ({
  ...texts(record, 'settlementID', 'merchantName', 'payStatus', 'payStatusStr', 'total'),
  goods: listOf(record.goods, readPictured),
})

/** A payment needs the order's id and an amount. */
export const isPayable = ({ settlementID, price }: MallPayParams) => !!settlementID && Number.parseFloat(price) >= 0

/** Throws unless it can be paid. */
export function readPayParams(pass: unknown): MallPayParams {
  // The `&&` passes on either the record or false, so one `required` rejects a wrong type and
  // narrows the value for `texts`.
  const params = texts(required(isObject(pass) && pass), 'price', 'desc', 'memo', 'settlementID')
  // An amount of "0" passes. A price that doesn't start with a number parses to NaN, and NaN >= 0
  // is false, so it throws just as a missing id or a negative amount does.
  required(isPayable(params))
  return params
}

const SCREEN = { width: 750, height: 1334 }
const SHOWN_SHARE = 0.98

/** A picture of the description fits one screen, in its own proportions. Without a size it takes the width. */
function displaySize(width: number, height: number) {
  // The comparison is negated on purpose: `Number` turns a missing size into NaN, which fails each
  // comparison and so lands here together with 0 and negative sizes. Testing `width <= 0` would
  // let NaN through. The width is then 735.
  if (!(width > 0 && height > 0)) return { imageWidth: SCREEN.width * SHOWN_SHARE }
  // The smaller ratio decides, so neither side overflows. A picture of 1500 by 1000 has the ratios
  // 0.5 and 1.334; the scale is 0.5 * 0.98 = 0.49, and it is shown at 735 by 490. Small pictures
  // are enlarged by the same rule.
  const scale = Math.min(SCREEN.width / width, SCREEN.height / height) * SHOWN_SHARE
  return { imageWidth: width * scale, imageHeight: height * scale }
}

function readContentItem({ type, text, src, width, height }: Fields): ContentItem | undefined {
  if (type === 'text') return { type, text: textOf(text) }
  if (type === 'image') return { type, src: textOf(src), ...displaySize(Number(width), Number(height)) }
  // `readSku` filters these out, so an item of an unknown type is left out and the rest of the
  // description still shows.
  return undefined
}

/** Throws without a record. */
export function readSku(result: unknown): MallSku {
  const record = required(isObject(result) && !isEmptyObject(result) && result)
  // Destructuring a missing `shopInfo` would throw. The empty record turns all four flags off
  // instead.
  const { showAuth, showProtect, showContract, showRefund } = isObject(record.shopInfo)
    ? record.shopInfo
    : ({} as Fields)
  return {
    ...readGoods(record),
    ...texts(record, 'productID', 'unit', 'freight', 'merchantName'),
    showRest: isOn(record.showRest),
    images: listOf(record.images, ({ src, url }) => ({ src: textOf(src), url: isString(url) ? url : '' })),
    contentItems: listOf(record.contentItems, readContentItem).filter((item) => item !== undefined),
    shopInfo: {
      showAuth: isOn(showAuth),
      showProtect: isOn(showProtect),
      showContract: isOn(showContract),
      showRefund: isOn(showRefund),
    },
  }
}

import { askBackEnd, type GatewayOptions } from '@/invoiceGateway/askBackEnd'
import { askTwin, type TwinOptions, type TwinReply } from '@/invoiceGateway/askTwin'
import type { XmlElement } from '@/invoiceGateway/documents/xml'
import { InvoiceService, type GoodsSetting } from '@/invoiceGateway/InvoiceService'
import { spbmDetailObj } from '@/invoiceGateway/spbmObj'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import type { AskResult } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { isDone, isZero } from '@/services/backend/reply'
import { isStore } from '@/services/MerchantService'
import { isEmployee, isOwnPlatform, user } from '@/session/user'
import { textOf } from '@/ui/text'
import { latest } from '@/ui/waiting'

/** One of the goods on a tax device. Every field is plain text, whichever form the device answered in. */
export interface GoodsRecord {
  /** The tax classification code. */
  spbm: string
  /** The merchant's own sub-code. */
  zxbm: string
  /** The catalogue code that the goods were made from. */
  pid: string
  spmc: string
  /** The short name of the classification. */
  spbmjc: string
  /** The unit price: may be empty, or absent. */
  dj?: string
  /** "Y" when the price includes tax, "N" when it doesn't. */
  hsbz: string
  /** The tax rate as a fraction, such as "0.13". */
  sl: string
  /** The model. */
  ggxh: string
  /** The unit. */
  jldw: string
  /** "1" for the merchant's default goods, "0" for the others. */
  mrz: string
  /** The usable rates, joined by "、". */
  kysl: string
  /** The zero-rate kind: "", "1", "2" or "3". */
  lslbs: string
  /** "1" when a preferential policy applies. */
  yhzcbs: string
  /** The name of that policy. */
  zzstsgl: string
}

export interface GoodsList {
  goods: GoodsRecord[]
  /** Set when a JSON platform sent no list at all: some screens show it. */
  notice?: string
}

type Options = Omit<TwinOptions, 'read' | 'done'>

const NO_GOODS = '该用户无可用商品编码'
const ALWAYS_THERE = 'spbm zxbm pid spmc spbmjc hsbz sl ggxh jldw mrz kysl lslbs yhzcbs zzstsgl'.split(' ')

/** Further fields of the device's row are carried along. */
function readGoods(row: XmlElement): GoodsRecord {
  const record: XmlElement = {}
  for (const name of ALWAYS_THERE) record[name] = ''
  for (const name of Object.keys(row)) if (row[name] !== null) record[name] = textOf(row[name])
  return record as GoodsRecord
}

/** `bm`: what names the goods in requests and in a store's default. */
export const fullCode = ({ spbm, zxbm }: Pick<GoodsRecord, 'spbm' | 'zxbm'>) => spbm + zxbm

const newestList = latest()
let heldFor: string | undefined

/** Copies of the goods that were loaded last in this session, if they are this device's. */
export const heldGoods = (jsbh: string) =>
  jsbh === heldFor ? spbmDetailObj.getter().map((goods) => ({ ...goods }) as GoodsRecord) : []

const isFromJson = (reply: TwinReply) => reply.returncode === undefined

/**
 * Loads a device's goods; the caller owns the records. A device without goods gives an empty list. The answer is
 * dropped when another device was chosen meanwhile. A refusal empties the held list, a lost request leaves it.
 */
export async function askGoods(jsbh: string, { wanted, ...options }: Options = {}): Promise<AskResult<GoodsList>> {
  const chosen = storedDevice().device
  const isNewest = newestList()
  const answer = await askTwin(
    'SPBM',
    { jsbh },
    {
      ...options,
      wanted: () => storedDevice().device === chosen && wanted?.() !== false,
      done: (reply) => isDone(reply) || reply.returncode === '0' || reply.returnmsg === NO_GOODS,
      read: (reply): GoodsList => ({
        goods: asList(reply.spbm?.group).map(readGoods),
        ...(isFromJson(reply) && !reply.spbm?.group && { notice: NO_GOODS }),
      }),
    },
  )
  if (isNewest() && (answer.outcome === 'done' || answer.outcome === 'refused')) {
    heldFor = jsbh
    spbmDetailObj.setter(answer.outcome === 'done' ? answer.reply.goods.map((goods) => ({ ...goods })) : [])
  }
  return answer
}

export const addGoods = (setting: GoodsSetting, options?: Options) =>
  askTwin('SPBMSZ', setting, { route: 'passby_spbm', ...options })

export const changeGoods = (setting: GoodsSetting, options?: Options) => askTwin('SPBMSZ', setting, options)

/** The fields of a deletion, and of a change of the default. */
export const goodsRequest = (jsbh: string, goods: GoodsRecord) => ({
  jsbh,
  bm: fullCode(goods),
  pid: goods.pid,
  whbz: '1',
})

export const deleteGoods = (jsbh: string, goods: GoodsRecord, options?: Options) =>
  askTwin('SPBMSC', goodsRequest(jsbh, goods), options)

/** Makes these goods the merchant's default, in place of the former. */
export const setDefaultGoods = (jsbh: string, goods: GoodsRecord, options?: Options) =>
  askTwin('SPBMMRZ', goodsRequest(jsbh, goods), options)

/** Only these users have a store default, which comes before the merchant's. */
export const isStoreEmployee = () => isOwnPlatform() && isEmployee() && isStore(user().storeId)

const storeSetting = () => ({ name: 'default_goods', storeId: user().storeId })

/**
 * Reads the full code of the store's default goods. `bm` is absent when the store has none or the server refuses;
 * a value that isn't JSON counts as lost.
 */
export const getStoreDefaultGoods = (options: Pick<GatewayOptions, 'wanted' | 'loading'> = {}) =>
  askBackEnd(InvoiceService.queryStoreInvoiceSetting, storeSetting(), {
    ...options,
    done: () => true,
    read(reply): { bm?: string } {
      const bm = isZero(reply) && reply.result?.value ? JSON.parse(reply.result.value)?.bm : undefined
      return typeof bm === 'string' ? { bm } : {}
    },
  })

/** Without goods the store has no default any more. */
export const setStoreDefaultGoods = (goods: GoodsRecord | undefined, options?: GatewayOptions) =>
  askBackEnd(
    InvoiceService.updateStoreInvoiceSetting,
    { ...storeSetting(), value: JSON.stringify({ bm: goods ? fullCode(goods) : null }) },
    options,
  )

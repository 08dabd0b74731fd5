import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { GoodsSetting } from '@/invoiceGateway/InvoiceService'
import type { Fields } from '@/services/backend/reply'
import type { CommodityCodeItem } from '@/services/replies/invoices'
import { fullCode, type GoodsRecord } from '../goods'
import { codeRates, writtenRate } from '../rates'

/** What the merchant enters, under the names of the request. */
export interface GoodsInput {
  mc: string
  ggxh: string
  jldw: string
  dj: string
  hasTax: boolean
  sl: string
  /** The zero-rate kind; empty for a normal rate. */
  mslx: string
  /** The preferential policy's name. */
  yhlx: string
  /** Whether a policy is used; new goods leave it empty until the choice is touched. */
  syyh: '' | 'Y' | 'N'
  kysl: string
}

export const newGoodsInput = (code: Partial<CommodityCodeItem>): GoodsInput => ({
  mc: code.SPMC ?? '',
  ggxh: '',
  jldw: '',
  dj: '',
  hasTax: true,
  sl: '',
  mslx: '',
  yhlx: '',
  syyh: '',
  kysl: codeRates(code.ZZSSL).join('、'),
})

export const inputOf = (goods: GoodsRecord): GoodsInput => ({
  mc: goods.spmc,
  ggxh: goods.ggxh,
  jldw: goods.jldw,
  dj: goods.dj ?? '',
  hasTax: goods.hsbz === 'Y',
  sl: writtenRate(goods.sl),
  mslx: goods.lslbs,
  yhlx: goods.zzstsgl,
  syyh: Number(goods.yhzcbs) === 1 ? 'Y' : 'N',
  kysl: goods.kysl,
})

export const isPrice = (text: string) => /^\d{1,12}(\.\d{1,8})?$/.test(text)

const entered = (jsbh: string, { hasTax, mc, ggxh, jldw, sl, ...rest }: GoodsInput) => ({
  ...requestXml.getSPBMSZObj(),
  ...rest,
  whbz: '1',
  jsbh,
  mc: mc.trim(),
  ggxh: ggxh.trim(),
  jldw: jldw.trim(),
  sl: sl && writtenRate(sl),
  hsbz: hasTax ? 'Y' : 'N',
})

/** The request's fields that the catalogue entry has under the same name in capitals. */
const FROM_CATALOGUE =
  'spbmjc zzstsgl zzszcyj xfsgl xfszcyj gjz hzx kyzt bb gdqjzsj qysj gxsj zzssl sypc czydm sysj sm hgpm gmtjdm'

export function additionOf(jsbh: string, code: Record<string, string | undefined>, input: GoodsInput): GoodsSetting {
  const setting: GoodsSetting & Fields = {
    ...entered(jsbh, input),
    czlx: 1,
    pid: code.SPBM,
    yxbz: code.YXBZ ?? 'Y',
    dj: isPrice(input.dj) ? input.dj : '',
  }
  for (const name of FROM_CATALOGUE.split(' ')) setting[name] = code[name.toUpperCase()] ?? ''
  return setting
}

export const changeOf = (jsbh: string, goods: GoodsRecord, input: GoodsInput): GoodsSetting => ({
  ...entered(jsbh, input),
  czlx: 2,
  bm: fullCode(goods),
  pid: goods.pid,
  spbmjc: goods.spbmjc,
  kyzt: 'Y',
  yxbz: 'Y',
})

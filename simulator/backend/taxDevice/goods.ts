import type { Fields } from '../fields.ts'
import { refuse, type Documents } from './documents.ts'

/** The part of the tax classification that a small shop needs. */
const CATALOGUE = [
  ['1000000000000000000', '0', '货物', '货物', ''],
  ['1030000000000000000', '1000000000000000000', '食品、饮料、烟草', '食品饮料', ''],
  ['1030201010100000000', '1030000000000000000', '糕点', '焙烤食品', '13%'],
  ['1030307010000000000', '1030000000000000000', '饮用水', '软饮料', '13%'],
  ['1030308010000000000', '1030000000000000000', '精制茶', '茶及饮料', '13%'],
  ['1010115010100000000', '1000000000000000000', '鲜活蔬菜', '蔬菜', '9%、免税'],
  ['3000000000000000000', '0', '销售服务', '销售服务', ''],
  ['3070401000000000000', '3000000000000000000', '餐饮服务', '餐饮服务', '6%、3%'],
] as const

const entryOf = (code: string) => CATALOGUE.find(([SPBM]) => SPBM === code)

/** What lies under one code of the classification; the root is "0". */
export const catalogue = (parent: string): Fields[] =>
  CATALOGUE.filter(([, pid]) => pid === parent).map(([SPBM, , SPMC, SPBMJC, ZZSSL]) => ({
    SPBM,
    SPMC,
    SPBMJC,
    ZZSSL,
    HZX: ZZSSL ? 'N' : 'Y',
    KYZT: 'Y',
    YXBZ: 'Y',
    BB: '33.0',
    QYSJ: '20160501',
    ZZSTSGL: ZZSSL.includes('免税') ? '免税' : '',
  }))

export const POLICIES = [
  { YHZCMC: '免税', SL: '' },
  { YHZCMC: '不征税', SL: '' },
  { YHZCMC: '按5%简易征收', SL: '5%' },
  { YHZCMC: '按5%简易征收减按1.5%计征', SL: '1.5%' },
]

/** A goods code as its change request describes it. */
const goodsCode = (asked: Fields) => ({
  spmc: asked.mc,
  spbmjc: asked.spbmjc,
  dj: asked.dj,
  hsbz: asked.hsbz,
  sl: asked.sl,
  kysl: asked.kysl,
  ggxh: asked.ggxh,
  jldw: asked.jldw,
  lslbs: asked.mslx,
  yhzcbs: asked.syyh === 'Y' ? '1' : '0',
  zzstsgl: asked.yhlx,
})

const row = (pid: string, mc: string, jldw: string, dj: string, sl: string, more: Fields = {}): Fields => {
  const plain = { ggxh: '', mslx: '', syyh: 'N', yhlx: '', hsbz: 'Y', kysl: `${sl}、0.03、`, spbmjc: entryOf(pid)![3] }
  return { spbm: pid, zxbm: '01', pid, ...goodsCode({ ...plain, mc, jldw, dj, sl, ...more }), mrz: '0' }
}

export const firstGoods = (): Fields[] => [
  row('1030307010000000000', '矿泉水', '瓶', '2.00', '0.13', { ggxh: '550ml' }),
  row('1030201010100000000', '奶油面包', '个', '6.50', '0.13'),
  row('1030308010000000000', '龙井茶', '盒', '128.00', '0.13', { ggxh: '250g' }),
  { ...row('3070401000000000000', '餐费', '', '', '0.06'), mrz: '1' },
  row('1010115010100000000', '青菜', '千克', '5.00', '0.00', { mslx: '1', syyh: 'Y', yhlx: '免税', kysl: '0、' }),
]

const codeOf = ({ spbm, zxbm }: Fields) => `${spbm}${zxbm}`
export const NO_GOODS = '该用户无可用商品编码'
const unknown = refuse('商品编码不存在')

export const goodsDocuments: Documents = {
  SPBM: ({ goods }) => (goods.length ? { spbm: { group: goods } } : refuse(NO_GOODS)),

  SPBMSZ({ goods }, asked) {
    if (asked.dj && !Number(asked.dj)) return refuse('单个商品金额不能为0', '300000')
    const changed = String(asked.czlx) === '1' ? undefined : goods.find((it) => codeOf(it) === asked.bm)
    if (!changed && String(asked.czlx) !== '1') return unknown
    if (goods.some((it) => it !== changed && it.spmc === asked.mc)) return refuse('该商品名称已存在商品编码')
    if (changed) Object.assign(changed, goodsCode(asked))
    else {
      const used = goods.filter((it) => it.spbm === asked.pid).map((it) => Number(it.zxbm))
      const zxbm = String(Math.max(0, ...used) + 1).padStart(2, '0')
      goods.push({ spbm: asked.pid, zxbm, pid: asked.pid, ...goodsCode(asked), mrz: '0' })
    }
    return {}
  },

  SPBMSC({ goods }, { bm }) {
    const at = goods.findIndex((it) => codeOf(it) === bm)
    if (at < 0) return unknown
    goods.splice(at, 1)
    return {}
  },

  SPBMMRZ({ goods }, { bm }) {
    if (!goods.some((it) => codeOf(it) === bm)) return unknown
    for (const it of goods) it.mrz = codeOf(it) === bm ? '1' : '0'
    return {}
  },
}

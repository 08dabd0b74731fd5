/*
 * Supplies the goods lists that devices start with and answers the document kinds that list, add
 * or change, delete and choose the default among a device's goods. Seed rows and change requests
 * both pass through goodsCode, which turns request names into stored ones, so both have the same
 * shape. The handlers change the device's own array in place and find a row by its code and suffix
 * joined together.
 */
import type { Fields } from '../fields.ts'
import { entryOf } from './catalogue.ts'
import { refuse, type Documents } from './documents.ts'
import { TRIGGERS } from './triggers.ts'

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

/**
 * Whatever `more` holds overrides the plain defaults because it is spread last. A code that the
 * catalogue lacks gets no short name from entryOf, which is why the oil rows bring their own
 * `spbmjc`.
 */
const row = (pid: string, mc: string, jldw: string, dj: string, sl: string, more: Fields = {}): Fields => {
  const plain = {
    ggxh: '',
    mslx: '',
    syyh: 'N',
    yhlx: '',
    hsbz: 'Y',
    kysl: `${sl}、0.03、`,
    spbmjc: entryOf(pid)?.SPBMJC,
  }
  return { spbm: pid, zxbm: more.zxbm ?? '01', pid, ...goodsCode({ ...plain, mc, jldw, dj, sl, ...more }), mrz: '0' }
}

/**
 * A function rather than a constant: the handlers below alter rows in place, so each device needs
 * fresh ones.
 */
export const firstGoods = (): Fields[] => [
  row('1030307010000000000', '矿泉水', '瓶', '2.00', '0.13', { ggxh: '550ml' }),
  row('1030201010100000000', '奶油面包', '个', '6.50', '0.13'),
  row('1030308010000000000', '龙井茶', '盒', '128.00', '0.13', { ggxh: '250g' }),
  { ...row('3070401000000000000', '餐费', '', '', '0.06'), mrz: '1' },
  row('1010115010100000000', '青菜', '千克', '5.00', '0.00', { mslx: '1', syyh: 'Y', yhlx: '免税', kysl: '0、' }),
]

/** A small taxpayer's list: its goods are at the 3 % that may be reduced to 1 %. */
export const bakeryGoods = (): Fields[] => [
  { ...row('1030201010100000000', '桂花糕', '盒', '30.00', '0.03', { kysl: '0.01、0.03、' }), mrz: '1' },
  row('1030307010000000000', '矿泉水', '瓶', '2.00', '0.03', { kysl: '0.01、0.03、' }),
]

export const oilGoods = (): Fields[] => [
  { ...row('1070101010100000000', '92号汽油', '升', '7.85', '0.13', { spbmjc: '汽油' }), mrz: '1' },
  row('1070101030100000000', '0号柴油', '吨', '8650.00', '0.13', { spbmjc: '柴油' }),
  row('1030307010000000000', '矿泉水', '瓶', '2.00', '0.13'),
]

/** A wholesaler's list: long, and with names that XML has to escape. */
export const manyGoods = (): Fields[] => [
  ...firstGoods(),
  row('1030201010100000000', `<A&B> "双拼" '蛋糕' 🍰`, '个', '1288.00', '0.13', { zxbm: '02' }),
  ...Array.from({ length: 1994 }, (_, at) =>
    row('1030308010000000000', `${['红茶', '绿茶', '白茶'][at % 3]} ${at + 1} 号`, '盒', `${20 + at}.00`, '0.13', {
      zxbm: String(at + 2).padStart(2, '0'),
    }),
  ),
]

/** The goods whose names make an invoice go wrong. */
export const triggerGoods = (): Fields[] =>
  Object.values(TRIGGERS).map((name, at) => ({
    ...row('3070401000000000000', name, '次', '100.00', '0.06'),
    zxbm: `9${at}`,
  }))

const codeOf = ({ spbm, zxbm }: Fields) => `${spbm}${zxbm}`
export const NO_GOODS = '该用户无可用商品编码'
const unknown = refuse('商品编码不存在')

export const goodsDocuments: Documents = {
  SPBM: ({ goods }) => (goods.length ? { spbm: { group: goods } } : refuse(NO_GOODS)),

  SPBMSZ({ goods }, asked) {
    // An empty price is allowed; "0.00" or text that is no number is refused.
    if (asked.dj && !Number(asked.dj)) return refuse('单个商品金额不能为0', '300000')
    const changed = String(asked.czlx) === '1' ? undefined : goods.find((it) => codeOf(it) === asked.bm)
    if (!changed && String(asked.czlx) !== '1') return unknown
    // Names are unique within a list. When changing, the row itself is skipped, so it may keep its
    // name.
    if (goods.some((it) => it !== changed && it.spmc === asked.mc)) return refuse('该商品名称已存在商品编码')
    // Code, suffix and default mark stay as they were, so the row is still found under the same
    // `bm`.
    if (changed) Object.assign(changed, goodsCode(asked))
    else {
      // One above the highest suffix under this code: 01 and 03 give 04, and none gives 01.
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
    // Clears the mark on the other rows, so one default remains. An unknown code has returned
    // before this and leaves the marks alone.
    for (const it of goods) it.mrz = codeOf(it) === bm ? '1' : '0'
    return {}
  },
}

import type { Fields } from '../fields.ts'

type Row = [SPBM: string, parent: string, SPMC: string, SPBMJC: string, ZZSSL: string, GJZ?: string]

const GOODS = '1000000000000000000'
const FOOD = '1030000000000000000'
const SERVICES = '3000000000000000000'

/** Below "货物", the root's child, this branch ends on the twelfth level. */
const DEEP =
  '机械、设备类产品 通用设备 通用零部件 紧固件 金属紧固件 钢铁制紧固件 螺纹紧固件 螺钉 机用螺钉 十字槽螺钉 十字槽盘头螺钉'
const deepCode = (level: number) => `109${'1'.repeat(level)}`.padEnd(19, '0')
const deepBranch = DEEP.split(' ').map((name, level, { length }): Row => {
  return [deepCode(level), level ? deepCode(level - 1) : GOODS, name, '金属制品', level === length - 1 ? '13%' : '']
})

/** The part of the tax classification that a small shop needs. */
const ROWS: Row[] = [
  [GOODS, '0', '货物', '货物', ''],
  [FOOD, GOODS, '食品、饮料、烟草', '食品饮料', ''],
  ['1030201010100000000', FOOD, '糕点', '焙烤食品', '13%', '蛋糕、面包、月饼'],
  ['1030307010000000000', FOOD, '饮用水', '软饮料', '13%', '矿泉水、纯净水'],
  ['1030308010000000000', FOOD, '精制茶', '茶及饮料', '13%', '红茶、绿茶、龙井茶'],
  ['1010115010100000000', GOODS, '鲜活蔬菜', '蔬菜', '9%、免税', '青菜、白菜'],
  ...deepBranch,
  [SERVICES, '0', '销售服务', '销售服务', ''],
  ['3070401000000000000', SERVICES, '餐饮服务', '餐饮服务', '6%、3%', '餐费、外卖、茶水'],
]

const entry = ([SPBM, , SPMC, SPBMJC, ZZSSL, GJZ = '']: Row): Fields => ({
  SPBM,
  SPMC,
  SPBMJC,
  ZZSSL,
  GJZ,
  SM: GJZ && `包括${GJZ}等`,
  HZX: ZZSSL ? 'N' : 'Y',
  KYZT: 'Y',
  YXBZ: 'Y',
  BB: '33.0',
  QYSJ: '20160501',
  ZZSTSGL: ZZSSL.includes('免税') ? '免税' : '',
})

export const entryOf = (code: string) => ROWS.map(entry).find(({ SPBM }) => SPBM === code)

/** What lies under one code of the classification; the root is "0". */
export const catalogue = (parent: string) => ROWS.filter(([, pid]) => pid === parent).map(entry)

/** The leaves that fit a goods name: once for each name or keyword that fits, as the real search repeats them. */
export const proposedCodes = (name: string) =>
  ROWS.map(entry)
    .filter(({ HZX }) => HZX === 'N')
    .flatMap((code) =>
      [code.SPMC, ...code.GJZ.split('、')]
        .filter((word) => word && (word.includes(name) || name.includes(word)))
        .map(() => code),
    )

export const POLICIES = [
  { YHZCMC: '免税', SL: '' },
  { YHZCMC: '不征税', SL: '' },
  { YHZCMC: '按5%简易征收', SL: '5%' },
  { YHZCMC: '按5%简易征收减按1.5%计征', SL: '1.5%' },
]

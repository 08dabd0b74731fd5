/*
 * Serves dictionaries for a payment registration, one level at a time: a client asks for "all" and
 * then goes on with an id from the answer. `levelOf` makes such a handler from any tree. The
 * Shengpay areas are not written out but translated from AREAS, so both trees have the same shape.
 * For branches, step 2 answers with the bank's branches in a city, and any other step with areas.
 */
import type { Answer, Subject } from '../../subject.ts'

type Captions = Record<string, string>
/** The level below an id; the provinces lie below "all". */
type Tree = Record<string, Captions>

/**
 * Every id below "all" has to be unique across levels, as it serves as a key of its own. Districts
 * have no entry, which ends the descent.
 */
const AREAS: Tree = {
  all: { 33: '浙江省', 44: '广东省', 54: '西藏自治区' },
  33: { 3301: '杭州市', 3302: '宁波市', 3309: '舟山市' },
  44: { 4401: '广州市', 4403: '深圳市' },
  54: { 5401: '拉萨市' },
  3301: { 330102: '上城区', 330106: '西湖区' },
  3302: { 330203: '海曙区', 330212: '鄞州区' },
  3309: { 330902: '定海区' },
  4401: { 440104: '越秀区', 440106: '天河区' },
  4403: { 440304: '福田区' },
  5401: { 540102: '城关区' },
}

/** The same areas in the Shengpay dictionary. */
const SHENG_CODES: Captions = {
  33: '3300',
  44: '5800',
  54: '7700',
  3301: '3310',
  3302: '3320',
  3309: '3420',
  4401: '5810',
  4403: '5840',
  5401: '7701',
  330102: '3311',
  330106: '3312',
  330203: '3321',
  330212: '3322',
  330902: '3421',
  440104: '5811',
  440106: '5812',
  440304: '5841',
  540102: '7702',
}
/**
 * An id without a code stays as it is, which keeps the key "all".
 */
const translated = <T>(record: Record<string, T>) =>
  Object.fromEntries(Object.entries(record).map(([id, value]) => [SHENG_CODES[id] ?? id, value]))
/**
 * Translates the keys of both levels: 3301 below 33 becomes 3310 below 3300.
 */
const SHENG_AREAS: Tree = translated(
  Object.fromEntries(Object.entries(AREAS).map(([id, captions]) => [id, translated(captions)])),
)

export const BANKS: Captions = { ICBC: '工商银行', ABC: '农业银行', CCB: '建设银行', CMB: '招商银行' }
const BANK_NUMBERS: Captions = { ICBC: '102', ABC: '103', CCB: '105', CMB: '308' }
/**
 * Kept as a Shengpay code, 3420, because `branches` gets its city in that form.
 */
const CITY_WITHOUT_BRANCHES = SHENG_CODES[3309]

function branches(city: string, bank: string): Captions {
  // Searches all levels for the name of the city, as only its code is given.
  const place = Object.values(SHENG_AREAS).find((captions) => city in captions)?.[city]
  // An unknown city or bank gives an empty record, which the caller still sends with code 0.
  if (!place || !BANKS[bank] || city === CITY_WITHOUT_BRANCHES) return {}
  // The number joins bank, city and position: ICBC in 3310 starts with 102331000001, named
  // 工商银行杭州市分行营业部.
  const names = ['分行营业部', '城东支行', '高新技术开发区支行']
  return Object.fromEntries(
    names.map((name, at) => [`${BANK_NUMBERS[bank]}${city}0000${at + 1}`, BANKS[bank] + place + name]),
  )
}

export const CATEGORIES: Record<'wx' | 'zfb', Tree> = {
  wx: {
    all: { 1: '企业', 2: '个体工商户' },
    1: { 11: '线下零售', 12: '餐饮/食品' },
    2: { 21: '生活服务' },
    11: { 203: '便利店', 204: '超市' },
    12: { 90: '普通餐饮' },
    21: { 311: '洗衣', 312: '美发' },
  },
  zfb: {
    all: { A: '购物', B: '生活服务' },
    A: { A1: '超市便利店' },
    B: { B1: '洗衣', B2: '维修' },
    A1: { '2015091000052157': '超市', '2015091000058486': '便利店' },
    B1: { '2016062900190296': '洗衣家纺' },
    B2: { '2016062900190337': '家电维修' },
  },
}

/** A third-level id as a saved entry tells it. */
export function savedCategory(wallet: keyof typeof CATEGORIES, code: string) {
  const tree = CATEGORIES[wallet]
  // Finds the parent whose level contains the id. The empty default lets an unknown code run
  // through both steps and end in null.
  const above = (id = '') => Object.keys(tree).find((parent) => id in tree[parent]!)
  // Climbs from the third level up: for wx, 203 lies below 11 and 11 below 1, which gives 企业 and
  // 线下零售.
  const second = above(code)
  const first = above(second)
  return first && second ? { fisrtCategory: tree.all![first], secondCategory: tree[first]![second], code } : null
}

/**
 * An id with nothing below it, such as a district, gets code 1 instead of an empty level.
 */
const levelOf =
  (tree: Tree): Answer =>
  ({ id }) =>
    tree[id] ? { code: 0, data: tree[id] } : { code: 1, errmsg: '没有数据' }

/** The areas, branches and categories of a payment registration, level by level. */
export const payRegisterLookups: Subject = () => ({
  '/api/commonData/multiStep/fetchArea': levelOf(AREAS),
  '/api/commonData/shengPay/fetchArea': levelOf(SHENG_AREAS),
  '/api/commonData/shengPay/fetchBankBranchInfo': (fields, request) =>
    fields.stepNumber === '2'
      ? { code: 0, data: branches(fields.id, fields.bank_code) }
      : levelOf(SHENG_AREAS)(fields, request),
  '/api/commonData/shengPay/wxToSheng': ({ id }) =>
    SHENG_CODES[id] ? { code: 0, areaCode: SHENG_CODES[id] } : { code: 1, errmsg: '没有数据' },
  '/api/commonData/multiStep/fetchWXCategory': levelOf(CATEGORIES.wx),
  '/api/commonData/multiStep/fetchZFBCategory': levelOf(CATEGORIES.zfb),
})

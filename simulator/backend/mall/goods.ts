/*
 * Builds the catalogue of the mall from compact rows. `numbered` turns a row into a `Goods`, with
 * its id from the position and its shop from the drawing. The usual goods are the physical ones
 * and the legal services, and the full list adds numbered variants to them. Both lists hold the
 * same objects for the usual goods, so a Map keyed by goods works across them.
 */
import type { Drawing } from './pictures.ts'

export interface Goods {
  id: number
  name: string
  price: string
  unit: string
  /** The stock before any order. */
  stock: number
  /**
   * The most that one order may take; 0 means no limit.
   */
  limit: number
  drawing: Drawing
  shop: string
}

type Row = [drawing: Drawing, name: string, price: string, unit: string, stock: number, limit?: number]

const SHOPS = { supplies: '铺易宝耗材店', devices: '铺易宝设备店', legal: '明理法律服务' }

const ROWS: Row[] = [
  ['roll', '热敏收银纸 57×50mm 32 卷整箱', '39.90', '箱', 500],
  ['speaker', '收款云音箱 4G 版 到账语音播报', '89.00', '台', 120, 3],
  ['card', '亚克力收款码立牌', '19.99', '个', 800],
  ['printer', '58mm 蓝牙小票打印机', '129.00', '台', 60, 2],
  ['scanner', '桌面扫码盒子 免驱即插即用', '99.00', '台', 45],
  ['bag', '加厚外卖手提袋 500 只', '45.00', '包', 300],
  ['roll', '热敏收银纸 80×60mm 24 卷整箱', '68.00', '箱', 260],
  ['card', '防水收款码贴纸', '1.15', '张', 5000, 100],
  ['speaker', '收款云音箱 Wi-Fi 版', '59.00', '台', 2],
  ['printer', '80mm 后厨打印机 自动切纸 网口加 USB', '329.00', '台', 18],
  ['bag', '牛皮纸打包袋 200 只', '36.80', '包', 420],
  ['scanner', '无线扫码枪 一维二维通用', '149.00', '把', 75],
  ['roll', '刷卡机专用纸 57×30mm 50 卷', '25.00', '箱', 640],
  ['card', '扫码点餐桌贴 10 张装', '28.00', '套', 210],
  ['printer', '外卖云打印机 自动接单 语音提醒', '239.00', '台', 33, 5],
  ['speaker', '带屏收款音箱 显示到账金额', '139.00', '台', 0],
  ['roll', '三防热敏标签纸 40×30mm 10 卷', '32.50', '盒', 380],
  ['bag', '奶茶双杯袋 1000 只', '52.00', '包', 150],
  ['scanner', '超市扫描平台 大窗口', '269.00', '台', 24],
  ['card', '挂绳收款码牌', '9.90', '个', 900, 20],
  ['printer', '价签标签打印机', '189.00', '台', 41],
  ['roll', '两联针式收银纸 75×60mm 20 卷', '56.00', '箱', 130],
  ['bag', '铝箔保温袋 100 只', '42.00', '包', 275],
  ['card', '自助开票码立牌', '15.00', '个', 700],
  ['speaker', '叫号取餐音箱', '119.00', '台', 52],
  ['scanner', '扫码开票台', '199.00', '台', 36, 1],
  ['roll', '电子秤条码纸 60×40mm 20 卷', '78.00', '箱', 95],
]

const LEGAL_ROWS: Row[] = [
  ['contract', '常年法律顾问', '1980.00', '年', 999, 1],
  ['contract', '合同起草与审查', '299.00', '份', 999, 10],
  ['contract', '劳动用工咨询', '99.00', '次', 999, 10],
]

/**
 * A drawing that is named in neither check falls to the device shop, so a new kind of supplies has
 * to be added to the list.
 */
function shopOf(drawing: Drawing): string {
  if (drawing === 'contract') return SHOPS.legal
  return ['roll', 'card', 'bag'].includes(drawing) ? SHOPS.supplies : SHOPS.devices
}

/**
 * Ids follow the order of the rows: inserting a row in the middle renumbers all after it.
 */
const numbered = (rows: Row[], firstId: number): Goods[] =>
  rows.map(([drawing, name, price, unit, stock, limit = 0], at) => ({
    id: firstId + at,
    name,
    price,
    unit,
    stock,
    limit,
    drawing,
    shop: shopOf(drawing),
  }))

/**
 * Gives 101 to 127 and 501 to 503. The legal ids have to match the specIDs in `legalProducts`,
 * which finds mall orders by them.
 */
export const USUAL_GOODS = [...numbered(ROWS, 101), ...numbered(LEGAL_ROWS, 501)]

/** The usual ones and variants of them, 1,000 in all. */
export const ALL_GOODS = [
  ...USUAL_GOODS,
  ...Array.from({ length: 1000 - USUAL_GOODS.length }, (_, at) => {
    // Dividing by the 27 ROWS, not by all usual goods, keeps legal services out of the variants.
    // At 27 the models start over: goods 101 comes back as 1028.
    const model = USUAL_GOODS[at % ROWS.length]!
    return { ...model, id: 1001 + at, name: `${model.name} ${1001 + at} 型` }
  }),
]

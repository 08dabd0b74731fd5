/** The titles by `FPZL`, spaced as invoices print them. */
export const kplxMap: Record<string, string> = {
  '01': '增 值 税 专 用 发 票',
  '04': '增 值 税 普 通 发 票(平推票)',
  '11': '增 值 税 普 通 发 票(卷式)',
  '10': '增 值 税 普 通 发 票(电子)',
  '03': '机 动 车 销 售 统 一 发 票',
  '14': '通 行 费 发 票',
}

const zfbzMap = { N: '否', Y: '是' }
/**
 * Codes are looked up as text, so the leading zero belongs to the key: "06" finds its text, "6"
 * finds none.
 */
const txfbzMap = { '06': '可抵扣通行费', '07': '不可抵扣通行费' }
/**
 * The empty key is a real entry: a record that carries this field blank gets a text of its own,
 * unlike a record that lacks the field.
 */
const lsvbzMap = { '': '非零税率', '1': '免税', '2': '不征收', '3': '零税率' }

/** The fields that hold a code, with the codes' texts. */
export const CODE_TEXTS: Record<string, Record<string, string>> = { ZFBZ: zfbzMap, TXFBZ: txfbzMap, LSVBZ: lsvbzMap }

/**
 * These fields get a row even when their text is blank, provided they are neither undefined nor
 * null. Without this, the text for an empty `LSVBZ` could never be shown.
 */
export const SHOWN_WHEN_EMPTY = ['LSVBZ', 'SLV']

// The labels by field, in the order of their rows.
export const HEAD_ROWS = {
  JQBH: '机器编号',
  SKPH: '税控盘号',
  GHDW: '购买方名称',
  SFZHM: '身份证号码/组织机构代码',
  CLLX: '车辆类型',
  CPXH: '厂牌型号',
  CD: '产地',
  HGZS: '合格证号',
  JKZMSH: '进口证明书号',
  SJDH: '商检单号',
  FDJHM: '发动机号',
  CJHM: '车辆识别代号/车架号码',
  XHDWMC: '销货单位名称',
  NSRSBH: '销方纳税人识别号',
  DH: '电话',
  ZH: '账号',
  DZ: '地址',
  KHYH: '开户银行',
  SWJGDM: '主管税务机关代码',
  SWJGMC: '主管税务机关名称',
  DW: '吨位',
  XCRS: '限乘人数',
  XFMC: '销方名称',
  XFSH: '销方纳税人识别号',
  XFSBH: '销方纳税人识别号',
  XFDZDH: '销方地址电话',
  XFYHZH: '销方开户行及账号',
  FPDM: '发票代码',
  FPHM: '发票号码',
  KPRQ: '开票日期',
  GFMC: '购货单位名称',
  GFSBH: '购货单位识别码',
  GFDZDH: '购货单位地址、电话',
  GFYHZH: '购货单位开户行及账号',
  BZ: '备注',
  ZFBZ: '作废标志',
  TXFBZ: '通行费标志',
  LSVBZ: '零税率标志',
  CYRMC: '承运人名称',
  CYRSBH: '承运人识别号',
  SPFMC: '收票方名称',
  SPFSBH: '收票方识别号',
  SHRMC: '收货人名称',
  SHRSBH: '收货人识别号',
  FHRMC: '发货人名称',
  FHRSBH: '发货人识别号',
}

/**
 * The order of the keys is the order of the rows. `JSHJ` is also the field that `factsOf` marks as
 * strong.
 */
export const TOTAL_ROWS = { SLV: '税率', SE: '税额合计', JE: '金额合计', BHSJ: '不含税价', JSHJ: '价税合计' }

/**
 * These follow the totals in the foot of the invoice. A key that also stood in `TOTAL_ROWS` would
 * replace that label when the two are spread together.
 */
export const FURTHER_ROWS = {
  SKR: '收款人',
  YSHWXX: '运输货物信息',
  QYD: '起运地、经由、到达地',
  CZCH: '车种车号',
  CCDW: '车船吨位',
  SWJG_DM: '主管税务机关',
  SWJG_MC: '主管税务名称',
}

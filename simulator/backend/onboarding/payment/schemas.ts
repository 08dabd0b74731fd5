/*
 * Describes, for each gateway, the form that a merchant has to fill in: basic data, settlement
 * data by payment kind, and pictures. Small builders make the single fields, groups of fields that
 * several gateways share are spread into each form, and part finally gives every field its id. The
 * result is plain data that payRegister.ts sends out by gateway number. The ids here are the names
 * under which the form's values come back, so renaming one also affects the code that saves them.
 */
import { BANKS, CATEGORIES } from './lookups.ts'

interface Field {
  title: string
  type: string
  /**
   * Some entries use the texts 'true' and 'false' instead of booleans. A reader must compare them,
   * since 'false' is a non-empty text and counts as true in a plain condition.
   */
  required: boolean | string
  unit: string
  dataOption?: Record<string, string>
}

/**
 * Takes the type first and returns a builder for fields of that type. What is passed in more wins
 * over the defaults, so a field is required and has no unit unless it says otherwise.
 */
const field =
  (type: string) =>
  (title: string, more: Partial<Field> = {}): Field => ({ title, type, required: true, unit: '', ...more })
const [text, select, step, date] = [field('text'), field('select'), field('superStepSelect'), field('date')]
const OPTIONAL = { required: false }

/**
 * Copies each key into its field as id, so 10 becomes the id '10'. Whole-number keys like that one
 * are enumerated before keys such as '01', whatever order they were written in.
 */
const part = (fields: Record<string, Partial<Field>>) =>
  Object.fromEntries(Object.entries(fields).map(([id, field]) => [id, { id, ...field }]))

/**
 * payRegister.ts saves name, sname and contactCellPhone under other names, so these three ids must
 * match the ones it takes out of the form.
 */
const MERCHANT = {
  name: text('商户全称'),
  sname: text('商户简称'),
  email: text('邮箱', OPTIONAL),
  address: text('经营地址'),
  legalPerson: text('法人姓名'),
  legalPersonID: text('法人身份证号'),
  contactCellPhone: text('联系手机号'),
  csNumber: text('客服电话'),
  hasCert: select('是否持证'),
  bizLicenseCode: text('营业执照号'),
}
/**
 * Stops at the city because the id of the district differs: issuerAreaCode for gateways 1 and 8,
 * issuerAreaCode_foiou for gateway 6.
 */
const AREA = { issuerProvinceCode: step('所在省'), issuerCityCode: step('所在市') }
const LICENCE = {
  licIssuingAuthority: select('发证机关'),
  licPublishDate: date('执照签发日期'),
  licValidity: date('执照有效期'),
}
/**
 * '0742' needs its quotes to keep the leading zero. It is also listed last, after the keys that
 * are whole numbers.
 */
const merchantMCCID = field('autoSelect')('商户MCC', {
  dataOption: { 5411: '超市', 5499: '便利店', 5812: '餐馆', 7210: '洗衣店', '0742': '宠物服务' },
})
const ext3 = select('业务类型')

const PRIVATE_ACCOUNT = {
  acctName: text('开户名称'),
  account: text('账号'),
  headBankCode: select('开户总行', { dataOption: BANKS }),
  bankBranchProvinceCode: step('开户行所在省'),
  bankBranchCityCode: step('开户行所在市'),
  bankBranchCode: step('开户支行'),
}
/**
 * The _public ending keeps these ids apart from the private account's, so that gateway 5 can
 * spread both groups into one form without one overwriting the other.
 */
const COMPANY_ACCOUNT = {
  acctName_public: text('开户名称'),
  account_public: text('账号(对公)'),
  headBankCode_public: select('开户总行(对公)', { dataOption: BANKS }),
  bankBranchProvinceCode_public: step('支行所在省'),
  bankBranchCityCode_public: step('支行所在市'),
  bankBranchCode_public: step('开户支行'),
}
const FEES = { fixFeeRate: text('费率', { unit: '%' }), settlement: select('结算周期') }
const industryId = field('stepSelect')('微信商户类目', { dataOption: CATEGORIES.wx.all })
/**
 * Already passed through part, unlike industryId above, so it goes into a form as it is. Gateways
 * 1 and 6 share this one object.
 */
const zfb = part({ industryId: field('stepSelect')('支付宝商户类目', { dataOption: CATEGORIES.zfb.all }) })

/**
 * The keys are the image types that an upload names. Gateways 5 and 6 add their own, while gateway
 * 8 asks for none.
 */
const PICTURES = {
  '01': { title: '营业执照', required: true },
  '02': { title: '法人身份证', required: 'true' },
  '04': { title: '手持身份证', required: 'false' },
}

/** The fields that each gateway asks for. */
export const SCHEMAS: Record<string, object> = {
  1: {
    basic: part({ ...MERCHANT, ...AREA, issuerAreaCode: step('所在区') }),
    settlementinfo: {
      wx: part({
        acctType: select('账户类型'),
        acctName: text('开户名称'),
        account: text('账号'),
        pbcBankId: select('开户行', { dataOption: { 102: '工商银行', 103: '农业银行', 308: '招商银行' } }),
        idType: select('证件类型', { dataOption: { '03': '护照', '04': '港澳通行证' } }),
        idCode: text('证件号码'),
        bankBranchProvinceCode: step('开户行所在省'),
        bankBranchCityCode: step('开户行所在市'),
        bankBranchAreaCode: step('开户行所在区'),
        fixFeeRate: FEES.fixFeeRate,
        industryId,
        dayLimit: text('日限额', { ...OPTIONAL, unit: '元' }),
        monthLimit: text('月限额', { ...OPTIONAL, unit: '元' }),
      }),
      zfb,
    },
    images: part(PICTURES),
  },
  5: {
    basic: part({
      ...MERCHANT,
      ...LICENCE,
      acctType: select('商户类型'),
      ext3,
      issuerProvinceCode_sheng: step('营业所在省'),
      issuerCityCode_sheng: step('营业所在市'),
      issuerAreaCode_sheng: step('营业所在区'),
      setupProvinceCode_sheng: step('安装所在省'),
      setupCityCode_sheng: step('安装所在市'),
      setupAreaCode_sheng: step('安装所在区'),
      setupAddress: text('安装地址'),
      legalPersonIDPublishDate: date('身份证签发日期'),
      legalPersonIDValidity: date('身份证有效期'),
      businessStartDate: date('开业日期'),
      shopOwnership: select('经营场所'),
      rentStart: date('租赁起始日期'),
      rentExpire: date('租赁到期日期'),
      shopArea: text('营业面积', { ...OPTIONAL, unit: '平方米' }),
      merchantMCCID,
      policyNo: select('费率政策', { dataOption: { 101001: '标准政策', 101002: '优惠政策' } }),
      businessMgnEmail: text('业务经理邮箱', OPTIONAL),
      subOrganisation: text('分支机构'),
      subOrganisationNum: text('分支机构数量'),
      businessCategorySub: text('兼营业务'),
    }),
    settlementinfo: {
      yl_credit: part({
        ...PRIVATE_ACCOUNT,
        ...COMPANY_ACCOUNT,
        applyType: select('申请人类型'),
        isSettlePrice: select('是否暂不结算'),
        ...FEES,
      }),
      yl_debit: part(FEES),
    },
    images: part({ ...PICTURES, '055': { title: '收银台' }, '054': { title: '门头照', required: true } }),
  },
  6: {
    basic: part({ ...MERCHANT, ...AREA, ...LICENCE, issuerAreaCode_foiou: step('所在区'), ext3, merchantMCCID }),
    settlementinfo: { wx: part({ ...COMPANY_ACCOUNT, bankBranchName_public: text('支行名称'), industryId }), zfb },
    images: part({ ...PICTURES, 10: { title: '门头照', required: true }, ext1: { title: '备注' } }),
  },
  8: {
    basic: part({ ...MERCHANT, ...AREA, ...LICENCE, issuerAreaCode: step('所在区') }),
    settlementinfo: { yl_credit: part({ ...PRIVATE_ACCOUNT, ...FEES }) },
    images: {},
  },
}

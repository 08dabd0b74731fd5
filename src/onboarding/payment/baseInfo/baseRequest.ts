import { Province_Email_Mapper } from '@/platform/configuration'
import type { Fields } from '@/services/backend/reply'
import { MOBILE_NUMBER } from '@/ui/forms/patterns'
import { textOf } from '@/ui/text'
import { isEmpty } from '@/ui/values'
import { mustBeFilled, type Check } from '../form/checks'
import type { Gateway } from '../registration/gateways'
import type { GateWayField } from '../registration/schema'
import { equalsCode, type PickRecord } from '../registration/values'
import { hasLicence } from './baseRows'

const TIBET = '7700'
const EMAIL = /^[\w-]+@[\w-]+.[\w-]/
const REGION = /^(1[1-5]|2[1-3]|3[1-7]|4[1-6]|5[0-4]|6[1-5]|71|8[12]|91)/

const NEVER_MISSING = ['licValidity', 'setupAreaCode_sheng', 'rentStart', 'rentExpire']
const WITH_LICENCE_ONLY: Partial<Record<string, string>> = {
  bizLicenseCode: '选择持证时,营业执照号为必填!',
  licIssuingAuthority: '选择持证时,营业执照发证机关为必填!',
}

/** Looks at the length and the region, not at the birth date or the check character. */
export const IdentityCodeValid = (code: string) => /^(\d{15}|\d{17}[\dXx])$/.test(code) && REGION.test(code)

/** What step 1 saves, beside the applicant. */
export const baseRequest = (gateway: Gateway, values: Fields, mcc: PickRecord): Fields => ({
  ...values,
  ...(!gateway.certChoices && { hasCert: '1' }),
  ...(gateway.isShengPay && {
    setupAreaCode_sheng: '999',
    businessCategorySub: '无',
    subOrganisation: '无',
    subOrganisationNum: '0',
    businessMgnEmail: Province_Email_Mapper.province_email[textOf(values.setupProvinceCode_sheng)] ?? '',
  }),
  deviceNum: 4,
  ...(gateway.hasMCC && { merchantMCCID: mcc.id }),
})

/** The checks of a request in their order; `fields` stand in display order. */
export function baseChecks(gateway: Gateway, fields: GateWayField[], request: Fields, mcc: PickRecord): Check[] {
  const values: Fields = { ...request, merchantMCCID: mcc.name }
  const isAsked = ({ id, required }: GateWayField) =>
    required && !NEVER_MISSING.includes(id) && (!WITH_LICENCE_ONLY[id] || hasLicence(gateway, values))
  const filled = ({ id, title }: GateWayField): Check => [
    !isEmpty(values[id]),
    WITH_LICENCE_ONLY[id] ?? mustBeFilled(title),
    id,
  ]
  const valid = (id: string, isValid: (text: string) => boolean, otherwise: string): Check => [
    isEmpty(values[id]) || isValid(textOf(values[id])),
    otherwise,
    id,
  ]
  return [
    [
      !equalsCode(values.setupProvinceCode_sheng, TIBET),
      '西藏地区目前不在经营范围，请重新选择安装所在省或经营所在省！',
      'setupProvinceCode_sheng',
      'issuerProvinceCode',
    ],
    ...fields.filter(isAsked).map(filled),
    valid('email', (text) => EMAIL.test(text), '邮箱格式不正确,请填写有效邮箱！'),
    valid('legalPersonID', IdentityCodeValid, '法人身份证不正确'),
    valid('contactCellPhone', (text) => MOBILE_NUMBER.test(text), '联系手机号输入不正确!'),
    valid('csNumber', (text) => MOBILE_NUMBER.test(text), '客服电话输入不正确!'),
  ]
}

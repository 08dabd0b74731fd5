import type { Fields } from '@/services/backend/reply'
import {
  groupFields,
  choiceControl,
  flatten,
  groupsOf,
  lookupControl,
  titledRow,
  withUnit,
  type Layout,
  type Row,
} from '../form/rows'
import type { Gateway } from '../registration/gateways'
import type { ListName } from '../registration/lookups'
import type { Registration } from '../registration/registration'
import { OTHER_AUTHORITY } from '../registration/savedBaseInfo'
import { fieldsOf, type GateWayField, type Schema } from '../registration/schema'
import { equalsCode } from '../registration/values'

const LAYOUT: Layout = [
  ['基本信息', ['name', 'sname', 'email', 'acctType', 'ext3']],
  [
    '经营地址',
    [
      'issuerProvinceCode',
      'issuerCityCode',
      'issuerAreaCode',
      'issuerAreaCode_foiou',
      'issuerProvinceCode_sheng',
      'issuerCityCode_sheng',
      'issuerAreaCode_sheng',
      'address',
    ],
  ],
  [
    '法人与联系方式',
    [
      'legalPerson',
      'legalPersonID',
      'contactCellPhone',
      'legalPersonIDPublishDate',
      'legalPersonIDValidity',
      'contactName',
      'csNumber',
    ],
  ],
  ['证照信息', ['hasCert', 'licIssuingAuthority', 'bizLicenseCode', 'licPublishDate', 'licValidity']],
  ['安装信息', ['setupProvinceCode_sheng', 'setupCityCode_sheng', 'setupAreaCode_sheng', 'setupAddress']],
]

const SELECTION_TYPES = ['select', 'autoSelect', 'superStepSelect', 'date']

const ACCOUNT_TYPES = [
  { id: '1', name: '个体工商户' },
  { id: '2', name: '企业商户' },
]
const OWNERSHIPS = [
  { id: '0', name: '自有' },
  { id: '1', name: '租用' },
]

export const hasLicence = ({ certChoices }: Gateway, values: Fields) => !certChoices || equalsCode(values.hasCert, '1')

type Control = (field: GateWayField, registration: Registration) => Row | false | undefined

const area =
  (label: string, list: ListName): Control =>
  ({ id }, { lists }) => ({ id, label, required: true, ...lookupControl(lists[list], `请选择${label.slice(-1)}`) })
const date = (field: GateWayField) => ({ ...titledRow(field), required: true, control: 'date' }) as const
const licensed =
  (control: Control): Control =>
  (field, registration) =>
    hasLicence(registration.gateway, registration.registerinfo) && control(field, registration)
const rentDate: Control = (field, { registerinfo }) => equalsCode(registerinfo.shopOwnership, '1') && date(field)
const none: Control = () => false

/** The fields with a control of their own, whatever their type. */
const CONTROLS: Partial<Record<string, Control>> = {
  issuerProvinceCode: area('所在省', 'allProvinces'),
  issuerCityCode: area('所在市', 'cities'),
  issuerAreaCode: area('所在区', 'areas'),
  issuerAreaCode_foiou: area('所在区', 'areas'),
  issuerProvinceCode_sheng: area('营业所在省', 'allProvinces'),
  issuerCityCode_sheng: area('营业所在市', 'cities_jinying'),
  issuerAreaCode_sheng: area('营业所在区', 'areas_jinying'),
  setupProvinceCode_sheng: area('安装所在省', 'allProvinces'),
  setupCityCode_sheng: area('安装所在市', 'cities_setup'),
  setupAreaCode_sheng: none,
  hasCert: (field, { gateway }) =>
    gateway.certChoices && { ...titledRow(field), ...choiceControl(gateway.certChoices) },
  acctType: (field) => ({ ...titledRow(field), ...choiceControl(ACCOUNT_TYPES) }),
  ext3: (field, { gateway }) => ({ ...titledRow(field), ...choiceControl(gateway.businessTypes) }),
  bizLicenseCode: licensed((field) => ({ ...titledRow(field), required: true, control: 'text' })),
  licPublishDate: licensed(date),
  licValidity: licensed((field, { hasLongTimeCard }) => ({ ...date(field), longTerm: hasLongTimeCard })),
  licIssuingAuthority: licensed((field) => ({
    ...titledRow(field),
    control: 'choice',
    options: [{ id: OTHER_AUTHORITY, name: '其他' }],
  })),
  businessStartDate: date,
  legalPersonIDPublishDate: date,
  legalPersonIDValidity: date,
  rentStart: rentDate,
  rentExpire: rentDate,
  shopOwnership: (field) => ({ ...titledRow(field), ...choiceControl(OWNERSHIPS) }),
  merchantMCCID: (field) => ({ ...titledRow(field), control: 'search' }),
  policyNo: (field, { gateway }) => ({ ...titledRow(field), ...choiceControl(gateway.hasPolicy ? field.options : []) }),
  businessMgnEmail: none,
  subOrganisation: none,
  businessCategorySub: none,
  subOrganisationNum: none,
}

const freeText: Control = (field) =>
  !SELECTION_TYPES.includes(field.type) && {
    ...titledRow(field),
    label: field.unit === '平方米' ? field.title : withUnit(field),
    control: 'text',
  }

/** In display order. */
export const basicFields = ({ basic }: Schema) =>
  flatten(groupFields(LAYOUT, fieldsOf(basic)).map(([, fields]) => fields))

export const baseGroups = (registration: Registration, { basic }: Schema) =>
  groupsOf(LAYOUT, fieldsOf(basic), (field) => {
    const row = (CONTROLS[field.id] ?? freeText)(field, registration)
    return row ? [row] : []
  })

/** The model with the dates and the choice that is made from the start. */
export function baseValues({ gateway, registerinfo, dates }: Registration, { basic }: Schema): Fields {
  const showsAuthority = basic.licIssuingAuthority && hasLicence(gateway, registerinfo)
  return { ...registerinfo, ...dates, ...(showsAuthority && { licIssuingAuthority: OTHER_AUTHORITY }) }
}

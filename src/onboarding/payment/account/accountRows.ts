import type { Fields } from '@/services/backend/reply'
import { choiceControl, groupsOf, lookupControl, titledRow, withUnit, type Layout, type Row } from '../form/rows'
import { isICBC, ACCOUNT_KINDS, type AccountKind } from '../registration/branches'
import { firstLevel, WALLETS } from '../registration/categories'
import { NO, PICK_RECORDS, YES, type Gateway } from '../registration/gateways'
import type { Registration } from '../registration/registration'
import { fieldsOf, type GateWayField, type Schema } from '../registration/schema'
import { equalsCode } from '../registration/values'

const LAYOUT: Layout = [
  [
    '结算账户',
    [
      'privateSelect',
      'acctType',
      'acctName',
      'account',
      'pbcBankId',
      'idType',
      'idCode',
      'headBankCode',
      'bankBranchProvinceCode',
      'bankBranchCityCode',
      'bankBranchAreaCode',
      'bankBranchCode',
    ],
  ],
  [
    '对公账户',
    [
      'publicSelect',
      'acctName_public',
      'account_public',
      'headBankCode_public',
      'bankBranchProvinceCode_public',
      'bankBranchCityCode_public',
      'bankBranchCode_public',
      'bankBranchName_public',
    ],
  ],
  [
    '结算设置',
    [
      'applyType',
      'isSettlePrice',
      'settlement',
      'fixFeeRate',
      'debitCardCapValue',
      'debitSelect',
      'debit_settlement',
      'debit_fixFeeRate',
    ],
  ],
  ['经营类目', ['industryId', 'industryId_zfb']],
]

/** Every other field of the layout is required, whatever the schema says. */
const AS_THE_SCHEMA_SAYS = [
  'privateSelect',
  'acctType',
  'pbcBankId',
  'idType',
  'bankBranchProvinceCode',
  'bankBranchCityCode',
  'bankBranchAreaCode',
  'publicSelect',
  'debitSelect',
  'industryId',
  'industryId_zfb',
]

/** The labels that don't come from the schema, unless the gateway has its own. */
const LABELS: Record<string, string> = {
  privateSelect: '是否开启对私帐户',
  publicSelect: '是否开启对公帐户',
  debitSelect: '是否开通贷记卡结算',
  bankBranchProvinceCode: '开户行所在省',
  bankBranchCityCode: '开户行所在市',
  bankBranchCode: '支行名称(对私)',
  bankBranchProvinceCode_public: '支行所在省(对公)',
  bankBranchCityCode_public: '支行所在市(对公)',
  bankBranchCode_public: '支行名称(对公)',
}

const SELECTION_TYPES = ['select', 'superStepSelect', 'date', 'stepSelect', 'autoSelect']
const NEVER_TEXT = [
  'industryId',
  'fixFeeRate',
  'debit_fixFeeRate',
  'debitCardCapValue',
  'settle_amt',
  'privateSelect',
  'publicSelect',
  'debitSelect',
  'idCode',
  'bankBranchName_public',
]

const ACCOUNT_TYPES = [
  { id: '1', name: '对私' },
  { id: '2', name: '对公' },
]
const APPLICANTS = [
  { id: '1', name: '法人' },
  { id: '2', name: '委托人' },
]
const SETTLEMENT_HOLDS = [
  { id: '0', name: '需要结算' },
  { id: '1', name: '暂不结算' },
]

const SWITCH = { title: '', type: '', required: false, unit: '', options: [] }

/** The fields of step 2 in the order in which they are checked: the schema's, then the added ones. */
export function bankFields({ part, removedFields = [], addedFields }: Gateway, schema: Schema): GateWayField[] {
  const set = { ...schema[part] }
  for (const id of removedFields) delete set[id]
  for (const [id, source] of Object.entries(addedFields)) {
    const field = source === 'switch' ? SWITCH : schema[source[0]][source[1]]
    if (field) set[id] = { ...field, id }
  }
  const isAlwaysRequired = (id: string) =>
    LAYOUT.some(([, ids]) => ids.includes(id)) && !AS_THE_SCHEMA_SAYS.includes(id)
  return fieldsOf(set).map((field) => ({
    ...field,
    title: field.id === 'acctName_public' ? '开户名称（对公）' : field.title,
    required: field.required || isAlwaysRequired(field.id),
  }))
}

/** The model as the page shows it: a bank field holds the name of its pick record. */
export function accountValues(registration: Registration): Fields {
  const values = { ...registration.registerBankInfor }
  for (const [field, record] of Object.entries(PICK_RECORDS)) values[field] = registration[record].name
  return values
}

/** Every row that draws this field; there may be none or several. */
export function rowsOf(field: GateWayField, registration: Registration, schema: Schema): Row[] {
  const { gateway, registerBankInfor: model, lists, branchBankStatus } = registration
  const { id } = field
  const own = titledRow(field)
  const labelled = { ...own, label: gateway.labels[id] ?? LABELS[id] ?? field.title }
  const starred = { ...labelled, required: true }
  const isPersonal = equalsCode(model.acctType, '1')
  const isShown = (side: AccountKind) => !gateway.hasAccountSwitches || equalsCode(model[side.opened], '1')
  const [privateSide, publicSide] = ACCOUNT_KINDS

  const rows: Row[] = []
  const add = (shown: unknown, row: Row) => shown && rows.push(row)

  add(id === 'privateSelect' || id === 'publicSelect', { ...starred, ...choiceControl([YES, NO]) })
  add(id === 'debitSelect', { ...starred, control: 'choice', options: [YES, NO] })
  add(id === 'acctType', { ...own, ...choiceControl(ACCOUNT_TYPES) })
  add(id === 'applyType', { ...own, ...choiceControl(APPLICANTS) })
  add(id === 'isSettlePrice' && gateway.hasAccountSwitches, { ...own, control: 'choice', options: SETTLEMENT_HOLDS })
  add(id === 'idType' && isPersonal, { ...own, ...choiceControl(gateway.hasIdTypes ? field.options : [], '身份证') })
  add(id === 'idCode' && isPersonal, { ...own, control: 'text' })
  add(id === 'pbcBankId', { ...own, control: 'search' })

  for (const side of ACCOUNT_KINDS.filter(isShown)) {
    const needsBranch = side === privateSide ? !isICBC(registration.bankSftHeadInfo.name) : branchBankStatus === 0
    add(id === side.head, { ...own, control: 'search' })
    add(id === side.province, { ...starred, ...lookupControl(lists.bankProvinces, '请选择省') })
    add(id === side.city, { ...starred, ...lookupControl(lists[side.cities], '请选择市') })
    add(id === side.branch && needsBranch, { ...labelled, control: 'search' })
  }
  add(id === 'bankBranchName_public' && gateway.isCompanyOnly && branchBankStatus === 1, {
    ...own,
    control: 'text',
    placeholder: '无可选支行名称，请自行填写',
  })

  for (const wallet of WALLETS.filter(({ third }) => id === third)) {
    const level = (id: string, ordinal: string) => ({ ...own, id, label: `${wallet.caption}${ordinal}级商户类目` })
    rows.push(
      { ...level(wallet.first, '一'), ...choiceControl(firstLevel(schema, wallet)) },
      { ...level(wallet.second, '二'), ...lookupControl(lists[wallet.secondList]) },
      { ...level(wallet.third, '三'), ...lookupControl(lists[wallet.thirdList]) },
    )
  }

  const isAccountShown = id.includes('_public')
    ? gateway.isCompanyOnly || equalsCode(model[publicSide.opened], '1')
    : isShown(privateSide)
  add(isAccountShown && !SELECTION_TYPES.includes(field.type) && !NEVER_TEXT.includes(id), {
    ...own,
    label: withUnit(field),
    control: 'text',
    locked: id in PICK_RECORDS || (gateway.hasAccountSwitches && ACCOUNT_KINDS.some(({ holder }) => id === holder)),
  })
  return rows
}

export const accountGroups = (registration: Registration, schema: Schema) =>
  groupsOf(LAYOUT, bankFields(registration.gateway, schema), (field) => rowsOf(field, registration, schema))

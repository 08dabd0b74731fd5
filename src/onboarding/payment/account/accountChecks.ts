import type { Fields } from '@/services/backend/reply'
import { textOf } from '@/ui/text'
import { isEmpty } from '@/ui/values'
import { mustBeFilled, type Check } from '../form/checks'
import { flatten } from '../form/rows'
import { isICBC, ACCOUNT_KINDS, type AccountKind } from '../registration/branches'
import type { GateWayId } from '../registration/gateways'
import type { GateWayField } from '../registration/schema'
import { equalsCode } from '../registration/values'

/** A field of the form, and whether the page draws it. */
type Entry = GateWayField & { isShown: boolean }

const HIGHEST_LIMIT = 2_000_000_000

const EXEMPT_AT_1 = ['idCode', 'account', 'bankBranchName_public', 'debitCardCapValue']
const EXEMPT_AT_6 = [
  'bankBranchCode_public',
  'settle_amt',
  'bankBranchName_public',
  'transRateCode',
  'transRateCode_zfb',
  'transRateCode_credit',
  'transRateCode_debit',
  'idCode',
  'isSettlePrice',
  'configHolidaySettlePrice',
]

/** The checks of step 2 in their order. `values` are those that the page shows, with the banks' names. */
export function accountChecks(gateWayId: GateWayId, entries: Entry[], values: Fields): Check[] {
  const filled = (id: string, title: string): Check => [!isEmpty(values[id]), mustBeFilled(title), id]
  const digits = (id: string, otherwise: string): Check => [/^\d+$/.test(textOf(values[id])), otherwise, id]
  const unless = (isExempt: boolean, check: Check) => (isExempt ? [] : [check])

  const ofAccount = ({ caption, opened, account, holder, head, province, city, branch }: AccountKind): Check[] => [
    filled(opened, `是否开启${caption}帐户`),
    ...(equalsCode(values[opened], '1')
      ? [
          digits(account, `账号(${caption})字段为必填,不能为空,为纯数字!`),
          filled(holder, `开户名称(${caption})`),
          filled(city, `开户支行所在市(${caption})`),
          ...unless(isICBC(values[head]), [...filled(branch, `开户支行名称(${caption})`), head]),
          filled(province, `开户支行所在省(${caption})`),
          filled(head, `开户总行名称(${caption})`),
        ]
      : []),
  ]

  /**
   * Each entry's own check, followed by those of the whole form. A field that the page doesn't show fails only with
   * one of the `missing` values, and so does `idType`, whose empty choice stands for the identity card.
   */
  const byEntry = (exempt: string[], missing: unknown[], ofForm: Check[]) =>
    flatten(
      entries.map(({ id, title, required, isShown }) => {
        const isMissing = isShown && id !== 'idType' ? isEmpty(values[id]) : missing.includes(values[id])
        return [
          ...unless(!required || exempt.includes(id), [!isMissing, mustBeFilled(title), id]),
          ...unless(!equalsCode(values.acctType, '1'), filled('idCode', '入账人身份证')),
          ...ofForm,
        ]
      }),
    )

  const withinLimit = (id: string): Check => [
    !(Number(values[id]) > HIGHEST_LIMIT),
    `日限额或月限额不可以大于${HIGHEST_LIMIT}`,
    id,
  ]
  const branchFields = ['bankBranchCode_public', 'bankBranchName_public']

  const tables: Record<GateWayId, Check[]> = {
    1: byEntry(
      EXEMPT_AT_1,
      [''],
      [digits('account', '银行账户字段为必填,不能为空,为纯数字!'), withinLimit('dayLimit'), withinLimit('monthLimit')],
    ),
    5: [
      ...flatten(ACCOUNT_KINDS.map(ofAccount)),
      [
        !ACCOUNT_KINDS.every(({ opened }) => equalsCode(values[opened], '0')),
        '对私账户与对公账户不能同时为空!',
        'privateSelect',
      ],
      filled('applyType', '申请人类型'),
      filled('isSettlePrice', '是否暂不结算'),
    ],
    6: byEntry(
      EXEMPT_AT_6,
      ['', undefined],
      [
        digits('account_public', '账号字段为必填,不能为空,为纯数字!'),
        [
          branchFields.some((id) => !isEmpty(values[id])),
          '支行名信息不能为空',
          ...branchFields,
          'bankBranchCityCode_public',
        ],
      ],
    ),
    8: [
      filled('acctName', '开户人名称'),
      digits('account', '账号字段为必填,不能为空,应为纯数字!'),
      filled('headBankCode', '开户总行名称'),
      filled('bankBranchProvinceCode', '开户支行所在省'),
      filled('bankBranchCityCode', '开户支行所在市'),
    ],
  }
  return tables[gateWayId]
}

import type { ApiCode } from '@/services/operations/payRegister'
import type { SchemaOption, PartName } from './schema'

export type GateWayId = 1 | 5 | 6 | 8

/** What the gateway list offers. Gateway 1 has no entry any more. */
export const gateWayDic = [
  { code: 6, name: '富友', bankGateWayName: '二维码 + 银联卡', keyName: 'fy' },
  { code: 5, name: '盛付通', bankGateWayName: '二维码 + 银联卡', keyName: 'uc' },
  { code: 8, name: '商联（仅支持广东省）', bankGateWayName: '银联卡', keyName: 'sl' },
] as const

export const WECHAT = '0005'
export const ALIPAY = '0007'
export const DEBIT = '0010'
export const CREDIT = '0011'

/** The fields of the account form that are chosen in the search picker, and the pick record of each. */
export const PICK_RECORDS = {
  pbcBankId: 'bankMsInfo',
  headBankCode: 'bankSftHeadInfo',
  bankBranchCode: 'bankSftBranchInfo',
  headBankCode_public: 'bankSftHeadInfoPublic',
  bankBranchCode_public: 'bankSftBranchInfoPublic',
} as const
export type BankField = keyof typeof PICK_RECORDS

/** All that differs between gateways. A flag that is left out is off. */
export interface Gateway {
  id: GateWayId

  // Base information
  /** The business lies in the Shengpay area dictionary, and the request names the provider's business manager. */
  isShengPay?: boolean
  /** The choices of `hasCert`. Without any, the merchant must hold a licence and isn't asked. */
  certChoices?: SchemaOption[]
  /** The choices of `ext3`. */
  businessTypes: SchemaOption[]
  /** Whether a profile's `hasCert` of 2 is taken over. */
  takesProfileCert?: boolean
  hasMCC?: boolean
  hasPolicy?: boolean

  // Settlement account
  /** The part of the schema that forms the page, and the field of it that lists the banks. */
  part: PartName
  banksFrom: BankField
  removedFields?: string[]
  /** Behind the part's own fields: a field of another part under a new id, or a switch of the page. */
  addedFields: Record<string, [part: PartName, id: string] | 'switch'>
  /** Where they differ from the usual ones. */
  labels: Record<string, string>
  /** The saved entries that are loaded back. */
  loadedEntries: ApiCode[]
  /** Whether the holder may show another document than an identity card. */
  hasIdTypes?: boolean
  /** The merchant opens a private account, a company account or both, and their holders are those of step 1. */
  hasAccountSwitches?: boolean
  /** Settles to a company account, whose branch is typed when none is listed. */
  isCompanyOnly?: boolean
  /** Where the provinces, and the cities and branches of either account, come from the branch lookup. */
  branchLookups: ('provinces' | 'private' | 'public')[]
  /** The bank fields that go out as ids. */
  sentAsIds: BankField[]
  /** What every settlement record is given, and what it loses. */
  fixed: Record<string, string>
  dropped: string[]

  // Pictures
  /** Without them, saving the account submits the registration. */
  hasPictures?: boolean
  /** The picture types that aren't asked for, by `hasCert`. */
  skippedPictures?: Partial<Record<string, string[]>>
  hasRemark?: boolean
  /** The result tells how to get WeChat payments free of fees. */
  hasZeroFeeHints?: boolean
}

export const YES = { id: '1', name: '是' }
export const NO = { id: '0', name: '否' }
const CODES = { id: '1', name: '二维码' }
const CODES_AND_CARDS = { id: '2', name: '二维码+借贷卡' }
const CARDS = { id: '3', name: '借贷卡' }

const BOTH_ACCOUNTS: BankField[] = ['headBankCode', 'bankBranchCode', 'headBankCode_public', 'bankBranchCode_public']

export const GATEWAYS: Record<GateWayId, Gateway> = {
  1: {
    id: 1,
    certChoices: [YES, NO],
    businessTypes: [CODES, CODES_AND_CARDS],
    takesProfileCert: true,
    part: 'wx',
    banksFrom: 'pbcBankId',
    removedFields: ['bankBranchAreaCode'],
    addedFields: { industryId_zfb: ['zfb', 'industryId'] },
    labels: {},
    loadedEntries: [WECHAT, ALIPAY],
    hasIdTypes: true,
    branchLookups: [],
    sentAsIds: ['pbcBankId'],
    fixed: {},
    dropped: ['id', 'outMerchantId', 'apiCode', 'transRateCode'],
    hasPictures: true,
    skippedPictures: { 0: ['01'], 1: ['04'] },
  },
  5: {
    id: 5,
    isShengPay: true,
    businessTypes: [CARDS, CODES_AND_CARDS],
    takesProfileCert: true,
    hasMCC: true,
    hasPolicy: true,
    part: 'yl_credit',
    banksFrom: 'headBankCode',
    addedFields: {
      debit_fixFeeRate: ['yl_debit', 'fixFeeRate'],
      debit_settlement: ['yl_debit', 'settlement'],
      privateSelect: 'switch',
      publicSelect: 'switch',
      debitSelect: 'switch',
    },
    labels: { bankBranchProvinceCode: '支行所在省(对私)', bankBranchCityCode: '支行所在市(对私)' },
    loadedEntries: [DEBIT],
    hasAccountSwitches: true,
    branchLookups: ['provinces', 'private', 'public'],
    sentAsIds: BOTH_ACCOUNTS,
    fixed: { settlement: 'T1', configHolidaySettlePrice: '0' },
    dropped: ['id', 'apiCode', 'outMerchantId'],
    hasPictures: true,
    skippedPictures: { 0: ['01', '054', '055'] },
  },
  6: {
    id: 6,
    certChoices: [YES],
    businessTypes: [CODES, CODES_AND_CARDS],
    hasMCC: true,
    part: 'wx',
    banksFrom: 'headBankCode_public',
    addedFields: { industryId_zfb: ['zfb', 'industryId'] },
    labels: {
      bankBranchCode_public: '支行名称',
      bankBranchProvinceCode_public: '支行所在省',
      bankBranchCityCode_public: '支行所在市',
    },
    loadedEntries: [WECHAT, ALIPAY, DEBIT],
    isCompanyOnly: true,
    branchLookups: ['provinces', 'public'],
    sentAsIds: ['headBankCode_public', 'bankBranchCode_public'],
    fixed: { configHolidaySettlePrice: '0' },
    dropped: ['bankBranchCode', 'headBankCode', 'debitSelect', 'apiCode', 'transRateCode'],
    hasPictures: true,
    hasRemark: true,
    hasZeroFeeHints: true,
  },
  8: {
    id: 8,
    certChoices: [YES, NO],
    businessTypes: [CODES, CODES_AND_CARDS],
    takesProfileCert: true,
    part: 'yl_credit',
    banksFrom: 'headBankCode',
    addedFields: { debitSelect: 'switch' },
    labels: { bankBranchCode: '支行名称' },
    loadedEntries: [],
    branchLookups: ['provinces', 'private'],
    sentAsIds: BOTH_ACCOUNTS,
    fixed: { settlement: 'T1' },
    dropped: ['id', 'apiCode', 'outMerchantId'],
  },
}

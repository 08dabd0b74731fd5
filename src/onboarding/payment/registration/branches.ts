// The cascades from a head bank, a province and a city to a branch.
import { EventReport } from '@/services/operations/EventReport'
import { isEmpty } from '@/ui/values'
import { ALL_PROVINCES } from './areas'
import { emptyLists, loadLevel } from './lookups'
import type { Registration } from './registration'
import { clearMembers } from './values'

/** The two accounts: their fields, pick records and lists. */
export const ACCOUNT_KINDS = [
  {
    name: 'private',
    caption: '对私',
    opened: 'privateSelect',
    account: 'account',
    holder: 'acctName',
    head: 'headBankCode',
    province: 'bankBranchProvinceCode',
    city: 'bankBranchCityCode',
    branch: 'bankBranchCode',
    headPick: 'bankSftHeadInfo',
    branchPick: 'bankSftBranchInfo',
    cities: 'bankCities',
    branches: 'branchBanks',
  },
  {
    name: 'public',
    caption: '对公',
    opened: 'publicSelect',
    account: 'account_public',
    holder: 'acctName_public',
    head: 'headBankCode_public',
    province: 'bankBranchProvinceCode_public',
    city: 'bankBranchCityCode_public',
    branch: 'bankBranchCode_public',
    headPick: 'bankSftHeadInfoPublic',
    branchPick: 'bankSftBranchInfoPublic',
    cities: 'bankCities_public',
    branches: 'branchBanks_public',
  },
] as const
export type AccountKind = (typeof ACCOUNT_KINDS)[number]

/** An account with this head bank needs no branch. */
export const isICBC = (bankName: unknown) => bankName === '工商银行' || bankName === 'ICBC'

export function loadBankProvinces(registration: Registration): void {
  const lookup = registration.gateway.branchLookups.includes('provinces')
    ? EventReport.getBranch_jinjian_sheng
    : EventReport.getArea_jinjian
  void loadLevel(registration, 'bankProvinces', () => lookup(ALL_PROVINCES))
}

export function loadBankCities(registration: Registration, side: AccountKind, bank_code?: string): void {
  const level = { stepNumber: '1', id: registration.registerBankInfor[side.province] }
  if (isEmpty(level.id)) return
  if (registration.gateway.branchLookups.includes(side.name))
    void loadLevel(registration, side.cities, () => EventReport.getBranch_jinjian_sheng({ ...level, bank_code }))
  else if (side.name === 'private') void loadLevel(registration, side.cities, () => EventReport.getArea_jinjian(level))
}

/** The answer names the saved branch, or empties it when it isn't listed. */
export function loadBranches(registration: Registration, side: AccountKind): void {
  const level = { stepNumber: '2', id: registration.registerBankInfor[side.city] }
  if (isEmpty(level.id)) return
  if (!registration.gateway.branchLookups.includes(side.name)) {
    if (side.name === 'private') void loadLevel(registration, 'bankAreas', () => EventReport.getArea_jinjian(level))
    return
  }
  // That the last city had no branch says nothing of this one.
  if (side.name === 'public' && registration.branchBankStatus === 1) registration.branchBankStatus = undefined
  const bank_code = registration[side.headPick].id
  void loadLevel(
    registration,
    side.branches,
    () => EventReport.getBranch_jinjian_sheng({ ...level, bank_code }),
    (branches) => {
      registration[side.branchPick] = branches.find(({ id }) => id === registration[side.branchPick].id) ?? {}
      if (side.name === 'public') registration.branchBankStatus = branches.length ? 0 : 1
      if (registration.gateway.isCompanyOnly && branches.length)
        clearMembers(registration.registerBankInfor, ['bankBranchName_public'])
    },
  )
}

/** After the user has chosen another head bank, province or city: what depends on it goes at once. */
export function followBranchChoice(registration: Registration, field: string): void {
  const side = ACCOUNT_KINDS.find(({ head, province, city }) => field === head || field === province || field === city)
  if (!side) return
  const model = registration.registerBankInfor
  registration[side.branchPick] = {}
  emptyLists(registration, side.name === 'private' ? [side.branches, 'bankAreas'] : [side.branches])
  if (side.name === 'public' && (registration.gateway.isCompanyOnly || 'bankBranchName_public' in model))
    model.bankBranchName_public = ''
  if (field === side.province) {
    clearMembers(model, [side.city])
    emptyLists(registration, [side.cities])
    loadBankCities(registration, side, registration[side.headPick].id)
  } else if (field === side.city || registration[side.headPick].id) loadBranches(registration, side)
}

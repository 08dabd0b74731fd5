import { NO_CONNECTION } from '@/services/backend/reply'
import { passes } from '@/ui/forms/formRules'
import { withLoading } from '@/ui/overlay'
import { isEmpty } from '@/ui/values'
import { askPick } from '../form/searchPicker'
import { followBranchChoice, ACCOUNT_KINDS, type AccountKind } from '../registration/branches'
import { PICK_RECORDS, type BankField } from '../registration/gateways'
import { banksOf } from '../registration/loaders'
import { isCurrentRegistration, type Registration } from '../registration/registration'
import type { SchemaOption, Schema } from '../registration/schema'

/** The branches to choose from, or nothing after telling the user why there are none. */
async function branchesOf(registration: Registration, side: AccountKind): Promise<SchemaOption[] | undefined> {
  const { registerBankInfor: model, lists } = registration
  const isComplete = passes(
    [registration[side.headPick].name, `请先选择开户总行名称(${side.caption})`],
    [!isEmpty(model[side.province]), `请先选择支行所在省(${side.caption})`],
    [!isEmpty(model[side.city]), `请先选择支行所在市(${side.caption})`],
  )
  if (!isComplete) return undefined
  const asked = lists[side.branches]
  if (asked && asked.state !== 'done') await withLoading('', asked.retry)
  if (!isCurrentRegistration(registration)) return undefined
  const { state, options = [] } = lists[side.branches] ?? {}
  return passes([state !== 'failed', NO_CONNECTION.des], [options.length, '该银行在该地区暂无支行信息'])
    ? options
    : undefined
}

/** Opens the picker of a bank, a head bank or a branch, and takes over the choice. */
export async function pickBank(registration: Registration, schema: Schema, field: BankField): Promise<void> {
  const side = ACCOUNT_KINDS.find(({ branch }) => branch === field)
  const options = side ? await branchesOf(registration, side) : banksOf(schema, registration.gateway)
  if (!options) return
  const record = PICK_RECORDS[field]
  const title = side ? '开户支行' : field === 'pbcBankId' ? '开户行' : '开户总行'
  const pick = await askPick(title, options, registration[record])
  if (!pick || pick.id === registration[record].id) return
  registration[record] = pick
  followBranchChoice(registration, field)
}

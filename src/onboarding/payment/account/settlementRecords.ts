import type { Fields } from '@/services/backend/reply'
import type { SettlementRequest } from '@/services/operations/payRegister'
import { ACCOUNT_KINDS } from '../registration/branches'
import { ALIPAY, CREDIT, DEBIT, PICK_RECORDS, WECHAT, type BankField, type GateWayId } from '../registration/gateways'
import type { Registration } from '../registration/registration'
import { equalsCode } from '../registration/values'

type Account = Pick<
  Registration,
  'gateway' | 'registerBankInfor' | 'serviceApplyType' | (typeof PICK_RECORDS)[BankField]
>
type Records = SettlementRequest['data']

/** What all records have in common: a changed copy of the model. */
function commonRecord(account: Account): Fields {
  const { gateway } = account
  const record: Fields = { ...account.registerBankInfor, bankBranchCode: undefined, bankBranchCode_public: undefined }
  for (const field of Object.keys(PICK_RECORDS) as BankField[]) {
    const { id, name } = account[PICK_RECORDS[field]]
    if (gateway.sentAsIds.includes(field)) record[field] = id
    else if (name) record[field] = name
  }
  if (equalsCode(record.acctType, '2')) Object.assign(record, { idType: '99', idCode: 'xxx' })
  Object.assign(record, { bankBranchAreaCode: '999' }, gateway.fixed)
  for (const side of ACCOUNT_KINDS)
    if (gateway.hasAccountSwitches && !equalsCode(record[side.opened], '1'))
      for (const field of [side.account, side.head, side.branch, side.province, side.city]) record[field] = ''
  for (const field of gateway.dropped) delete record[field]
  return record
}

const wallets = (record: Fields): Records => ({
  [WECHAT]: record,
  [ALIPAY]: { ...record, industryId: record.industryId_zfb },
})

const cards = (record: Fields): Records => ({
  [DEBIT]: record,
  ...(equalsCode(record.debitSelect, '1') && { [CREDIT]: { ...record, fixFeeRate: record.credit_fixFeeRate } }),
})

const RECORDS: Record<GateWayId, (record: Fields, serviceApplyType: unknown) => Records> = {
  1: wallets,
  5: (record, type) => ({ ...(equalsCode(type, '2') && { [WECHAT]: record, [ALIPAY]: record }), ...cards(record) }),
  6(record) {
    const { industryId: _, ...card } = record
    return { ...wallets(record), [DEBIT]: card, [CREDIT]: card }
  },
  8: cards,
}

/** One record for each kind of payment that the gateway settles. */
export const settlementRecords = (account: Account) =>
  RECORDS[account.gateway.id](commonRecord(account), account.serviceApplyType)

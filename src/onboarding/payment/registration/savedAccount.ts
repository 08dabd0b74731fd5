/*
 * Turns the saved settlement entries into the model, bank picks and categories of step 2, and
 * decides whose names the account holders bear. `applySavedAccount` first resets all that an
 * earlier load left, then spreads the entries and finally settles the holders. The holders depend
 * on step 1 too: a name changed there is noted in `correctedHolders`, which outranks the name in
 * the saved entry.
 */
import { reactive } from 'vue'
import { asList } from '@/services/backend/asList'
import type { Fields, ServerReply } from '@/services/backend/reply'
import type { PayRegisterDetail, PayRegisterSettlement } from '@/services/operations/payRegister'
import { textOf } from '@/ui/text'
import { isEmpty } from '@/ui/values'
import { loadBankCities, loadBranches, ACCOUNT_KINDS } from './branches'
import { WALLETS } from './categories'
import { DEBIT, PICK_RECORDS, WECHAT } from './gateways'
import { BANK_LISTS, emptyLists } from './lookups'
import type { Registration } from './registration'
import { membersOf } from './schema'
import { equalsCode, savedPick, savedText } from './values'

const NO_REGISTRATION = '10001'

/**
 * The bank becomes a pick, to be matched with the schema's options later. `categoryinfo` is
 * skipped because `takeSettlements` handles it for all wallets.
 */
function takeWeChatEntry(registration: Registration, entry: PayRegisterSettlement): void {
  for (const [id, value] of membersOf(entry))
    if (id === 'pbcBankId') registration.bankMsInfo = savedPick(value)
    else if (id !== 'categoryinfo') registration.registerBankInfor[id] = value
}

function takeDebitEntry(registration: Registration, entry: PayRegisterSettlement, first: PayRegisterSettlement): void {
  const model = registration.registerBankInfor
  // Both switches start closed, so an account that the entry doesn't mention stays closed. Below,
  // an empty account number gives '0' and a filled one '1'.
  for (const { opened } of ACCOUNT_KINDS) model[opened] = '0'
  for (const [id, value] of membersOf(entry)) {
    for (const { opened, account } of ACCOUNT_KINDS) if (id === account) model[opened] = value === '' ? '0' : '1'
    const side = ACCOUNT_KINDS.find(({ head, branch }) => id === head || id === branch)
    if (!side) model[id] = id === 'applyType' || id === 'isSettlePrice' ? textOf(value) : value
    else if (id === side.head) registration[side.headPick] = savedPick(value)
    else {
      // With a company-only gateway, the company account's branch is read from the first of all
      // settlements, which need not be the debit entry being read.
      const isInFirstEntry = side.name === 'public' && registration.gateway.isCompanyOnly
      registration[side.branchPick] = savedPick(isInFirstEntry ? first[id] : value)
    }
  }
}

function takeSettlements(registration: Registration, settlements: PayRegisterSettlement[]): void {
  const { gateway, registerBankInfor: model } = registration
  // Entries without an `apiCode`, or with one the gateway doesn't load, are ignored. The rest are
  // taken in the order received, so a later entry overwrites a member of the same name.
  const entries = settlements.filter(({ apiCode }) => apiCode && gateway.loadedEntries.includes(apiCode))
  for (const entry of entries) {
    if (entry.apiCode === WECHAT) takeWeChatEntry(registration, entry)
    if (entry.apiCode === DEBIT) takeDebitEntry(registration, entry, settlements[0]!)
  }
  for (const { apiCode, categoryinfo } of entries) {
    const wallet = WALLETS.find((wallet) => wallet.apiCode === apiCode)
    if (!wallet || !categoryinfo) continue
    registration[wallet.saved] = categoryinfo
    // At once, so that it is kept when the lookups of the upper levels are lost.
    model[wallet.third] = categoryinfo.code
  }
  // Starts after both loops, when the model and the picks are filled. Branches are looked up only
  // if there was a debit entry.
  for (const side of ACCOUNT_KINDS) {
    loadBankCities(registration, side)
    if (entries.some(({ apiCode }) => apiCode === DEBIT)) loadBranches(registration, side)
  }
  // Fallback for an entry that doesn't tell: a `fixFeeRate` of 0.3 without a `debit_fixFeeRate`
  // gives '0'; with both rates, or with neither, it is '1'.
  const byFeeRates = isEmpty(model.debit_fixFeeRate) && Number(model.fixFeeRate) > 0 ? '0' : '1'
  // The choice saved during this registration comes first, then the entry's own, then the one
  // derived from the rates.
  model.debitSelect = registration.savedDebitSelect ?? (savedText(model.debitSelect) || byFeeRates)
}

/** Fills step 2 from a load that was answered; `isRefused` when it found no registration. */
export function applySavedAccount(
  registration: Registration,
  { code, settlements }: ServerReply<PayRegisterDetail>,
  isRefused: boolean,
): void {
  // `takeSettlements` reads the model from the registration, so the new one has to be in place
  // before it is called.
  const model = (registration.registerBankInfor = reactive<Registration['registerBankInfor']>({}))
  for (const record of Object.values(PICK_RECORDS)) registration[record] = {}
  for (const { saved } of WALLETS) registration[saved] = undefined
  registration.branchBankStatus = undefined
  emptyLists(registration, BANK_LISTS)

  if (!isRefused) takeSettlements(registration, asList(settlements))
  // Must be noted before `fillAccountHolders` writes to the model; otherwise names from step 1
  // would pass for the entry's own.
  registration.savedHolders = { acctName: model.acctName, acctName_public: model.acctName_public }
  // After a refusal with any other code the switch is left unset. Otherwise an empty value or '2'
  // becomes '0', while '1' stays '1'.
  if (registration.gateway.hasAccountSwitches && (!isRefused || equalsCode(code, NO_REGISTRATION))) {
    const hold = textOf(model.isSettlePrice)
    model.isSettlePrice = hold === '' || hold === '2' ? '0' : hold
  }
  fillAccountHolders(registration)
}

/** After step 1 was saved with these values. */
export function noteCorrectedNames({ loadedNames, correctedHolders }: Registration, saved: Fields): void {
  // The flags are only ever raised. If step 1 loaded name A and saved B, a saved holder A no
  // longer wins, and `fillAccountHolders` uses step 1's name.
  if (textOf(saved.legalPerson) !== textOf(loadedNames.legalPerson)) correctedHolders.acctName = true
  if (textOf(saved.name) !== textOf(loadedNames.name)) correctedHolders.acctName_public = true
}

/** Where the account holders can't be typed they are those of step 1, unless a saved entry has its own. */
export function fillAccountHolders(registration: Registration): void {
  const { gateway, registerBankInfor: model, savedHolders, correctedHolders, legalPersonPer, nameMer } = registration
  if (!gateway.hasAccountSwitches) return
  // Looks at `savedHolders` and not at the model, so that repeated calls don't mistake their own
  // earlier result for a saved name.
  const ownHolder = (id: keyof typeof correctedHolders) => !correctedHolders[id] && savedText(savedHolders[id])
  model.acctName = ownHolder('acctName') || legalPersonPer
  model.acctName_public = ownHolder('acctName_public') || nameMer
}

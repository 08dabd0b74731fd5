/*
 * Fetches a step's schema and its saved values, and puts both into the one registration that the
 * steps share. The two requests run independently, so `matchWithSchema` runs after each, and the
 * one that arrives second completes the match. An answer is dropped once its registration is no
 * longer current; saved values are also dropped when a newer load of the same step has started.
 * `loads[step]` records how far a load has come, and the functions that run after a save of step 1
 * or 2 set it back to 'idle'.
 */
import { reactive } from 'vue'
import { ask, type AskOptions } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import type { ServerReply } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { PayRegisterDetail } from '@/services/operations/payRegister'
import type { Code } from '@/session/user'
import { textOf } from '@/ui/text'
import { loadProvinces } from './areas'
import { resolveCategories } from './categories'
import { PICK_RECORDS, type Gateway } from './gateways'
import { BASE_LISTS, emptyLists } from './lookups'
import { isCurrentRegistration, isMissing, type Registration, type RegistrationStep } from './registration'
import { applySavedAccount } from './savedAccount'
import { applySavedBaseInfo } from './savedBaseInfo'
import { readSchema, type Schema } from './schema'
import { equalsCode, withOptionName } from './values'

type Detail = ServerReply<PayRegisterDetail>

/**
 * Shared by `loadSaved` and by the check in `submit`, which each pass their own `wanted`
 * condition.
 */
export const askDetail = (
  { merchantid, gateway }: Pick<Registration, 'merchantid' | 'gateway'>,
  options: AskOptions<Detail>,
) => ask(AccountCenter.getPayRegister({ unionMerchantId: merchantid, gateWay: gateway.id }), options)

/**
 * Takes the last entry when several match the gateway, and gives undefined when none does.
 * `isSubmitted` counts undefined as not submitted, because `Number(undefined)` is NaN and NaN >= 5
 * is false.
 */
export const statusAt = ({ bankStatus }: Detail, gateWayId: number) =>
  asList(bankStatus)
    .filter(({ bankGateWay }) => equalsCode(bankGateWay, String(gateWayId)))
    .pop()

/** From status 5 on, a registration can only be read. */
export const isSubmitted = (entry: { status: Code } | undefined) => Number(entry?.status) >= 5

export const banksOf = (schema: Schema, { part, banksFrom }: Gateway) => schema[part][banksFrom]?.options ?? []
export const mccOptionsOf = (schema: Schema, { hasMCC }: Gateway) =>
  (hasMCC && schema.basic.merchantMCCID?.options) || []

/** Resolves saved ids to names and saved captions to ids. Runs when either the schema or the saved values arrive. */
function matchWithSchema(registration: Registration): void {
  // Safe to run in any order and repeatedly: whatever hasn't arrived yet is passed over, and the
  // next run picks it up.
  const { gateway, schemas } = registration
  if (schemas.base)
    registration.merchantMCCIDDataInfo = withOptionName(
      registration.merchantMCCIDDataInfo,
      mccOptionsOf(schemas.base, gateway),
    )
  // Each step stores its own response, so step 2's is preferred and step 1's stands in until that
  // arrives.
  const schema = schemas.bank ?? schemas.base
  if (!schema) return
  // Branch fields are left out, since `banksOf` holds the options of the bank field alone. The
  // records are replaced, not changed in place, because the registration is only shallowly
  // reactive.
  for (const field of gateway.sentAsIds.filter((field) => !field.startsWith('bankBranch')))
    registration[PICK_RECORDS[field]] = withOptionName(registration[PICK_RECORDS[field]], banksOf(schema, gateway))
  resolveCategories(registration, schema)
}

/** False when it failed. */
export async function loadSchema(registration: Registration, step: RegistrationStep): Promise<boolean> {
  const { id, part } = registration.gateway
  // `readSchema` throws when the part named here is absent, and each step names the part it is
  // drawn from: for step 2 that is the gateway's own `part`.
  const answer = await ask(AccountCenter.getGateWayFields({ gateWay: id }), {
    wanted: () => isCurrentRegistration(registration),
    read: (reply) => readSchema(reply, ({ base: 'basic', bank: part, pictures: 'images' } as const)[step]),
  })
  // A dropped answer gives false as well, just like a lost or refused one.
  if (answer.outcome !== 'done') return false
  registration.schemas[step] = answer.reply
  matchWithSchema(registration)
  return true
}

/** Loads a step's saved values. A refusal means that there is no registration yet: `take` gets its code alone. */
async function loadSaved(
  registration: Registration,
  step: RegistrationStep,
  take: (detail: Detail, isRefused: boolean) => void,
): Promise<void> {
  // Taken before the request goes out, so that a later load of this step makes this one stale.
  const isNewest = registration.newestLoad[step]()
  registration.loads[step] = 'loading'
  const answer = await askDetail(registration, { wanted: () => isCurrentRegistration(registration) && isNewest() })
  // The state stays untouched here: when a newer load has overtaken this one, the state belongs to
  // that load.
  if (answer.outcome === 'dropped') return
  // 'failed' counts as missing, so the next entry or a retry loads the step again.
  if (answer.outcome === 'lost') return void (registration.loads[step] = 'failed')
  if (answer.outcome === 'done') take(answer.reply, false)
  else take({ code: answer.reply.code }, true)
  // Runs after `take`, which has just replaced the picks, and before 'done', so that the step
  // isn't shown as loaded with unmatched values.
  matchWithSchema(registration)
  registration.loads[step] = 'done'
}

/** Loads step 1, and step 2 unless that has its values already. */
export function initialRegister(registration: Registration): void {
  // Removing the levels also makes `loadLevel` drop answers still under way, because their level
  // is no longer the one in `lists`.
  emptyLists(registration, BASE_LISTS)
  loadProvinces(registration)
  void loadSaved(registration, 'base', (detail) => {
    // Only ever switches to read-only. A registration opened for reading stays so, whatever the
    // status.
    if (isSubmitted(statusAt(detail, registration.gateway.id))) registration.readOnly = true
    applySavedBaseInfo(registration, detail.merchant)
  })
  if (isMissing(registration.loads.bank)) void initialBankRegister(registration)
}

export const initialBankRegister = (registration: Registration) =>
  loadSaved(registration, 'bank', (detail, isRefused) => applySavedAccount(registration, detail, isRefused))

/**
 * Groups the pictures by type in the order received: two of type A and one of type B give a list
 * of two and a list of one. The whole record is replaced, so nothing from an earlier load remains.
 */
export const initialPicRegister = (registration: Registration) =>
  loadSaved(registration, 'pictures', ({ images }) => {
    const pictures: Registration['registerPicInfo'] = {}
    for (const { imageType, imageId, imageRoute, imageExtension } of asList(images))
      (pictures[textOf(imageType)] ??= []).push({
        imageId: textOf(imageId),
        imageRoute: textOf(imageRoute),
        imageExtension: textOf(imageExtension),
      })
    registration.registerPicInfo = reactive(pictures)
  })

/** After a save, the step is loaded anew at its next entry. */
export function registerinfoSuccess(registration: Registration): void {
  // Swaps in an empty model instead of clearing the old one, so whoever still holds the old object
  // keeps its values.
  registration.registerinfo = reactive({})
  registration.loads.base = 'idle'
}

export function registerBankSuccess(registration: Registration): void {
  // Must be read before the next line discards the model. `takeSettlements` prefers this value to
  // the one in the saved entry.
  registration.savedDebitSelect = textOf(registration.registerBankInfor.debitSelect)
  registration.registerBankInfor = reactive({})
  registration.loads.bank = 'idle'
}

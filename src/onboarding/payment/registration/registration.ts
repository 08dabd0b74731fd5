import { reactive, shallowReactive } from 'vue'
import type { Fields } from '@/services/backend/reply'
import type { Applicant, RegisterPicture, SavedCategory } from '@/services/operations/payRegister'
import { onNewSession } from '@/session/session'
import { isOwnPlatform, unionMerchantId, user, type Code } from '@/session/user'
import type { LoadState } from '@/ui/loadState'
import { go } from '@/ui/navigation'
import { latest } from '@/ui/waiting'
import { GATEWAYS, type Gateway, type GateWayId } from './gateways'
import type { LookupLevel, ListName } from './lookups'
import type { Schema } from './schema'
import type { PickRecord } from './values'

export type RegistrationStep = 'base' | 'bank' | 'pictures'

export const isMissing = (state: LoadState) => state === 'idle' || state === 'failed'

function newRegistration(gateway: Gateway, readOnly: boolean) {
  return shallowReactive({
    gateway,
    readOnly,
    merchantid: unionMerchantId(),
    /** A submission got no answer. */
    maybeSubmitted: false,

    /** Each step's own response to the schema request. */
    schemas: shallowReactive<Partial<Record<RegistrationStep, Schema>>>({}),
    /** Whether a step's saved values are there; "idle" has them loaded at its next entry. */
    loads: shallowReactive<Record<RegistrationStep, LoadState>>({ base: 'idle', bank: 'idle', pictures: 'idle' }),
    newestLoad: { base: latest(), bank: latest(), pictures: latest() },
    lists: shallowReactive<Partial<Record<ListName, LookupLevel>>>({}),

    registerinfo: reactive<Fields>({}),
    /** The seven dates as yyyy-MM-dd, by field id. */
    dates: reactive<Record<string, string>>({}),
    hasLongTimeCard: false,
    merchantMCCIDDataInfo: {} as PickRecord,
    /** The legal person and the full name that step 1 has loaded. */
    loadedNames: {} as Fields,
    /** The legal person, the full name and the business type with which step 1 was left. */
    legalPersonPer: undefined as unknown,
    nameMer: undefined as unknown,
    serviceApplyType: undefined as unknown,

    registerBankInfor: reactive<Fields>({}),
    /** The account holders that a saved entry names. */
    savedHolders: {} as Fields,
    /** Those that follow step 1 all the same, since it has saved another name than it had loaded. */
    correctedHolders: { acctName: false, acctName_public: false },
    /** The switch for credit cards, as this registration has saved it: the saved entry may not tell. */
    savedDebitSelect: undefined as string | undefined,
    bankMsInfo: {} as PickRecord,
    bankSftHeadInfo: {} as PickRecord,
    bankSftBranchInfo: {} as PickRecord,
    bankSftHeadInfoPublic: {} as PickRecord,
    bankSftBranchInfoPublic: {} as PickRecord,
    /** 0 when the company account's last branch lookup listed branches, 1 when it listed none. */
    branchBankStatus: undefined as 0 | 1 | undefined,
    /** Saved categories that wait for the first-level options. */
    categoryinfoWX: undefined as SavedCategory | undefined,
    categoryinfoZFB: undefined as SavedCategory | undefined,

    registerPicInfo: reactive<Partial<Record<string, RegisterPicture[]>>>({}),
    ext: reactive({ ext1: '' }),
  })
}

/** One merchant's registration with one gateway, as the three steps share it. It lies in memory only. */
export type Registration = ReturnType<typeof newRegistration>

let current: Registration | undefined
onNewSession(() => (current = undefined))

export const isCurrentRegistration = (registration: Registration) => registration === current

/** The gateway that was chosen last, or 1. */
export const currentGateway = () => current?.gateway ?? GATEWAYS[1]

/** For a step's controller. While no registration is open, it gets a blank one that isn't current. */
export const stepRegistration = () => current ?? newRegistration(currentGateway(), true)

function open(gateWayId: Code, paymentWay: string, readOnly: boolean): Promise<void> {
  current = newRegistration(GATEWAYS[Number(gateWayId) as GateWayId], readOnly)
  return go('merchantBaseInfo', { gateWayId: String(gateWayId), paymentWay })
}

export const updateMerchantGateWay = (gateWayId: Code, paymentWay: string) => open(gateWayId, paymentWay, false)
export const readMerchant = (gateWayId: Code, paymentWay: string) => open(gateWayId, paymentWay, true)

/** The applicant and the gateway, as the save and upload requests send them. */
export const applicantOf = ({ gateway, merchantid }: Registration): Applicant => ({
  marketingId: isOwnPlatform() ? user().channelId : 2,
  gateWay: gateway.id,
  unionMerchantId: merchantid,
})

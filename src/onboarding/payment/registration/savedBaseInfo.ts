/*
 * Converts the saved merchant into the model of step 1, renaming and normalising members on the
 * way. Dates, the merchant category and `ext1` are kept outside the model, in places of their own
 * on the registration. When no member is left for the model, the profile fills it instead. The
 * area lists are requested last, once the model stands.
 */
import { reactive } from 'vue'
import type { Fields } from '@/services/backend/reply'
import { user } from '@/session/user'
import { formatDate, readDay } from '@/ui/dates'
import { textOf } from '@/ui/text'
import { loadAreaLists, translateAreas } from './areas'
import type { Gateway } from './gateways'
import type { Registration } from './registration'
import { membersOf } from './schema'
import { equalsCode, savedPick, savedText } from './values'

const DATE_FIELDS = [
  'licPublishDate',
  'licValidity',
  'businessStartDate',
  'legalPersonIDPublishDate',
  'legalPersonIDValidity',
  'rentStart',
  'rentExpire',
]

/** The validity of a licence that doesn't expire. */
export const LONG_TERM = '9999-12-31'
/** The one choice of `licIssuingAuthority`. */
export const OTHER_AUTHORITY = '99'

/** What a member of the saved merchant puts into the model, where that isn't the member as it is. */
const MAPPING: Partial<Record<string, (value: unknown) => Fields>> = {
  // Ignores the saved value, as the field has a single choice.
  licIssuingAuthority: () => ({ licIssuingAuthority: OTHER_AUTHORITY }),
  cellPhone: (value) => ({ contactCellPhone: savedText(value) }),
  csNumber: (value) => ({ csNumber: savedText(value) }),
  policyNo: (value) => ({ policyNo: savedText(value) || '101001' }),
  shopOwnership: (value) => ({ shopOwnership: savedText(value) }),
  // A saved '0' is turned into an empty value, so the field counts as not chosen.
  acctType: (value) => ({ acctType: equalsCode(value, '0') ? '' : savedText(value) }),
  deviceNum: (value) => ({ deviceNum: textOf(value) }),
  hasCert: (value) => ({ hasCert: textOf(value) }),
  // This member and the next change their names: the model keeps them as `sname` and `name`.
  mchntName: (value) => ({ sname: textOf(value) }),
  mchntFullName: (value) => ({ name: textOf(value) }),
}
/**
 * Members that `applySavedBaseInfo` stores elsewhere; they don't count when it decides whether
 * anything was saved.
 */
const BESIDE_THE_MODEL = [...DATE_FIELDS, 'merchantMCCID', 'ext1']

function fromProfile(gateway: Gateway): Fields {
  const profile: Fields | undefined = user().merchant_info
  if (!profile) return {}
  const area = {
    issuerProvinceCode: textOf(profile.province),
    issuerCityCode: textOf(profile.city),
    issuerAreaCode: textOf(profile.district),
  }
  // The profile is spread first, so the members after it override its own `email`, `hasCert` and
  // the like. `hasCert` survives only as '2', and only with a gateway that takes it from the
  // profile.
  return {
    ...profile,
    sname: profile.aliasName,
    email: '',
    ...(gateway.isShengPay ? { licIssuingAuthority: OTHER_AUTHORITY } : area),
    hasCert: gateway.takesProfileCert && equalsCode(profile.hasCert, '2') ? '2' : '',
  }
}

/** Fills step 1 from the saved merchant or, when that holds nothing, from the signed-in merchant's profile. */
export function applySavedBaseInfo(registration: Registration, merchant: Fields | undefined): void {
  const saved: Fields = {}
  for (const [id, value] of membersOf(merchant))
    if (!BESIDE_THE_MODEL.includes(id)) Object.assign(saved, MAPPING[id]?.(value) ?? { [id]: value })
  // A merchant holding nothing but dates or `ext1` counts as not saved: the model comes from the
  // profile, yet those members are still read below.
  const isSaved = Object.keys(saved).length > 0

  registration.registerinfo = reactive(isSaved ? saved : fromProfile(registration.gateway))
  const { legalPerson, name } = registration.registerinfo
  // Kept as loaded, since the model changes with typing. `noteCorrectedNames` compares the saved
  // names with these.
  registration.loadedNames = { legalPerson, name }
  // A date that is absent or can't be read becomes today.
  for (const id of DATE_FIELDS) registration.dates[id] = formatDate(readDay(textOf(merchant?.[id])) ?? new Date())
  // Derived from the formatted date, so it has to follow the loop.
  registration.hasLongTimeCard = registration.dates.licValidity === LONG_TERM
  registration.merchantMCCIDDataInfo = savedPick(merchant?.merchantMCCID)
  registration.ext.ext1 = textOf(merchant?.ext1)
  loadAreaLists(registration)
  // Only saved area codes are translated, not those from the profile.
  if (isSaved) translateAreas(registration)
}

// The area cascades of step 1.
import { EventReport } from '@/services/operations/EventReport'
import { textOf } from '@/ui/text'
import { isEmpty } from '@/ui/values'
import { emptyLists, loadLevel, type ListName } from './lookups'
import type { Registration } from './registration'
import { clearMembers, equalsCode } from './values'

interface Cascade {
  /** The list that a value of this field loads, and the fields that are chosen from it. */
  list: ListName
  below: string[]
  stepNumber: '1' | '2'
}

/** By field id. Those that end in "_sheng" use the Shengpay area dictionary. */
const CASCADES: Partial<Record<string, Cascade>> = {
  issuerProvinceCode: { stepNumber: '1', list: 'cities', below: ['issuerCityCode'] },
  issuerCityCode: { stepNumber: '2', list: 'areas', below: ['issuerAreaCode', 'issuerAreaCode_foiou'] },
  issuerProvinceCode_sheng: { stepNumber: '1', list: 'cities_jinying', below: ['issuerCityCode_sheng'] },
  issuerCityCode_sheng: { stepNumber: '2', list: 'areas_jinying', below: ['issuerAreaCode_sheng', 'postcode'] },
  setupProvinceCode_sheng: { stepNumber: '1', list: 'cities_setup', below: ['setupCityCode_sheng'] },
  setupCityCode_sheng: { stepNumber: '2', list: 'areas_setup', below: ['setupAreaCode_sheng'] },
}

/** Each field in the Shengpay dictionary, and the field whose code is translated for it. */
const TRANSLATIONS = [
  ['issuerProvinceCode_sheng', 'issuerProvinceCode'],
  ['issuerCityCode_sheng', 'issuerCityCode'],
  ['issuerAreaCode_sheng', 'issuerAreaCode'],
  ['setupProvinceCode_sheng', 'issuerProvinceCode'],
  ['setupCityCode_sheng', 'issuerCityCode'],
] as const

/** The business's area where a page doesn't use the Shengpay dictionary. Each page has one of the two districts. */
const UNTRANSLATED = ['issuerProvinceCode', 'issuerCityCode', 'issuerAreaCode', 'issuerAreaCode_foiou']

export const ALL_PROVINCES = { stepNumber: '0', id: 'all' }

export function loadProvinces(registration: Registration): void {
  const lookup = registration.gateway.isShengPay ? EventReport.getArea_jinjian_sheng : EventReport.getArea_jinjian
  void loadLevel(registration, 'allProvinces', () => lookup(ALL_PROVINCES))
}

function loadBelow(registration: Registration, field: string): void {
  const cascade = CASCADES[field]
  const id = registration.registerinfo[field]
  if (!cascade || isEmpty(id)) return
  const { list, stepNumber } = cascade
  void loadLevel(registration, list, () =>
    field.endsWith('_sheng')
      ? EventReport.getArea_jinjian_sheng({ stepNumber, id })
      : EventReport.getArea_jinjian({ stepNumber, id, gateWay: registration.gateway.id }),
  )
}

/** Loads the lists below every area that the model holds. */
export function loadAreaLists(registration: Registration): void {
  for (const field of Object.keys(CASCADES)) loadBelow(registration, field)
}

/** Gives a registration that was saved with another gateway its areas in the Shengpay dictionary. */
export function translateAreas(registration: Registration): void {
  const model = registration.registerinfo
  if (isEmpty(model.issuerProvinceCode) || !isEmpty(model.issuerProvinceCode_sheng)) return
  for (const [target, source] of TRANSLATIONS) {
    const id = model[source]
    void loadLevel(
      registration,
      target,
      () => EventReport.getAreaCode_sheng({ id }),
      (_, { areaCode }) => {
        model[target] = textOf(areaCode)
        loadBelow(registration, target)
      },
    )
  }
}

/** Also cancels a translation for this field or one below, which would overwrite the user's choice. */
function emptyBelow(registration: Registration, field: string): void {
  const { list, below = [] } = CASCADES[field] ?? {}
  emptyLists(registration, list ? [field, list] : [field])
  clearMembers(registration.registerinfo, below)
  for (const lower of below) emptyBelow(registration, lower)
}

/** The user's choice in any list of step 1. The installation follows the business. */
export function chooseBaseValue(registration: Registration, field: string, id: string): void {
  const model = registration.registerinfo
  if (equalsCode(model[field], id)) return
  model[field] = id
  emptyBelow(registration, field)
  loadBelow(registration, field)
  if (UNTRANSLATED.includes(field)) {
    // Nobody could correct the old area's translations where the page doesn't show them. All of them are made anew
    // once the province's is empty, the district's from `issuerAreaCode`.
    const fields = [...TRANSLATIONS.map(([target]) => target), 'issuerAreaCode']
    const hidden = fields.filter((it) => !registration.schemas.base?.basic[it])
    emptyLists(registration, hidden)
    clearMembers(model, hidden)
  }
  if (field === 'issuerProvinceCode_sheng') chooseBaseValue(registration, 'setupProvinceCode_sheng', id)
  if (field === 'issuerCityCode_sheng') {
    // The city takes its province along, or it could end up in one that was chosen by hand.
    if (id) chooseBaseValue(registration, 'setupProvinceCode_sheng', textOf(model.issuerProvinceCode_sheng))
    chooseBaseValue(registration, 'setupCityCode_sheng', id)
    // The back end has no lookup for postcodes.
    model.postcode = ''
  }
}

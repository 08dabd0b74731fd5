import { computed } from 'vue'
import { ask } from '@/services/ask'
import type { Fields } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import { go, whileOpen } from '@/ui/navigation'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { useChecks } from '../form/checks'
import { askPick } from '../form/searchPicker'
import { chooseBaseValue } from '../registration/areas'
import { mccOptionsOf, registerinfoSuccess } from '../registration/loaders'
import { BASE_LISTS, failedLevels } from '../registration/lookups'
import { applicantOf, isCurrentRegistration, stepRegistration } from '../registration/registration'
import { fillAccountHolders, noteCorrectedNames } from '../registration/savedAccount'
import { LONG_TERM } from '../registration/savedBaseInfo'
import { useStep } from '../registration/step'
import { refreshServiceStatus } from '../registration/submission'
import { baseChecks, baseRequest } from './baseRequest'
import { baseGroups, baseValues, basicFields } from './baseRows'

/** On blur a field overwrites its linked field, which can still be edited afterwards. */
const COMPANIONS: Partial<Record<string, string>> = { address: 'setupAddress', contactCellPhone: 'csNumber' }

export function MerchantBaseInfoCtrl() {
  const isOpen = whileOpen()
  const registration = stepRegistration()
  const { gateway, schemas, dates } = registration
  // Every entry shows what is saved.
  registration.loads.base = 'idle'
  const { state, load } = useStep(registration, 'base')
  const { faulty, check } = useChecks()

  const groups = computed(() => (schemas.base ? baseGroups(registration, schemas.base) : []))
  const values = computed(() => ({
    ...(schemas.base && baseValues(registration, schemas.base)),
    merchantMCCID: registration.merchantMCCIDDataInfo.name,
  }))

  function onChangeSpecInput(id: string): void {
    const companion = COMPANIONS[id]
    if (companion) registration.registerinfo[companion] = registration.registerinfo[id]
  }

  function chooseDate(id: string, day: string): void {
    dates[id] = day
    if (id === 'licPublishDate') dates.businessStartDate = day
    if (id === 'licValidity' && day !== LONG_TERM) registration.hasLongTimeCard = false
  }

  function hasLongTimeCardFun(ticked: boolean): void {
    registration.hasLongTimeCard = ticked
    if (ticked) dates.licValidity = LONG_TERM
  }

  const showSelectOptionsModal = once(async () => {
    const options = mccOptionsOf(schemas.base!, gateway)
    const pick = await askPick('商户所属MCCID', options, registration.merchantMCCIDDataInfo)
    if (pick) registration.merchantMCCIDDataInfo = pick
  })

  async function openAccount({ hasCert, legalPerson, name, ext3 }: Fields): Promise<void> {
    Object.assign(registration, { legalPersonPer: legalPerson, nameMer: name, serviceApplyType: ext3 })
    fillAccountHolders(registration)
    if (!isOpen()) return
    await go('registerBank', { hasCert: textOf(hasCert), legalPerson: textOf(legalPerson), name: textOf(name) })
    if (isOpen()) void load()
  }

  const registerInforMethod = once(async () => {
    const mcc = registration.merchantMCCIDDataInfo
    const request = baseRequest(gateway, baseValues(registration, schemas.base!), mcc)
    if (registration.readOnly) return openAccount(request)
    const fields = { ...request, ...applicantOf(registration) }
    if (!check(baseChecks(gateway, basicFields(schemas.base!), fields, mcc))) return
    const answer = await ask(EventReport.registerInfor1(fields), {
      loading: '保存中',
      alert: true,
      wanted: () => isCurrentRegistration(registration),
    })
    if (answer.outcome !== 'done') return
    refreshServiceStatus(registration)
    noteCorrectedNames(registration, request)
    registerinfoSuccess(registration)
    await openAccount(request)
  })

  return {
    registration,
    state,
    load,
    lostLookups: computed(() => failedLevels(registration, BASE_LISTS)),
    groups,
    values,
    faulty,
    type: (id: string, text: string) => void (registration.registerinfo[id] = text),
    choose: (id: string, value: string) => chooseBaseValue(registration, id, value),
    onChangeSpecInput,
    chooseDate,
    hasLongTimeCardFun,
    showSelectOptionsModal,
    registerInforMethod,
  }
}

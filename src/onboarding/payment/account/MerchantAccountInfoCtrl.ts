import { computed } from 'vue'
import { ask, showFailure, type Refused } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { back, go, onEnter, whileOpen } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { useChecks } from '../form/checks'
import { followBranchChoice, loadBankProvinces } from '../registration/branches'
import { followCategoryChoice } from '../registration/categories'
import type { BankField } from '../registration/gateways'
import { registerBankSuccess } from '../registration/loaders'
import { BANK_LISTS, failedLevels } from '../registration/lookups'
import { applicantOf, isCurrentRegistration, stepRegistration } from '../registration/registration'
import { useStep } from '../registration/step'
import { SENT, openResultScreen, submit } from '../registration/submission'
import { equalsCode } from '../registration/values'
import { accountChecks } from './accountChecks'
import { accountGroups, accountValues, bankFields, rowsOf } from './accountRows'
import { pickBank } from './bankPickers'
import { settlementRecords } from './settlementRecords'

export function MerchantAccountInfoCtrl({ hasCert }: { hasCert?: string }) {
  const isOpen = whileOpen()
  const registration = stepRegistration()
  const { gateway, schemas, lists } = registration
  const { state, load } = useStep(registration, 'bank')
  const { faulty, check } = useChecks()
  onEnter(
    () =>
      isCurrentRegistration(registration) && !lists.bankProvinces?.options.length && loadBankProvinces(registration),
  )

  const values = computed(() => accountValues(registration))
  /** After a lost submission nothing may change: it may have arrived, and the next try only sends it again. */
  const readOnly = computed(() => registration.readOnly || (!gateway.hasPictures && registration.maybeSubmitted))

  function choose(id: string, value: string): void {
    const model = registration.registerBankInfor
    const isSame = equalsCode(model[id], value)
    // The empty choice of `idType` is the identity card: choosing it counts.
    if (isSame && id !== 'idType') return
    model[id] = value || null
    followBranchChoice(registration, id)
    followCategoryChoice(registration, id)
    if (id === 'isSettlePrice' && value === '1') void showAlert('收款金额暂时不结算至对应账户，是否确认？')
  }

  /** Nothing when a check fails. */
  function send() {
    const schema = schemas.bank!
    const entries = bankFields(gateway, schema).map((field) => ({
      ...field,
      isShown: rowsOf(field, registration, schema).length > 0,
    }))
    if (!check(accountChecks(gateway.id, entries, values.value))) return undefined
    const data = settlementRecords(registration)
    return EventReport.registerBank({ ...applicantOf(registration), data, terminalType: 1 })
  }

  function openPictures(): Promise<void> {
    registration.loads.pictures = 'idle'
    return go('registerPic', { hasCert })
  }

  async function leaveSaved(): Promise<void> {
    registerBankSuccess(registration)
    if (isOpen()) await (gateway.hasPictures ? openPictures() : openResultScreen(SENT))
    if (isOpen()) void load()
  }

  function onRefused(refusal: Refused): void {
    registration.maybeSubmitted = false
    void showFailure(refusal)
  }

  const returnGateWayListWhereBank = () => back(2)

  const registerBank = once(async () => {
    if (registration.readOnly) return gateway.hasPictures ? openPictures() : returnGateWayListWhereBank()
    if (!gateway.hasPictures) return submit(registration, { send, onSubmitted: leaveSaved, onRefused })
    const request = send()
    if (!request) return
    const answer = await ask(request, {
      loading: '保存中',
      alert: true,
      wanted: () => isCurrentRegistration(registration),
    })
    if (answer.outcome === 'done') await leaveSaved()
  })

  return {
    registration,
    state,
    load,
    lostLookups: computed(() => failedLevels(registration, ['bankProvinces', ...BANK_LISTS])),
    groups: computed(() => (schemas.bank ? accountGroups(registration, schemas.bank) : [])),
    values,
    readOnly,
    faulty,
    button: computed(() => (gateway.hasPictures ? '下一步' : registration.readOnly ? '完 成' : '提交申请')),
    /** The form stays empty although an account was submitted. After a lost submission it still shows that account. */
    hidesSaved: computed(() => registration.readOnly && !registration.maybeSubmitted && !gateway.loadedEntries.length),
    type: (id: string, text: string) => void (registration.registerBankInfor[id] = text),
    choose,
    search: once((id: string) => pickBank(registration, schemas.bank!, id as BankField)),
    registerBank,
  }
}

/*
 * Binds a scanned code card to one of the merchant's stores and, optionally, to an employee of
 * that store. The chosen store filters the employee list, and bindQRcode turns both choices into
 * the record that bind sends as JSON. Once a response has been lost, bind reads the card's data
 * back and compares it with what was sent before it reports a failure. Only a confirmed binding
 * removes the card from the screen's parameters and opens the success screen.
 */
import { computed, shallowRef } from 'vue'
import { askCardParams, type ScannedCard } from '@/merchant/codeCard'
import type { Store } from '@/merchant/stores'
import { SERVER_ENV } from '@/platform/configuration'
import { readRecord } from '@/platform/native'
import { ask } from '@/services/ask'
import { QRMng } from '@/services/operations/QRMng'
import { is, unionMerchantId, type Code } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { go, paramsUpdater, whileOpen } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { leaveUnless } from '../shared/leaveUnless'

/** The data stored with a card, from which the payment page reads the payee. */
type CodeCardParams = Record<
  'mid' | 'unionStoreId' | 'unionMerchantId' | 'mchntFullName' | 'operatorId' | 'operatorName',
  string
>

const FAILURES = {
  failed: '绑定出错，请联系业务员',
  unknown: '网络异常，暂时无法确认绑定结果，请稍候重试',
}

/**
 * Only the fields that were sent are compared, so extra stored ones don't matter; an unreadable
 * record counts as no match.
 */
function holds(stored: string, sent: CodeCardParams): boolean {
  const found = readRecord(stored)
  return !!found && Object.entries(sent).every(([name, value]) => textOf(found[name]) === value)
}

export function bindQRCtrl(card: ScannedCard | undefined) {
  leaveUnless(() => card)
  const isOpen = whileOpen()
  const updateParams = paramsUpdater<{ card: ScannedCard }>()
  const storeList = card?.storeList ?? []
  const store = shallowRef<Store>()
  const employeeId = shallowRef<Code>('')
  const employees = computed(() =>
    (card?.staff.employeeList ?? []).filter(
      ({ storeId }) => store.value && is(storeId, String(store.value.unionStoreId)),
    ),
  )

  const storeOptions = [
    { text: '请选择要绑定的门店', value: '' },
    ...storeList.map(({ name, unionStoreId }) => ({ text: name, value: unionStoreId })),
  ]
  const employeeOptions = computed(() => [
    { text: '请选择员工(非必选)', value: '' },
    ...employees.value.map(({ id, name }) => ({ text: name, value: id })),
  ])

  // An id that matches no store, such as the '' of the first option, clears the store and thereby
  // empties the employee list. Choosing the same store again keeps the employee.
  function getMerchantStores(id: Code): void {
    const chosen = storeList.find(({ unionStoreId }) => unionStoreId === id)
    if (chosen !== store.value) employeeId.value = ''
    store.value = chosen
  }

  /** Once a response was lost, a refusal may only mean that the lost request has bound the card. */
  let wasLost = false

  async function bind(cardcode: string, params: CodeCardParams): Promise<'bound' | 'failed' | 'unknown' | 'dropped'> {
    const host = SERVER_ENV.get('CODE_CARD_HOST')
    if (!host || !params.mid) return 'failed'
    const fields = { card_code: cardcode, url: `${host}/pay/dynamic_oneyard.php`, params: JSON.stringify(params) }
    const { outcome } = await ask(QRMng.edit(fields), { loading: true })
    if (outcome === 'done') return 'bound'
    if (outcome === 'dropped') return outcome
    // The flag survives between attempts. If the first try is lost and the read-back fails too,
    // the result is 'unknown'; a second try that is refused still reaches the read-back and can
    // end as 'bound'.
    wasLost ||= outcome === 'lost'
    if (!wasLost) return 'failed'
    const stored = await askCardParams(cardcode)
    if (stored.outcome !== 'done') return stored.outcome === 'dropped' ? 'dropped' : 'unknown'
    // The comparison uses this attempt's choices, so a card that holds another store's data gives
    // 'failed'.
    return holds(stored.reply, params) ? 'bound' : 'failed'
  }

  const bindQRcode = once(async () => {
    if (!card || !passes([store.value, '请先选择门店，再进行绑定'])) return
    const employee = employees.value.find(({ id }) => id === employeeId.value)
    const outcome = await bind(card.cardcode, {
      mid: card.outMerchantId,
      unionStoreId: textOf(store.value!.unionStoreId),
      unionMerchantId: textOf(unionMerchantId()),
      mchntFullName: textOf(store.value!.name),
      operatorId: textOf(employee?.id),
      operatorName: textOf(employee?.name),
    })
    if (outcome === 'dropped') return
    if (outcome !== 'bound') return void showAlert(FAILURES[outcome])
    // A return to this screen must not offer the card again.
    updateParams({ card: undefined })
    // The user may have left during the request; an alert then replaces the navigation.
    await (isOpen() ? go('bindQRSuccess') : showAlert('绑定成功!'))
  })

  return { store, storeOptions, getMerchantStores, employeeId, employeeOptions, bindQRcode }
}

/*
 * Holds the state of the reporting screen: a card for each answered invoice type, and the step
 * that the card offers next. Entering or retrying queries the missing types one after the other;
 * `query` keeps the list of lost types, and `show` turns a reply into a card. `SJCB` sends a
 * report and moves its card on to the write-back, and `JKHC` writes back and queries that type
 * again. A load that finds another stored device empties the cards, so late replies are checked
 * before they are used.
 */
import { computed, shallowRef } from 'vue'
import { twinFormOf } from '@/invoiceGateway/askTwin'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { isFailure, showFailure, type Failure } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { CommonTools } from '@/services/CommonTools'
import { thisSession } from '@/session/session'
import { isVaziPlat } from '@/session/user'
import { back, onEnter } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { askConfirm, NOTICE } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'
import { CARD_TYPES, monitoringFacts, type ReportCard } from './cards'
import { isDisk, type ReportingDevice } from './deviceNumber'
import type { MonitoringData } from './monitoringData'
import { isZQN } from './period'
import { askCardData, sendStep } from './reportRequests'

const NO_TYPES = '税控盘的发票类型为空，请先去发票配置页面配置开票信息'

export function invoiceCBCtrl() {
  /** On platform 11 the screen only shows the dates. */
  const canReport = !isVaziPlat()
  const answered = shallowRef<Record<string, ReportCard | undefined>>({})
  /** Whether any type was inside its reporting period during this visit. */
  const showTip = shallowRef(false)
  /** The types whose last query got no answer. */
  const lostTypes = shallowRef<string[]>([])
  const hasOnlyFailures = shallowRef(false)
  const newestLoad = latest()
  let device: ReportingDevice = {}

  // Assigns a new object, because a `shallowRef` doesn't notice a change inside its value.
  const setCard = (card: ReportCard) => (answered.value = { ...answered.value, [card.data.fplxdm]: card })

  function show(data: MonitoringData): void {
    // A disk is judged by the app's time, other devices by their own clock; if that is missing,
    // the type isn't due. With now in 202401, a period ending in 202312 and a deadline in 202401,
    // the difference is 89 and the report is due.
    const isDue = isZQN(data, isDisk(device) ? CommonTools.getNowFormatDate1() : data.dqsz)
    showTip.value ||= isDue
    setCard({ data, next: isDue ? 'report' : undefined })
  }

  async function query(fplxdm: string, form: 'json' | 'document', wanted: () => boolean) {
    const answer = await askCardData(device, fplxdm, form, wanted)
    if (answer.outcome === 'dropped') return answer
    // Taking the type out before adding it again prevents duplicates, and clears it when the query
    // wasn't lost this time.
    const others = lostTypes.value.filter((type) => type !== fplxdm)
    lostTypes.value = answer.outcome === 'lost' ? [...others, fplxdm] : others
    if (answer.outcome === 'done') show(answer.reply)
    return answer
  }

  /** Tells later whether the cards are still those of this device and account. */
  function theseCards(): () => boolean {
    // Compares the object itself: `device` is only reassigned when its content has changed, so
    // returning to the same device doesn't invalidate a running step.
    const [asked, sameSession] = [device, thisSession()]
    return () => asked === device && sameSession()
  }

  /** Resolves with the first failure that the user is told of. */
  async function askEveryType(types: string[], wanted: () => boolean): Promise<Failure | undefined> {
    const form = twinFormOf('JKSJCX')
    let failure: Failure | undefined
    for (const fplxdm of types) {
      const answer = await query(fplxdm, form, wanted)
      // One dropped query ends the whole load, and even a failure found before it goes
      // unmentioned.
      if (answer.outcome === 'dropped') return undefined
      // 028 has no card, so its refusal is only logged.
      const isSilent = fplxdm === INVOICE_TYPE.electronicSpecial && form === 'document' && answer.outcome === 'refused'
      if (isFailure(answer) && !isSilent) failure ??= answer
    }
    return failure
  }

  function initInvoiceDeviceConfig(): void {
    if (JSON.stringify(storedDevice()) === JSON.stringify(device)) return
    device = storedDevice()
    answered.value = {}
    lostTypes.value = []
    showTip.value = false
  }

  /** A return or a retry requests only the missing cards: only the loaded card records that a write-back is next. */
  async function initJKSJCXbeforeEnter(): Promise<void> {
    const wanted = newestLoad()
    initInvoiceDeviceConfig()
    hasOnlyFailures.value = false
    const types = device.fplxes
    if (!types?.length) {
      if (await askConfirm(NO_TYPES, { title: NOTICE, personal: true })) void back()
      return
    }
    // A type can have a card and still be lost, for instance when the query after a write-back got
    // no answer. With cards for A and B, and B lost, only B is asked.
    const missing = asList(types).filter((fplxdm) => !answered.value[fplxdm] || lostTypes.value.includes(fplxdm))
    if (!missing.length) return
    // The alert waits for the last type, because the overlay would cover it.
    const failure = await withLoading('数据请求中...', () => askEveryType(missing, wanted))
    if (!failure) return
    // As soon as one card exists this is false, and `state` then depends on the lost types alone.
    hasOnlyFailures.value = !Object.keys(answered.value).length
    void showFailure(failure, NOTICE)
  }
  onEnter(initJKSJCXbeforeEnter)

  const SJCB = once(async (fplxdm: string) => {
    // The data is taken before the request, since a load could replace the card meanwhile. `data!`
    // holds because `sendStep` returns false without data.
    const [data, wanted] = [answered.value[fplxdm]?.data, theseCards()]
    if ((await sendStep('report', device, data)) && wanted()) setCard({ data: data!, next: 'writeBack' })
  })

  const JKHC = once(async (fplxdm: string) => {
    const wanted = theseCards()
    if (!(await sendStep('writeBack', device, answered.value[fplxdm]?.data)) || !wanted()) return
    // A successful answer replaces the card through `show`, so the write-back is no longer
    // offered: the new dates decide between a report and nothing.
    const answer = await query(fplxdm, 'document', wanted)
    if (isFailure(answer)) void showFailure(answer, NOTICE)
  })

  return {
    cards: computed(() =>
      CARD_TYPES.map((fplxdm) => answered.value[fplxdm])
        .filter((card): card is ReportCard => !!card)
        .map(({ data, next }) => ({ fplxdm: data.fplxdm, facts: monitoringFacts(data), next })),
    ),
    canReport,
    isOutsidePeriod: computed(() => canReport && !showTip.value && !lostTypes.value.length),
    state: computed(() => (hasOnlyFailures.value || lostTypes.value.length ? 'failed' : 'idle')),
    retry: initJKSJCXbeforeEnter,
    SJCB,
    JKHC,
  }
}

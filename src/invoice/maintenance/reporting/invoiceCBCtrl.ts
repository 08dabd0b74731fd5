import { computed, shallowRef } from 'vue'
import { formOf } from '@/invoice/gateway/askTwin'
import { TYPE } from '@/invoice/gateway/invoiceTypes'
import { storedDevice } from '@/invoice/gateway/storedDevice'
import { isFailure, showFailure, type Failure } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { thisSession } from '@/session/session'
import { isVaziPlat } from '@/session/user'
import { back, onEnter } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { askConfirm, NOTICE } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'
import { CARD_TYPES, factsOf, type ReportCard } from './cards'
import { isDisk, type Device } from './deviceNumber'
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
  const state = shallowRef<'idle' | 'failed'>('idle')
  const newestVisit = latest()
  let isThisVisit = () => false
  let device: Device = {}

  const setCard = (card: ReportCard) => (answered.value = { ...answered.value, [card.data.fplxdm]: card })

  function show(data: MonitoringData): void {
    const isDue = isZQN(data, isDisk(device) ? CommonTools.getNowFormatDate1() : data.dqsz)
    showTip.value ||= isDue
    setCard({ data, next: isDue ? 'report' : undefined })
  }

  /** Resolves with the first failure that the user is told of. */
  async function askEveryType(types: string[], wanted: () => boolean): Promise<Failure | undefined> {
    const form = formOf('JKSJCX')
    let failure: Failure | undefined
    for (const fplxdm of types) {
      const answer = await askCardData(device, fplxdm, form, wanted)
      if (answer.outcome === 'dropped') return undefined
      if (answer.outcome === 'done') show(answer.reply)
      // 028 has no card, so its refusal is only logged.
      else if (!(fplxdm === TYPE.electronicSpecial && form === 'document' && answer.outcome === 'refused'))
        failure ??= answer
    }
    return failure
  }

  async function initJKSJCXbeforeEnter(): Promise<void> {
    const [isNewest, sameSession] = [newestVisit(), thisSession()]
    const wanted = (isThisVisit = () => isNewest() && sameSession())
    device = storedDevice()
    answered.value = {}
    showTip.value = false
    state.value = 'idle'
    const types = device.fplxes
    if (!types?.length) {
      if (await askConfirm(NO_TYPES, { title: NOTICE, personal: true })) void back()
      return
    }
    // The alert waits for the last type, because the overlay would cover it.
    const failure = await withLoading('数据请求中...', () => askEveryType(types, wanted))
    if (!failure) return
    if (!Object.keys(answered.value).length) state.value = 'failed'
    void showFailure(failure, NOTICE)
  }
  onEnter(initJKSJCXbeforeEnter)

  const SJCB = once(async (fplxdm: string) => {
    const [data, wanted] = [answered.value[fplxdm]?.data, isThisVisit]
    if ((await sendStep('report', device, data)) && wanted()) setCard({ data: data!, next: 'writeBack' })
  })

  const JKHC = once(async (fplxdm: string) => {
    const wanted = isThisVisit
    if (!(await sendStep('writeBack', device, answered.value[fplxdm]?.data)) || !wanted()) return
    const answer = await askCardData(device, fplxdm, 'document', wanted)
    if (answer.outcome === 'done') show(answer.reply)
    else if (isFailure(answer)) void showFailure(answer, NOTICE)
  })

  return {
    cards: computed(() =>
      CARD_TYPES.map((fplxdm) => answered.value[fplxdm])
        .filter((card): card is ReportCard => !!card)
        .map(({ data, next }) => ({ fplxdm: data.fplxdm, facts: factsOf(data), next })),
    ),
    canReport,
    isOutsidePeriod: computed(() => canReport && !showTip.value),
    state,
    retry: initJKSJCXbeforeEnter,
    SJCB,
    JKHC,
  }
}

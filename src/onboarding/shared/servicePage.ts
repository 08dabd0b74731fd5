import { computed, shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { is, isOwnPlatform, unionMerchantId, user } from '@/session/user'
import type { Fact } from '@/ui/Facts.vue'
import { onEnter, whileOpen } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import {
  CLOSED,
  NOT_APPLIED,
  OPENED,
  queryStatus,
  updateStatus,
  type Service,
  type ServiceStatus,
} from './serviceStatus'

export interface ServiceAction {
  text: string
  isMain?: boolean
  run: () => unknown
}

/** What differs between the pages of the services. */
interface Differences {
  /** The button "进件". */
  apply: () => unknown
  /** The first button of a service that has been applied for. */
  details?: ServiceAction
  moreFacts?: () => Fact[]
  /** Runs beside each query of the status. */
  loadMore?: () => unknown
}

/** The page of one service, for `<ServicePage>`: its status, and the buttons that apply, close and open. */
export function servicePage(service: Service, { apply, details, moreFacts, loadMore }: Differences) {
  const isOpen = whileOpen()
  const merchantid = unionMerchantId()
  const name = isOwnPlatform() ? user().merchant_info?.name : user().name
  const shown = shallowRef<ServiceStatus>()

  async function load(): Promise<void> {
    if (!isOpen()) return
    loadMore?.()
    shown.value = await queryStatus(service)
  }
  onEnter(load)

  const switchTo = once(async (status: string, word: string) => {
    const answer = await ask(AccountCenter.closebussiness({ merchantid, status, type: service.type }), {
      loading: true,
    })
    if (answer.outcome === 'dropped') return
    const isDone = answer.outcome === 'done'
    void showAlert(isDone ? `${service.name}已${word}` : `商户${service.name}可能在其他终端上已${word},页面已刷新`)
    if (!isDone || (await updateStatus(service))) await load()
  })

  const facts = computed<Fact[]>(() => [
    { label: '商户编号:', value: merchantid, missing: '' },
    { label: '商户全称:', value: name, missing: '' },
    ...(moreFacts?.() ?? []),
    { label: '开通状态:', value: shown.value?.caption, missing: '', strong: true },
  ])

  const actions = computed<ServiceAction[]>(() => {
    const status = shown.value?.status
    const first = details ? [details] : []
    if (is(status, OPENED)) return [...first, { text: '关闭', run: () => switchTo(CLOSED, '关闭') }]
    if (is(status, CLOSED)) return [...first, { text: '开通', isMain: true, run: () => switchTo(OPENED, '开通') }]
    return is(status, ...NOT_APPLIED) ? [{ text: '进件', isMain: true, run: apply }] : []
  })

  return { facts, actions }
}

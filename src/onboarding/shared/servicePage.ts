/*
 * Runs the page of one service. `load` asks for the status and stores it, and the facts and
 * buttons are computed from what is shown. `switchTo` asks the back end to close or open the
 * service and then brings the status up to date. The merchant's id and name are read once, when
 * the page is set up.
 */
import { computed, shallowRef } from 'vue'
import { QUERY_FAILED } from '@/merchant/serviceStatus'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { is, isOwnPlatform, unionMerchantId, user } from '@/session/user'
import type { Fact } from '@/ui/Facts.vue'
import type { FooterButton } from '@/ui/FooterButtons.vue'
import type { LoadState } from '@/ui/loadState'
import { onEnter, whileOpen } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'
import {
  CLOSED,
  NOT_APPLIED,
  OPENED,
  RESULT_UNKNOWN,
  storeStatus,
  updateStatus,
  type Service,
  type ServiceStatus,
} from './serviceStatus'

/** What differs between the pages of the services. */
interface Differences {
  /** The button "进件". */
  apply: () => unknown
  /** The first button of a service that has been applied for. */
  details?: FooterButton
  moreFacts?: () => Fact[]
  /** Runs beside each query of the status. False when its response is lost. */
  loadMore?: () => Promise<boolean>
}

/** The page of one service, for `<ServicePage>`: its status, and the buttons that apply, close and open. */
export function servicePage(service: Service, { apply, details, moreFacts, loadMore }: Differences) {
  const isOpen = whileOpen()
  const merchantid = unionMerchantId()
  const name = isOwnPlatform() ? user().merchant_info?.name : user().name
  const shown = shallowRef<ServiceStatus>()
  const state = shallowRef<LoadState>('loading')
  const newest = latest()

  async function load(): Promise<void> {
    // `switchTo` calls this after its own waits, by which time the page may have closed.
    if (!isOpen()) return
    // Taken before any wait, so that of overlapping loads only the latest sets the final state.
    const isNewest = newest()
    state.value = 'loading'
    // Started here and awaited further down, so both requests run at the same time.
    const more = loadMore?.()
    const answer = await service.askStatus(true)
    if (answer.outcome === 'dropped') return
    // A failed query replaces the earlier status, so buttons based on it don't linger.
    shown.value = storeStatus(service, answer.outcome === 'done' ? answer.reply : QUERY_FAILED)
    // A lost status settles the matter without waiting for `more`. The strict comparison matters:
    // without `loadMore` the value is undefined, which is no loss.
    const isLost = answer.outcome === 'lost' || (await more) === false
    if (isNewest()) state.value = isLost ? 'failed' : 'done'
  }
  onEnter(load)

  const switchTo = once(async (status: string, word: string) => {
    const answer = await ask(AccountCenter.closebussiness({ merchantid, status, type: service.type }), {
      loading: true,
      alert: true,
      words: { refused: `商户${service.name}可能在其他终端上已${word},页面已刷新`, lost: RESULT_UNKNOWN },
    })
    if (answer.outcome === 'dropped') return
    const isDone = answer.outcome === 'done'
    if (isDone) void showAlert(`${service.name}已${word}`)
    // A refused or lost switch always reloads, since the real status may differ from the one shown
    // and the refusal's text announces a refresh. After a success, `load` runs only if
    // `updateStatus` resolves with a truthy value.
    if (!isDone || (await updateStatus(service))) await load()
  })

  const facts = computed<Fact[]>(() => [
    { label: '商户编号:', value: merchantid, missing: '' },
    { label: '商户全称:', value: name, missing: '' },
    ...(moreFacts?.() ?? []),
    { label: '开通状态:', value: shown.value?.caption, missing: '', strong: true },
  ])

  // Each button leads to the opposite status: an open service can be closed, a closed one opened.
  // Any other status outside `NOT_APPLIED` gets no buttons, not even `details`.
  const actions = computed<FooterButton[]>(() => {
    const status = shown.value?.status
    const first = details ? [details] : []
    if (is(status, OPENED)) return [...first, { text: '关闭', look: 'danger', run: () => switchTo(CLOSED, '关闭') }]
    if (is(status, CLOSED)) return [...first, { text: '开通', look: 'main', run: () => switchTo(OPENED, '开通') }]
    return is(status, ...NOT_APPLIED) ? [{ text: '进件', look: 'main', run: apply }] : []
  })

  return { facts, state, load, actions }
}

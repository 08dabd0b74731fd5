/*
 * Syncs a device's purchased ranges with the tax office at each entry of the screen and turns them
 * into cards. A card opens the detail screen, where its range can be entered; coming back runs the
 * sync again. `gplrStatus`, shared with that screen, decides whether a refusal is worth an alert.
 */
import { computed, shallowRef } from 'vue'
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { PurchasedGroup, PurchasesReply } from '@/invoiceGateway/documents/stockReplies'
import { returnCode } from '@/invoiceGateway/returnCode'
import { isFailure, showFailure } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { factsOf } from '@/ui/factRows'
import type { LoadState } from '@/ui/loadState'
import { go, onEnter, whileOpen } from '@/ui/navigation'
import { NOTICE } from '@/ui/popups'
import { stateAfter, typeName } from '../shared'
import { gplrStatus, statusName, waitsForEntry } from './range'

const cardOf = (item: PurchasedGroup) => ({
  item,
  canBeEntered: waitsForEntry(item),
  facts: factsOf({
    发票类型: typeName(item.fplx_dm),
    发票代码: item.fpdm,
    起始号码: item.fphm_q,
    终止号码: item.fphm_z,
    发票份数: item.fs,
    购票状态: statusName(item.gpzt),
  }),
})

export function onlineApplySynchCtrl({ jsbh }: { jsbh?: string }) {
  const wanted = whileOpen()
  /** Absent until a response has arrived. */
  const groups = shallowRef<PurchasedGroup[]>()
  const isRefused = shallowRef(false)
  const state = shallowRef<LoadState>('idle')

  async function applyQuery(): Promise<void> {
    // Without a device there is nothing to ask; the empty list yields no cards instead of leaving
    // them absent.
    if (!jsbh) return void (groups.value = [])
    state.value = 'loading'
    const answer = await askDevice(requestXml.olineApplyTBCX({ jsbh }), {
      wanted,
      loading: '载入中...',
      words: { refused: returnCode.invoiceApplySynchronizationError },
      log: {
        title: '申领发票录入税控盘发票网上申领信息同步(仅支持税控服务器)失败',
        scene: 'onlineApplySynchCtrl',
        sentAs: 'olineApplyTBCXXml',
      },
      read: ({ fpxl }: PurchasesReply) => asList<PurchasedGroup>(fpxl?.group),
    })
    state.value = stateAfter(answer)
    isRefused.value = answer.outcome === 'refused'
    // A lost answer says nothing about the ranges, so the earlier cards stay. A refusal empties
    // them.
    if (answer.outcome !== 'lost') groups.value = answer.outcome === 'done' ? answer.reply : []
    if (!isFailure(answer)) return
    // Right after an entry the mark is 0, so the first refusal passes silently and sets it to 1; a
    // second refusal in a row is shown. A lost answer is shown in either case and leaves the mark
    // as it is.
    if (isRefused.value && gplrStatus.value === 0) gplrStatus.value = 1
    else void showFailure(answer, NOTICE)
  }

  onEnter(applyQuery)

  return {
    cards: computed(() => groups.value?.map(cardOf)),
    isRefused,
    state,
    applyQuery,
    applyInvoiceGPLRDetails: (item: PurchasedGroup) => go('onlineApplyGPLRDetail', { item, jsbh }),
  }
}

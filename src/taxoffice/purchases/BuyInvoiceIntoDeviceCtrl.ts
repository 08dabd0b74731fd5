/*
 * Shows the invoice ranges a merchant has bought and enters a chosen one into a terminal. At each
 * entry of the screen everything is reset, the terminals are searched where the platform has them,
 * and the purchases of the first terminal and type are queried unasked. `queryParameter` holds the
 * current choice and is sent as it stands with each purchase query. Entering a range locks just
 * that range, and its result is reported even if the user has left the screen.
 */
import { computed, reactive, shallowRef } from 'vue'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { readDevices, type FoundDevice } from '@/invoiceGateway/deviceSearch'
import type { PurchaseRecord } from '@/invoiceGateway/documents/stockReplies'
import { getFplxdeArr, invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { always, showFailure } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { getMerchantId, isOtherMerchant, isPartnerPlatform, isVaziPlat, user, type Code } from '@/session/user'
import { factsOf } from '@/ui/factRows'
import { passes } from '@/ui/forms/formRules'
import type { LoadState } from '@/ui/loadState'
import { onEnter } from '@/ui/navigation'
import { askConfirm, NOTICE, showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { latest, once } from '@/ui/waiting'
import { errorLog, stateAfter } from '../shared'
import { entryLock, statusName } from './range'

const ENTRY_FAILED = '购票录入失败'
/**
 * Who started a purchase query. An automatic one passes over a missing choice or a lost answer in
 * silence; one by the button tells the user.
 */
const [AUTOMATIC, BY_BUTTON] = [1, 2] as const

export function BuyInvoiceIntoDeviceCtrl() {
  const FPLX_TEXT = new Map(Object.entries(invoiceDictionary.fplxDic('C')))
  // Shared by the terminal search and the purchase query, so starting either one makes an earlier
  // answer of both unwanted.
  const newest = latest()
  const devices = shallowRef<FoundDevice[]>([])
  /** Those of the first terminal, whichever is chosen. */
  const fplxes = computed(() => getFplxdeArr(devices.value[0]?.fplxdm))
  const queryParameter = reactive({ nsrsbh: '', jqbh: '', fplxdm: '' })
  const hasBuyInvoiceList = shallowRef<PurchaseRecord[]>([])
  /** Of the terminals, and then of the purchases of the chosen one. */
  const state = shallowRef<LoadState>('done')

  /** The cards belong to the terminal that they were asked for, and so does an answer that is on its way. */
  function chooseTerminal(jqbh: Code): void {
    // Choosing the same terminal again changes nothing: its cards stay and a running query may
    // finish.
    if (jqbh === queryParameter.jqbh) return
    newest()
    queryParameter.jqbh = String(jqbh)
    hasBuyInvoiceList.value = []
    // Not `done`, because with an empty list that would make `isEmpty` claim that this terminal
    // has no purchases before anyone has asked.
    state.value = 'idle'
  }

  async function getTerminals(merchant_type: number, merchantid: Code | undefined): Promise<void> {
    const fields = { merchant_type, merchantid }
    state.value = 'loading'
    const answer = await askBackEnd(InvoiceService.searchTerminals, fields, {
      wanted: newest(),
      loading: '加载中...',
      alert: NOTICE,
      log: errorLog('开票配置终端获取接口查询失败', 'BuyInvoiceIntoDeviceCtrl', { refer: { getTerminals: fields } }),
      read: ({ terminals }) => readDevices(terminals),
    })
    if (answer.outcome === 'dropped') return
    // Without its terminals a merchant can't be told that nothing was bought.
    state.value = answer.outcome === 'refused' ? 'idle' : stateAfter(answer)
    if (answer.outcome !== 'done') return
    // Has to be set before the next line, because `fplxes` is computed from it and would otherwise
    // give the first type of the old list. Without terminals both fields become empty, and the
    // automatic query below returns without sending anything.
    devices.value = answer.reply
    Object.assign(queryParameter, { jqbh: answer.reply[0]?.kpddm ?? '', fplxdm: fplxes.value[0] ?? '' })
    await handleQuery(AUTOMATIC)
  }

  async function handleQuery(type: typeof AUTOMATIC | typeof BY_BUTTON): Promise<void> {
    const { jqbh, fplxdm } = queryParameter
    // Leaves `state` and the cards untouched when the choice is incomplete, since nothing has been
    // changed up to here.
    const isComplete =
      type === AUTOMATIC ? jqbh && fplxdm : passes(NOTICE, [jqbh, '请选择设备盘号'], [fplxdm, '请选择发票类型'])
    if (!isComplete) return
    state.value = 'loading'
    const answer = await askBackEnd(InvoiceService.getWLGPCX, queryParameter, {
      wanted: newest(),
      loading: '查询中...',
      // The purchases may lie under `content` or directly in the reply; both forms end in the same
      // list.
      read: (reply) => asList<PurchaseRecord>((reply.content || reply).gpxx?.group),
    })
    if (answer.outcome === 'dropped') return
    state.value = stateAfter(answer)
    // Only a successful query replaces the cards, so after a failed one those of the last success
    // for this terminal remain.
    if (answer.outcome === 'done') hasBuyInvoiceList.value = answer.reply
    if (answer.outcome === 'lost' && type === BY_BUTTON) void showFailure(answer, NOTICE)
  }

  const handleIntoDevice = once(
    async (record: PurchaseRecord) => {
      // Copied before the confirmation, so that choosing another terminal while it is open can't
      // send this range to the wrong one.
      const { nsrsbh, jqbh } = queryParameter
      const owner = getMerchantId()
      if (!(await askConfirm('是否将购买的发票录入到税控设备', { title: NOTICE, personal: true }))) return
      // The type comes from the record and not from `queryParameter`, whose type may have been
      // changed since the cards were loaded.
      const answer = await askBackEnd(
        InvoiceService.setWLGPLR,
        { nsrsbh, jqbh, fplxdm: record.fplxdm, groups: [record] },
        { wanted: always, loading: '录入中...', words: { noReason: ENTRY_FAILED } },
      )
      // After a change of merchant the outcome no longer concerns the person at the screen, so
      // nothing is shown.
      if (isOtherMerchant(owner)) return
      if (answer.outcome === 'done') void showNotice('购票录入成功')
      if (answer.outcome === 'refused') void showFailure(answer, ENTRY_FAILED)
      if (answer.outcome === 'lost') void showFailure(answer, NOTICE)
    },
    ({ fpdm, qshm }) => entryLock(fpdm, qshm),
  )

  async function load(): Promise<void> {
    chooseTerminal('')
    // Must follow `chooseTerminal`, which can leave `idle` behind. Where no terminal search
    // follows, this is the state that remains.
    state.value = 'done'
    devices.value = []
    const merchantInfo = isPartnerPlatform() ? undefined : user().merchant_info
    Object.assign(queryParameter, { nsrsbh: merchantInfo?.nsrsbh ?? '', fplxdm: '' })
    // Partner platforms have no `merchantInfo` here and so never search, whatever `isVaziPlat()`
    // says.
    if (merchantInfo && isVaziPlat()) await getTerminals(1, merchantInfo.merchantid)
  }
  onEnter(load)

  const cardOf = (record: PurchaseRecord) => ({
    record,
    facts: factsOf({
      发票类型: FPLX_TEXT.get(textOf(record.fplxdm)),
      发票代码: record.fpdm,
      起始号码: record.qshm,
      终止号码: record.zzhm,
      购票状态: statusName(record.gpzt),
      发票份数: record.fpfs,
    }),
  })

  return {
    queryParameter,
    terminals: computed(() => devices.value.map(({ kpddm }) => ({ text: kpddm, value: kpddm }))),
    types: computed(() => fplxes.value.map((value) => ({ text: FPLX_TEXT.get(value) ?? '', value }))),
    cards: computed(() => hasBuyInvoiceList.value.map(cardOf)),
    state,
    isEmpty: computed(() => state.value === 'done' && !hasBuyInvoiceList.value.length),
    // Picks up at the step that failed: with terminals at hand only the purchases are asked for
    // again, without them the whole load is repeated.
    retry: () => (devices.value.length ? handleQuery(BY_BUTTON) : load()),
    chooseTerminal,
    query: () => handleQuery(BY_BUTTON),
    handleIntoDevice,
  }
}

import { shallowRef } from 'vue'
import { markAsSeen } from '@/invoice/issue/flow/sendings'
import { askSelfServiceLink } from '@/invoice/issue/print/ticket'
import { hasStatus, lacksStatus, recordIn, STATUS } from '@/invoice/stored/invoiceRecord'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceRecord } from '@/services/replies/invoices'
import type { LoadState } from '@/ui/loadState'
import { onEnter, paramsUpdater } from '@/ui/navigation'
import { reloadOnReturn } from '../reloadOnReturn'
import { isIrreversible } from './initButtons'
import { detailLog, namesInvoice, type DetailParams } from './scene'

const LOADING = '数据请求中...'

/** The invoice that the detail shows, and its loading. */
export function shownInvoice(params: DetailParams) {
  const { fpqqlsh, fphm, fpdm } = params
  const item = shallowRef<InvoiceRecord>()
  const state = shallowRef<LoadState>('loading')
  /** The link of a self-service invoice that waits for its buyer. */
  const CodeUrl = shallowRef('')
  const hidesCardLink = shallowRef(false)
  const updateParams = paramsUpdater<DetailParams>()

  /** A record that was handed over is shown again on a return, so it takes the change as well. */
  function show(record: InvoiceRecord): void {
    if (!namesInvoice(params)) updateParams({ record })
    item.value = record
    markAsSeen(record)
    state.value = 'done'
    if (!hasStatus(record, STATUS.selfServiceWaiting)) CodeUrl.value = ''
    hidesCardLink.value ||= isIrreversible(record)
  }

  async function loadCodeUrl({ fpqqlsh, unionMerchantId }: InvoiceRecord): Promise<void> {
    const answer = await askSelfServiceLink(fpqqlsh, unionMerchantId)
    if (answer.outcome === 'done') CodeUrl.value = answer.reply.url
  }

  async function initInvoiceDetail(): Promise<void> {
    state.value = 'loading'
    const answer = await ask(AccountCenter.queryInvoiceDetailView(fpqqlsh ? { fpqqlsh } : { fphm, fpdm }), {
      loading: LOADING,
      alert: true,
      words: { refused: '网络错误', lost: '网络错误' },
      log: detailLog('发票详情查询失败', { fphm: fphm || null, fpdm: fpdm || null }, '网络错误'),
      read: recordIn,
    })
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
    if (answer.outcome !== 'done' || !answer.reply) return
    show(answer.reply)
    if (hasStatus(answer.reply, STATUS.selfServiceWaiting)) void loadCodeUrl(answer.reply)
  }

  /** Loads the shown invoice again. Without an answer that holds it, it stays as it is and nothing is given. */
  async function refresh(): Promise<InvoiceRecord | undefined> {
    const request = AccountCenter.queryInvoiceDetailView({ fpqqlsh: item.value!.fpqqlsh })
    const answer = await ask(request, { loading: LOADING, read: recordIn })
    if (answer.outcome !== 'done' || !answer.reply || lacksStatus(answer.reply)) return undefined
    show(answer.reply)
    return answer.reply
  }

  // An invoice that is named is loaded at every entry anyway.
  const whenCurrent = reloadOnReturn(async () => namesInvoice(params) || (item.value && refresh()))

  if (namesInvoice(params)) onEnter(initInvoiceDetail)
  else if (params.record) show(params.record)
  else state.value = 'done'

  return { item, state, CodeUrl, hidesCardLink, show, initInvoiceDetail, refresh, whenCurrent }
}

/*
 * Runs the detail screen of one transaction. `load` fills the record and, for a refund, the
 * invoice numbers of the payment behind it; `shown` derives the texts and links from both, and
 * `run` passes a tapped link to its action. Entering the screen and a `recordChanged` for this
 * number both lead to `load`, so a change started elsewhere shows up here too.
 */
import { computed, shallowRef } from 'vue'
import { invoiceNumbersOf } from '@/invoice/stored/saleBalance'
import type { TransRecord } from '@/services/replies/payments'
import type { LoadState } from '@/ui/loadState'
import { go, onEnter, whileOpen } from '@/ui/navigation'
import { chooseAction } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'
import { refundsOf } from '../transRecord'
import { transFacts, linkRows, transSummary, type DetailAction } from './detailRows'
import { loadRecord, onRecordChanged, type RecordReloadOptions } from './loadRecord'
import { openInvoicesOf, paymentDetailInvoice } from './paymentInvoices'
import { isRefunding, refund } from './refund'
import { askCashRefundAmount, askRefundAmount } from './refundQuestions'

const openDetail = (bizOrderNumber: string) => go('transDetailsView', { bizOrderNumber })

async function openRefunds(payment: TransRecord): Promise<void> {
  const numbers = refundsOf(payment).map(({ bizOrderNumber }) => String(bizOrderNumber))
  // A single refund opens directly, as index 0. With several the user chooses, and `undefined`
  // means that none was chosen.
  const at = numbers.length > 1 ? await chooseAction(numbers, '请根据支付流水号选择退款记录') : 0
  if (at !== undefined) await openDetail(numbers[at]!)
}

export function transDetailsViewCtrl({ bizOrderNumber = '' }: { bizOrderNumber?: string }) {
  const record = shallowRef<TransRecord>()
  const state = shallowRef<LoadState>('loading')
  /** On a refund: the invoices of the payment that it returns. */
  const parentInvoices = shallowRef<string[]>([])
  const isOpen = whileOpen()
  const newest = latest()

  async function load({ loaded, ...options }: RecordReloadOptions = {}): Promise<void> {
    // A later call makes this one outdated, so a slow old answer can't overwrite a newer record.
    const isNewest = newest()
    const wanted = () => isNewest() && isOpen()
    state.value = 'loading'
    const answer = loaded
      ? ({ outcome: 'done', reply: loaded } as const)
      : await loadRecord(bizOrderNumber, { loading: '数据请求中...', wanted, ...options })
    // The state stays untouched, as it belongs to the newer load or to a closed screen.
    if (answer.outcome === 'dropped') return
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
    // After a failed reload the previous record stays in place, and `shown` with it.
    if (answer.outcome !== 'done') return
    const { txnStatus, parentBizOrderNumber } = (record.value = answer.reply)
    if (txnStatus !== 'r' || !parentBizOrderNumber) return
    // The state is already 'done', so the refund is visible while its payment is fetched. The
    // links are computed again when the invoice numbers arrive.
    const parent = await loadRecord(parentBizOrderNumber, { title: '查询收款记录失败', wanted })
    if (parent.outcome === 'done') parentInvoices.value = invoiceNumbersOf(parent.reply)
  }

  async function refundWith(askAmount: typeof askRefundAmount, payment: TransRecord): Promise<void> {
    const amount = await askAmount(payment)
    // Not awaited: the tap guard ends once the amount is settled, and from then on the lock inside
    // `refund` keeps out a second one.
    if (amount !== undefined) void refund(payment, amount)
  }

  const actions: Record<DetailAction, (record: TransRecord) => Promise<unknown>> = {
    refund: (payment) => refundWith(askRefundAmount, payment),
    cashRefund: (payment) => refundWith(askCashRefundAmount, payment),
    parent: ({ parentBizOrderNumber }) => openDetail(parentBizOrderNumber!),
    refunds: openRefunds,
    // The invoice numbers are read at the tap, not when the actions are built, because they arrive
    // after the record.
    invoice: (shown) => paymentDetailInvoice(shown, parentInvoices.value, isOpen),
    invoices: openInvoicesOf,
    order: ({ unionOrderId }) => go('orderDetailsView', { unionOrderId: unionOrderId! }),
  }
  // A second tap opens no second popup. An action that waits for long holds up only itself.
  const runs = new Map(Object.entries(actions).map(([name, act]) => [name, once(act)]))

  onEnter(() => load())
  // Every open detail hears of every change, so others must be filtered out. The options may carry
  // the fetched record, which `load` then uses instead of a request.
  onRecordChanged((changed, options) => changed === bizOrderNumber && load(options))

  return {
    state,
    load,
    shown: computed(
      () =>
        record.value && {
          summary: transSummary(record.value),
          facts: transFacts(record.value),
          links: linkRows(record.value, parentInvoices.value, isRefunding(record.value.bizOrderNumber)),
        },
    ),
    // Does nothing without an action. With one, a record must have been loaded, as the assertion
    // doesn't check it.
    run: (action?: DetailAction) => action && runs.get(action)!(record.value!),
  }
}

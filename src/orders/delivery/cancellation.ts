/*
 * Holds the state of the dialog in which a delivery order is cancelled: the chosen reason, the
 * options and how their loading went. `loadReasons` puts the fetched reasons into the dialog and
 * into a cache that later dialogs start from. `confirmCancel` sends the chosen reason through
 * `cancelDelivery`.
 */
import { reactive, watch } from 'vue'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { asList } from '@/services/backend/asList'
import { onNewSession } from '@/session/session'
import { platformMerchantId, type Code } from '@/session/user'
import { hideDialog } from '@/ui/dialogs'
import type { LoadState } from '@/ui/loadState'
import { whileOpen } from '@/ui/navigation'
import { showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { cancelDelivery } from './deliveryChanges'
import { DELIVERY_WAY, type ListedDelivery } from './deliveryOrder'

const NO_REASON = { value: '', text: '请选择' }

/** The cached reasons, shown until newer ones arrive. */
let reasonList = [NO_REASON]
// Drops the cache, so that reasons fetched in one session don't show up in the next.
onNewSession(() => (reasonList = [NO_REASON]))

export const hideCancelReason = () => hideDialog('cancelReasonModal')

/** The state of the cancel dialog for one visit of the detail. */
export function cancellationOf(order: ListedDelivery) {
  const isOpen = whileOpen()
  // A push can open another screen, which would stay hidden below the dialog.
  watch(isOpen, hideCancelReason)

  const cancellation = reactive({
    reasonId: '' as Code,
    options: reasonList,
    state: 'loading' as LoadState,

    loadReasons: once(async () => {
      cancellation.state = 'loading'
      const fields = { deliveryWay: DELIVERY_WAY, unionMerchantId: platformMerchantId() }
      const answer = await askBackEnd(InvoiceService.reasonList, fields, {
        alert: true,
        wanted: isOpen,
        read: ({ result }) => asList(result).map(({ id, reason }) => ({ value: textOf(id), text: textOf(reason) })),
      })
      // A failure touches only the state; the options keep the cached reasons.
      cancellation.state = answer.outcome === 'done' ? 'done' : 'failed'
      // The placeholder is put in front again, since the empty `reasonId` needs an entry that
      // matches it.
      if (answer.outcome === 'done') cancellation.options = reasonList = [NO_REASON, ...answer.reply]
    }),

    confirmCancel: once(async (): Promise<void> => {
      const { reasonId, options } = cancellation
      if (reasonId === '') return showNotice('请选择取消原因')
      const reason = options.filter(({ value }) => value === reasonId).pop()?.text ?? ''
      const outcome = await cancelDelivery(order, reasonId, reason)
      // A refusal leaves the dialog open for another try. A lost answer closes it, because the
      // order is outdated from then on. The dialog is hidden by its name, so a late answer must
      // not reach one that belongs to another screen.
      if (isOpen() && (outcome === 'done' || outcome === 'lost')) hideCancelReason()
    }),
  })
  return cancellation
}

export type Cancellation = ReturnType<typeof cancellationOf>

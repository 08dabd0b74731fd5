/*
 * Loads the merchant's invoice limits into an editable form and saves them as a whole. The load
 * state ties the two together: submitAuthority does nothing until a load has ended as 'done', and
 * a new load blocks saving again while it runs. After a successful save the user is taken to the
 * management tab.
 */
import { computed, ref, shallowRef } from 'vue'
import { isDisableLoginBtn } from '@/account/login/loginForm'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceLimits } from '@/services/replies/onboarding'
import { isSignedIn, unionMerchantId, type Code } from '@/session/user'
import type { LoadState } from '@/ui/loadState'
import { go, whileOpen } from '@/ui/navigation'
import { once } from '@/ui/waiting'
import { leaveUnless } from '../shared/leaveUnless'

/** The back end's names mislead: its `maxCommon` fields are the limits of electronic invoices, not its `maxE` fields. */
const fields: { name: keyof InvoiceLimits; label: string }[] = [
  { name: 'maxCommonInvoiceMonth', label: '电子发票月开票限额：' },
  { name: 'maxCommonInvoiceDay', label: '电子发票单张开票限额：' },
  { name: 'maxRollInvoiceMonth', label: '卷式发票月开票限额：' },
  { name: 'maxRollInvoiceDay', label: '卷式发票单张开票限额：' },
  { name: 'maxEInvoiceMonth', label: '平推发票月开票限额：' },
  { name: 'maxEInvoiceDay', label: '平推发票单张开票限额：' },
  { name: 'maxTotalInvoiceMonth', label: '发票月开票总限额：' },
]

/** Without a stored entry the inputs are empty; a limit that an entry lacks is 0. */
function limitsOf(entry?: Partial<InvoiceLimits>): InvoiceLimits {
  const limits: Record<string, Code> = {}
  // An entry with only maxRollInvoiceDay '500' gives 500 for that field and 0 for the other six.
  // Text that isn't a number becomes 0 as well.
  for (const { name } of fields) limits[name] = entry ? Number(entry[name]) || 0 : ''
  return limits as InvoiceLimits
}

export function merchantauthorityCtrl() {
  const isOpen = whileOpen()
  const maxfee = ref(limitsOf())
  const state = shallowRef<LoadState>('loading')

  async function load(): Promise<void> {
    state.value = 'loading'
    const answer = await ask(AccountCenter.getInvoiceLimit({ merchantid: unionMerchantId() }), {
      // An empty list has no first element, so limitsOf returns blank inputs; the load still
      // counts as 'done' and first limits can be saved.
      read: ({ result }) => limitsOf(asList(required(typeof result === 'object' && result))[0]),
    })
    if (answer.outcome === 'done') maxfee.value = answer.reply
    // Every outcome but 'done' ends as 'failed', and the inputs keep their previous values.
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
  }
  leaveUnless(isSignedIn, load)

  /** Saving limits that weren't read would overwrite the stored ones with nothing. */
  const canSave = computed(() => state.value === 'done' && !isDisableLoginBtn.value)

  const submitAuthority = once(async () => {
    if (!canSave.value) return
    const answer = await ask(
      AccountCenter.updateInvoiceLimit({ ...maxfee.value, unionMerchantId: unionMerchantId() }),
      {
        loading: true,
        alert: true,
        words: { noReason: '保存失败，请稍候重试' },
      },
    )
    // A user who has left during the request isn't pulled to another tab.
    if (answer.outcome === 'done' && isOpen()) await go('tab.management')
  })

  return { fields, maxfee, state, canSave, load, submitAuthority }
}

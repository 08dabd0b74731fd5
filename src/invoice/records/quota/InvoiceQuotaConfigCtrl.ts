/*
 * Lets the merchant view, set, change and remove the monthly and quarterly invoicing limits.
 * `quota` backs the input fields, and `show` is how saved values get into it, setting the switch
 * and the field lock to match. Saving and removing share one lock, which also makes the screen
 * busy. Switching the limits on only fills in the fields; switching them off sends a request at
 * once.
 */
import { computed, reactive, shallowRef } from 'vue'
import { fetchQuota, NO_QUOTA, saveQuota, type Quota } from '@/merchant/quota'
import { isFailure, type FailureLog } from '@/services/ask'
import { passes } from '@/ui/forms/formRules'
import type { LoadState } from '@/ui/loadState'
import { onEnter } from '@/ui/navigation'
import { showAlert, showNotice } from '@/ui/popups'
import { isRunning, latest, once } from '@/ui/waiting'

const HIGHEST = { sum_invoice_quota: 100_000, season_invoice_quota: 300_000 }
const LOCK = 'quota'

const logOf = (title: string, quota: Quota): FailureLog => ({
  service: 2,
  title,
  scene: 'InvoiceQuotaConfigCtrl',
  refer: { quarterLimit: quota.season_invoice_quota, allInvoiceLimit: quota.sum_invoice_quota },
})

export function InvoiceQuotaConfigCtrl() {
  const state = shallowRef<LoadState>('loading')
  const isSetQuota = shallowRef(false)
  /** The fields show the saved limits, and "修改配置" unlocks them. */
  const isDisabled = shallowRef(false)
  const quota = reactive({ ...NO_QUOTA })
  const newest = latest()

  function show(saved: Quota): void {
    Object.assign(quota, saved)
    // One limit other than zero is enough: 50000 and 0 count as set, 0 and 0 as not set.
    isSetQuota.value = isDisabled.value = Object.values(saved).some(Number)
  }

  async function load(): Promise<void> {
    const wanted = newest()
    state.value = 'loading'
    show(NO_QUOTA)
    const answer = await fetchQuota()
    // An answer that a newer load has overtaken must not overwrite the fields.
    if (!wanted()) return
    state.value = answer.outcome === 'lost' ? 'failed' : 'done'
    if (answer.outcome === 'done') show(answer.reply)
  }
  onEnter(load)

  const updateTicketQuotaConfig = once(async () => {
    const [month, quarter] = [Number(quota.sum_invoice_quota), Number(quota.season_invoice_quota)]
    // Zero fails and the maximum itself passes: for the month 100000 is accepted and 100001 is
    // not. An entry that is no number becomes NaN and fails both comparisons.
    const isValid = passes(
      [month > 0 && month <= HIGHEST.sum_invoice_quota, '您的月开票总限额不能低于0不能高于100,000'],
      [quarter > 0 && quarter <= HIGHEST.season_invoice_quota, '您的季度开票总限额不能低于0不能高于300,000'],
    )
    if (!isValid) return
    const entered = { sum_invoice_quota: month, season_invoice_quota: quarter }
    const answer = await saveQuota(entered, { loading: true, alert: true, log: logOf('开票限额配置配置失败', entered) })
    if (answer.outcome !== 'done') return
    // Shows the converted numbers that were sent and locks the fields again.
    show(entered)
    void showAlert('完成开票限额配置')
  }, LOCK)

  const deleteTicketQuotaConfig = once(async () => {
    const text = '网络请求错误'
    // Clears the fields before the answer is there, so the switch turns off at once.
    show(NO_QUOTA)
    const answer = await saveQuota(NO_QUOTA, {
      loading: true,
      alert: true,
      words: { refused: text, lost: text },
      log: { ...logOf('开票限额配置取消失败', NO_QUOTA), description: text },
    })
    if (answer.outcome === 'done') void showNotice('开票限额配置已取消')
    // The saved limits are no longer on the screen, so after a failure they are fetched again.
    if (isFailure(answer)) void load()
  }, LOCK)

  function openQuotaConfig(on: boolean): void {
    if (!on) return void deleteTicketQuotaConfig()
    isSetQuota.value = true
    // Proposes the highest limits as a start. They stay editable and unsaved until
    // `updateTicketQuotaConfig` runs.
    Object.assign(quota, HIGHEST)
  }

  return {
    state,
    isBusy: computed(() => state.value === 'loading' || isRunning(LOCK)),
    isSetQuota,
    isDisabled,
    quota,
    load,
    openQuotaConfig,
    modifyTicketQuotaConfig: () => void (isDisabled.value = false),
    updateTicketQuotaConfig,
  }
}

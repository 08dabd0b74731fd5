import { watch } from 'vue'
import { entriesState, fetchLostEntries, lateArrivals } from '@/merchant/appEntries'
import { getChannelBdTel } from '@/merchant/supportLines'
import { onDeparture, onResume } from '@/platform/phone'
import { jpushResume } from '@/push/pushSwitch'
import { getMerchantId } from '@/session/user'
import type { LoadState } from '@/ui/loadState'

const RETRY_MS = 30_000

/** After a start without a network: requests the home page's entries until there is an answer, and then the rest. */
export function retryLostStart(): void {
  // A return to the app requests them at once.
  let isInForeground = true
  onDeparture(() => (isInForeground = false))
  onResume(() => (isInForeground = true))

  let timer: ReturnType<typeof setInterval> | undefined
  const retry = () => isInForeground && fetchLostEntries()
  const follow = (state: LoadState) => {
    clearInterval(timer)
    if (state === 'failed') timer = setInterval(retry, RETRY_MS)
  }
  watch(entriesState, follow, { immediate: true })

  watch(lateArrivals, () => {
    void getChannelBdTel()
    void jpushResume(getMerchantId()!)
  })
}

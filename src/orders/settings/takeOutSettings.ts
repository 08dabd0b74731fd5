import { shallowRef } from 'vue'
import { ask, isFailure, showFailure } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { TakeOutConfig, TakeOutSetting } from '@/services/replies/orders'
import { onNewSession, thisSession } from '@/session/session'
import { unionMerchantId } from '@/session/user'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'

// These outlive the screen, so that a change that is still on its way shows on the next visit and stays in order.
const saved = shallowRef<TakeOutConfig>({})
const unsaved = shallowRef<TakeOutConfig>({})
/** The last change of each setting. The next one waits for it. */
const lastChanges = new Map<TakeOutSetting, Promise<void>>()

export const clearCachedSettings = () => void (saved.value = {})
onNewSession(() => {
  saved.value = unsaved.value = {}
  lastChanges.clear()
})

/** A change that was saved while these were being fetched is newer. */
export const cacheFetchedSettings = (config: TakeOutConfig) => void (saved.value = { ...config, ...saved.value })

export const settingOf = (name: TakeOutSetting) => textOf(unsaved.value[name] ?? saved.value[name])

/** Two changes that fail together give one alert. */
const tellFailure = once(showFailure)

/** Shows the value at once and saves it. A failure is told, and the setting goes back. */
export function updateConfig(name: TakeOutSetting, value: string): void {
  const isSameSession = thisSession()
  const isNewest = () => isSameSession() && lastChanges.get(name) === change
  unsaved.value = { ...unsaved.value, [name]: value }
  const change: Promise<void> = Promise.resolve(lastChanges.get(name)).then(async () => {
    if (!isNewest()) return
    const answer = await ask(AccountCenter.updateTakeOutConfig({ merchant_id: unionMerchantId(), name, value }))
    if (answer.outcome === 'done') saved.value = { ...saved.value, [name]: value }
    if (!isNewest()) return
    unsaved.value = { ...unsaved.value, [name]: undefined }
    if (isFailure(answer)) void tellFailure(answer)
  })
  lastChanges.set(name, change)
}

import { computed, shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { DeliveryWays } from '@/services/replies/orders'
import { unionMerchantId, type Code } from '@/session/user'
import { asAmount } from '@/ui/amounts'
import type { LoadState } from '@/ui/loadState'
import { back, onEnter } from '@/ui/navigation'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { clearCachedSettings, settingOf, cacheFetchedSettings, updateConfig } from './takeOutSettings'

/** The only way that has a limit on the fee. */
const DADA = '1'

export function takeOutConfigCtrl() {
  const state = shallowRef<LoadState>('loading')
  /** Absent for a merchant without a delivery service. */
  const ways = shallowRef<DeliveryWays | undefined>({})
  /** What is being typed into the fee's field. */
  const typedFee = shallowRef<string>()

  const load = once(async () => {
    state.value = 'loading'
    const answer = await ask(AccountCenter.fetchTakeOutConfig({ merchant_id: unionMerchantId() }))
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
    if (answer.outcome !== 'done') return
    const { data, res } = answer.reply
    cacheFetchedSettings({ ...data })
    ways.value = (typeof res === 'object' && res) || undefined
  })
  clearCachedSettings()
  onEnter(() => state.value === 'done' || load())

  const rows = computed(() => {
    const acceptsAlone = settingOf('auto_order') === '1'
    const autoDelivery = acceptsAlone && !!ways.value
    const way = autoDelivery && settingOf('auto_delivery') === '1'
    return {
      autoDelivery,
      way,
      fee: way && settingOf('auto_delivery_way') === DADA,
      warning: acceptsAlone && !ways.value,
    }
  })

  const fee = computed({
    get: () => typedFee.value ?? String(Number(settingOf('auto_delivery_fee')) || 0),
    set: (text) => (typedFee.value = text),
  })

  return {
    state,
    load,
    rows,
    settingOf,
    updateConfig,
    types: computed(() =>
      Object.entries(ways.value ?? {})
        .reverse()
        .map(([value, name]) => ({ value, text: textOf(name) })),
    ),
    updateConfigType(way: Code): void {
      if (way !== DADA) updateConfig('auto_delivery_fee', '')
      updateConfig('auto_delivery_way', String(way))
    },
    fee,
    asFee: (text: string) => asAmount(text.replace('-', '')),
    saveFee(): void {
      // An untouched 0 stands for no limit. Written as a limit, it would stop every automatic delivery.
      const standsForNone = typedFee.value === undefined && !Number(settingOf('auto_delivery_fee'))
      if (!standsForNone) updateConfig('auto_delivery_fee', fee.value && String(Number(fee.value)))
      typedFee.value = undefined
    },
    finishConfig: () => back(),
  }
}

import { computed, shallowRef } from 'vue'
import { unionMerchantId } from '@/session/user'
import { onEnter } from '@/ui/navigation'
import { textOf } from '@/ui/text'
import { latest } from '@/ui/waiting'
import { gateWayDic } from './registration/gateways'
import { askDetail, isSubmitted, statusAt } from './registration/loaders'
import { currentGateway, readMerchant, updateMerchantGateWay } from './registration/registration'

const NOT_STARTED = { status: '0', statusName: '待填写基本资料' }

export function gateWayListCtrl() {
  const newest = latest()
  /** Unset while it is loading. */
  const answer = shallowRef<Awaited<ReturnType<typeof askDetail>>>()

  async function load(): Promise<void> {
    const wanted = newest()
    answer.value = undefined
    const given = await askDetail({ merchantid: unionMerchantId(), gateway: currentGateway() }, { wanted })
    if (given.outcome !== 'dropped') answer.value = given
  }
  onEnter(load)

  const state = computed(() => (!answer.value ? 'loading' : answer.value.outcome === 'lost' ? 'failed' : 'done'))

  const gateways = computed(() =>
    gateWayDic.map((gateway) => {
      const given = answer.value
      const status = given?.outcome === 'done' ? statusAt(given.reply, gateway.code) : NOT_STARTED
      const readOnly = isSubmitted(status)
      return {
        ...gateway,
        statusName: textOf(status?.statusName),
        readOnly,
        open: () => (readOnly ? readMerchant : updateMerchantGateWay)(gateway.code, gateway.keyName),
      }
    }),
  )

  return { state, load, gateways }
}

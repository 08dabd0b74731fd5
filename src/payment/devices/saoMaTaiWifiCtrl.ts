/*
 * Turns a network's name and password, or the choice of none, into the text for the counter device
 * and remembers that choice.
 */
import { reactive, shallowRef, watch } from 'vue'
import { passes } from '@/ui/forms/formRules'
import { passwordOf, payloadOf, rememberNetwork, storedNetwork } from './wifiConfig'

export function saoMaTaiWifiCtrl() {
  const stored = storedNetwork()
  const isOn = shallowRef(!!stored)
  const network = reactive({ name: stored?.name ?? '', password: '' })
  const payload = shallowRef('')

  // A password typed before the stored one arrives is kept.
  if (stored) void passwordOf(stored).then((password) => (network.password ||= password))
  // Clears at once, so a later flush can't wipe a newly generated payload.
  watch(isOn, () => (payload.value = ''), { flush: 'sync' })

  function generateScanCode(): void {
    if (isOn.value && !passes([network.name, 'WIFI名称不能为空'], [network.password, 'WIFI密码不能为空'])) return
    const chosen = isOn.value ? { ...network } : undefined
    payload.value = payloadOf(chosen)
    void rememberNetwork(chosen)
  }

  return { isOn, network, payload, generateScanCode }
}

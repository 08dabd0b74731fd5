/*
 * Runs the device check and shows its progress line by line. `runCheck` hands each result to
 * `update`, which merges it into `localCheckInfo`, and the computed lines follow. The stored copy
 * supplies the results of the last check at the start.
 */
import { computed, shallowRef } from 'vue'
import { hasCheckInfo, storeCheckInfo, storedCheckInfo, type CheckInfo } from '@/invoice/device/checkInfo'
import { isStoredDevice, storedDevice } from '@/invoiceGateway/storedDevice'
import { thisSession } from '@/session/session'
import { withLoading } from '@/ui/overlay'
import { showNotice } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { checkLines } from './checkLines'
import { runCheck } from './checkSteps'

/**
 * Empty text and not 0, because `checkLines` hides empty counts but shows a zero.
 */
const NO_COUNTS = { '026fp': '', '025fp': '', '004fp': '', '007fp': '' }
const UNTESTED = { isOnline: undefined, canInvoice: undefined, hasGoods: undefined, hasMoreInvoice: undefined }

export function functionCheckViewCtrl() {
  const device = storedDevice()
  if (!hasCheckInfo()) storeCheckInfo({})
  const localCheckInfo = shallowRef(storedCheckInfo())
  // A shallow ref notices only a new value, so the object is replaced and not changed in place.
  const update = (found: CheckInfo) => void (localCheckInfo.value = { ...localCheckInfo.value, ...found })

  const checkFunction = once(async () => {
    if (!Object.keys(device).length) return void showNotice('请先绑定开票设备')
    const sameSession = thisSession()
    // Old counts are cleared in the store before the run, so an abandoned check doesn't leave them
    // there.
    storeCheckInfo({ ...storedCheckInfo(), ...NO_COUNTS })
    update({ ...UNTESTED, ...NO_COUNTS, buttonName: '重新检测' })
    await withLoading('功能检测中...', () => runCheck(device.device, device.fplxes ?? [], update))
    // The results are stored only if the session and the device are still those the check began
    // with.
    if (sameSession() && isStoredDevice(device)) storeCheckInfo(localCheckInfo.value)
  })

  return {
    lines: computed(() => checkLines(localCheckInfo.value)),
    buttonName: computed(() => localCheckInfo.value.buttonName || '一键检测'),
    checkFunction,
  }
}

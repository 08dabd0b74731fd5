/*
 * Connects the printer page to the device scan: it asks for the location permission on entry, then
 * checks for a connected printer and scans, or goes back if permission is refused. A tap on a row
 * connects or disconnects by that device's state.
 */
import { computed, shallowRef } from 'vue'
import { askLocation } from '@/platform/native'
import { askTwice } from '@/platform/permission'
import { pendingPrint } from '@/state/pendingPrint'
import { back, onEnter, whileOpen } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { once } from '@/ui/waiting'
import { CAPTIONS, CONNECTED, isIOS, nearbyDevices, type BluetoothDevice } from './nearbyDevices'
import { connect, disconnect } from './pairing'

const PERMISSION = {
  again: '扫描蓝牙设备缺少定位权限，是否重新授权',
  settings: '应用缺少必要的定位权限，请在设置-权限中打开',
}

export function bluetoothMngCtrl(waiting: { printSimkeyInvoice?: boolean; printCodeInvoice?: boolean }) {
  const isOpen = whileOpen()
  const nearby = nearbyDevices(isOpen)
  const isPulled = shallowRef(false)

  async function askPermission(): Promise<void> {
    let tries = 0
    // The first try calls askLocation(1) under a loading overlay; a repeated one calls it without
    // an argument or overlay.
    const ask = () => (tries++ ? askLocation() : withLoading('', () => askLocation(1)))
    const granted = await askTwice(ask, PERMISSION)
    if (isOpen()) await (granted ? nearby.checkAndScan() : back())
  }

  onEnter(() => {
    if (waiting.printSimkeyInvoice) pendingPrint.printSimekyInvoiceAgain = true
    if (waiting.printCodeInvoice) pendingPrint.printCodeInvoiceAgain = true
    askPermission().catch(() => {})
    // checkAndScan doesn't scan on iOS, so the scan starts here.
    if (isIOS()) void nearby.scan()
  })

  return {
    paired: nearby.paired,
    rows: computed(() => nearby.devices.value.map((device) => ({ device, caption: CAPTIONS[device.state] }))),
    isPulled,
    // The pull ends at the scan's first result, or after ten seconds without one.
    async refresh() {
      await nearby.scanAnew()
      isPulled.value = false
    },
    choose: once((device: BluetoothDevice) => (device.state === CONNECTED ? disconnect : connect)(nearby, device)),
  }
}

import { computed, ref, shallowRef } from 'vue'
import { LocalStore } from '@/platform/LocalStore'
import { listenToBluetoothScan, readRecord } from '@/platform/native'
import { AliLogSrv } from '@/services/AliLogSrv'
import type { NativeResult } from '@/services/askNative'
import { asList } from '@/services/backend/asList'
import { reasonOf } from '@/services/backend/reply'
import { askConnectedPrinters, keepConnectedPrinter, type Printer } from '@/services/printer'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'

export interface BluetoothDevice extends Printer {
  state: number
}

export const [NOT_CONNECTED, CONNECTING, CONNECTED, DISCONNECTING] = [0, 1, 2, 3]
/** By state. A connected device's offers to disconnect it. */
export const CAPTIONS = ['未连接', '连接中', '断开', '断开中']

/** While bluetooth is off, each scan result asks for a check and each check for a scan. */
const MOST_RECHECKS = 3
const FIRST_RESULT_MS = 10_000

export const isIOS = () => LocalStore.get('PLAT') === 'IOS'

export const logFailure = (title: string, description: string) =>
  void AliLogSrv.logger(2, 5, { title, description, refer: { sceneEntry: 'bluetoothMngCtrl' } })

/** The paired printer and the devices that the scans find, for as long as `isOpen` holds. */
export function nearbyDevices(isOpen: () => boolean) {
  /** In the native side's order, by which it addresses them. */
  const devices = ref<BluetoothDevice[]>([])
  const shownPrinter = shallowRef<Partial<Printer>>({})
  /** False while a scan result would overwrite what a connect or disconnect has set. */
  const acceptsResults = shallowRef(true)
  let isBluetoothOff = false
  let rechecks = 0

  function storePrinter(printer: Partial<Printer>): void {
    LocalStore.setObject('bluetoothPrintDevice', printer)
    shownPrinter.value = printer
  }

  const checkAndScan = once(async () => {
    shownPrinter.value = {}
    isBluetoothOff = false
    const connected = await askConnectedPrinters()
    if (connected) {
      isBluetoothOff = connected.isOff && !isIOS()
      shownPrinter.value = connected.isOff
        ? LocalStore.getObject('bluetoothPrintDevice')
        : keepConnectedPrinter(connected.printers)
    }
    if (isOpen() && !isIOS()) void scan()
  })

  function take(reply: NativeResult): void {
    if (reply.result === 'timeout') logFailure('蓝牙设备初始化失败', '超时')
    if (reply.result === 'failed') {
      const message = reasonOf(reply, 'data') || '蓝牙设备初始化失败'
      logFailure('蓝牙设备初始化失败', message)
      devices.value = []
      void showAlert(message)
    }
    if (reply.result !== 'success') return
    const found = asList<BluetoothDevice>(reply.data).map((device) => ({ ...device, state: Number(device.state) || 0 }))
    if (found.length) devices.value = found
    if (isBluetoothOff && rechecks++ < MOST_RECHECKS) void checkAndScan()
  }

  /** Resolves at the scan's first result, also when that is ignored. */
  const scan = () =>
    new Promise<void>((resolve) => {
      setTimeout(resolve, FIRST_RESULT_MS)
      listenToBluetoothScan((text) => {
        resolve()
        const reply = readRecord<NativeResult>(text)
        if (reply && isOpen() && acceptsResults.value) take(reply)
      })
    })

  return {
    devices,
    paired: computed(() => shownPrinter.value.name),
    acceptsResults,
    isOpen,
    storePrinter,
    checkAndScan,
    scan,
    scanAnew() {
      rechecks = 0
      return scan()
    },
  }
}

export type NearbyDevices = ReturnType<typeof nearbyDevices>

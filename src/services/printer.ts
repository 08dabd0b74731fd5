import { shallowRef } from 'vue'
import { LocalStore } from '@/platform/LocalStore'
import { hasNativeSide, NativeBridge, readRecord } from '@/platform/native'
import { hideLoading, showLoading } from '@/ui/overlay'
import { isDone } from './backend/RequestSrvData'

/** A bluetooth printer as the phone reports it. */
export interface Printer {
  name: string
}

/** The printer that printing uses; an empty record while there is none. */
export const bluetoothPrintDevice = shallowRef<Partial<Printer>>({})

/** Keeps the stored printer only while it is connected; without a stored one the first that is connected is taken. */
export async function queryBluetoothConfig(): Promise<void> {
  if (!hasNativeSide()) return
  showLoading()
  bluetoothPrintDevice.value = {}
  try {
    const reply = readRecord(await NativeBridge.ask('bluetoothHasConnect', '1'))
    const connected: Printer[] = reply && isDone(reply) && Array.isArray(reply.result) ? reply.result : []
    const stored = LocalStore.getObject<Printer>('bluetoothPrintDevice')
    const isConnected = connected.some(({ name }) => name === stored.name)
    const printer = (stored.name ? isConnected && stored : connected[0]) || {}
    LocalStore.setObject('bluetoothPrintDevice', printer)
    bluetoothPrintDevice.value = printer
  } catch {
    // The stored printer stays as it is.
  }
  hideLoading()
}

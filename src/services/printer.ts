import { shallowRef } from 'vue'
import { LocalStore } from '@/platform/LocalStore'
import { hasNativeSide, NativeBridge, readRecord } from '@/platform/native'
import { always, ask } from './ask'
import { asList } from './backend/asList'
import { isDone } from './backend/reply'

/** A bluetooth printer as the phone reports it. */
export interface Printer {
  name: string
}

/** What is said when a print was neither confirmed nor refused. */
export const PRINT_UNKNOWN = '打印结果未知，请查看打印机'

/** The printer that printing uses; an empty record while there is none. */
export const bluetoothPrintDevice = shallowRef<Partial<Printer>>({})

/** What is connected to the phone; nothing when the native side doesn't say. */
export async function askConnectedPrinters(): Promise<{ printers: Printer[]; isOff: boolean } | undefined> {
  const answer = await ask(NativeBridge.ask('bluetoothHasConnect', '1'), {
    loading: true,
    done: always,
    wanted: always,
  })
  if (answer.outcome !== 'done') return undefined
  const reply = readRecord(answer.reply) ?? {}
  return { printers: isDone(reply) ? asList<Printer>(reply.result) : [], isOff: String(reply.code) === '1' }
}

/**
 * Keeps the stored printer only while it is connected; without a stored one the first that is connected is taken.
 * With `keepsStored` a printer that isn't connected stays in the store.
 */
export function keepConnectedPrinter(connected: Printer[], { keepsStored = false } = {}): Partial<Printer> {
  const stored = LocalStore.getObject<Printer>('bluetoothPrintDevice')
  const isConnected = connected.some(({ name }) => name === stored.name)
  const printer = (stored.name ? isConnected && stored : connected[0]) || {}
  if (!keepsStored || !stored.name) LocalStore.setObject('bluetoothPrintDevice', printer)
  return (bluetoothPrintDevice.value = printer)
}

/** Learns which printer is there to print on. */
export async function queryBluetoothConfig(options?: { keepsStored?: boolean }): Promise<void> {
  if (!hasNativeSide()) return
  bluetoothPrintDevice.value = {}
  const connected = await askConnectedPrinters()
  if (connected) keepConnectedPrinter(connected.printers, options)
}

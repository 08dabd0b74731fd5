/*
 * Lists, pairs and parts the simulated printer's devices. The index for connecting and
 * disconnecting is a position in printer.devices, the order in which bluetoothList sends them.
 */
import type { Inside } from '../plugin.ts'

const FAILED = { result: 'failed' }

/** The native actions that find and pair printers. */
export const bluetooth = ({ printer }: Inside) => ({
  bluetoothHasConnect: () =>
    printer.isBluetoothOn ? { code: '0', result: printer.connected().map(({ name }) => ({ name })) } : { code: '1' },

  /** Sends the whole list again for each device found. */
  bluetoothList(_: string, tell: (reply: object) => void): void {
    if (!printer.isBluetoothOn) return tell({ result: 'failed', data: '蓝牙未打开，请先打开蓝牙' })
    const data = printer.devices.map(({ name, state }) => ({ name, state }))
    // Three devices give three replies, with one, two and three entries.
    data.forEach((_, at) => tell({ result: 'success', data: data.slice(0, at + 1) }))
  },

  bluetoothConnect(index: number) {
    const device = printer.devices[index]
    if (!device || !printer.isBluetoothOn) return FAILED
    // A device that is no printer is refused before its state changes.
    if (!device.isPrinter) return { result: 'Refused' }
    device.state = 2
    // Called after the state is set, so that listeners read the new one.
    printer.changed()
    return { result: 'success', data: '2' }
  },

  bluetoothDisconnect(index: number) {
    const device = printer.devices[index]
    if (!device) return FAILED
    device.state = 0
    printer.changed()
    return { result: 'success', data: '0' }
  },
})

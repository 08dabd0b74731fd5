/** A bluetooth device within reach. `state` is 0 or, while it is connected, 2. */
export interface NearbyDevice {
  name: string
  state: number
  isPrinter: boolean
}

/** One strip of paper. */
export interface Printout {
  title: string
  lines: string[]
  /** What its QR code holds. */
  code?: string
}

/** The receipt printers around the phone, and what they printed. */
export function createPrinter() {
  let watch = () => {}
  const printer = {
    isBluetoothOn: true,
    hasPaper: true,
    devices: [
      { name: 'PT-210', state: 2, isPrinter: true },
      { name: 'BT-58 后厨', state: 0, isPrinter: true },
      { name: '小雨的耳机', state: 0, isPrinter: false },
    ] as NearbyDevice[],
    /** Newest first. */
    printed: [] as Printout[],
    onChange: (listener: () => void) => void (watch = listener),
    changed: () => watch(),
    connected: (): NearbyDevice[] => (printer.isBluetoothOn ? printer.devices.filter(({ state }) => state === 2) : []),

    /** Gives the reply of a native action that prints. */
    print(printout: Printout, isBuiltIn = false): { result: string; msg?: string } {
      if (!isBuiltIn && !printer.connected().length) return { result: 'needconnect' }
      if (!printer.hasPaper) return { result: 'failed', msg: '打印机缺纸' }
      printer.printed.unshift(printout)
      watch()
      return { result: 'success' }
    },
  }
  return printer
}

export type Printer = ReturnType<typeof createPrinter>

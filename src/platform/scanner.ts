import { registerPlugin } from '@capacitor/core'
import { inOwnScreen } from './ownScreens'

/** What the scanner's own screen shows beside the camera. */
export interface ScanLook {
  style?: string
  naviTitle?: string
  type?: string
  actualAmt?: string
}

interface Scanner {
  scan(look: ScanLook): Promise<{ text?: string; cancelled?: boolean | number }>
}

const plugin = registerPlugin<Scanner>('BarcodeScanner')

/**
 * Reads a barcode or QR code. Resolves with its text, or with nothing when the user gives up; rejects when the scanner
 * fails or the phone has none.
 */
export async function scan(look: ScanLook = {}): Promise<string | undefined> {
  const { text = '', cancelled } = await inOwnScreen(() => plugin.scan(look))
  return Number(cancelled) === 1 ? undefined : text
}

import type { Plugin } from '../phone.ts'

/** Nothing lies before the camera until somebody puts it there. */
export const BarcodeScanner: Plugin = () => ({
  scan: () => ({ text: '', cancelled: true }),
})

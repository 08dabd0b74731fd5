import type { Plugin } from '../plugin.ts'

/** Only the customer's pay code lies before the camera until somebody puts something else there. */
export const BarcodeScanner: Plugin = ({ customer }) => ({
  scan: (look) => ({ text: customer.codeFor(look), cancelled: !customer.codeFor(look) }),
})

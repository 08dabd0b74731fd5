import type { Plugin } from '../plugin.ts'

/** The scanner reads the customer's pay code unless another code is set. */
export const BarcodeScanner: Plugin = ({ customer }) => ({
  scan: (look) => ({ text: customer.codeFor(look), cancelled: !customer.codeFor(look) }),
})

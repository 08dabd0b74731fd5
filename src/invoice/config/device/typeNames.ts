import { BOX, canInvoiceFplx, CLOUD_PRINTER, isIssuable } from '@/invoice/device/issuableTypes'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isVaziPlat, type Code } from '@/session/user'

/** The names of the offered types that a device of this kind can issue, one on each line. */
export function typeLines(devicetype: Code, offered: string[]): string {
  const config = { hasConfig: true, devicetype, fplxes: offered }
  const lines: [name: string, canIssue: boolean][] = [
    ['增值税普通发票（卷式）', canInvoiceFplx(config, CLOUD_PRINTER, INVOICE_TYPE.roll)],
    ['增值税普通发票（电子发票）', isIssuable(config, INVOICE_TYPE.electronic)],
    ['增值税普通发票（平推票）', canInvoiceFplx(config, BOX, INVOICE_TYPE.ordinary)],
    ['增值税专用发票（平推票）', canInvoiceFplx(config, BOX, INVOICE_TYPE.special)],
    ['增值税专用发票（电子）', isVaziPlat() && canInvoiceFplx(config, BOX, INVOICE_TYPE.electronicSpecial)],
  ]
  return lines
    .filter(([, canIssue]) => canIssue)
    .map(([name]) => name)
    .join('\n')
}

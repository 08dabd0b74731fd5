import type { InvoiceDeviceConfig } from '@/invoiceGateway/storedDevice'
import { is, isNBGXUser } from '@/session/user'
import { textOf } from '@/ui/text'

export type ReportingDevice = Partial<InvoiceDeviceConfig>

/** A tax disk, as against a server that holds many and has a clock of its own. */
export const isDisk = ({ sblx }: ReportingDevice) => is(sblx, '', '0')

/** The number under which a device reports: on a server, the taxpayer's number and the disk's. */
export function deviceNumber(record: ReportingDevice): string | undefined {
  const { device, nsrsbh, sksbbh } = record
  return isNBGXUser() || isDisk(record) || !textOf(sksbbh) ? device : `${nsrsbh}~~${sksbbh}`
}

import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import type { InvoiceDeviceConfig } from '@/invoiceGateway/storedDevice'
import { is, isNingboUser } from '@/session/user'

export type StoredDevice = Partial<InvoiceDeviceConfig>

export const CLOUD_PRINTER = '1'
export const BOX = '2'

export const hideInvoiceFplx = ({ fplxes }: StoredDevice, fplx: string) => !fplxes?.includes(fplx)

/** Whether the device can issue a type that is meant for this kind of device. A tax server stands for both kinds. */
export function canInvoiceFplx(
  config: StoredDevice,
  devicetype: typeof CLOUD_PRINTER | typeof BOX,
  fplx: string,
): boolean {
  if (!config.hasConfig || hideInvoiceFplx(config, fplx)) return false
  if (is(config.devicetype, CLOUD_PRINTER, BOX)) return is(config.devicetype, devicetype)
  return !(isNingboUser() && fplx === INVOICE_TYPE.roll)
}

export const isIssuable = (config: StoredDevice, fplx: string) =>
  canInvoiceFplx(config, CLOUD_PRINTER, fplx) || canInvoiceFplx(config, BOX, fplx)

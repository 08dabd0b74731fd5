import { TYPE } from '@/invoice/gateway/invoiceTypes'
import type { InvoiceDeviceConfig } from '@/invoice/gateway/storedDevice'
import { is, isNingboUser } from '@/session/user'

export type Config = Partial<InvoiceDeviceConfig>

export const CLOUD_PRINTER = '1'
export const BOX = '2'

export const hideInvoiceFplx = ({ fplxes }: Config, fplx: string) => !fplxes?.includes(fplx)

/** Whether the device can issue a type that is meant for this kind of device. A tax server stands for both kinds. */
export function canInvoiceFplx(config: Config, devicetype: typeof CLOUD_PRINTER | typeof BOX, fplx: string): boolean {
  if (!config.hasConfig || hideInvoiceFplx(config, fplx)) return false
  if (is(config.devicetype, CLOUD_PRINTER, BOX)) return is(config.devicetype, devicetype)
  return !(isNingboUser() && fplx === TYPE.roll)
}

export const isIssuable = (config: Config, fplx: string) =>
  canInvoiceFplx(config, CLOUD_PRINTER, fplx) || canInvoiceFplx(config, BOX, fplx)

import type { Code } from '@/account/user'

/** The merchant's chosen tax device, stored under `invoice_device_config`. */
export interface InvoiceDeviceConfig {
  hasConfig: boolean
  device: string
  devicetype: Code
  sblx: Code
  fplxes: string[]
  nsrsbh: string
  nsrmc: string
  sksbbh: string
}

/** Finds the merchant's tax device after a login when none is stored. */
export async function setDefaultInvoiceDevice(_merchantId: Code): Promise<void> {}

/** Learns which kind of user of the Ningbo platform the merchant is. */
export async function getNBUserType(_nsrsbh: string, _orgid: Code): Promise<void> {}

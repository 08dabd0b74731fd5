import { shallowRef } from 'vue'
import { LocalStore } from '@/platform/LocalStore'
import { readRecord } from '@/platform/native'
import type { SettingsReply } from '@/services/MerchantService'
import { isNingboUser, isRiziUser, type Code } from '@/session/user'
import { showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { typeCodes } from './invoiceDictionary'

/** The merchant's chosen tax device, stored under `invoice_device_config`. */
export interface InvoiceDeviceConfig {
  hasConfig: boolean
  device: string
  devicetype: Code
  sblx: Code
  fplxes: string[]
  nsrsbh: string
  nsrmc?: string
  sksbbh: string
}

/** The same choice as the server keeps it, for the merchant or for a store. */
export type ServerDevice = Omit<InvoiceDeviceConfig, 'hasConfig' | 'device'> & { jsbh: string }

/** What the server's copy is called among the merchant's settings. */
export const SERVER_COPY = 'vovudoru_invoice_device'

/** The device in an answer of `MerchantService.queryConfig`, if there is one. */
export function serverDevice(config: Partial<SettingsReply>): ServerDevice | undefined {
  const device = readRecord<ServerDevice>(config.data?.[SERVER_COPY])
  return device && withTypeList(device)
}

export const storedDevice = () => withTypeList(LocalStore.getObject<InvoiceDeviceConfig>('invoice_device_config'))

const withTypeList = <Device extends { fplxes?: string[] }>(device: Device): Device =>
  device.fplxes === undefined ? device : { ...device, fplxes: typeCodes(device.fplxes) }

/** Devices that share a number are told apart by their disks, where both are known. */
export function isStoredDevice({ device, sksbbh }: Partial<InvoiceDeviceConfig>): boolean {
  const stored = storedDevice()
  const [disk, storedDisk] = [textOf(sksbbh), textOf(stored.sksbbh)]
  return device === stored.device && (!disk || !storedDisk || disk === storedDisk)
}

/** Counts the calls of {@link storeDevice}, for a screen that shows the device. */
export const deviceChanges = shallowRef(0)

/** The result of the device check goes with the device that it was made for. */
export function storeDevice({ jsbh, devicetype, sblx, fplxes, nsrsbh, nsrmc, sksbbh }: ServerDevice): void {
  const device: InvoiceDeviceConfig = { hasConfig: true, device: jsbh, devicetype, sblx, fplxes, nsrsbh, nsrmc, sksbbh }
  if (!isStoredDevice(device)) LocalStore.remove('localCheckInfo')
  LocalStore.setObject('invoice_device_config', device)
  deviceChanges.value++
}

/** For a store without a tax device: only the head office can set one up. */
export const StoreInvoiceConfigTips = () => void showNotice('请联系总部管理员设置开票设备')

/** Whether invoices are only applied for here, and issued and printed by a PC at the tax server. */
export function isApply(): boolean {
  const boxOrPrinter = ['1', '2'].includes(String(storedDevice().devicetype))
  return !boxOrPrinter && (isNingboUser() || isRiziUser())
}

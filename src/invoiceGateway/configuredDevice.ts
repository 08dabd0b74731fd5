import { ask, type AskResult, type AskOptions } from '@/services/ask'
import type { ServerReply } from '@/services/backend/reply'
import { isStore, MerchantService, type SettingsReply } from '@/services/MerchantService'
import {
  getQdStoreId,
  isEmployee,
  isOwnPlatform,
  isPartnerPlatform,
  platformMerchantId,
  user,
  type Code,
} from '@/session/user'
import { serverDevice, storeDevice, storedDevice, StoreInvoiceConfigTips } from './storedDevice'

export const UPDATING_DEVICE = '正在更新开票信息，请稍候...'

export const hasStoredDevice = () => Object.keys(storedDevice()).length > 0
export const hasDeviceNumber = () => !!storedDevice().device

/** The store whose device the account uses. Empty for a merchant of our own platform. */
export const configurationStoreId = () =>
  (isPartnerPlatform() ? user().xml?.storeid : isOwnPlatform() && isEmployee() ? user().storeId : '') ?? ''

/** The store that an account of the partner's platform belongs to. Empty for everybody else. */
export const partnerStoreId = (): Code => (isStore(getQdStoreId()) ? getQdStoreId() : '')

interface Options extends Omit<AskOptions<ServerReply<SettingsReply>>, 'read'> {
  storeId?: Code
}

/**
 * Fetches the device that the server keeps for the merchant or store, and stores it unless one is stored by then.
 * The reply is the stored record. Without any device, whoever has no store is told to ask the head office.
 */
export async function fetchConfiguredDevice({ storeId = configurationStoreId(), ...options }: Options = {}): Promise<
  AskResult<ReturnType<typeof storedDevice> | undefined>
> {
  const answer = await ask(MerchantService.queryConfig(platformMerchantId() ?? '', storeId), options)
  if (answer.outcome !== 'done') return answer
  if (!hasStoredDevice()) {
    const device = serverDevice(answer.reply)
    if (device) storeDevice(device)
    else if (!storeId) StoreInvoiceConfigTips()
  }
  return { outcome: 'done', reply: hasStoredDevice() ? storedDevice() : undefined }
}

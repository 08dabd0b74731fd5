import { thisSession } from '@/account/session'
import { getMerchantId, user, type Code } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { askDeviceId, NativeBridge } from '@/platform/native'
import { RequestSrvData, type ServerReply } from './backend/RequestSrvData'

/** What the back end knows of this phone as a payment terminal of the signed-in merchant. */
export interface PosInfo {
  outMerchantId: string
  mchntFullName: string
  platform: Code
  merchant_config: Record<string, string>
  level_1: Code
  needReUpload: unknown
}

const POS_INFO = 'posinfo_g'
const POS_INFO_OWNER = 'posinfo_g_merchantId'

/** The stored record, or an empty one when it belongs to another merchant. */
export function storedPosInfo(): ServerReply<PosInfo> {
  const record = LocalStore.getObject<PosInfo>(POS_INFO)
  const owner = LocalStore.get(POS_INFO_OWNER)
  // Older versions stored no owner. Whoever stays signed in through the update must still be able to take payments.
  const isOwn = owner ? owner === String(getMerchantId()) : record.outMerchantId === user().outMerchantId
  return isOwn ? record : {}
}

/** Registers the phone as a terminal of the merchant and uploads the merchant's key. */
export async function posInfo(request: { unionMerchantId: Code }): Promise<void> {
  const same = thisSession()
  const device = await askDeviceId().catch((error) => void console.debug('No device id:', String(error)))
  if (!device || 'refused' in device || !same()) return
  const fields = { ...request, device_id: device.id, merchantInput: device.id }
  const reply = await RequestSrvData.post<PosInfo>(fields, 'Pos_Info')
  if (!same()) return
  // A failure is stored as well: without an `outMerchantId` the cashier takes no payments.
  LocalStore.setObject(POS_INFO, reply)
  LocalStore.set(POS_INFO_OWNER, request.unionMerchantId)
  await merchantPubkeyUpload(fields, reply.needReUpload)
}

/** Uploads the key that the native side holds. True after the upload, whatever its outcome; false when nothing was sent. */
export async function merchantPubkeyUpload(request: Record<string, unknown>, needReUpload?: unknown): Promise<boolean> {
  const same = thisSession()
  try {
    const key = await NativeBridge.ask('getMerchantPubkey', needReUpload)
    if (!same()) return false
    await RequestSrvData.post({ ...request, key }, 'Merchant_Pubkey_Upload')
    return true
  } catch (error) {
    console.debug('No merchant key:', String(error))
    return false
  }
}

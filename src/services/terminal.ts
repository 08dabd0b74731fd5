import { askDeviceId, NativeBridge } from '@/platform/native'
import { ownRecord } from '@/session/ownRecord'
import { thisSession } from '@/session/session'
import { user, type Code } from '@/session/user'
import { ask } from './ask'
import type { ServerReply } from './backend/reply'
import { RequestSrvData } from './backend/RequestSrvData'
import { AccountCenter } from './operations/AccountCenter'

/** What the back end knows of this phone as a payment terminal of the signed-in merchant. */
export interface PosInfo {
  outMerchantId: string
  mchntFullName: string
  platform: Code
  merchant_config: Record<string, string>
  level_1: Code
  needReUpload: unknown
}

// Older versions stored no owner. A merchant who stays signed in through the update must still take payments.
const stored = ownRecord<ServerReply<PosInfo>>('posinfo_g', (record) => record.outMerchantId === user().outMerchantId)

/** The signed-in merchant's terminal record, or an empty one. */
export const storedPosInfo = () => stored.get()

/** Registers the phone as a terminal of the merchant and uploads the merchant's key. */
export async function posInfo(request: { unionMerchantId: Code }): Promise<void> {
  const same = thisSession()
  const device = await askDeviceId().catch((error) => void console.debug('No device id:', String(error)))
  if (!device || 'refused' in device || !same()) return
  const fields = { ...request, device_id: device.id, merchantInput: device.id }
  const answer = await ask(AccountCenter.getPosInfo(fields))
  if (answer.outcome === 'dropped') return
  // A refusal replaces the record, and the cashier then takes no payments. A lost request changes nothing.
  const reply = answer.outcome === 'lost' ? undefined : answer.reply
  if (reply) stored.set(reply, request.unionMerchantId)
  await merchantPubkeyUpload(fields, reply?.needReUpload)
}

/** Uploads the key that the native side holds. True after the upload, whatever its outcome; false when nothing was sent. */
export async function merchantPubkeyUpload(request: Record<string, unknown>, needReUpload?: unknown): Promise<boolean> {
  const same = thisSession()
  try {
    const key = await NativeBridge.ask('getMerchantPubkey', needReUpload)
    if (key === undefined || !same()) return false
    await RequestSrvData.post({ ...request, key }, 'Merchant_Pubkey_Upload')
    return true
  } catch (error) {
    console.debug('No merchant key:', String(error))
    return false
  }
}

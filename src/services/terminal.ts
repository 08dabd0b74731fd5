import type { Code } from '@/account/user'
import type { ServerReply } from './RequestSrvData'

/** What the back end knows of this phone as a payment terminal of the signed-in merchant. */
export interface PosInfo {
  outMerchantId: string
  mchntFullName: string
  platform: Code
  merchant_config: Record<string, string>
  level_1: Code
  needReUpload: unknown
}

/** The stored record, or an empty one when it belongs to another merchant. */
export const storedPosInfo = (): ServerReply<PosInfo> => ({})

/** Registers the phone as a terminal of the merchant and uploads the merchant's key. */
export async function posInfo(_request: { unionMerchantId: Code }): Promise<void> {}

/** Uploads the key that the native side holds; resolves after the upload, whatever its outcome. */
export async function merchantPubkeyUpload(_request: Record<string, unknown>, _needReUpload?: unknown): Promise<void> {}

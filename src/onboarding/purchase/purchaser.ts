import { isOwnPlatform, unionMerchantId, user } from '@/session/user'

const PARTNER_CHANNEL = 2

/** Who buys, as the purchase requests name the signed-in merchant. */
export function PurchaserIdentity() {
  const { channelId, id, merchant_info, name, xml } = user()
  const merchantId = unionMerchantId()
  return isOwnPlatform()
    ? { merchantId, channelId, merchantName: merchant_info?.name, userId: id, account: merchant_info?.email }
    : { merchantId, channelId: PARTNER_CHANNEL, merchantName: name, userId: xml?.userid, account: xml?.username }
}

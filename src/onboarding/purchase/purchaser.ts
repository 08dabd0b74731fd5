/*
 * Picks the identity that purchase requests carry: accounts of the own platform use
 * `merchant_info` and their channel, others the `xml` fields and a fixed channel.
 */
import { isOwnPlatform, unionMerchantId, user } from '@/session/user'

const PARTNER_CHANNEL = 2

/** The signed-in merchant's fields in purchase requests. */
export function PurchaserIdentity() {
  const { channelId, id, merchant_info, name, xml } = user()
  const merchantId = unionMerchantId()
  return isOwnPlatform()
    ? { merchantId, channelId, merchantName: merchant_info?.name, userId: id, account: merchant_info?.email }
    : { merchantId, channelId: PARTNER_CHANNEL, merchantName: name, userId: xml?.userid, account: xml?.username }
}

import { isOwnPlatform, user } from '@/session/user'

/** The merchant's id on its platform. Unlike `platformMerchantId`, an account without `isKV` counts as the partner's. */
export const unionMerchantId = () => (isOwnPlatform() ? user().merchant_info?.merchantid : user().qdMerchantId)

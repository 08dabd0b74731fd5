/*
 * Chooses the staff operations that fit the account's platform, and requests the stores only while
 * none are held.
 */
import { getStores, storesList } from '@/merchant/stores'
import { isOwnPlatform, unionMerchantId } from '@/session/user'
import { ownStaff } from './ownStaff'
import { partnerStaff } from './partnerStaff'

export const staffPlatform = () => (isOwnPlatform() ? ownStaff : partnerStaff)

export const fetchMissingStores = () => void (storesList.value.length || getStores(unionMerchantId()))

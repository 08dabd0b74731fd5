/*
 * Offers the platforms to which the chosen store can be bound. `Jump` opens the platform's binding
 * address, or the Dada screen for the entry without one.
 */
import type { Store } from '@/merchant/stores'
import { CommonTools } from '@/services/CommonTools'
import { isMerchant } from '@/session/user'
import { go } from '@/ui/navigation'
import { leaveUnless } from '../shared/leaveUnless'
import { DADA, TAKE_OUT_PLATFORMS } from './platforms'

const platforms = [...TAKE_OUT_PLATFORMS, DADA]

export function orderPlatform(store: Store | undefined) {
  leaveUnless(() => store && isMerchant())

  /** The platforms are numbered from 1. */
  function Jump(number: number): void {
    // Dada comes last, so 4 finds it; 0 or 5 finds nothing and ends the call.
    const platform = platforms[number - 1]
    if (!platform || !store) return
    if (platform.bindingPage) CommonTools.openOuterURL(platform.bindingPage(store))
    else void go('order-dada', { storeId: store.unionStoreId })
  }

  return { platforms, Jump }
}

import { loginCrispelStore } from '@/account/partnerMall'
import { LocalStore } from '@/platform/LocalStore'
import { thisSession } from '@/session/session'
import type { Code } from '@/session/user'
import { getAliasAndTags, onTagsWithAlias } from './audience'
import { onOpenNotification, onReceiveMessage, onReceiveNotification } from './dispatch'
import { initiate, resumePush, setPaymentVoiceAlertsFlag } from './JPushService'
import { quietly, sdk } from './sdk'

/** Turns push on for the signed-in user, the partner mall's sign-on included. */
export async function jpushResume(merchantId: Code): Promise<void> {
  const same = thisSession()
  await getAliasAndTags()
  if (!same()) return
  void loginCrispelStore(merchantId)
  startPush()
  setPaymentVoiceAlertsFlag(LocalStore.get('paymentVoiceAlertsFlag') === '0' ? 0 : 1)
}

let isListening = false

/** Starts push with the alias and tags that are stored, and listens to it from then on. */
export function startPush(): void {
  resumePush()
  initiate()
  if (isListening) return
  isListening = true
  void quietly(sdk.addListener('audienceSet', onTagsWithAlias))
  void quietly(sdk.addListener('notificationOpened', onOpenNotification))
  void quietly(sdk.addListener('notificationReceived', onReceiveNotification))
  void quietly(sdk.addListener('messageReceived', onReceiveMessage))
}

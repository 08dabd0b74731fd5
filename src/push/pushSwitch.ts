import { loginCrispelStore } from '@/merchant/partnerMall'
import { LocalStore } from '@/platform/LocalStore'
import type { StoredKey } from '@/platform/storedKeys'
import { thisSession } from '@/session/session'
import type { Code } from '@/session/user'
import { getAliasAndTags, onTagsWithAlias } from './audience'
import { initiate, resumePush, setPaymentVoiceAlertsFlag } from './JPushService'
import { catchToDebugLog, sdk } from './sdk'

/** Turns push on for the signed-in user, the partner mall's sign-on included. */
export async function jpushResume(merchantId: Code): Promise<void> {
  const same = thisSession()
  await getAliasAndTags()
  if (!same()) return
  void loginCrispelStore(merchantId)
  startPush()
  setPaymentVoiceAlertsFlag(wantsMessages('paymentVoiceAlertsFlag') ? 1 : 0)
}

let isListening = false
let listenToMessages = () => {}

/** The shell connects what handles messages here. It is called when push first starts. */
export const onFirstPushStart = (listen: () => void) => void (listenToMessages = listen)

/** Starts push with the alias and tags that are stored, and listens to it from then on. */
export function startPush(): void {
  resumePush()
  initiate()
  if (isListening) return
  isListening = true
  void catchToDebugLog(sdk.addListener('audienceSet', onTagsWithAlias))
  listenToMessages()
}

/** Whether the user wants the messages of this setting. They are on until switched off. */
export const wantsMessages = (setting: StoredKey) => LocalStore.get(setting) !== '0'

import { platform } from '@/platform/native'
import { inOwnScreen } from '@/platform/ownScreens'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { initAliasAndTags, clearAliasAndTags } from './audience'
import { catchToDebugLog, sdk } from './sdk'

const MOST_REQUERIES = 11

let getRegistrationIDCount = 0

/** Starts the push service and registers the phone with it. */
export function initiate(): void {
  void catchToDebugLog(sdk.startJPush())
  if (platform() === 'ANDROID') void catchToDebugLog(askForNotifications())
  void getRegistrationID()
  setTimeout(initAliasAndTags, 2000)
  void catchToDebugLog(sdk.setDebugMode({ debugMode: false }))
  void catchToDebugLog(sdk.setStatisticsReporting({ on: false }))
}

/** From Android 13 on, notifications need a permission. `requestPermissions` never answers once that is granted. */
const askForNotifications = once(async () => {
  const { permission } = await sdk.checkPermissions()
  if (permission === 'prompt') await inOwnScreen(() => sdk.requestPermissions())
})

/** @public */
export async function getRegistrationID(): Promise<void> {
  const answer = await catchToDebugLog(sdk.getRegistrationID())
  if (answer) onGetRegistradionID(answer.registrationId)
}

/** The id is empty until the push service has registered the phone, which takes a while. */
function onGetRegistradionID(id: string | undefined): void {
  if (id) return
  if (getRegistrationIDCount < MOST_REQUERIES) {
    getRegistrationIDCount++
    setTimeout(getRegistrationID, 1000)
  } else {
    void showAlert('推送设置异常,如要获取准确系统通知,请重启客户端')
  }
}

export const resumePush = () => void catchToDebugLog(sdk.resumePush())
/** @public */
export const stopPush = () => void catchToDebugLog(sdk.stopPush())
/** @public */
export const isPushStopped = async () => (await catchToDebugLog(sdk.isPushStopped()))?.stopped

/** Turns push off for this phone. */
export function jpushStop(): void {
  clearAliasAndTags()
  stopPush()
}

const setBadge = (badge: number) => void catchToDebugLog(sdk.setBadgeNumber({ badge }))
export const clearBadge = () => setBadge(0)
export const reduceBadge = () => changeBadge(-1)
/** @public */
export const increaseBadge = () => changeBadge(1)

async function changeBadge(by: number): Promise<void> {
  const answer = await catchToDebugLog(sdk.getBadgeNumber())
  if (answer) setBadge(Math.max(0, Number(answer.badge) + by))
}

/** Whether the phone says aloud what was paid: 1 or 0. */
export const setPaymentVoiceAlertsFlag = (flag: 0 | 1) => void catchToDebugLog(sdk.setPaymentVoiceAlertsFlag({ flag }))
/** @public */
export const getPaymentVoiceAlertsFlag = async () => (await catchToDebugLog(sdk.getPaymentVoiceAlertsFlag()))?.flag

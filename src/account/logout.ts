import { LocalStore } from '@/platform/LocalStore'
import { secureStore } from '@/platform/secureStore'
import { ACCOUNT_KEYS } from '@/platform/storedKeys'
import { jpushStop } from '@/push/JPushService'
import { beginSession } from '@/session/session'
import { sendUserinfo, user } from '@/session/user'
import { dropDialogs } from '@/ui/dialogs'
import { screens } from '@/ui/navigation'
import { dropLoading } from '@/ui/overlay'
import { dropPersonal, showToast } from '@/ui/popups'
import { checkAccount } from './remembered'
import { startOver } from './startOver'

/** Signs the user out and leaves nothing of the account behind; what lies in memory goes with the session. */
export function logoutUser(): void {
  LocalStore.remove(...ACCOUNT_KEYS)
  void secureStore.remove('smtWifiConfig')
  beginSession()
  dropDialogs()
  dropPersonal()
  dropLoading()
  void startOver(screens.current?.name === 'tab.management' ? 'tab.dash' : 'tab.management')
  void checkAccount()
  jpushStop()
  sendUserinfo()
  showToast('退出登录成功')
}

/** Signs out a user whom another app handed over; called when the user leaves the app. */
export function checkChannelUserAndLogout(): void {
  if (user().source === 'channelAuth') logoutUser()
}

import { LocalStore } from '@/platform/LocalStore'
import { secureStore } from '@/platform/secureStore'
import { jpushStop } from '@/push/JPushService'
import { beginSession } from '@/session/session'
import { sendUserinfo, user, USER_MODEL } from '@/session/user'
import { dropDialogs } from '@/ui/dialogs'
import { screens } from '@/ui/navigation'
import { dropLoading } from '@/ui/overlay'
import { dropPersonal, showToast } from '@/ui/popups'
import { checkAccount } from './remembered'
import { startOver } from './startOver'

/** What is stored of the account. All else outlives it, such as the remembered accounts and the phone's id. */
const ACCOUNT_KEYS = [
  USER_MODEL,
  'MERCHANT_INVOICE_STATUS',
  'MERCHANT_INVOICE_STATUS_STR',
  'MERCHANT_ORDER_STATUS',
  'MERCHANT_ORDER_STATUS_STR',
  'MERCHANT_TRANS_STATUS',
  'MERCHANT_TRANS_STATUS_STR',
  'invoice_device_config',
  'orginfo',
  'unionMerchantId_g',
  'alias',
  'tags',
  'merchant_config',
  'merchantDetail',
  'hasSqsl',
  'sqslData',
  'jurStr',
  'NB_USER_TYPE',
  'localCheckInfo',
  'LOGIN_USER',
  'invoiceQuota',
  'smtWifiConfig',
  'crispelStore',
  'userProperty',
  // Unless the next merchant's own settings arrive, these would silence their messages.
  'paymentMsg',
  'thirdOrderMsg',
]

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

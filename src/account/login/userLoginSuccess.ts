import { accountRemember } from '@/account/remembered'
import { fetchEmployeeJurisdiction, fixLocalstorageAfterNewVersion } from '@/account/rights'
import { getStaffInfoStatus } from '@/account/staffWatch'
import { startOver } from '@/account/startOver'
import { setDefaultInvoiceDevice } from '@/invoiceGateway/defaultDevice'
import { getServiceStatus } from '@/merchant/serviceStatus'
import { getChannelBdTel } from '@/merchant/supportLines'
import { LocalStore } from '@/platform/LocalStore'
import { jpushResume } from '@/push/pushSwitch'
import { AliLogSrv } from '@/services/AliLogSrv'
import { posInfo } from '@/services/terminal'
import { thisSession } from '@/session/session'
import { sendUserinfo, type Code } from '@/session/user'
import { hideDialog } from '@/ui/dialogs'
import { showToast } from '@/ui/popups'
import { fetchListsSoon, learnNingboUserType } from './accountData'
import { newLoginForm } from './loginForm'

/** What follows a login and a registration alike. */
export function setUpAccount(merchantId: Code | undefined, account?: string): void {
  fixLocalstorageAfterNewVersion()
  fetchEmployeeJurisdiction()
  void getStaffInfoStatus()
  accountRemember(account)
  newLoginForm()
  hideDialog('loginmodal')
  void getChannelBdTel()
  fetchListsSoon()
  sendUserinfo()
  LocalStore.set('unionMerchantId_g', merchantId)
}

/** What follows every login. Each step only starts its work, but some read what an earlier one has stored. */
export function userLoginSuccess(merchantId: Code, account?: string, callback?: () => void): void {
  const same = thisSession()
  showToast('登录成功')
  setUpAccount(merchantId, account)
  // A screen that the callback opened any sooner would cancel the opening of the home tab.
  void startOver('tab.dash').then(() => same() && callback?.())
  void jpushResume(merchantId)
  void posInfo({ unionMerchantId: merchantId })
  learnNingboUserType()
  void getServiceStatus(merchantId)
  void setDefaultInvoiceDevice(merchantId)
  void AliLogSrv.logger(0, 3, {
    title: '用户登录成功',
    description: '登录成功',
    refer: { sceneEntry: 'app', unionMerchantId: merchantId, email: account },
  })
}

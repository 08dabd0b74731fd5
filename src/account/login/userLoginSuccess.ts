import { accountRemember } from '@/account/remembered'
import { fetchEmployeeJurisdiction, fixLocalstorageAfterNewVersion } from '@/account/rights'
import { thisSession } from '@/account/session'
import { getStaffInfoStatus } from '@/account/staffWatch'
import { startOver } from '@/account/startOver'
import { isNingboPlat, isTaxOfficeUser, sendUserinfo, user, type Code } from '@/account/user'
import { getNBUserType, setDefaultInvoiceDevice } from '@/invoice/gateway/defaultDevice'
import { initConstans } from '@/merchant/dictionaries'
import { getLimitSearch } from '@/merchant/limits'
import { getServiceStatus } from '@/merchant/serviceStatus'
import { getChannelBdTel } from '@/merchant/supportLines'
import { LocalStore } from '@/platform/LocalStore'
import { jpushResume } from '@/push/pushSwitch'
import { AliLogSrv } from '@/services/AliLogSrv'
import { SERVER_ENV } from '@/services/configuration'
import { posInfo } from '@/services/terminal'
import { hideDialog } from '@/ui/dialogs'
import { showToast } from '@/ui/popups'
import { newLoginForm } from './loginForm'

/** What follows every login. Each step only starts its work, but some read what an earlier one has stored. */
export function userLoginSuccess(merchantId: Code, account?: string, callback?: () => void): void {
  showToast('登录成功')
  fixLocalstorageAfterNewVersion()
  fetchEmployeeJurisdiction()
  void getStaffInfoStatus()
  accountRemember(account)
  newLoginForm()
  hideDialog('loginmodal')
  void startOver('tab.dash')
  void jpushResume(merchantId)
  void getChannelBdTel()
  fetchListsSoon()
  sendUserinfo()
  LocalStore.set('unionMerchantId_g', merchantId)
  void posInfo({ unionMerchantId: merchantId })
  learnTaxOffice()
  void getServiceStatus(merchantId)
  void setDefaultInvoiceDevice(merchantId)
  void AliLogSrv.logger(0, 3, {
    title: '用户登录成功',
    description: '登录成功',
    refer: { sceneEntry: 'app', unionMerchantId: merchantId, email: account },
  })
  callback?.()
}

/** The report filters and the invoicing limits can wait until the first screen has what it needs. */
export function fetchListsSoon(): void {
  const same = thisSession()
  setTimeout(() => {
    if (!same()) return
    initConstans()
    void getLimitSearch()
  }, 2000)
}

/** These merchants belong to the tax office's organisation in Ningbo, which their login doesn't name. */
function learnTaxOffice(): void {
  if (!isTaxOfficeUser() && !isNingboPlat()) return
  const orgid = SERVER_ENV.ORGIDNINGBO
  LocalStore.setObject('orginfo', { orgid })
  const nsrsbh = user().merchant_info?.nsrsbh
  if (nsrsbh) void getNBUserType(nsrsbh, orgid)
}

import { getStaffInfoStatus } from '@/account/staffWatch'
import { userLogin } from '@/account/userLogin'
import { checkEmployeeJurisdiction2, isMerchant, isSignedIn, type Right } from '@/session/user'
import { showAlert } from '@/ui/popups'

/** Runs the action when somebody is signed in; otherwise opens the login dialog, if asked to, and drops the action. */
export function checklogin(showLogin: boolean, action?: () => void): void {
  if (isSignedIn()) action?.()
  else if (showLogin) userLogin()
}

/** Runs the action for the merchant's own account, and tells an employee that it isn't theirs. */
export function checkMerchant(action: () => void): void {
  if (isMerchant()) action()
  else void showAlert('请使用商户账号操作')
}

const REFUSALS = { 1: '该账号没有开票权限', 2: '该账号没有支付权限', 3: '该账号没有订单权限' }

/** Runs the action when the account holds the right, and says so when it doesn't. */
export function checkEmployeeJurisdiction(right: Right, action: () => void): void {
  void getStaffInfoStatus()
  if (checkEmployeeJurisdiction2(right)) action()
  else void showAlert(REFUSALS[right])
}

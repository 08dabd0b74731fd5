import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { isStore, MerchantService } from '@/services/MerchantService'
import { is, isEmployee, isOwnPlatform, isSignedIn, user, type Role } from '@/session/user'
import { showNotice } from '@/ui/popups'
import { logoutUser } from './logout'
import { userLogin } from './userLogin'

const EVERY_MS = 60_000

const isWatched = () => isOwnPlatform() && isEmployee()

/** Asks whether the employee's store, account and rights still stand, and signs the employee out when not. */
export async function getStaffInfoStatus(): Promise<void> {
  if (!isWatched()) return
  const { merchant_info, store_info, id, employee_roles } = user()
  const request = MerchantService.getStaffInfo({
    merchantId: merchant_info?.merchantid,
    storeId: store_info?.storeId,
    id,
  })
  const answer = await ask(request)
  // Of two answers that arrive together, the first has signed the employee out already.
  if (!isWatched() || answer.outcome !== 'done' || !answer.reply.result) return
  const { store_info: store, isenable, employee_roles: roles } = answer.reply.result
  if (is(store?.storeStatus, '1')) void checkStaffInfoFailed('您的所属门店已下线，请重新登录')
  else if (is(isenable, '0')) void checkStaffInfoFailed('您的账号已停用')
  else if (roles && differ(asList(roles), asList(employee_roles)))
    void checkStaffInfoFailed('您的账号权限已修改，请重新登录')
  else if (isOtherStore(store?.storeId, store_info?.storeId))
    void checkStaffInfoFailed('您的所属门店已变更，请重新登录')
}

function differ(now: Role[], before: Role[]): boolean {
  const lacks = (roles: Role[], { appcode }: Role) => !roles.some((role) => role.appcode === appcode)
  return (
    now.length !== before.length || now.some((role) => lacks(before, role)) || before.some((role) => lacks(now, role))
  )
}

const isOtherStore = (now: unknown, before: unknown) =>
  isStore(now) && isStore(before) && String(now) !== String(before)

/** Signs the employee out and tells why. */
async function checkStaffInfoFailed(message: string): Promise<void> {
  logoutUser()
  await showNotice(message)
  if (!isSignedIn()) userLogin()
}

/** Polls every minute for an employee who is signed in at start. */
export function checkStaffInfo(): void {
  if (isWatched()) setInterval(getStaffInfoStatus, EVERY_MS)
}

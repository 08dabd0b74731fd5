import { LocalStore } from '@/platform/LocalStore'
import { asList } from '@/services/backend/asList'
import { isEmployee, isPartnerPlatform, isSignedIn, storeUser, user } from '@/session/user'

/** Keeps an employee's rights as a text of words, each followed by a blank. */
export function fetchEmployeeJurisdiction(): void {
  if (!isEmployee()) return
  const { xml, employee_roles } = user()
  const roles = asList(isPartnerPlatform() ? xml?.list?.group : employee_roles)
  LocalStore.set('jurStr', roles.map(({ appcode }) => `${appcode} `).join(''))
}

/** Older versions stored merchants without the code that marks them. */
export function fixLocalstorageAfterNewVersion(): void {
  if (isSignedIn() && !user().departID) storeUser({ ...user(), departID: 100 })
}

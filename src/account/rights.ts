import { LocalStore } from '@/platform/LocalStore'
import { isEmployee, isPartnerPlatform, isSignedIn, storeUser, user, type Role } from './user'

/** Keeps an employee's rights as a text of words, each followed by a blank. */
export function fetchEmployeeJurisdiction(): void {
  if (!isEmployee()) return
  const { xml, employee_roles } = user()
  // The partner's records come out of XML, where a list of one is the one itself.
  const roles = ([] as Role[]).concat((isPartnerPlatform() ? xml?.list?.group : employee_roles) ?? [])
  LocalStore.set('jurStr', roles.map(({ appcode }) => `${appcode} `).join(''))
}

/** Older versions stored merchants without the code that marks them. */
export function fixLocalstorageAfterNewVersion(): void {
  if (isSignedIn() && !user().departID) storeUser({ ...user(), departID: 100 })
}

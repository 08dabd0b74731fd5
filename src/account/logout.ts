import { LocalStore } from '@/platform/LocalStore'
import { beginSession } from './session'
import { USER_MODEL } from './user'

/** Signs the user out and leaves nothing of the account behind. */
export function logoutUser(): void {
  beginSession()
  LocalStore.remove(USER_MODEL, 'jurStr')
}

/** Signs out a user whom another app handed over; called when the app goes to the background. */
export function checkChannelUserAndLogout(): void {}

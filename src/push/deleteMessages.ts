import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { isZero } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'

export interface Deletion {
  /** An order number, an invoice's serial number or a message's text; with `is_or_keys` kinds, separated by commas. */
  keys: string
  sendID?: string
  is_or_keys?: 1
}

/**
 * Deletes stored messages, and reports no failure. It goes out under the stored alias, also for an employee whose
 * messages are fetched under other names.
 */
export const deleteMessages = (deletion: Deletion, { loading = false } = {}) =>
  ask(AccountCenter.delKeySystemMsg({ userName: LocalStore.get('alias'), ...deletion }), { loading, done: isZero })

import { LocalStore } from '@/platform/LocalStore'
import type { RequestFields } from '../backend/reply'
import type { AppEntry } from '../replies/merchant'
import { operation } from './operation'

/** The home page's entries. */
export const AppEntrySrv = {
  list: operation<{ rows: AppEntry[] }>('APP_ENTRY_LIST', { add: () => ({ plat: LocalStore.get('PLAT') }) }),
  edit: operation<{}, RequestFields<'merchantId entryId'>>('APP_ENTRY_EDIT'),
}

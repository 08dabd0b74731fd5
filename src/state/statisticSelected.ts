import { shallowRef } from 'vue'
import { onNewSession } from '@/session/session'
import type { Code } from '@/session/user'

/** The store chosen on the report screens; "所有门店" has no id. It narrows the lists by period. */
export const statisticSelected = shallowRef<{ storeName: string; unionStoreId?: Code }>()
onNewSession(() => (statisticSelected.value = undefined))

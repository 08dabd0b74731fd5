/*
 * Shows granted and pending authorisations as two menus, loaded separately whenever the screen is
 * entered. Both share one state: 'loading' is looked for before 'failed', so a failure shows only
 * when neither list is loading, and 'done' needs both to be free of either.
 */
import { computed } from 'vue'
import { wholeList, type PagedList } from '@/ui/lists/pagedList'
import type { MenuRow } from '@/ui/MenuList.vue'
import { go, onEnter } from '@/ui/navigation'
import { fetchAuthorisations, type AuthRecord } from './authorisations'

const goAuthDetail = (item: AuthRecord) => go('authDetail', { item })

const menuOf = (list: PagedList<AuthRecord>) =>
  computed(() => list.rows.map((item): MenuRow => ({ text: item.appName ?? '', open: () => goAuthDetail(item) })))

export function AuthListCtrl() {
  const granted = wholeList((wanted) => fetchAuthorisations(true, wanted))
  const pending = wholeList((wanted) => fetchAuthorisations(false, wanted))
  const lists = [granted, pending]
  onEnter(() => lists.forEach((list) => list.load()))

  return {
    grantedRows: menuOf(granted),
    pendingRows: menuOf(pending),
    hasGrantedNone: computed(() => granted.state === 'done' && !granted.rows.length),
    state: computed(() => ['loading', 'failed'].find((state) => lists.some((list) => list.state === state)) ?? 'done'),
    // Only a list that failed is asked again; the other keeps its rows.
    retry: () => lists.forEach((list) => list.state === 'failed' && list.retry()),
  }
}

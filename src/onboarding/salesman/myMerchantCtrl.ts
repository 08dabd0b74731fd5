/*
 * Lists a salesman's merchants and searches them by name. The salesman's id is read once, when the
 * controller is created. Searching and loading more both go through `loadajax`, which fetches the
 * list again from its start, with `getNum` as its length.
 */
import { computed, shallowRef } from 'vue'
import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { Code } from '@/session/user'
import { wholeList } from '@/ui/lists/pagedList'
import { onEnter } from '@/ui/navigation'

const pageSize = 15

/** The back end has no pages here: each request asks for the first `getNum` merchants, and replaces the list. */
export function myMerchantCtrl() {
  const operatorId = LocalStore.getObject<{ id: Code }>('SALESMAN_MODEL_BD').id
  const typed = shallowRef('')
  let getNum = pageSize
  /** The first request goes without a name, all later ones with it. */
  let searched: { name: string } | undefined
  const hasmoreMerchant = shallowRef(false)

  const firstRows = wholeList(async (wanted) => {
    // Without a salesman's id the list ends empty and no request is sent.
    if (!operatorId) return { outcome: 'done', reply: [] }
    return ask(AccountCenter.getMerchantInfo({ operatorId, pageSize: getNum, ...searched }), {
      wanted,
      read({ rows, total }) {
        // With a total of 40, lengths of 15 and 30 leave more to load and 45 doesn't. A superseded
        // response must not touch the flag.
        if (wanted()) hasmoreMerchant.value = asList(rows).length > 0 && getNum < Number(total)
        return asList(rows)
      },
    })
  })
  onEnter(firstRows.load)

  // `loadMore` passes no name, so the last search stays in force.
  function loadajax(name = searched?.name ?? ''): Promise<void> {
    searched = { name }
    return firstRows.refresh()
  }

  async function loadMore(): Promise<void> {
    // Waiting for "done" keeps repeated scrolling from raising `getNum` several times during one
    // request.
    if (!hasmoreMerchant.value || firstRows.state !== 'done') return
    getNum += pageSize
    await loadajax()
  }

  const merchants = computed(() => ({ ...firstRows, hasMore: hasmoreMerchant.value, loadMore }))
  return { merchants, typed, toNameMerchant: () => loadajax(typed.value) }
}

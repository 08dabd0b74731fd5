/*
 * Searches this month's payments, invoices and orders by their number. Opening the search loads
 * the whole month of each group the account may see; typing then filters those rows on the phone
 * without a further request. Each group turns into lines of its own, a heading followed by a
 * status or by matches, and the lines are joined into one list. Choosing a record or a group's
 * list opens that screen and closes the search.
 */
import { computed, shallowRef, watch } from 'vue'
import { LISTED_STATUSES } from '@/payment/transRecord'
import { phoneFeatures } from '@/platform/configuration'
import { boundsOf, daysOf } from '@/reportList/period'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { isZero } from '@/services/backend/reply'
import { checkEmployeeJurisdiction2, isSignedIn, unionMerchantId } from '@/session/user'
import { hideDialog } from '@/ui/dialogs'
import { wholeList } from '@/ui/lists/pagedList'
import { top } from '@/ui/navigation'
import { useOpening } from '@/ui/opening'
import { numberOf, SEARCH_GROUPS, type FoundRecord, type SearchGroup } from './searchGroups'

/**
 * How many matches a group shows until its "more" line is tapped.
 */
const ROWS_AT_FIRST = 3
const THIS_MONTH = 2

/** The results are one flat list, so that thousands of matches scroll as any other list does. */
export type ResultLine =
  | { type: 'heading' | 'more'; group: SearchGroup }
  | { type: 'match'; group: SearchGroup; record: FoundRecord }
  | { type: 'status'; state: string; retry: () => unknown }

function monthOf(group: SearchGroup) {
  const list = wholeList<FoundRecord>((wanted) => {
    // Worked out at each load and not once, so that a search opened after the turn of the month
    // asks for the new one.
    const month = boundsOf(daysOf(THIS_MONTH))
    // A single large page, because matching happens on the phone: a record beyond the first 10000
    // isn't among those searched.
    const fields = { ...month, ysStatus: LISTED_STATUSES, page: 1, pagesize: 10000, unionMerchantId: unionMerchantId() }
    return ask(group.list(fields), { wanted, done: isZero, read: ({ result }) => asList<FoundRecord>(result?.list) })
  })
  return { group, list }
}

export const hiddenSearchModal = () => hideDialog('searchModal')

export function searchModalCtrl(onOpened: () => void) {
  const months = SEARCH_GROUPS.map(monthOf)
  const searchContent = shallowRef('')
  // Typed small letters thereby match numbers written in capitals. The record's number itself is
  // compared as it stands.
  const sought = computed(() => searchContent.value.toUpperCase())
  const expanded = shallowRef<SearchGroup[]>([])
  // A new search text folds the groups up again, as the matches that were unfolded belonged to the
  // old text.
  watch(searchContent, () => (expanded.value = []))

  // A push popup or a notification can open a screen, which would stay hidden below the search.
  watch(top, hiddenSearchModal)

  useOpening('searchModal', () => {
    searchContent.value = ''
    // The rights are checked at each opening. A group that the present account may not see is
    // cleared, so rows loaded under an earlier login don't turn up.
    for (const { group, list } of months)
      if (isSignedIn() && checkEmployeeJurisdiction2(group.right)) void list.load()
      else list.clear()
    onOpened()
  })

  // Five matches give a heading, three records and a "more" line; three matches give no "more"
  // line. Without a match the group vanishes, heading included, whereas a group that is loading or
  // has failed keeps its heading with the status below.
  function linesOf({ group, list }: (typeof months)[number]): ResultLine[] {
    const heading: ResultLine = { type: 'heading', group }
    if (list.state === 'loading' || list.state === 'failed')
      return [heading, { type: 'status', state: list.state, retry: list.retry }]
    const matches = list.rows.filter((record) => numberOf(group, record).includes(sought.value))
    if (!matches.length) return []
    const shown = expanded.value.includes(group) ? matches : matches.slice(0, ROWS_AT_FIRST)
    const lines = [heading, ...shown.map((record): ResultLine => ({ type: 'match', group, record }))]
    return shown.length < matches.length ? [...lines, { type: 'more', group }] : lines
  }

  return {
    searchContent,
    sought,
    placeholder: computed(() => (phoneFeatures.intactMode ? '搜索收款/开票/订单等记录' : '搜索开票记录')),
    /** Never loaded: `<PagedList>` only scrolls the lines, which bring their own status. */
    results: wholeList<ResultLine>(async () => ({ outcome: 'dropped' })),
    lines: computed(() => (sought.value ? ([] as ResultLine[]).concat(...months.map(linesOf)) : [])),
    labelOf: ({ title, fullModeOnly }: SearchGroup) => (fullModeOnly && !phoneFeatures.intactMode ? '' : title),
    /** The number, cut at each occurrence of what is sought. */
    partsOf: (group: SearchGroup, record: FoundRecord) => numberOf(group, record).split(sought.value),
    // Builds a new array because a shallow ref doesn't notice a push into the old one.
    showAll: (group: SearchGroup) => (expanded.value = [...expanded.value, group]),
    open(group: SearchGroup, record: FoundRecord): void {
      group.open(numberOf(group, record))
      hiddenSearchModal()
    },
    openList(group: SearchGroup): void {
      group.openList()
      hiddenSearchModal()
    },
  }
}

import { computed, reactive, shallowRef, watch } from 'vue'
import type { AskResult } from '@/services/ask'
import { currentDay } from '@/state/currentDay'
import { askDateRange, resetDateRange, type DateRange } from '@/ui/dates/dateRange'
import { askFilter, type FetchGroups, type Filter } from '@/ui/lists/filter'
import { pagedList, type Page } from '@/ui/lists/pagedList'
import type { LoadState } from '@/ui/loadState'
import { onEnter, screens, whileOpen, type Visit } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { latest, once } from '@/ui/waiting'
import { boundsOf, daysOf, type Period } from './period'

export const PAGE_SIZE = 15

/** What a report list shows. A search and a filter keep the days of the period or range before them. */
export interface ReportQuery<Name extends string = string> {
  kind: 'period' | 'search' | 'filter'
  days: DateRange
  /** The same days with their times. */
  bounds: ReturnType<typeof boundsOf>
  /** Empty unless it is a search. */
  text: string
  /** Empty unless it is a filter. */
  filter: Filter<Name>
}

interface Source<Row, Name extends string> {
  /** The period that the screen opens with, and returns to when a search or filter is emptied. */
  period?: Period
  key: (row: Row) => unknown
  /** All pages of one query get the same `query` object. */
  fetchPage: (query: ReportQuery<Name>, page: number, wanted: () => boolean) => Promise<AskResult<Page<Row>>>
  /** The total as it is shown. */
  fetchTotal: (query: ReportQuery<Name>) => Promise<AskResult<string>>
  /** Which queries show the total, periods and ranges unless given. A search or filter without rows never does. */
  showsTotal?: (query: ReportQuery<Name>) => boolean
  fetchFilter: FetchGroups<Name>
}

/** The range of a screen that isn't kept, for the return to it. */
const ranges = new WeakMap<Visit, DateRange>()

/**
 * The controller of a list of payments, invoices or orders, for `<ReportPage>`. On the return to a kept screen it
 * repeats its query; a screen that isn't kept returns to its range, or else to its period.
 */
export function reportList<Row, Name extends string>(source: Source<Row, Name>) {
  const { period, key, fetchPage, fetchTotal, fetchFilter, showsTotal = ({ kind }) => kind === 'period' } = source
  const queryFor = (days: DateRange): ReportQuery<Name> => ({
    kind: 'period',
    days,
    bounds: boundsOf(days),
    text: '',
    filter: {},
  })

  const query = shallowRef(queryFor(daysOf(period)))
  const searchText = shallowRef('')
  const list = pagedList((page, wanted) => fetchPage(query.value, page, wanted), {
    size: PAGE_SIZE,
    key,
    pauseMs: 1000,
  })
  const total = reactive({ state: 'loading' as LoadState, text: '' })
  const newestTotal = latest()
  const isOpen = whileOpen()
  let visit: Visit | undefined

  async function loadTotal({ keepShown = false } = {}): Promise<void> {
    const wanted = newestTotal()
    if (!keepShown || total.state !== 'done') Object.assign(total, { state: 'loading', text: '' })
    if (!showsTotal(query.value)) return
    const answer = await fetchTotal(query.value)
    if (!wanted()) return
    Object.assign(total, answer.outcome === 'done' ? { state: 'done', text: answer.reply } : { state: 'failed' })
  }

  async function show(next: ReportQuery<Name>): Promise<void> {
    // A search shows the total of its period, which may be there already.
    const hasTotal = next.kind === 'search' && query.value.kind !== 'filter' && total.state === 'done'
    query.value = next
    searchText.value = next.text
    if (!hasTotal) void loadTotal()
    await (next.kind === 'filter' ? list.load() : withLoading('', list.load))
  }

  function showPeriod(): Promise<void> {
    ranges.delete(visit!)
    return show(queryFor(daysOf(period)))
  }

  function showRange(days: DateRange): Promise<void> {
    ranges.set(visit!, days)
    return show(queryFor(days))
  }

  /** The chosen range, or else the period as it is today. */
  const currentDays = () => ranges.get(visit!) ?? daysOf(period)

  /** Repeats the query. On another day a period is a new one, and nothing of the former day stays on show. */
  function refresh(): Promise<void> {
    const days = currentDays()
    const isSameDay = days.endDate === query.value.days.endDate
    if (!isSameDay) query.value = { ...query.value, days, bounds: boundsOf(days) }
    void loadTotal({ keepShown: isSameDay })
    return isSameDay ? list.refresh() : list.load()
  }
  watch(currentDay, () => isOpen() && refresh())

  onEnter(() => {
    if (visit === screens.current) return refresh()
    visit = screens.current!
    const range = ranges.get(visit)
    if (range) return showRange(range)
    resetDateRange()
    return showPeriod()
  })

  return {
    list,
    query,
    searchText,
    total,
    hasTotal: computed(() => showsTotal(query.value) && (query.value.kind === 'period' || list.rows.length > 0)),
    refresh,
    retryTotal: () => loadTotal(),
    search(): Promise<void> {
      const text = searchText.value.trim()
      return text ? show({ ...queryFor(query.value.days), kind: 'search', text }) : showPeriod()
    },
    /** For the ✕ of the search box: leaves everything but a search as it is. */
    endSearch: () => query.value.kind === 'search' && show(queryFor(currentDays())),
    chooseRange: () => askDateRange(showRange),
    chooseFilter: once(async () => {
      const filter = await askFilter(fetchFilter, query.value.filter)
      if (!filter) return
      void (Object.keys(filter).length ? show({ ...queryFor(query.value.days), kind: 'filter', filter }) : showPeriod())
    }),
  }
}

export type ReportList<Row> = ReturnType<typeof reportList<Row, any>>

import { shallowReactive } from 'vue'
import type { LoadState } from '../loadState'
import { delay, latest } from '../waiting'

/** What a list needs of the answer of `ask`. */
type ListResult<Reply> = { outcome: 'done'; reply: Reply } | { outcome: 'refused' | 'lost' | 'dropped' }

export interface Page<Row> {
  rows: Row[]
  /** How many rows all pages hold. */
  count: number
  /** The number of the page that these rows end, where pages without a row to show were passed over. */
  page?: number
  /** Where the count and the size of a page don't tell it. */
  hasMore?: boolean
}

interface Options<Row> {
  /** Rows per page. */
  size?: number
  /** Identifies a row, so that it is listed once when pages overlap. */
  key?: (row: Row) => unknown
  /** The wait before each further page. */
  pauseMs?: number
  /** Each response holds the rows from the first on, and replaces the list. */
  replaces?: boolean
}

export interface PagedList<Row> {
  /** Replaced, never changed in place. */
  rows: Row[]
  count: number
  /** Of the newest request; "idle" before the first, and after one that was dropped. */
  state: LoadState
  /** Whether that request is for the first page. */
  isFirstPage: boolean
  hasMore: boolean
  /** Starts a new query: the rows go at once. */
  load(): Promise<void>
  /** Repeats the query: the rows stay until the first page has arrived. */
  refresh(): Promise<void>
  loadMore(): Promise<void>
  /** Repeats the request that failed. */
  retry(): Promise<void>
  /** Takes out a row that was deleted at the back end. */
  remove(row: Row): void
  /** Empties the list and ignores responses that are still on their way. */
  clear(): void
}

/**
 * The state of a list that is loaded page by page, for `<PagedList>`. `fetch` gets the page's number, from 1, and a
 * `wanted` to hand to `ask`, so that an outdated request neither alerts nor logs.
 */
export function pagedList<Row>(
  fetch: (page: number, wanted: () => boolean) => Promise<ListResult<Page<Row>>>,
  { size = 15, key = (row) => row, pauseMs = 0, replaces = false }: Options<Row> = {},
): PagedList<Row> {
  const newest = latest()
  /** The offset into the back end's rows. After a removal it is no multiple of the page size. */
  let offset = 0
  /** A response that was already on its way may still hold these. */
  const removed = new Set<unknown>()
  const keyOf = (row: Row) => key(row) ?? row

  async function request(isFirstPage: boolean, waitMs = 0): Promise<void> {
    const wanted = newest()
    Object.assign(list, { state: 'loading', isFirstPage })
    if (waitMs) await delay(waitMs)
    if (!wanted()) return
    removed.clear()
    const asked = isFirstPage ? 1 : Math.floor(offset / size) + 1
    const answer = await fetch(asked, wanted)
    if (!wanted()) return
    if (answer.outcome !== 'done') return void (list.state = answer.outcome === 'dropped' ? 'idle' : 'failed')

    const { rows, count, page = asked, hasMore = page * size < count } = answer.reply
    const before = isFirstPage || replaces ? [] : list.rows
    const known = new Set([...before.map(keyOf), ...removed])
    list.rows = [...before, ...rows.filter((row) => !known.has(keyOf(row)))]
    list.count = count || 0
    offset = Math.max(0, page * size - removed.size)
    // An empty page ends the list whatever the count says.
    list.hasMore = rows.length > 0 && hasMore
    list.state = 'done'
  }

  const list: PagedList<Row> = shallowReactive({
    rows: [],
    count: 0,
    state: 'idle',
    isFirstPage: true,
    hasMore: false,
    load() {
      list.clear()
      return request(true)
    },
    refresh: () => request(true),
    async loadMore() {
      if (list.hasMore && list.state === 'done') await request(false, pauseMs)
    },
    retry: () => request(list.isFirstPage),
    remove(row) {
      const rows = list.rows.filter((other) => keyOf(other) !== keyOf(row))
      removed.add(keyOf(row))
      if (rows.length === list.rows.length) return
      offset--
      Object.assign(list, { rows, count: Math.max(0, list.count - 1) })
    },
    clear() {
      newest()
      Object.assign(list, { rows: [], count: 0, state: 'idle', isFirstPage: true, hasMore: false })
    },
  })
  return list
}

/** A list whose rows all come in one response. `<PagedList>` draws only those in sight, however many there are. */
export const wholeList = <Row>(
  fetch: (wanted: () => boolean) => Promise<ListResult<Row[]>>,
  { key }: Pick<Options<Row>, 'key'> = {},
) =>
  pagedList<Row>(
    async (_page, wanted) => {
      const answer = await fetch(wanted)
      return answer.outcome === 'done'
        ? { outcome: 'done', reply: { rows: answer.reply, count: answer.reply.length } }
        : answer
    },
    { size: Infinity, key },
  )

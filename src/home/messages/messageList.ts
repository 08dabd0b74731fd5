import type { FailureLog } from '@/services/ask'
import type { MessageCenterItem } from '@/services/replies/merchant'
import { pagedList } from '@/ui/lists/pagedList'
import { latest } from '@/ui/waiting'
import type { MessageKind } from './kinds'

const PAGE_SIZE = 20
const PAUSE_MS = 1000

interface Options {
  loading: true | string
  failure: string
  log?: FailureLog
}

/** Not every kind keeps an id. A message that arrives between two pages pushes a known one onto the next page. */
export const messageKey = ({ sendID, dt, created_at, pushTitle, pushContent, ext }: MessageCenterItem) =>
  [sendID, dt ?? created_at, pushTitle, pushContent, ext].join(' ')

/** The pages of one kind of messages. */
export function messageList(kind: () => MessageKind, { loading, failure, log }: Options) {
  const options = {
    loading,
    alert: true,
    words: { refused: failure, lost: failure },
    log: log && { ...log, description: failure },
  }
  const list = pagedList<MessageCenterItem>(
    async (page, wanted) => {
      const answer = await kind().fetch(PAGE_SIZE, page, { ...options, wanted })
      // Signed out, and for what the simplified mode does without, there are no messages.
      return answer.outcome === 'dropped' ? { outcome: 'done', reply: { rows: [], count: 0 } } : answer
    },
    { size: PAGE_SIZE, key: messageKey, pauseMs: PAUSE_MS },
  )

  const newestGuard = latest()
  let isGuarded = false
  const { loadMore } = list
  list.loadMore = async () => (isGuarded ? undefined : loadMore())

  /** Begins at the first page, and asks for no further one during `guardMs`. */
  function reload(guardMs = 1000): void {
    const isNewest = newestGuard()
    isGuarded = true
    setTimeout(() => isNewest() && (isGuarded = false), guardMs)
    void list.load()
  }

  return { list, reload }
}

/*
 * Serves a message list with a search field for whichever kind it is given. Searching filters the
 * rows already loaded and sends no request. Holding a row can delete its message, after which the
 * list is reloaded.
 */
import { computed, shallowRef } from 'vue'
import { clearBadge } from '@/push/JPushService'
import type { MessageCenterItem } from '@/services/replies/merchant'
import { unread } from '@/state/unread'
import { onEnter } from '@/ui/navigation'
import { onHoldSingleMsgMoreOperator } from './deletion'
import type { ListedKind } from './kinds'
import { messageList } from './messageList'

/** `ext` is left out: it is percent-encoded, so nearly every digit would match it. */
const mentions = ({ ext: _ext, ...fields }: MessageCenterItem, text: string) =>
  Object.values(fields).some((value) =>
    String(value ?? '')
      .toLowerCase()
      .includes(text),
  )

/** The list screen of one kind of messages. */
export function SysMsgListViewCtrl(kind: ListedKind) {
  const { list, reload } = messageList(() => kind, { ...kind.list, loading: 'Loading' })
  const searchText = shallowRef('')
  // Text of spaces only counts as no search. It has to be lower case, because `mentions` lowers
  // the field values but not the text.
  const sought = computed(() => searchText.value.trim().toLowerCase())

  // Opening the screen counts as reading: the mark is cleared at once, whether or not the messages
  // then load.
  unread[kind.flag] = 0
  clearBadge()
  onEnter(reload)

  return {
    list,
    searchText,
    rows: computed(() => (sought.value ? list.rows.filter((item) => mentions(item, sought.value)) : list.rows)),
    emptyText: computed(() => (list.rows.length ? '未搜索到相关结果' : `暂无${kind.list.title}`)),
    hold: (item: MessageCenterItem) => onHoldSingleMsgMoreOperator(item, reload),
  }
}

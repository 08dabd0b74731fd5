/*
 * Drives a message screen with one tab for each kind of message. One paged list serves them all:
 * it asks for the current tab's kind at the moment it fetches, so a tab change must set the tab
 * before it reloads. A refresh signal reloads at once while this screen is on top, and otherwise
 * leaves a mark that the next entry acts on. Entering also clears the badge and zeroes
 * `unread_msg`.
 */
import { computed, inject, shallowRef } from 'vue'
import { phoneFeatures } from '@/platform/configuration'
import { clearBadge } from '@/push/JPushService'
import type { MessageCenterItem } from '@/services/replies/merchant'
import { isMerchant } from '@/session/user'
import { onRefreshMsg } from '@/state/messageCenter'
import { unread } from '@/state/unread'
import { onEnter, screens, top, viewKey } from '@/ui/navigation'
import { deleteMsg } from './deletion'
import { ORDERS, OVER_LIMIT, PAYMENTS, SYSTEM, TAX_REPORTS, type MessageKind } from './kinds'
import { messageList } from './messageList'

interface Tab {
  kind: MessageKind
  title: string
  isInBar: () => boolean
  /** Whether a swipe deletes a message. */
  deletes?: true
  /** Stands before a row's title. */
  caption?: string
}

const TABS: Tab[] = [
  { kind: SYSTEM, title: '系统', isInBar: () => true },
  { kind: TAX_REPORTS, title: '抄报', isInBar: () => true },
  { kind: OVER_LIMIT, title: '审批', isInBar: isMerchant, deletes: true, caption: '发票流水号:' },
  {
    kind: PAYMENTS,
    title: '收款',
    isInBar: () => phoneFeatures.posTypeShow && phoneFeatures.intactMode,
    deletes: true,
  },
  { kind: ORDERS, title: '订单', isInBar: () => false, deletes: true },
]

const FAILURE = '查询消息失败'
/**
 * After a refresh the list loads no further page for two seconds, against the one second that
 * `reload` takes by default when a tab opens.
 */
const GUARD_AFTER_REFRESH_MS = 2000

export function msgCenterCtrl(tabNo: number | undefined) {
  // `Number` lets a tab number that arrives as text match as well. For undefined it gives NaN,
  // which equals nothing, so the first tab opens.
  const first = TABS.find(({ kind }) => kind.tabNo === Number(tabNo)) ?? TABS[0]!
  const current = shallowRef(first)
  const { list, reload } = messageList(() => current.value.kind, {
    loading: true,
    failure: FAILURE,
    log: { service: 2, title: FAILURE, scene: 'msgCenterCtrl' },
  })
  const doRefreshMsg = () => reload(GUARD_AFTER_REFRESH_MS)

  function doOpenTab(tab: Tab): void {
    current.value = tab
    reload()
  }

  // While another screen covers this one, which can be a second message centre, the reload waits for the return.
  const view = inject(viewKey)
  let isOutdated = false
  onRefreshMsg(() => {
    isOutdated = view !== top.value
    if (!isOutdated) doRefreshMsg()
  })
  onEnter(() => {
    clearBadge()
    // A screen that was built anew on the way back has nothing to return to.
    if (!screens.ahead || list.state === 'idle') doOpenTab(first)
    else if (isOutdated) doRefreshMsg()
    isOutdated = false
    unread.unread_msg = 0
  })

  return {
    tabs: computed(() => TABS.filter(({ isInBar }) => isInBar())),
    current,
    list,
    doRefreshMsg,
    isUnread: ({ kind }: Tab) => unread[kind.flag] > 0,
    openTab(tab: Tab): void {
      // Tapping the open tab neither reloads it nor touches its unread count.
      if (tab === current.value) return
      unread[tab.kind.flag] = 0
      doOpenTab(tab)
    },
    deleteMsg: (item: MessageCenterItem) => deleteMsg(item, doRefreshMsg),
  }
}

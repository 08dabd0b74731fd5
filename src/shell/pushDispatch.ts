/*
 * Turns push events into state changes and dialogs. A received message is repacked as a
 * `PushMessage` and offered to each row of a table in turn; rows select by `type` or `bigType`, so
 * one message can set off several. The rows for message lists share one sequence: mark as unread,
 * fetch, then refresh the message centre or ask the user. Notifications take another path: opening
 * one may lead to an invoice, and receiving one is only logged. All handlers run inside a wrapper
 * that logs what they throw.
 */
import { goInvoiceCB, messageCenter } from '@/guards/guardedScreens'
import { phoneFeatures, SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { platform } from '@/platform/native'
import { showAuthConfirmComModal, showAuthConfirmModal } from '@/push/authRequests'
import { upMsg, type CardKind } from '@/push/cardOrder'
import {
  getInvoiceLimitExceedMsg,
  getNewOrderMsg,
  getSysV2Msg,
  getTransCompleteMsg,
  getVovudOruSystemMsg,
} from '@/push/fetchers'
import { showPromote } from '@/push/promotion'
import { wantsMessages } from '@/push/pushSwitch'
import { debugLog, catchToDebugLog, sdk, type PushEvent, type PushNotification } from '@/push/sdk'
import { checkMessageTimeInterval } from '@/push/throttle'
import { hiddenCashierModalModal } from '@/state/cashier'
import { doRefreshMsg } from '@/state/messageCenter'
import { unread } from '@/state/unread'
import { go, screens } from '@/ui/navigation'
import { askConfirm, showAlert } from '@/ui/popups'

/** A message as the handlers get it. */
export interface PushMessage {
  message: string
  title: string
  extras: Record<string, any>
  /** The message's own kind, and the big kind that it may belong to as well. */
  type: string
  /**
   * Filled from `extras.type`, whereas `type` above comes from `extras.message_type`; the two are
   * easily confused.
   */
  bigType: string
  arrived: number
}

interface News {
  kinds: string[]
  /** What must hold for the message to count at all. */
  when?: (message: PushMessage) => boolean
  /**
   * Tied to the keys of `unread`, so a misspelt flag fails to compile instead of marking nothing.
   */
  flag: keyof typeof unread
  card: CardKind
  fetch: (pageSize: number, page: number) => unknown
  title: string
  text?: (message: PushMessage) => string
  /** Whether it only asks when nothing else just did. */
  throttled?: boolean
  look: () => void
}

type Row = (message: PushMessage) => void

const isOnMessageCenter = () => screens.current?.name === 'messageCenter'

/** Something new in one of the message lists: the app shows it everywhere, and asks whether to look at it. */
const news =
  ({ kinds, when, flag, card, fetch, title, text, throttled, look }: News): Row =>
  (message) => {
    // A message that fails `when` leaves no trace: no unread mark, no fetch and no question.
    if (!kinds.includes(message.type) || (when && !when(message))) return
    unread[flag] = 1
    upMsg(card)
    void fetch(1, 1)
    // Somebody already looking at the message centre gets a refreshed list instead of a question,
    // and the throttle isn't consulted.
    if (isOnMessageCenter()) return doRefreshMsg()
    // The throttle comes after the mark and the fetch, so it suppresses only the question: the
    // message still shows up as unread.
    if (throttled && !checkMessageTimeInterval(message.arrived)) return
    const wording = { title, ok: '去看看', cancel: '忽略', personal: true }
    // `??` falls back to the message's own words when the row has no `text`.
    void askConfirm(text?.(message) ?? message.message, wording).then((wanted) => {
      if (!wanted) return
      look()
      hiddenCashierModalModal()
    })
  }

const on =
  (kind: string, act: Row): Row =>
  (message) =>
    void (message.type === kind && act(message))

/** Every handler is tried on every message, in this order. */
const ROWS: Row[] = [
  news({
    kinds: ['trans_complete'],
    // A function, so the user's push setting is read for each message and a change counts at once.
    when: () => wantsMessages('paymentMsg') && phoneFeatures.intactMode,
    flag: 'unread_msg',
    card: 'trans_complete',
    fetch: getTransCompleteMsg,
    title: '收款消息',
    throttled: true,
    look: () => messageCenter(1),
  }),
  news({
    kinds: ['invoice_limit_exceed'],
    flag: 'excessInvoiceMsg',
    card: 'invoice_limit_exceed',
    fetch: getInvoiceLimitExceedMsg,
    title: '超额发票消息',
    look: () => messageCenter(2),
  }),
  news({
    kinds: ['new_order'],
    // Here the interval is part of the condition, so an order message that arrives too soon is
    // dropped entirely, not just its question. The setting is tested first, so unwanted messages
    // never reach the interval check.
    when: ({ arrived }) =>
      wantsMessages('thirdOrderMsg') && checkMessageTimeInterval(arrived) && phoneFeatures.intactMode,
    flag: 'third_order_msg',
    card: 'new_order',
    fetch: getNewOrderMsg,
    title: '订单消息',
    look: () => messageCenter(3),
  }),
  on('systemUpgrade', ({ message }) => void showAlert(message, { title: '运营消息' })),
  on('config_update', ({ extras }) => LocalStore.setObject('merchant_config', extras)),
  ({ bigType, extras }) => {
    // Selects by the big kind, so a message that a row above has handled by its `type` can be
    // handled here as well.
    if (bigType !== 'SystemMessages') return
    void getSysV2Msg(1, 1)
    unread.sys_v2_msg = 1
    // There is no return here, unlike in `news`: the promotion is shown on the message centre too.
    if (isOnMessageCenter()) doRefreshMsg()
    void showPromote(extras.promoteTitle, extras.promoteContent, extras.promoteUrl, extras.pictureUrl)
  },
  news({
    kinds: ['invoice_report_exceed', 'invoice_report_success'],
    flag: 'vovudOru_System_Msg',
    card: 'vovudOru_System_Msg',
    fetch: getVovudOruSystemMsg,
    title: '抄报税消息',
    text: ({ type, message }) => (type === 'invoice_report_success' ? '发票抄报成功' : message),
    throttled: true,
    look: goInvoiceCB,
  }),
  on('insteadInvAuth', ({ extras }) => {
    // The authorisation is meant for one app id; a request that carries another one is ignored.
    if (extras.appId === SERVER_ENV.get('BizAppId')) showAuthConfirmModal()
  }),
  on('credit', ({ message, title, extras, type, bigType }) =>
    showAuthConfirmComModal({ message, title, extras, type, bigType }),
  ),
]

/** An unreadable message aborts only its own handling. */
const guarded =
  <Event>(hear: (event: Event) => void) =>
  (event: Event) => {
    // A throw in one row also skips the rows after it for this message, but the next message is
    // handled as usual. Promises that the rows start without waiting lie outside this `try`.
    try {
      hear(event)
    } catch (error) {
      debugLog(error)
    }
  }

const onReceiveMessage = guarded(({ title, content, extras }: PushEvent) => {
  const message: PushMessage = {
    message: content,
    title: platform() === 'IOS' ? title : '温馨提示',
    extras,
    type: extras.message_type,
    bigType: extras.type,
    arrived: Date.now(),
  }
  for (const row of ROWS) row(message)
})

/** The notification of a voided invoice leads to it; the others only open the app. */
const onOpenNotification = guarded(({ content }: PushNotification) => {
  if (!content.includes('预开票作废')) return
  // For "发票123的开票状态" the lazy group captures "123", up to the first "的开票状态"; the `s` flag lets it
  // span line breaks. Without a match the empty array leaves `fpqqlsh` undefined, and then, as
  // with an empty capture, no screen is opened.
  const [, fpqqlsh] = /发票(.*?)的开票状态/s.exec(content) ?? []
  if (fpqqlsh) void go('invoiceDetailsView', { fpqqlsh })
})

const onReceiveNotification = guarded(({ title, content }: PushNotification) =>
  debugLog(platform() === 'IOS' ? content : `${title} ${content}`),
)

export function listenToMessages(): void {
  // Each registration has its own catch, so one that fails is logged and doesn't keep the others
  // from being made.
  void catchToDebugLog(sdk.addListener('notificationOpened', onOpenNotification))
  void catchToDebugLog(sdk.addListener('notificationReceived', onReceiveNotification))
  void catchToDebugLog(sdk.addListener('messageReceived', onReceiveMessage))
}

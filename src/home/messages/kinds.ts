/*
 * Describes each kind of message as one object: where its messages come from, which unread count
 * and tab belong to it, what it shows and what a tap does. Cards, lists and deletion work from
 * these objects and need no branches by kind. Simple taps go straight to a screen, while the
 * larger actions are imported on demand. The fields are optional where a kind may lack the value,
 * and a tap without its key does nothing.
 */
import { checkEmployeeJurisdiction } from '@/guards/access'
import { goInvoiceCB } from '@/guards/guardedScreens'
import { deleteMessages } from '@/push/deleteMessages'
import {
  getInvoiceLimitExceedMsg,
  getNewOrderMsg,
  getSysV2Msg,
  getTransCompleteMsg,
  getVovudOruSystemMsg,
} from '@/push/fetchers'
import { isAuthorisation, returnMsgTypeStr } from '@/push/messages'
import type { FailureLog } from '@/services/ask'
import type { MessageCenterItem } from '@/services/replies/merchant'
import type { unread } from '@/state/unread'
import { reportLoadFailure } from '@/ui/loadFailure'
import { go } from '@/ui/navigation'

/** What a message shows, on a card and in a list. */
export interface MessageTexts {
  title?: string
  /** A mark behind the title. */
  tag?: string
  /** A longer text below the title. */
  content?: string
  amount?: string
  /**
   * Orders put their total here and leave `amount` empty.
   */
  status?: string
  date?: string
}

export type MessageAction = (item: MessageCenterItem) => unknown

export interface MessageKind {
  fetch: typeof getSysV2Msg
  /**
   * The key of its count in `unread`. A card is marked while the count is above 0; opening the
   * list or deleting the whole kind sets it to 0.
   */
  flag: keyof typeof unread
  /** Its tab in the message centre. */
  tabNo: number
  texts: (item: MessageCenterItem) => MessageTexts
  button?: { text: string; act: MessageAction }
  /** A tap on a row of the message centre. */
  open: MessageAction
}

/** A kind with a list screen of its own, whose messages can all be deleted at once. */
export interface ListedKind extends MessageKind {
  /** The keys that delete all its messages, and what the question calls them. */
  all: { keys: string; label: string }
  /**
   * `open` is the tap on a row of the list screen, which may do more than the one in the message
   * centre: orders also delete the message, and excess invoices log a failure.
   */
  list: { title: string; failure: string; log?: FailureLog; searches?: true; open?: MessageAction }
}

// Lazy-loads the tap actions, to keep them out of the start bundle.
const actions = () => import('./actions').catch((error) => reportLoadFailure('messageActions', error))
/**
 * Gives a tap that imports the actions when it is first needed; later taps get the module already
 * loaded. If loading fails, the failure is reported and `?.` lets the tap end without calling
 * anything. The name is checked against the exports at compile time.
 */
const later =
  (name: keyof typeof import('./actions')): MessageAction =>
  async (item) =>
    (await actions())?.[name](item)

export const PAYMENTS: ListedKind = {
  fetch: getTransCompleteMsg,
  flag: 'unread_msg',
  tabNo: 1,
  // The order id stands in only for a missing `walletType`, not for an empty one. An amount such
  // as "-5.00" is tagged "退款", by the same sign that makes `invoiceActionSheet` open a refund.
  texts: ({ walletType, unionOrderId, srcAmt, date }) => ({
    title: walletType ?? unionOrderId,
    tag: srcAmt?.startsWith('-') ? '退款' : undefined,
    amount: srcAmt,
    date,
  }),
  button: { text: '开票', act: later('invoiceActionSheet') },
  open: ({ delKey }) => delKey && go('transDetailsView', { bizOrderNumber: delKey }),
  all: { keys: 'trans_complete', label: '收款消息' },
  list: { title: '收款消息', failure: '查询收款消息失败' },
}

/**
 * Shared by the card's button and the row in the message centre. The list screen uses
 * `excessInvoiceDetails` instead.
 */
const excessInvoiceActionSheet = later('excessInvoiceActionSheet')

export const OVER_LIMIT: ListedKind = {
  fetch: getInvoiceLimitExceedMsg,
  flag: 'excessInvoiceMsg',
  tabNo: 2,
  texts: ({ fpqqlsh, fpje, date }) => ({ title: fpqqlsh, amount: fpje, date }),
  button: { text: '审批', act: excessInvoiceActionSheet },
  open: excessInvoiceActionSheet,
  all: { keys: 'invoice_limit_exceed', label: '超额发票消息' },
  list: {
    title: '超额发票消息',
    failure: '查询发票超额消息失败',
    log: { service: 2, title: '查询发票超额消息失败', scene: 'excessInvoiceMsgViewCtrl' },
    searches: true,
    open: later('excessInvoiceDetails'),
  },
}

const ordersDetails: MessageAction = ({ unionOrderId }) => unionOrderId && go('orderDetailsView', { unionOrderId })

export const ORDERS: ListedKind = {
  fetch: getNewOrderMsg,
  flag: 'third_order_msg',
  tabNo: 3,
  texts: ({ orderMsgTitle, totalAmount, ordersourcestr, date }) => ({
    title: orderMsgTitle,
    content: ordersourcestr,
    status: totalAmount,
    date,
  }),
  // The access check wraps the opening, so the details aren't reached when it refuses.
  open: (item) => checkEmployeeJurisdiction(3, () => ordersDetails(item)),
  all: { keys: 'new_order', label: '订单消息' },
  list: {
    title: '订单消息',
    failure: '查询消息失败',
    searches: true,
    open: (item) =>
      checkEmployeeJurisdiction(3, () => {
        // Deletes without a question and without waiting, since the details need only
        // `unionOrderId`. It stands inside the check, so a refused user's message is kept.
        if (item.delKey) void deleteMessages({ keys: item.delKey })
        ordersDetails(item)
      }),
  },
}

export const TAX_REPORTS: ListedKind = {
  fetch: getVovudOruSystemMsg,
  flag: 'vovudOru_System_Msg',
  tabNo: 4,
  texts: ({ message_type, pushContent, date }) => ({
    title: returnMsgTypeStr(message_type),
    content: pushContent,
    date,
  }),
  // The arrow keeps the message from being passed on: the same call is made whichever report was
  // tapped.
  open: () => goInvoiceCB(),
  all: { keys: 'invoice_report_exceed,invoice_report_success', label: '系统消息' },
  list: { title: '系统消息', failure: '查询系统消息失败', searches: true },
}

/**
 * Not a `ListedKind`: it has neither a list screen nor keys for deleting all its messages, so it
 * can't be given to code that needs those.
 */
export const SYSTEM: MessageKind = {
  fetch: getSysV2Msg,
  flag: 'sys_v2_msg',
  tabNo: 0,
  // Uses the same test as `showSysV2MsgDetail`, so the title and the tap agree on what the message
  // is.
  texts: (item) => ({
    title: isAuthorisation(item) ? item.pushTitle : item.promoteTitle,
    content: item.promoteContent,
    date: item.date,
  }),
  open: later('showSysV2MsgDetail'),
}

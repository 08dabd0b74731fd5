import { phoneFeatures } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { ask, type AskResult, type AskOptions } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { isZero, type ServerReply, type PendingRequest } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { MessageCenterItem } from '@/services/replies/merchant'
import { isMerchant, isSignedIn, type Code } from '@/session/user'
import { formatDate_new, readDateTime } from '@/ui/dates'
import type { Page } from '@/ui/lists/pagedList'
import { latest } from '@/ui/waiting'
import { operatorTag, storedTags } from './audience'
import { newestMessages, readExtras, returnMsgTypeStr } from './messages'

type Newest = typeof newestMessages
type NameOf<T> = { [Name in keyof Newest]: Newest[Name] extends T ? Name : never }[keyof Newest]

type Reply = ServerReply<{ totalCount: Code; result: MessageCenterItem[] }>

interface Kind {
  // Where the newest entry is kept, the number of entries, and whether there are any.
  last: NameOf<MessageCenterItem | undefined>
  count: NameOf<number | undefined>
  has: NameOf<boolean>
  request: (pageSize: number, page: number) => PendingRequest<Reply>
  add: (extras: Record<string, any>, entry: MessageCenterItem) => Partial<MessageCenterItem>
  /** What the back end keeps for itself, with the text and title where the entry shows its own. */
  drop?: string[]
  fullModeOnly?: boolean
}

function sentAt({ dt, created_at }: MessageCenterItem): string | undefined {
  const date = readDateTime(String(dt ?? created_at))
  return date && formatDate_new(date)
}

function fetcher({ last, count, has, request, add, drop = [], fullModeOnly }: Kind) {
  const newest = latest()

  function complete(entry: MessageCenterItem): MessageCenterItem {
    const extras = readExtras(entry.ext)
    if (!extras) return entry
    const item: MessageCenterItem = { ...entry, ...add(extras, entry), date: sentAt(entry) }
    for (const field of drop) delete item[field]
    return item
  }

  function read({ totalCount, result }: Reply): Page<MessageCenterItem> {
    const total = Number(totalCount ?? 0)
    return { rows: total ? asList(result).map(complete) : [], count: total }
  }

  /** One page of the list. Dropped when signed out, and for kinds that the simplified mode does without. */
  async function fetch(
    pageSize: number,
    page: number,
    options: AskOptions<Reply, Page<MessageCenterItem>> = {},
  ): Promise<AskResult<Page<MessageCenterItem>>> {
    if (!isSignedIn() || (fullModeOnly && !phoneFeatures.intactMode)) return { outcome: 'dropped' }
    // Only a first page updates the newest message, and an outdated response is ignored.
    const isNewest = page === 1 ? newest() : () => false
    const answer = await ask(request(pageSize, page), { ...options, done: isZero, read })
    if (!isNewest() || answer.outcome !== 'done') return answer
    const [first] = answer.reply.rows
    newestMessages[has] = !!first
    if (first) newestMessages[last] = first
    newestMessages[count] = answer.reply.count
    return answer
  }

  return Object.assign(fetch, {
    /** The newest message, if there is any, and the number of messages. Reactive. */
    newest: () => ({ item: newestMessages[has] ? newestMessages[last] : undefined, count: newestMessages[count] }),
    /** After all were deleted: a response that is still on its way doesn't bring them back. */
    forget(): void {
      newest()
      newestMessages[has] = false
      newestMessages[count] = 0
    },
  })
}

const alias = () => LocalStore.get('alias')

const list =
  (message_type: string, userName: () => string | undefined): Kind['request'] =>
  (pageSize, pageNumber) =>
    AccountCenter.getSystemMsg({ userName: userName(), pageSize, pageNumber, message_type })

const BOOKKEEPING = ['eventID', 'from', 'id', 'msgID', 'pushTitle', 'sendNo', 'sendUser', 'status']
const WALLETS: Record<string, string> = { 1: '支付宝', 2: '微信', 3: '银联刷卡', 4: '现金支付' }

/** A value of the extras as text; a missing one stays missing. */
const text = (value: unknown) => (value === undefined || value === null ? undefined : String(value))

export const getTransCompleteMsg = fetcher({
  last: 'lastTransMsg',
  count: 'transCompleteTotalCount',
  has: 'hasTransMsg',
  request: list('trans_complete', () => (isMerchant() ? alias() : operatorTag())),
  add: ({ walletType, unionOrderId, srcAmt }) => ({
    walletType: WALLETS[walletType],
    unionOrderId: text(unionOrderId)?.slice(5),
    srcAmt: text(srcAmt)?.replace(/^(?!-)/, '+'),
    delKey: text(unionOrderId),
  }),
  fullModeOnly: true,
})

export const getInvoiceLimitExceedMsg = fetcher({
  last: 'lastFPMsg',
  count: 'invoiceLimitExceedTotalCount',
  has: 'hasFPMsg',
  request: list('invoice_limit_exceed', alias),
  add: ({ fpqqlsh, fpje }) => ({ fpqqlsh, fpje, delKey: fpqqlsh }),
  drop: [...BOOKKEEPING, 'pushContent'],
})

export const getVovudOruSystemMsg = fetcher({
  last: 'lastVovudOruSystemMsg',
  count: 'vovudOruSystemMsgTotalCount',
  has: 'hasVovudOruSystemMsg',
  request: list('invoice_report_success,invoice_report_exceed', alias),
  add: ({ message_type }, { pushContent }) => ({
    message_type,
    message_type_str: returnMsgTypeStr(message_type),
    delKey: pushContent,
  }),
  drop: BOOKKEEPING,
})

export const getNewOrderMsg = fetcher({
  last: 'lastTOMsg',
  count: 'newOrderTotalCount',
  has: 'hasTOMsg',
  // Employees with the right to orders share a tag, under which the back end keeps them.
  request: list('new_order,order_status_changed,delivery_status_change', () =>
    isMerchant() ? alias() : storedTags()?.find((tag) => tag.includes('_r1')),
  ),
  add: ({ unionOrderId, statusstr, ordersourcestr }) => ({
    unionOrderId,
    totalAmount: statusstr,
    ordersourcestr,
    orderMsgTitle: unionOrderId,
    delKey: unionOrderId,
  }),
  drop: [...BOOKKEEPING, 'pushContent', 'sendID'],
  fullModeOnly: true,
})

export const getSysV2Msg = fetcher({
  last: 'lastSysV2Msg',
  count: 'sysV2TotalCount',
  has: 'hasSysV2Msg',
  async request(page_size, page) {
    const reply = await AccountCenter.getMsgV2({ tag: storedTags() ?? [], page_size, page, type: '4' })
    return { ...reply, totalCount: reply.count, result: reply.msg_list }
  },
  add: ({ pictureUrl, promoteContent, promoteTitle, promoteUrl }) => ({
    pictureUrl,
    promoteContent,
    promoteTitle,
    promoteUrl,
  }),
})

/*
 * Answers for the push messages of the shops. Most messages are not stored: `newsOf` derives them
 * from payments, orders and held invoices on each request, so they follow the state of the shop.
 * Only tax reports, promotions and the marks of deleted messages are kept here. `listOf` joins,
 * filters and sorts the messages for one phone number, and both listing and deleting start from
 * it. The panel's request changes the shop itself, and the message then appears in the next list.
 */
import type { Fields } from './fields.ts'
import { addNewOrder, ordersOf } from './orders/orders.ts'
import { rowsOfPage } from './paging.ts'
import { counts, yuanOf } from './payments/ledger.ts'
import type { Account, Shop } from './shop.ts'
import type { Subject } from './subject.ts'
import { minutesAgo, written } from './taxDevice/dates.ts'
import { invoicesOf } from './taxDevice/issuing.ts'

/**
 * The id has to stay the same from one request to the next, since deletion remembers it. dt is
 * compared as text, so all sources must write times in one sortable format.
 */
interface Message {
  id: string
  kind: string
  dt: string
  text: string
  extras: Fields
}

const DAY = 24 * 60
const DAYS_KEPT = 7
/**
 * An order in any other status is announced as 'order_status_changed'.
 */
const ORDER_KINDS: Record<string, string> = { 待接单: 'new_order', 配送中: 'delivery_status_change' }

/** Whose messages an account gets: the merchant's, and of those an employee only their store's or their own. */
function whoIs({ record }: Account) {
  // The output in the xml goes before the record; the record's own ids fill in only where a field
  // is missing there.
  const { storeid = record.storeId, userid = record.id } = record.xml?.body.output ?? {}
  const merchantId = String(record.qdMerchantId ?? record.merchantId)
  // For other accounts storeId and operatorId are left out, and `newsOf` takes a missing
  // operatorId as no restriction.
  return String(record.departID) === '101'
    ? { merchantId, storeId: String(storeid), operatorId: String(userid) }
    : { merchantId }
}

/** One message for each payment of the last days, each order and each invoice that is held over the limit. */
function newsOf(shop: Shop, account: Account): Message[] {
  const { merchantId, storeId, operatorId } = whoIs(account)
  // The bound of seven days, 7 × 1440 = 10080 minutes, holds for payments only. Orders and held
  // invoices stay in the list whatever their age.
  const oldest = minutesAgo(DAYS_KEPT * DAY)
  const device = shop.taxDevices.find({ merchantId })
  const payments = shop.payments
    .of(merchantId)
    .filter((it) => counts(it) && it.time >= oldest && (!operatorId || it.operatorId === operatorId))
  // Employees get no invoice messages, and neither does a merchant without a tax device.
  const held = (device && !operatorId ? invoicesOf(device) : []).filter(({ status }) => status === '200')
  return [
    ...payments.map(({ bizOrderNumber, time, walletType, cents }) => ({
      id: bizOrderNumber,
      kind: 'trans_complete',
      dt: time,
      text: `收款 ${yuanOf(cents)} 元`,
      extras: { walletType, srcAmt: yuanOf(cents), unionOrderId: bizOrderNumber },
    })),
    ...ordersOf(shop, merchantId, storeId).map(({ unionOrderId, orderTime, statusstr, ordersourcestr }) => ({
      id: unionOrderId,
      kind: ORDER_KINDS[statusstr] ?? 'order_status_changed',
      dt: orderTime,
      text: `${ordersourcestr}订单${statusstr}`,
      extras: { unionOrderId, statusstr, ordersourcestr },
    })),
    ...held.map(({ fpqqlsh, kprq, je }) => ({
      id: fpqqlsh,
      kind: 'invoice_limit_exceed',
      dt: kprq,
      text: `发票${fpqqlsh}超过限额`,
      extras: { fpqqlsh, fpje: je },
    })),
  ]
}

/**
 * Written newest first, because this list is paged as it stands and never sorted.
 */
const promotions = () => [
  {
    created_at: minutesAgo(60),
    pushTitle: '云喇叭上新',
    content_type: 'promote',
    extras: {
      promoteTitle: '云喇叭上新',
      promoteContent: '收款到账，大声播报。本月下单立减 30 元。',
      promoteUrl: 'https://example.com/speaker?from=push',
      pictureUrl: '',
    },
  },
  { created_at: minutesAgo(DAY), pushTitle: '协助开票授权', content_type: 'insteadInvAuth', extras: {} },
  { created_at: minutesAgo(2 * DAY), pushTitle: '征信查询授权', content_type: 'credit', extras: {} },
]

/**
 * The receiver has to undo the percent-encoding before it parses the JSON.
 */
const encoded = (extras: unknown) => encodeURIComponent(JSON.stringify(extras))

/** What was pushed to the shops. Each account deletes only for itself. */
export const messages: Subject = (shop) => {
  const { accounts } = shop
  // Made once, so the times stay fixed and do not move along with each request.
  const promoted = promotions()
  // Holds the phone and the id together, so a message that one account deletes is still there for
  // the others.
  const deleted = new Set<string>()
  const taxReports: Message[] = []
  // The length before adding makes the id: tax0, then tax1. This stays unique because reports are
  // never taken out, only hidden through `deleted`.
  const addTaxReport = (kind: string, text: string, dt = written()) =>
    taxReports.unshift({ id: `tax${taxReports.length}`, kind, dt, text, extras: {} })
  addTaxReport('invoice_report_success', '上月发票已抄报成功', minutesAgo(30 * DAY))
  addTaxReport('invoice_report_exceed', '税控设备尚未抄报，请在本月 15 日前完成', minutesAgo(200))

  const accountOf = (phone: unknown) => accounts.find(({ record }) => record.phone === phone)

  /** Newest first. */
  function listOf(userPhone: string): Message[] {
    const account = accountOf(userPhone)
    // An unknown phone gets an empty list. The tax reports go to every account, employees
    // included.
    return (account ? [...newsOf(shop, account), ...taxReports] : [])
      .filter(({ id }) => !deleted.has(`${userPhone} ${id}`))
      .toSorted((a, b) => b.dt.localeCompare(a.dt))
  }

  const SENDS: Record<string, (fields: Fields) => unknown> = {
    getNotificationList({ userName, userPhone, message_type, pageSize, pageNumber }) {
      const kinds = String(message_type).split(',')
      // Filtered before paging, so totalCount covers all pages of the kinds asked for.
      const list = listOf(userPhone).filter(({ kind }) => kinds.includes(kind))
      const result = rowsOfPage(list, pageNumber, pageSize).map(({ id, kind, dt, text, extras }) => ({
        id,
        msgID: id,
        sendID: `s${id}`,
        sendNo: 1,
        sendUser: userName,
        eventID: '003001',
        from: 'pos',
        status: 1,
        pushTitle: '铺易宝',
        pushContent: text,
        dt,
        ext: encoded({ ...extras, message_type: kind }),
      }))
      return { code: 0, totalCount: list.length, result }
    },
    /** The keys are kinds, or what one message is about. */
    deleteMsgByKeys({ userPhone, keys, is_or_keys, sendID }) {
      // Without is_or_keys the value is one key and stays whole, even with a comma in it.
      const gone = is_or_keys ? String(keys).split(',') : [keys]
      // A key that is a kind removes all messages of that kind, while a text or an id aims at
      // single ones. A sendID narrows this to one message: "stax0" leaves only tax0.
      for (const { id, kind, text } of listOf(userPhone))
        if ([kind, text, id].some((key) => gone.includes(key)) && (!sendID || sendID === `s${id}`))
          deleted.add(`${userPhone} ${id}`)
      return { code: 0 }
    },
  }

  // All push operations come in on one path, and apiKey names the entry of SENDS; an unknown one
  // is answered with 404.
  return {
    '/api/push/send': (fields) => SENDS[fields.apiKey]?.(fields) ?? { code: 404, des: '未知操作' },
    '/api/v2/notifications': ({ page_size, page: number }) => ({
      code: 0,
      count: promoted.length,
      msg_list: rowsOfPage(promoted, number, page_size).map(({ extras, ...message }) => ({
        ...message,
        ext: encoded(extras),
      })),
    }),
    /** The simulator's panel creates the event that a push announces. */
    '/api/simulator/pushed'({ userPhone, message_type, content }) {
      // Only the payment depends on the account. It carries the ids from `whoIs`, so a payment
      // pushed to an employee also passes the operator filter in their own list.
      const account = accountOf(userPhone)
      if (account && message_type === 'trans_complete')
        shop.payments.add({ ...whoIs(account), status: 's', walletType: '1', cents: 1250 })
      if (message_type === 'new_order') addNewOrder(shop)
      // The content becomes the text of the message, dated at the present time.
      if (message_type?.startsWith('invoice_report')) addTaxReport(message_type, content)
      return { code: 0 }
    },
    '/api/v2/reports': () => ({ code: 0 }),
    '/api/merchant/get/property': ({ merchantid }) => {
      const merchant = accounts.find(({ record }) => String(record.merchantId ?? record.qdMerchantId) === merchantid)
      // The defaults apply field by field, so a merchant_info without a city still yields 3302.
      const { name = merchant?.record.name, province = 33, city = 3302 } = merchant?.record.merchant_info ?? {}
      return {
        code: 0,
        result: {
          merchantid: Number(merchantid),
          name,
          channelId: 7,
          level_info: { level_1: 3, level_2: 12 },
          province,
          city,
          categoryId: 5,
          merchant_tallys_info: [{ tagId: 9 }, { tagId: 4 }],
          channels_info: { code: 'NB07', channelName: '宁波渠道' },
        },
      }
    },
  }
}

import type { Subject } from './backend.ts'
import { written } from './taxDevice/dates.ts'

interface Message {
  kind: string
  dt: string
  text: string
  extras: Record<string, unknown>
}

const before = (minutes: number) => written(new Date(Date.now() - minutes * 60_000))

const payment = (minutesAgo: number, walletType: number, srcAmt: number, unionOrderId: string): Message => ({
  kind: 'trans_complete',
  dt: before(minutesAgo),
  text: `收款 ${srcAmt} 元`,
  extras: { walletType, srcAmt, unionOrderId },
})
const order = (minutesAgo: number, kind: string, statusstr: string, ordersourcestr: string, id: string): Message => ({
  kind,
  dt: before(minutesAgo),
  text: `${ordersourcestr}订单${statusstr}`,
  extras: { unionOrderId: id, statusstr, ordersourcestr },
})
const overLimit = (minutesAgo: number, fpqqlsh: string, fpje: string): Message => ({
  kind: 'invoice_limit_exceed',
  dt: before(minutesAgo),
  text: `发票${fpqqlsh}超过限额`,
  extras: { fpqqlsh, fpje },
})
const taxReport = (minutesAgo: number, kind: string, text: string): Message => ({
  kind,
  dt: before(minutesAgo),
  text,
  extras: {},
})

const DAY = 24 * 60
let lastId = 0

/** Every list newest first, as the back end keeps them. */
const sample = () =>
  [
    payment(6, 1, 12.5, '10001202603110931'),
    payment(48, 2, 36, '10001202603110912'),
    payment(95, 4, 8, '10001202603110874'),
    payment(DAY + 20, 2, -36, '10001202603100551'),
    payment(3 * DAY, 3, 258.8, '10001202603080220'),
    order(12, 'new_order', '待接单', '美团外卖', '20260311700012'),
    order(40, 'delivery_status_change', '配送中', '饿了么', '20260311700009'),
    order(DAY + 90, 'order_status_changed', '已完成', '美团外卖', '20260310700031'),
    overLimit(30, 'FP20260311000087', '12800.00'),
    overLimit(2 * DAY, 'FP20260309000054', '10450.00'),
    taxReport(200, 'invoice_report_exceed', '税控设备尚未抄报，请在本月 15 日前完成'),
    taxReport(30 * DAY, 'invoice_report_success', '上月发票已抄报成功'),
  ].map((message) => ({ ...message, id: ++lastId }))

const promotions = () => [
  {
    created_at: before(60),
    pushTitle: '云喇叭上新',
    content_type: 'promote',
    extras: {
      promoteTitle: '云喇叭上新',
      promoteContent: '收款到账，大声播报。本月下单立减 30 元。',
      promoteUrl: 'https://example.com/speaker?from=push',
      pictureUrl: '',
    },
  },
  { created_at: before(DAY), pushTitle: '协助开票授权', content_type: 'insteadInvAuth', extras: {} },
  { created_at: before(2 * DAY), pushTitle: '征信查询授权', content_type: 'credit', extras: {} },
]

const encoded = (extras: unknown) => encodeURIComponent(JSON.stringify(extras))

function page<T>(all: T[], size: unknown, number: unknown): T[] {
  const first = (Number(number) - 1) * Number(size)
  return all.slice(first, first + Number(size))
}

/** What was pushed to the shops, by the alias or tag that it went to. */
export const messages: Subject = ({ accounts }) => {
  const lists = new Map<string, ReturnType<typeof sample>>()
  const listOf = (userName: string) => lists.get(userName) ?? lists.set(userName, sample()).get(userName)!
  const promoted = promotions()

  const SENDS: Record<string, (fields: Record<string, any>) => unknown> = {
    getNotificationList({ userName, message_type, pageSize, pageNumber }) {
      const kinds = String(message_type).split(',')
      const list = listOf(userName).filter(({ kind }) => kinds.includes(kind))
      const result = page(list, pageSize, pageNumber).map(({ id, kind, dt, text, extras }) => ({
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
    /**
     * The keys are kinds, or what one message is about. An employee deletes by the store's alias, and reads what went
     * to the tags behind it or to themselves.
     */
    deleteMsgByKeys({ userName, keys, is_or_keys, sendID }) {
      const gone = is_or_keys ? String(keys).split(',') : [keys]
      const isGone = ({ kind, text, extras }: Message) =>
        [kind, text, extras.unionOrderId, extras.fpqqlsh].some((key) => gone.includes(key))
      for (const [name, list] of lists)
        if (name.startsWith(userName) || list.some(({ id }) => sendID === `s${id}`))
          lists.set(
            name,
            list.filter((message) => !isGone(message)),
          )
      return { code: 0 }
    },
  }

  return {
    '/api/push/send': (fields) => SENDS[fields.apiKey]?.(fields) ?? { code: 404, des: '未知操作' },
    '/api/v2/notifications': ({ page_size, page: number }) => ({
      code: 0,
      count: promoted.length,
      msg_list: page(promoted, page_size, number).map(({ extras, ...message }) => ({
        ...message,
        ext: encoded(extras),
      })),
    }),
    '/api/v2/reports': () => ({ code: 0 }),
    '/api/merchant/get/property': ({ merchantid }) => {
      const merchant = accounts.find(({ record }) => String(record.merchantId ?? record.qdMerchantId) === merchantid)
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

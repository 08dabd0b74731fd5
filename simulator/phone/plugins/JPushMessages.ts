/*
 * Holds sample pushes and delivers one to a simulated phone. A sample pairs a button's name with
 * an event, its texts and optional extras; deliver leaves the name out and sends the rest through
 * the phone's emit as a JPush event. It reaches the listeners that the app has added for that
 * event.
 */
import settings from 'virtual:settings'
import type { Phone } from '../phone.ts'

interface Push {
  /** What the panel's button says. */
  name: string
  /**
   * deliver emits exactly this word, so a listener must be added under the same one.
   */
  event: 'messageReceived' | 'notificationReceived' | 'notificationOpened'
  title: string
  content: string
  extras?: Record<string, unknown>
}

/**
 * Fills in what the in-app messages share. The title comes last because only one sample needs its
 * own.
 */
const message = (name: string, content: string, extras: Record<string, unknown>, title = '铺易宝'): Push => ({
  name,
  event: 'messageReceived',
  title,
  content,
  extras,
})

/**
 * Encoded because the bare # of its colours would end the data URL early.
 */
const PICTURE =
  'data:image/svg+xml,' +
  encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" width="600" height="400"><rect width="600" height="400" fill="#1f6feb"/><text x="300" y="190" fill="#fff" font-size="52" text-anchor="middle">扫码收款费率减半</text><text x="300" y="260" fill="#cfe0ff" font-size="30" text-anchor="middle">本月新开通的门店</text></svg>',
  )

/** One of each kind that the back end pushes. */
export const PUSHES: Push[] = [
  message('收款', '支付宝收款 12.50 元', { message_type: 'trans_complete' }),
  message('超额发票', '一张 12,800.00 元的发票超过限额，等待审批', { message_type: 'invoice_limit_exceed' }),
  message('新订单', '美团外卖有新订单，请及时处理', { message_type: 'new_order' }),
  message('抄报提醒', '税控设备尚未抄报，请在本月 15 日前完成', { message_type: 'invoice_report_exceed' }),
  message('抄报成功', '抄报完成', { message_type: 'invoice_report_success' }),
  message('运营消息', '今晚 23:00 至 24:00 系统升级，期间无法开票', { message_type: 'systemUpgrade' }),
  message('更新配置', '', { message_type: 'config_update', vovudoru_new_order: '1' }),
  message('推广', '', {
    type: 'SystemMessages',
    promoteTitle: '云喇叭上新',
    promoteContent: '收款到账，大声播报。\n本月下单立减 30 元。',
    promoteUrl: 'https://example.com/speaker?from=push',
  }),
  message('图片推广', '', {
    type: 'SystemMessages',
    promoteTitle: '扫码收款费率减半',
    promoteUrl: 'https://example.com/rate',
    pictureUrl: PICTURE,
  }),
  message('协助开票授权', '业务员申请协助开票', { message_type: 'insteadInvAuth', appId: settings.BizAppId }),
  message('征信授权', '业务员申请查询征信', { message_type: 'credit', appId: 'credit-app' }, '征信查询授权'),
  { name: '通知到达', event: 'notificationReceived', title: '铺易宝', content: '您有一条新消息' },
  {
    name: '点开作废通知',
    event: 'notificationOpened',
    title: '铺易宝',
    content: '您的发票FP20260311000087的开票状态已变更：预开票作废',
  },
]

/** Delivers a push as the service does: never to a phone that stopped it. */
export function deliver(phone: Phone, { event, title, content, extras }: Omit<Push, 'name'>): boolean {
  // The flag is read from storage, so a stop still holds after a restart. False means that nothing
  // was sent; true means that the event went out, even if no listener heard it.
  if (phone.kept.getItem('native:push-stopped') === '1') return false
  phone.emit('JPush', event, { title, content, extras })
  return true
}

import { beforeEach, describe, expect, test, vi } from 'vitest'
import { deliver, PUSHES } from '../../simulator/phone/plugins/JPushMessages.ts'
import { backend, openScreen, phone, seen, settled, signedInAs, startApp, tap } from '../world'

const NOW = new Date(2026, 2, 11, 10, 0).getTime()

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: NOW })
  signedInAs('13800000001')
})

/** Starts the app, and looks from then on only at what a push brings about. */
async function start(options?: Parameters<typeof startApp>[0]) {
  await startApp(options)
  backend.sent.length = 0
}

/** Delivers a push of the panel, or one that differs from it. */
async function push(name: string, extras: Record<string, unknown> = {}, more: Record<string, unknown> = {}) {
  const sample = PUSHES.find((push) => push.name === name)!
  deliver(phone, { ...sample, extras: { ...sample.extras, ...extras }, ...more })
  await settled()
}

async function unreadFlags() {
  const { unread } = await import('@/state/unread')
  return Object.entries(unread).flatMap(([flag, value]) => (value ? [flag] : []))
}
const fetched = () => backend.sentTo('/api/push/send').map(({ fields }) => fields.message_type)
const laterBy = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000)

/** How many questions with this title stand open. */
const questions = (title: string) =>
  [...document.querySelectorAll('.van-dialog__header')].filter((header) => header.textContent === title && seen(header))
    .length

describe('news of the shop', () => {
  test.each([
    ['收款', 'unread_msg', 'trans_complete', 'trans_complete', '收款消息', '支付宝收款 12.50 元'],
    ['超额发票', 'excessInvoiceMsg', 'invoice_limit_exceed', 'invoice_limit_exceed', '超额发票消息', '12,800.00 元'],
    ['新订单', 'third_order_msg', 'new_order', 'new_order,order_status_changed', '订单消息', '美团外卖有新订单'],
    ['抄报提醒', 'vovudOru_System_Msg', 'vovudOru_System_Msg', 'invoice_report_success', '抄报税消息', '尚未抄报'],
    ['抄报成功', 'vovudOru_System_Msg', 'vovudOru_System_Msg', 'invoice_report_success', '抄报税消息', '发票抄报成功'],
  ])('%s raises its flag and card, renews its list and asks', async (name, flag, card, types, title, text) => {
    await start()
    await push(name)
    expect(await unreadFlags()).toEqual([flag])
    const { MsgFields } = await import('@/push/cardOrder')
    const [first] = MsgFields.value.toSorted((a, b) => a.MsgSeq - b.MsgSeq)
    expect(first!.message_type).toBe(card)
    expect(fetched()).toEqual([expect.stringContaining(types)])
    expect(questions(title)).toBe(1)
    expect(seen()).toContain(text)
    await tap('忽略')
    expect(questions(title)).toBe(0)
  })

  test('within two minutes payments and tax reports ask once, orders are lost, invoices always ask', async () => {
    await start()
    await push('收款')
    laterBy(30)
    await push('新订单')
    await push('收款')
    await push('抄报提醒')
    await push('超额发票')
    expect(['收款消息', '订单消息', '抄报税消息', '超额发票消息'].map(questions)).toEqual([1, 0, 0, 1])
    expect(await unreadFlags()).toEqual(['unread_msg', 'excessInvoiceMsg', 'vovudOru_System_Msg'])
    expect(fetched().filter((types) => types === 'trans_complete')).toHaveLength(2)
    laterBy(91)
    await push('新订单')
    expect(questions('订单消息')).toBe(1)
  })

  test('on the message centre nothing asks, and the next payment elsewhere still does', async () => {
    await start()
    const { back } = await import('@/ui/navigation')
    const wait = () => vi.advanceTimersByTimeAsync(300)
    await openScreen('messageCenter')
    await wait()
    for (const name of ['收款', '超额发票', '抄报成功']) await push(name)
    expect(document.querySelector('.van-dialog')).toBeNull()
    expect(await unreadFlags()).toHaveLength(3)
    await Promise.all([back(), wait()])
    await push('收款')
    expect(questions('收款消息')).toBe(1)
  })

  test('a question goes when its account signs out, and the system says on what concerns everybody', async () => {
    await start()
    for (const name of ['收款', '推广', '运营消息']) await push(name)
    const { logoutUser } = await import('@/account/logout')
    logoutUser()
    await vi.advanceTimersByTimeAsync(1000)
    expect(['收款消息', '云喇叭上新', '运营消息'].map(questions)).toEqual([0, 0, 1])
  })

  test.each([
    ['收款', { paymentMsg: '0' }, 'MI 9', null],
    ['收款', {}, 'P1000', null],
    ['新订单', { thirdOrderMsg: '0' }, 'MI 9', null],
    // Such a phone has no orders, but the message counts as the latest all the same.
    ['新订单', {}, 'P1000', String(NOW / 1000)],
  ])('%s with %j on %s does nothing', async (name, switches, model, last) => {
    await start({ model })
    Object.assign(localStorage, switches)
    await push(name)
    expect(await unreadFlags()).toEqual([])
    expect(fetched()).toEqual([])
    expect(document.querySelector('.van-dialog')).toBeNull()
    expect(localStorage.getItem('lastValidMessageTimestamp')).toBe(last)
  })
})

test('a new configuration takes the place of the whole former one', async () => {
  localStorage.setItem('merchant_config', '{"vovudoru_invoice_device":"{}","old":"1"}')
  await start()
  await push('更新配置')
  expect(JSON.parse(localStorage.merchant_config)).toEqual({ message_type: 'config_update', vovudoru_new_order: '1' })
})

test('a message can belong to a big kind as well', async () => {
  await start()
  await push('收款', { type: 'SystemMessages', promoteTitle: '费率减半', promoteContent: '仅限本月' })
  expect(await unreadFlags()).toEqual(['unread_msg', 'sys_v2_msg'])
  expect([questions('收款消息'), questions('费率减半')]).toEqual([1, 1])
  expect(backend.sentTo('/api/v2/notifications')).toHaveLength(1)
})

test('a message that cannot be read shows nothing and harms no other', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  await start()
  phone.emit('JPush', 'messageReceived', { content: '?' })
  phone.emit('JPush', 'notificationOpened', {})
  expect(log).toHaveBeenCalledTimes(2)
  await push('运营消息')
  expect(questions('运营消息')).toBe(1)
})

test.each([
  ['您的发票FP77的开票状态已变更：预开票作废', 'FP77'],
  ['您的发票FP77的开票状态已变更：开票成功', undefined],
  ['预开票作废', undefined],
])('the notification "%s" opens the invoice %s', async (content, fpqqlsh) => {
  await start()
  phone.emit('JPush', 'notificationOpened', { title: '', content })
  await vi.advanceTimersByTimeAsync(300)
  await settled()
  const { screens } = await import('@/ui/navigation')
  expect(screens.current?.params.fpqqlsh).toBe(fpqqlsh)
})

import { beforeEach, describe, expect, test, vi } from 'vitest'
import { phoneFeatures, storeStartValues } from '@/platform/configuration'
import * as cards from '@/push/cardOrder'
import {
  getInvoiceLimitExceedMsg,
  getNewOrderMsg,
  getSysV2Msg,
  getTransCompleteMsg,
  getVovudOruSystemMsg,
} from '@/push/fetchers'
import { newestMessages } from '@/push/messages'
import { reportMerchantPromote } from '@/push/promotion'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { beginSession } from '@/session/session'
import { backend, settled, signedInAs } from '../world'

const rowsOf = (page: Awaited<ReturnType<typeof getTransCompleteMsg>>) =>
  page.outcome === 'done' ? page.reply.rows : []
const SEND = '/api/push/send'
const ext = (extras: unknown) => encodeURIComponent(JSON.stringify(extras))
const sent = () => backend.sent[backend.sent.length - 1]!

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 5, 18, 0) })
  beginSession()
  phoneFeatures.intactMode = true
  signedInAs('13800000001')
  localStorage.setItem('alias', 'a1')
  localStorage.setItem('tags', '{"tags":["t1","as301_r1","as301_r2"]}')
})

describe('what an entry becomes', () => {
  const raw = { dt: '2024-03-05 14:07:09', id: 1, msgID: 2, sendID: 's', pushContent: 'text', pushTitle: 'title' }

  test.each([
    [
      'a payment',
      getTransCompleteMsg,
      { walletType: 2, unionOrderId: 'ABCDE12345', srcAmt: 12.5 },
      { ...raw, walletType: '微信', unionOrderId: '12345', srcAmt: '+12.5', delKey: 'ABCDE12345' },
    ],
    [
      'a refund over another wallet',
      getTransCompleteMsg,
      { walletType: '5', srcAmt: '-3' },
      { ...raw, walletType: undefined, unionOrderId: undefined, srcAmt: '-3', delKey: undefined },
    ],
    [
      'an invoice over the limit',
      getInvoiceLimitExceedMsg,
      { fpqqlsh: 'F1', fpje: '9.00' },
      { sendID: 's', fpqqlsh: 'F1', fpje: '9.00', delKey: 'F1' },
    ],
    [
      'a tax report',
      getVovudOruSystemMsg,
      { message_type: 'invoice_report_exceed' },
      {
        sendID: 's',
        pushContent: 'text',
        message_type: 'invoice_report_exceed',
        message_type_str: '发票抄报提醒消息',
        delKey: 'text',
      },
    ],
    [
      'an order',
      getNewOrderMsg,
      { unionOrderId: 'U1', statusstr: '待接单', ordersourcestr: '美团' },
      { unionOrderId: 'U1', totalAmount: '待接单', ordersourcestr: '美团', orderMsgTitle: 'U1', delKey: 'U1' },
    ],
  ])('%s', async (_, fetch, extras, expected) => {
    backend.answer(SEND, { code: 0, totalCount: '21', result: [{ ...raw, ext: ext(extras) }] })
    const item = { dt: raw.dt, ext: ext(extras), date: '今天 14:07', ...expected }
    expect(await fetch(20, 1)).toEqual({ outcome: 'done', reply: { count: 21, rows: [item] } })
  })

  test('a system message', async () => {
    const extras = { pictureUrl: '', promoteContent: 'c', promoteTitle: 't', promoteUrl: 'u' }
    const entry = { ext: ext(extras), created_at: '2024-03-04 00:00:00', content_type: 'credit' }
    backend.answer('/api/v2/notifications', { code: 0, count: 1, msg_list: [entry] })
    const page = await getSysV2Msg(20, 1)
    expect(page).toEqual({ outcome: 'done', reply: { count: 1, rows: [{ ...entry, ...extras, date: '昨天 00:00' }] } })
    expect(newestMessages).toMatchObject({ sysV2TotalCount: 1, hasSysV2Msg: true, lastSysV2Msg: rowsOf(page)[0] })
  })

  test('one that cannot be read stays as it came, and the next is read', async () => {
    const broken = ['%E0%A4%A', 'null', undefined].map((ext) => ({ ext, id: 1 }))
    backend.answer(SEND, { code: 0, totalCount: 4, result: [...broken, { ext: ext({ fpqqlsh: 'F1' }), id: 1 }] })
    const entries = rowsOf(await getInvoiceLimitExceedMsg(20, 1))
    expect(entries.slice(0, 3)).toEqual(broken)
    expect(entries[3]).toEqual({ ext: ext({ fpqqlsh: 'F1' }), fpqqlsh: 'F1', delKey: 'F1' })
  })
})

describe('what is asked', () => {
  test.each([
    ["a merchant's payments", '13800000001', getTransCompleteMsg, 'a1'],
    ["a merchant's orders", '13800000001', getNewOrderMsg, 'a1'],
    ["an employee's payments", '13800000002', getTransCompleteMsg, 'test_vovudOru_id_u9002'],
    ["an employee's orders", '13800000002', getNewOrderMsg, 'as301_r1'],
    ["an employee's invoices", '13800000002', getInvoiceLimitExceedMsg, 'a1'],
  ])('%s', async (_, login, fetch, userName) => {
    signedInAs(login)
    await fetch(20, 3)
    expect(sent().fields).toMatchObject({ userName, pageSize: 20, pageNumber: 3, eventID: '003001' })
  })

  test('what is missing is left out', async () => {
    signedInAs('13800000002')
    localStorage.removeItem('tags')
    await getNewOrderMsg(1, 1)
    expect(sent().fields).not.toHaveProperty('userName')
    storeStartValues()
    await getSysV2Msg(1, 1)
    expect(sent().query).toMatch(/^page_size=1&page=1&type=4&app=vovudoru&/)
  })

  test('system messages go by all tags', async () => {
    await getSysV2Msg(1, 1)
    expect(sent().fields).toMatchObject({ tag: ['t1', 'as301_r1', 'as301_r2'], page_size: '1', type: '4' })
  })
})

describe('the newest message', () => {
  const dropped = { outcome: 'dropped' }
  const kept = () => [
    newestMessages.transCompleteTotalCount,
    newestMessages.hasTransMsg,
    newestMessages.lastTransMsg?.id,
  ]
  const reply = (id: number, totalCount = 40) => ({ code: 0, totalCount, result: [{ ext: '', id }] })

  test('it is the first of the first page, a failure keeps it and an empty list hides it', async () => {
    backend.answer(SEND, reply(7))
    await getTransCompleteMsg(1, 1)
    expect(kept()).toEqual([40, true, 7])
    backend.answer(SEND, reply(27))
    await getTransCompleteMsg(20, 2)
    expect(kept()).toEqual([40, true, 7])
    backend.answer(SEND, { ...reply(8), code: '0' })
    expect(await getTransCompleteMsg(1, 1)).toMatchObject({ outcome: expect.stringMatching(/lost|refused/) })
    expect(kept()).toEqual([40, true, 7])
    backend.answer(SEND, reply(9, 0))
    expect(await getTransCompleteMsg(1, 1)).toEqual({ outcome: 'done', reply: { rows: [], count: 0 } })
    expect(kept()).toEqual([0, false, 7])
  })

  test('an answer that comes too late changes nothing', async () => {
    const ids = [1, 2]
    let release = () => {}
    const gate = new Promise<void>((open) => (release = open))
    backend.answer(SEND, async () => {
      const id = ids.shift()!
      if (id === 1) await gate
      return reply(id)
    })
    const slow = getTransCompleteMsg(1, 1)
    await getTransCompleteMsg(1, 1)
    release()
    expect(await slow).toMatchObject({ outcome: 'done', reply: { rows: [{ id: 1 }] } })
    expect(kept()).toEqual([40, true, 2])
  })

  test('nothing of a former account comes back', async () => {
    const release = backend.hold(SEND)
    const asked = getTransCompleteMsg(1, 1)
    beginSession()
    beginSession()
    release()
    expect(await asked).toEqual(dropped)
    expect(kept()).toEqual([undefined, false, undefined])
  })

  test('signed out or in simplified mode every call is answered without a request', async () => {
    phoneFeatures.intactMode = false
    expect(await getTransCompleteMsg(1, 1)).toEqual(dropped)
    expect(await getNewOrderMsg(1, 1)).toEqual(dropped)
    localStorage.clear()
    expect(await getVovudOruSystemMsg(1, 1)).toEqual(dropped)
    expect(await getSysV2Msg(1, 1)).toEqual(dropped)
    expect(backend.sent).toEqual([])
  })
})

test.each([
  ['13800000001', getTransCompleteMsg],
  ['13800000002', getTransCompleteMsg],
  ['13800000002', getNewOrderMsg],
])('a message that %s deletes is gone from the list', async (login, fetch) => {
  signedInAs(login)
  localStorage.setItem('alias', 'as301')
  const before = await fetch(20, 1)
  const { delKey, sendID } = rowsOf(before)[0]!
  await AccountCenter.delKeySystemMsg({ userName: 'as301', keys: delKey, sendID })
  expect(rowsOf(await fetch(19, 1))).toEqual(rowsOf(before).slice(1))
})

test('the card of the latest message stands first', () => {
  cards.upMsg('new_order')
  expect(cards.getMsgSeq()).toEqual([0, 1, -1, 3])
  cards.upMsg('trans_complete')
  cards.upMsg('invoice_limit_exceed')
  cards.upMsg('invoice_limit_exceed')
  expect(cards.MsgFields.value).toEqual([
    { message_type: 'trans_complete', MsgSeq: -2 },
    { message_type: 'invoice_limit_exceed', MsgSeq: -3 },
    { message_type: 'new_order', MsgSeq: -1 },
    { message_type: 'vovudOru_System_Msg', MsgSeq: 3 },
  ])
})

test.each([
  [{ level_info: { level_1: 3 }, level_1: 9 }, '3'],
  [{ level_1: 9 }, '9'],
  [{}, ''],
])('the report of an opened promotion takes the first level from %j', async (levels, level_1) => {
  reportMerchantPromote('m1')
  await settled()
  expect(backend.sent).toEqual([])
  const channels_info = { code: 'NB07', channelName: '宁波渠道' }
  const property = { merchantid: 5, name: '晨光', province: 33, channels_info, ...levels }
  localStorage.setItem('userProperty', JSON.stringify(property))
  localStorage.setItem('uuid', '86')
  reportMerchantPromote('m1')
  await settled()
  expect(sent().fields).toMatchObject({
    merchant_id: '5',
    msg_id: 'm1',
    device_id: '86',
    channel_code: 'NB07',
    channel_name: '宁波渠道',
    merchant_name: '晨光',
    province_code: '33',
    level_1,
  })
})

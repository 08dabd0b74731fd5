/*
 * Walks through the message screens from sign-in to rendered rows, first the lists of a single
 * kind, then the message centre with its tabs. A test signs in with startAs, decides what the
 * MESSAGES endpoint returns, acts through taps, long presses and pushes, and then reads rows,
 * badges or the recorded requests. Answers, failures and holds have to be set before the action
 * that sends the request. Waits are given in milliseconds through pass, so their length is part of
 * the scenario.
 */
import { describe, expect, test } from 'vitest'
import {
  appears,
  arrivesAt,
  backend,
  currentScreen,
  fillIn,
  logged,
  openScreen,
  pass,
  phone,
  seen,
  settled,
  shownIn,
  tap,
  tapRow,
  told,
  visible,
} from '../world'
import { deletions, goBackTo, longPress, MESSAGES, push, sheet, startAs } from './helpers'

const rows = () => shownIn('.paged-list .message')
const tabs = () => shownIn('.tab-strip [role=tab]')
/**
 * A badge has no text that names it, so the enclosing tab button does; the assertion relies on
 * each badge sitting inside a button.
 */
const dots = () => visible('.tab-strip .van-badge').map((dot) => seen(dot.closest('button')!))
/**
 * Requests whose pageSize is not the number 20 are dropped, which leaves the sequence of list
 * pages asked for, repeats included.
 */
const pagesAsked = () =>
  backend.sentTo(MESSAGES).flatMap(({ fields }) => (fields.pageSize === 20 ? [fields.pageNumber] : []))

/**
 * Cuts the requested page out of one fixed array. With 45 payments, page 1 gives 0 to 19, page 2
 * gives 20 to 39 and page 3 the last five. The rows show the order number without its leading
 * 10001, so 10001P44 reads P44.
 */
function hasPayments(count: number): void {
  const all = Array.from({ length: count }, (_, at) => ({
    ext: encodeURIComponent(JSON.stringify({ walletType: 5, unionOrderId: `10001P${at}`, srcAmt: at })),
  }))
  backend.answer(MESSAGES, ({ pageSize, pageNumber }: Record<'pageSize' | 'pageNumber', number>) => ({
    code: 0,
    totalCount: count,
    result: all.slice((pageNumber - 1) * pageSize, pageNumber * pageSize),
  }))
}

/**
 * tabNo is not the place in the strip: the push test opens 1 and finds payments, although 收款
 * stands last among the tabs.
 */
async function openCentre(tabNo: number): Promise<void> {
  await openScreen('messageCenter', { tabNo })
  await pass(400)
}

describe('the list of one kind', () => {
  test('pages come by 20, none in the first second, and a failed one is asked again', async () => {
    await startAs('13800000001')
    hasPayments(45)
    await openScreen('sysMsgList')
    expect(phone.callsOf('JPush.setBadgeNumber')).toEqual([{ badge: 0 }])
    // This tap falls in the first second and is ignored, so two seconds later page 1 is still
    // alone with its 20 rows.
    await tap('加载更多')
    await pass(2000)
    expect(rows()).toHaveLength(20)

    backend.fail(MESSAGES)
    await tap('加载更多')
    await pass(1000)
    expect(await told()).toBe('温馨提示: 查询收款消息失败')
    // A new answer replaces the failure, so the retry below gets page 2.
    hasPayments(45)
    await tap('加载失败，点击重试')
    await tap('加载更多')
    await pass(1000)
    // Page 1 came on opening, 2 failed, 2 was retried, and 3 brought the rest. The early tap left
    // no request.
    expect(pagesAsked()).toEqual([1, 2, 2, 3])
    expect(rows().map((row) => row.split(' ')[0]!)).toEqual(Array.from({ length: 45 }, (_, at) => `P${at}`))
    expect(seen()).not.toContain('加载更多')
  })

  test('in simplified mode the payments are an empty list, not a wait', async () => {
    await startAs('13800000001', { model: 'P1000' })
    await openScreen('sysMsgList')
    expect(seen()).toContain('暂无收款消息')
    // The empty text could also stand beneath a waiting layer; the absent overlay shows that
    // nothing is pending.
    expect(document.querySelector('.overlay')).toBeNull()
  })

  test('the search looks at what is loaded, whatever the case', async () => {
    await startAs('13800000001')
    await openScreen('quaryExcessInvoiceMsg')
    await fillIn({ 搜索: 'fp20260309' })
    expect(rows()).toEqual([expect.stringContaining('10450.00')])
    // A double quote reads %22 in a percent-encoded ext, so a hit here would mean that the search
    // ran over the raw text instead of the decoded message.
    await fillIn({ 搜索: '%22' })
    expect(seen()).toContain('未搜索到相关结果')
    await fillIn({ 搜索: '' })
    expect(rows()).toHaveLength(3)
  })

  test('the list of held invoices logs its failures', async () => {
    await startAs('13800000001')
    await openScreen('quaryExcessInvoiceMsg')
    backend.answer('/api/invoice/detail', { code: 1 })
    await tapRow('FP20260309000054')
    await appears('网络请求失败')
    // toMatchObject also compares the length of arrays, so exactly one failure may be logged.
    expect(logged()).toMatchObject([
      { title: '超额发票详情查询失败', refer: expect.stringContaining('FP20260309000054') },
    ])
  })

  test('a tap on an order opens it and deletes its message', async () => {
    await startAs('13800000001')
    await openScreen('quaryThirdOrderMsg')
    const { unionOrderId } = backend.shop.orders[1]!
    await tapRow(unionOrderId)
    await arrivesAt('orderDetailsView')
    expect((await currentScreen()).params).toEqual({ unionOrderId })
    await pass(400)
    await goBackTo('quaryThirdOrderMsg')
    // A full page of 20 is on show again, so the count can't prove the deletion; the absent order
    // number does.
    expect(rows()).toHaveLength(20)
    expect(seen()).not.toContain(unionOrderId)
  })

  test("a long press deletes one message, an employee's under the store's alias", async () => {
    await startAs('13800000002')
    await openScreen('sysMsgList')
    const before = rows()
    await longPress(visible('.paged-list .message')[0]!)
    await tap('删除')
    await tap('取消')
    expect(deletions()).toEqual([])
    await longPress(visible('.paged-list .message')[0]!)
    await tap('删除')
    expect(await told()).toBe('温馨提示: 确认删除该条信息')
    // The alias ends in the store, s301, and not in the employee's own number.
    expect(deletions()).toMatchObject([{ userName: 'test_vovudOru_id_s301', sendID: expect.any(String) }])
    expect(rows()[0]!).toBe(before[1])
  })
})

describe('the message centre', () => {
  // The employee goes without approvals, and the P1000, which runs in simplified mode, without
  // payments.
  test.each([
    ['13800000001', 'MI 9', ['系统', '抄报', '审批', '收款']],
    ['13800000002', 'MI 9', ['系统', '抄报', '收款']],
    ['13800000001', 'P1000', ['系统', '抄报', '审批']],
  ])('%s on a %s has the tabs %j', async (login, model, shown) => {
    await startAs(login, { model })
    await openCentre(0)
    expect(tabs()).toEqual(shown)
  })

  test('entering clears only the dot of payments; the others go when their tab is chosen', async () => {
    await startAs('13800000001')
    const { unread } = await import('@/state/unread')
    Object.assign(unread, { unread_msg: 1, excessInvoiceMsg: 1, vovudOru_System_Msg: 1 })
    // Opening on approvals doesn't count as choosing them, nor does a click on the tab that is
    // already selected, so that dot survives both.
    await openCentre(2)
    // The rows have buttons of the same name.
    visible('.tab-strip [aria-selected=true]')[0]!.click()
    await settled()
    expect(dots()).toEqual(['抄报', '审批'])
    await tap('抄报')
    expect(dots()).toEqual(['审批'])
  })

  test('a payment opens its detail, and the list is as it was on the way back; "开票" opens no detail', async () => {
    await startAs('13800000001')
    await openCentre(0)
    await tap('收款')
    // The button sits inside a payment row, so its click must not also reach the row and open the
    // detail.
    await tap('开票')
    expect(await sheet()).toContain('电子发票')
    await tap('取消')
    expect((await currentScreen()).name).toBe('messageCenter')

    visible('.paged-list .message')[0]!.click()
    await arrivesAt('transDetailsView')
    const { bizOrderNumber } = backend.shop.payments.of(1000101)[0]!
    expect((await currentScreen()).params).toEqual({ bizOrderNumber })
    await pass(400)
    await goBackTo('messageCenter')
    expect(rows()).toHaveLength(20)
    // One request for page 1 in the whole visit: the 20 rows after the return were kept, not
    // loaded again.
    expect(pagesAsked()).toEqual([1])
  })

  test('an over-limit invoice is gone once it is decided, however late its message is deleted', async () => {
    await startAs('13800000001')
    await openCentre(2)
    const [, ...others] = rows()
    await tapRow('12800.00')
    await arrivesAt('uploadAndCheckDetail')
    await pass(400)
    // The hold leaves the deletion unanswered during the return, so all three rows are still there
    // until release lets it finish.
    const release = backend.hold(MESSAGES)
    await tap('审批驳回')
    await goBackTo('messageCenter')
    expect(rows()).toHaveLength(3)
    release()
    await settled()
    expect(rows()).toEqual(others)

    await tapRow('10450.00')
    await arrivesAt('uploadAndCheckDetail')
    await pass(400)
    backend.fail(MESSAGES)
    await tap('审批驳回')
    await goBackTo('messageCenter')
    // A deletion that fails raises no dialog, and the row for 10450.00 stays in the list.
    expect([await told(), rows()]).toEqual(['', others])
  })

  test('a push reloads the open tab, and the response for a former tab is dropped', async () => {
    await startAs('13800000001')
    await openCentre(1)
    backend.shop.payments.add({ merchantId: '1000101', status: 's', walletType: '1', cents: 77_700 })
    await push('收款')
    expect(rows()[0]!).toContain('支付宝 +777.00')

    backend.fail(MESSAGES)
    // The 抄报 request hangs while the user moves on to 系统, so its failure arrives for a tab that is
    // no longer open and must stay silent.
    const release = backend.hold(MESSAGES)
    await tap('抄报')
    await tap('系统')
    release()
    expect(await told()).toBe('')
    expect(rows()).toHaveLength(3)

    await tap('抄报')
    // Here the tab stays open, and the failure is told.
    expect(await told()).toBe('温馨提示: 查询消息失败')
  })

  test('orders open by their number only, and keep their message', async () => {
    await startAs('13800000001')
    await openCentre(3)
    await tapRow('待接单')
    await arrivesAt('orderDetailsView')
    // Unlike the separate list of orders above, where a tap deletes the message.
    expect(deletions()).toEqual([])
  })

  test('approvals are deleted after a question, tax reports are not; a message without a key cannot be', async () => {
    await startAs('13800000001')
    await openCentre(2)
    expect(await told('删除')).toBe('温馨提示: 确认删除该条信息')
    expect(rows()).toHaveLength(2)
    await tap('抄报')
    expect(seen()).not.toContain('删除')

    backend.answer(MESSAGES, { code: 0, totalCount: 1, result: [{ ext: '' }] })
    await tap('收款')
    await told('删除')
    expect(await told()).toBe('提示: 删除失败')
    // The one deletion is the approval's. For the message without a key no request went out.
    expect(deletions()).toHaveLength(1)
  })

  test.each([
    ['13800000001', 'authList'],
    ['13800000002', 'messageCenter'],
  ] as const)('for %s an authorisation message leads to %s, and a promotion shows', async (login, screen) => {
    await startAs(login)
    await openCentre(0)
    await tapRow('云喇叭上新')
    await appears('了解更多')
    await tap('取消')
    await tapRow('征信查询授权')
    // The employee is already on messageCenter, so without this wait the check would pass before a
    // wrong jump could happen.
    await settled()
    await arrivesAt(screen)
  })
})

// Both messages share ext and time, so anything that tells rows apart by those two alone would
// lose one of them.
test('messages that differ only in their text are both listed', async () => {
  await startAs('13800000001')
  const result = ['电子发票已抄报', '卷式发票已抄报'].map((pushContent) => ({
    ext: '{}',
    dt: '2026-03-01 08:00:00',
    pushContent,
  }))
  backend.answer(MESSAGES, { code: 0, totalCount: 2, result })
  await openScreen('queryVovudOruSystemMsg')
  await pass(400)
  expect(shownIn('.paged-list .content')).toEqual(['电子发票已抄报', '卷式发票已抄报'])
})

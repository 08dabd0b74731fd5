/*
 * Follows invoices that were held for approval, from their list through the decision to issuing,
 * voiding and reversing them. The list tests count rows and requests per tab; the others open the
 * approval screen, mostly through openHeld, and compare its footer with what the backend recorded.
 * After a decision or an uncertain void the screen loads the record again, and many tests steer
 * that reload by changing the backend's record or its answer. The recurring rule is that an action
 * is sent once and that the buttons follow the invoice as it really is.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Fields } from '../../../simulator/backend/fields.ts'
import { arrivesAt, backend, lastTo, logged, lost, seen, settled, tap, tapRow, told } from '../../world'
import {
  answer,
  APPROVE,
  device,
  EMPLOYEE,
  ISSUE,
  MERCHANT,
  NINGBO,
  pass,
  startAs,
  tapAndWait,
} from '../issue/confirming'
import { currentParams, DETAIL, DISCARD, footer, goBack, invoice, LIST, loseAnswer, open, openDetail } from './records'

// Fixes the day, on which the date range of the list depends: 1 May to the end of 17 May.
beforeEach(() => void vi.setSystemTime(new Date(2026, 4, 17, 15)))

/**
 * The push path may serve other messages too, so the requests are narrowed down to those that
 * delete reminders.
 */
const deletions = () => backend.sentTo('/api/push/send').filter(({ fields }) => fields.apiKey === 'deleteMsgByKeys')

/**
 * Passes the serial number alone, so the screen has to load the record. The record comes back so
 * that a test can change it later, as if someone else had.
 */
async function openHeld(record: Fields): Promise<Fields> {
  void (await import('@/invoice/stored/openInvoice')).openHeldInvoice(record.fpqqlsh)
  await arrivesAt('uploadAndCheckDetail')
  await pass(400)
  return record
}

describe('the list of held invoices', () => {
  const rows = () => document.querySelectorAll('.paged-list .card').length
  // Writes a request as status and page: '200/2' is the second page of the invoices that await
  // approval.
  const asked = () => backend.sentTo(LIST).map(({ fields }) => `${fields.status}/${fields.page}`)

  test('shows this month in three tabs, which keep their rows and renew their count', async () => {
    await startAs(MERCHANT)
    const addHeld = (count: number, from: number) => {
      for (let at = from; at < from + count; at++)
        device().invoices.push({ ...invoice('004', '200'), fpqqlsh: `H${at}` })
    }
    // With the 3 that are there already this makes 15, exactly one page, so nothing more may be
    // offered.
    addHeld(12, 0)
    const { statisticSelected } = await import('@/state/statisticSelected')
    // A shop picked for the statistics must not narrow this list, nor may the status 201 passed to
    // the screen change the first tab.
    statisticSelected.value = { storeName: '鼓楼店', unionStoreId: 302 }
    await open('quaryExcessInvoice', { status: 201 })
    expect(lastTo(LIST)).not.toHaveProperty('unionStoreId')
    expect(lastTo(LIST)).toMatchObject({
      createTime_start: '2026-05-01 00:00:00',
      createTime_end: '2026-05-17 23:59:59',
    })
    expect([rows(), seen().includes('加载更多')]).toEqual([15, false])

    await tap('审批驳回')
    expect([rows(), document.querySelector('.paged-list .van-button')]).toEqual([1, null])
    addHeld(1, 12)
    await tap('待审批')
    // The tab keeps its 15 rows, but its first page is asked for again and reports 16 invoices.
    // That brings the button for more, and page 2 adds the last row.
    expect(rows()).toBe(15)
    await tap('加载更多')
    await pass(1000)
    expect([rows(), asked()]).toEqual([16, ['200/1', '202/1', '200/1', '200/2']])
  })

  test('"审批" asks once, and a return begins on the first tab', async () => {
    await startAs(MERCHANT)
    await open('quaryExcessInvoice')
    backend.answer(DETAIL, { code: 0, data: null })
    expect([await told('审批'), backend.sentTo(DETAIL).length]).toEqual(['提示: 未查询到数据', 1])
    backend.fail(DETAIL)
    await tapRow('12800.00')
    // A failed load is told for a tap on the row and for the button alike, but it is logged for
    // the button only.
    expect([await told(), logged()]).toEqual(['提示: 网络请求失败', []])
    expect([await told('审批'), logged()]).toMatchObject(['提示: 网络请求失败', [{ title: '超额发票详情查询失败' }]])

    backend.restore()
    await tap('审批通过')
    await tapRow('5760.00')
    await arrivesAt('uploadAndCheckDetail')
    // The user left from the second tab; the return starts over with the first one and its 3 rows.
    await goBack()
    expect([rows(), asked().pop()]).toEqual([3, '200/1'])
  })
})

describe('the approval screen', () => {
  // Status 1, a failed issue, offers issuing just as 201 does, but not with lines that can't be
  // read. For 026 a null syfpje allows the reversal, while an empty one or a negative je doesn't.
  // The last column is the void state, which has its own text for electronic invoices.
  test.each([
    ['007', '200', {}, '审批驳回 审批通过', '未作废'],
    ['007', '201', {}, '开票', '未作废'],
    ['007', '1', {}, '开票', '未作废'],
    ['007', '201', { groups: 'no JSON' }, '', '未作废'],
    ['007', '202', {}, '', '未作废'],
    ['025', '2', { scbz: '1' }, '作废发票', '未作废'],
    ['004', '5', {}, '', '已作废'],
    ['028', '0', {}, '', '未作废'],
    ['026', '4', { syfpje: null }, '负数发票', '未作废(电子发票无法作废)'],
    ['026', '0', { syfpje: null, je: '-5.00' }, '', '未作废(电子发票无法作废)'],
    ['026', '0', { syfpje: '' }, '', '未作废(电子发票无法作废)'],
  ])('type %s with status %s and %j offers "%s"', async (fplxdm, status, more, offered, zfzt) => {
    await startAs(MERCHANT)
    await openHeld(invoice('007', '200', { fplxdm, status, ...more }))
    expect([footer(), /作废状态： (\S+)/.exec(seen())![1]]).toEqual([offered, zfzt])
  })

  test.each([
    ['审批通过', '201', '已审批待开票', '开票'],
    ['审批驳回', '202', '审核不通过', ''],
  ])('%s is sent once, and deletes the reminders when it is accepted', async (button, operation, text, offered) => {
    await startAs(EMPLOYEE)
    const { fpqqlsh } = await openHeld(invoice('007', '200'))
    const release = backend.hold(APPROVE)
    // Taps both decisions while the first is still held. Neither a repeat nor the opposite
    // decision may get through, and the reminders stay until the backend has accepted.
    for (const tapped of [button, '审批通过', '审批驳回']) await tap(tapped)
    expect(deletions()).toEqual([])
    release()
    expect([await told(), footer(), seen().includes(text)]).toEqual(['', offered, true])
    expect(backend.sentTo(APPROVE)).toMatchObject([{ fields: { fpqqlsh, operation } }])
    expect(deletions()).toMatchObject([{ fields: { keys: fpqqlsh } }])
  })

  test('a decision that fails is reported, and the invoice is shown as it is', async () => {
    await startAs(MERCHANT)
    const record = await openHeld(invoice('007', '200'))
    // Without a path every request fails, the reload included, so the buttons stay as they were.
    backend.fail()
    expect([await told('审批通过'), footer()]).toEqual(['提示: 网络请求失败', '审批驳回 审批通过'])
    backend.restore()
    // Plays an approval by someone else. The late rejection is refused, the reload brings the
    // button for issuing, and no reminders are deleted because this decision didn't count.
    Object.assign(record, { status: '201', statusstr: '已审批待开票' })
    expect([await told('审批驳回'), footer(), deletions()]).toEqual(['提示: 该发票不在待审批状态', '开票', []])
  })

  // The decision itself is accepted here and just the reload goes wrong. An empty answer passes
  // silently, an error is told and logged once, and in both cases the old record stays on the
  // screen.
  test.each([
    [{ code: 0, data: null }, '', 0],
    [{ code: 1 }, '提示: 网络请求失败', 1],
  ])('a refresh that answers %j keeps the record', async (reply, said, entries) => {
    await startAs(MERCHANT)
    await openHeld(invoice('007', '200'))
    backend.answer(DETAIL, reply)
    expect([await told('审批通过'), footer(), logged().length]).toEqual([said, '审批驳回 审批通过', entries])
  })

  test.each([MERCHANT, NINGBO])(
    '%s issues the shown record once, and voids it by the number that it got',
    async (login) => {
      await startAs(login, { uuid: 'phone 1' })
      const { fpqqlsh, kprq } = await openHeld(invoice('007', '200', { status: '201' }))
      expect(seen()).toContain('*软饮料*矿泉水 2.000 5225 10450.00')
      // The first issue succeeds unheard. The second tap must pick up its result, which is why a
      // single request is expected below.
      loseAnswer(ISSUE)
      expect(await told('开票')).toContain('网络请求失败')
      await tapAndWait('开票')
      expect(await answer(false)).toContain('是否打印')
      // The lines are sent with the display fields that the screen added: 5225 pieces at 2.000
      // make 10450.
      const groups = [{ spmcShow: '*软饮料*矿泉水', djShow: '2.000', jeShow: '10450' }]
      const fields = { fpqqlsh, kprq, groups, device_id: 'phone 1', title: '增值税普通发票(平推票)', zfzt: '未作废' }
      expect(backend.sentTo(ISSUE)).toMatchObject([{ fields }])

      // The issued invoice is the first in the backend's list, and its number and code are what
      // the void must send.
      const issued = device().invoices[0]!
      expect([await told('作废发票'), issued.status, footer()]).toEqual(['温馨提示: 发票作废成功', '5', '完成'])
      expect(lastTo(DISCARD)).toMatchObject({
        zflx: '1',
        zfr: device().merchantId,
        fpqqlsh,
        fphm: issued.fphm,
        fpdm: issued.fpdm,
      })
      expect(seen()).toContain('作废状态： 已作废')
      await tap('完成')
      await arrivesAt('tab.dash')
    },
  )

  test('"继续开票" does not offer an invoice again that was issued elsewhere meanwhile', async () => {
    await startAs(MERCHANT)
    const record = await openDetail(invoice('026', '201'))
    // Changed after the detail was loaded. The approval screen must load the record itself; with
    // the stale status 201 it would offer issuing once more.
    record.status = '0'
    await tap('继续开票')
    await arrivesAt('uploadAndCheckDetail')
    await pass(400)
    expect(footer()).toBe('负数发票')
  })

  test('"继续开票" of the detail leads to the issue, the card and the negative invoice', async () => {
    await startAs(MERCHANT)
    // The syfpje of 0 set before the issue must not hide the reversal of the invoice once it is
    // issued.
    const { je } = await openDetail(invoice('026', '201', { syfpje: '0' }))
    await tap('继续开票')
    await arrivesAt('uploadAndCheckDetail')
    await tapAndWait('开票')
    expect(await answer(false)).toContain('是否扫码保存电子发票至微信卡包')
    await tap('扫码保存电子发票至微信卡包')
    expect(lastTo('/api/invoice/passby')!.xml).toContain('SQYLJ')
    await tap('关闭')
    await tap('负数发票')
    await arrivesAt('invoiceJuan')
    const { fpdm, fphm, groups } = device().invoices[0]!
    expect(await currentParams()).toMatchObject({ kpje: `-${je}`, fpdm, fphm, minuInvoiceInfo: { groups } })
    await goBack()
    // Coming back must show the issued invoice with its number, not the state in which the screen
    // was first opened.
    expect([footer(), seen().includes(fphm)]).toEqual(['负数发票', true])
  })

  // Code 0 with null, an empty list or an empty object isn't taken as a void and leaves no log
  // entry. The text 'undefined' as errmsg is replaced by a general message.
  test.each([
    [{ code: 0, data: null }, '温馨提示: 未查询到数据', undefined],
    [{ code: 0, data: [] }, '温馨提示: 未查询到数据', undefined],
    [{ code: 0, data: {} }, '温馨提示: 未查询到数据', undefined],
    [{ code: 1, errmsg: '已跨月' }, '提示: 已跨月', '已跨月'],
    [{ code: 1, errmsg: 'undefined' }, '提示: 网络请求有误', '网络请求有误'],
    [lost, '提示: 网络请求有误', '网络请求有误'],
  ])('a void that fails leaves the invoice as it is (%#)', async (reply, said, description) => {
    await startAs(MERCHANT)
    await openHeld(invoice('007', '0'))
    backend.answer(DISCARD, reply)
    expect([await told('作废发票'), footer(), logged()[0]?.description]).toEqual([said, '作废发票', description])
  })

  test('a void without a record in its answer counts when the invoice is void, and is unknown without any answer', async () => {
    await startAs(MERCHANT)
    const record = await openHeld(invoice('007', '0'))
    // The void and the reload both fail, so the outcome is unknown and the text must say so.
    backend.fail()
    expect(await told('作废发票')).toBe('提示: 网络请求有误，发票可能已作废，请稍后在“发票查询”中核对')
    backend.restore()
    // Now the reload shows status 5, and that outweighs the answer without a record.
    record.status = '5'
    backend.answer(DISCARD, { code: 0, data: [] })
    expect([await told('作废发票'), footer()]).toEqual(['温馨提示: 发票作废成功', ''])
  })

  // Here the backend did void the invoice, so the reload alone turns the lost answer into a
  // success.
  test('after a lost answer to a void the invoice is loaded again', async () => {
    await startAs(MERCHANT)
    await openHeld(invoice('007', '0'))
    loseAnswer(DISCARD)
    await tap('作废发票')
    await settled()
    expect([await told(), footer()]).toEqual(['温馨提示: 发票作废成功', ''])
  })
})

/*
 * Checks the warning about an earlier invoice whose outcome the user may not know. The tests leave
 * one behind by killing the app, losing a reply or having it held for approval, and then issue
 * another through issue, whose first message is either the warning or the normal result. What is
 * remembered lies in localStorage under unsettledRequests, so it has to outlive a restart, stay
 * with its merchant and go away once settled.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import { backend, lastTo, logged, openScreen, settled, signedInAs, tap } from '../../world'
import {
  answer,
  confirmForm,
  EMPLOYEE,
  form,
  ISSUE,
  ISSUE_NOW,
  line,
  MERCHANT,
  OVER_LIMIT,
  pass,
  PLATFORM_11,
  polls,
  QUERY,
  startAs,
  tapAndWait,
} from './confirming'

const ISSUED = '提示: 开票成功'
/**
 * Buyer and total are those of the earlier invoice. They can be fixed text because these tests
 * leave the form's defaults for both.
 */
const warning = (state: string) => `提示: 上一张发票（购方：海川贸易，合计：100.00元）${state}。是否仍要开具这一张？`
const MAYBE = warning('可能已开具，请先在“发票查询”中核对')
const ORDER = { order_no: 'P1', order_type: 'trans' }

/** Issues on a new form, and gives the first thing that the app says. */
async function issue(more: Partial<InvoiceForm> = {}, goesOn = false): Promise<string> {
  await confirmForm(form({ fplxdm: '025', ...more }))
  await tapAndWait()
  // By default a warning is declined: nothing is sent, and the earlier invoice goes on warning.
  return answer(goesOn)
}

async function loseAt(path: string, more?: Partial<InvoiceForm>): Promise<void> {
  // The path decides what the app can know later. Lost at QUERY, the invoice was sent and its
  // result can be asked for again; lost at ISSUE, even the sending stays uncertain.
  backend.fail(path)
  await issue(more)
  backend.restore()
  await pass(4000)
}

async function restartAs(login: string): Promise<void> {
  vi.useRealTimers()
  await startAs(login)
}

test.each([{}, ORDER, { kvSeq: 5 }, { yfpdm: '3302', yfphm: '0815' }])(
  'an app that was killed while sending %j warns until the user goes on',
  async (subject) => {
    await startAs(MERCHANT)
    await confirmForm(form(subject))
    // A promise that never settles leaves the request sent and the app without an outcome, as when
    // it is killed at that moment.
    backend.answer(ISSUE, () => new Promise(() => {}))
    await tap(ISSUE_NOW)
    backend.restore()

    await restartAs(PLATFORM_11)
    // Another merchant on the same device isn't warned.
    expect(await issue(subject)).toContain('发票开具成功')
    await restartAs(MERCHANT)
    expect([await issue(subject), await issue(subject)]).toEqual([MAYBE, MAYBE])
    // One request from the killed app and one from the other merchant; the two declined forms sent
    // none.
    expect(backend.sentTo(ISSUE)).toHaveLength(2)
    expect([await issue(subject, true), await answer()]).toEqual([MAYBE, ISSUED])
    // Going on settles the earlier invoice, so the next form is free and the stored key is
    // removed, not left with an empty list.
    expect(await issue(subject)).toBe(ISSUED)
    expect(localStorage.getItem('unsettledRequests')).toBeNull()
  },
)

test("a payment's invoice warns for that payment alone, for 24 hours", async () => {
  await startAs(MERCHANT)
  await loseAt(QUERY, ORDER)
  expect([await issue(), await issue({ order_no: 'P2' })]).toEqual([ISSUED, ISSUED])
  // The wording is firm here and not MAYBE, since the backend answers again and the invoice turns
  // out to be issued.
  expect(await issue(ORDER)).toBe(warning('已开具'))
  // 86_400_000 ms are exactly 24 hours, and at that age the invoice no longer warns.
  vi.setSystemTime(Date.now() + 86_400_000)
  expect(await issue(ORDER)).toBe(ISSUED)

  // One that was sent without its payment may have been for this one.
  await loseAt(QUERY)
  expect(await issue(ORDER)).toBe(warning('已开具'))
})

test('a result that was seen in the detail needs no warning', async () => {
  await startAs(MERCHANT)
  await loseAt(QUERY, ORDER)
  // Opens the detail by the number from the lost query, so the user sees the result that was
  // missed.
  await openScreen('invoiceDetailsView', { fpqqlsh: lastTo(QUERY)!.fpqqlsh })
  expect(await issue(ORDER)).toBe(ISSUED)
})

test('an invoice that was told as held or accepted warns only for the same payment', async () => {
  await startAs(EMPLOYEE)
  const held = { groups: [line({ spmc: '测试超限' })] }
  // The user was told about the first held invoice, which has no payment, so it doesn't warn the
  // second. A lost one without a payment would.
  for (const subject of [{}, ORDER]) expect(await issue({ ...held, ...subject })).toContain('开票超出限额')
  expect(await issue(ORDER)).toBe(warning('正在等待审批'))
  polls('9')
  // The second round would show a warning if an invoice reported as in progress counted against
  // forms without a payment.
  for (const _ of [1, 2]) expect(await issue({ fplxdm: '026' })).toContain('发票开具中')
})

test('an approved invoice that the device then refused still warns the next form for its payment', async () => {
  await startAs(MERCHANT)
  expect(await issue({ ...ORDER, groups: [line({ spmc: '测试超限' })] })).toBe(OVER_LIMIT)
  backend.answer(ISSUE, { code: 1, errmsg: '税控盘被占用' })
  // The second press accepts the limit question, and the refusal comes only after that approval,
  // so the invoice is approved but not issued.
  await tapAndWait()
  expect([await answer(), await answer()]).toEqual([OVER_LIMIT, '提示: 税控盘被占用'])
  backend.restore()
  expect(await issue(ORDER)).toBe(warning('已审批，尚未开具'))
})

test('an invoice is issued although the stored list is damaged', async () => {
  await startAs(MERCHANT)
  // The owner must match the signed-in merchant, so that the damaged list is taken as this
  // merchant's own. One case is no array, the other an array with unusable entries.
  localStorage.setItem('unsettledRequests_merchantId', '1000101')
  for (const requests of ['text', [null, {}]]) {
    localStorage.setItem('unsettledRequests', JSON.stringify({ requests }))
    expect(await issue()).toBe(ISSUED)
  }
})

test('a full store stops no invoice, and still warns until the app ends', async () => {
  await startAs(MERCHANT)
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError')
  })
  onTestFinished(() => full.mockRestore())
  expect([await issue(), await issue()]).toEqual([ISSUED, ISSUED])
  await loseAt(ISSUE)
  // Nothing could be written, so this warning comes from memory.
  expect(await issue()).toBe(MAYBE)
})

test.each([false, true])(
  'a late reply sends nothing under the next merchant, whose button works (lost: %s)',
  async (isLost) => {
    const SYNC = '/api/invoice/issue/success/sync'
    await startAs(MERCHANT)
    await confirmForm(form({ kvAppId: 'app', kvSeq: 5 }))
    let arrive = () => {}
    backend.answer(
      ISSUE,
      () => new Promise((resolve) => (arrive = () => resolve(isLost ? '<html>' : { code: 0, fpqqlsh: 'S1' }))),
    )
    await tap(ISSUE_NOW)
    backend.restore()
    const { logoutUser } = await import('@/account/logout')
    logoutUser()
    await pass(400)
    signedInAs(PLATFORM_11)
    await issue()
    // The second merchant's invoice goes out although the first request is still open.
    expect(backend.sentTo(ISSUE)).toHaveLength(2)

    // Counted just before the late reply, so that any query or log entry it caused would show.
    const before = [backend.sentTo(QUERY).length, logged().length]
    arrive()
    await pass(4000)
    expect([backend.sentTo(QUERY).length, logged().length]).toEqual(before)
    expect(backend.sentTo(SYNC)).toEqual([])

    await restartAs(MERCHANT)
    await openScreen('invoiceApplyReview')
    await settled()
    // A reply that named its invoice is kept for its own merchant and reported when that merchant
    // returns. A lost one gives nothing to report.
    expect(backend.sentTo(SYNC)).toHaveLength(isLost ? 0 : 1)
  },
)

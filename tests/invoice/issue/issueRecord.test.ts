/*
 * Exercises the two ways to send a stored invoice once more: re-issuing a failed one and issuing a
 * held one. open prepares the account and the stored invoice and hands back functions that start
 * the action. The tests then steer the query results and check the message, the reported statuses
 * and how many requests went out. What matters throughout is that a repeat keeps its serial number
 * and is not sent while the earlier outcome is unclear.
 */
import { expect, test } from 'vitest'
import type { Fields } from '../../../simulator/backend/fields.ts'
import { backend, logged, seen, settled } from '../../world'
import {
  answer,
  EMPLOYEE,
  ISSUE,
  line,
  MAYBE_ISSUED,
  MERCHANT,
  OVER_LIMIT,
  polls,
  QUERY,
  startAs,
  storedInvoice,
  waitOut,
} from './confirming'

type Variant = 'reissueInvoice' | 'issueHeldInvoice'

/** Gives the tap on the button of a stored invoice, and the statuses that the screen was given. */
async function open(variant: Variant, login = MERCHANT, more: Fields = {}) {
  await startAs(login)
  const issue = (await import('@/invoice/issue/flow/issueRecord'))[variant]
  const { fpqqlsh, fplxdm, je, unionMerchantId } = storedInvoice(variant === 'reissueInvoice' ? '1' : '201')
  const request = { fpqqlsh, fplxdm, je, unionMerchantId, kprq: '2026-01-02 03:04:05', groups: [line()], ...more }
  const shown: unknown[] = []
  const start = () => void issue(request, ({ status }) => shown.push(status))
  // start returns at once, for tests that look at the screen meanwhile. tap also waits until the
  // overlay is gone.
  return { shown, start, tap: () => (start(), waitOut()) }
}

// For the same type 026 at status 0, a held invoice gets the WeChat offer and a re-issued one a
// plain success. Failures must leave exactly one log entry with the reason, successes none.
test.each([
  ['reissueInvoice', '007', '0', '是否打印发票号码为0815,发票代码为3302的发票'],
  ['reissueInvoice', '026', '0', '开票成功'],
  ['reissueInvoice', '007', '101', '开票预申请保存成功'],
  ['reissueInvoice', '026', '6', '状态,原因'],
  ['issueHeldInvoice', '026', '0', '开票成功，是否扫码保存电子发票至微信卡包'],
  ['issueHeldInvoice', '004', '2', '开票成功'],
  [
    'issueHeldInvoice',
    '028',
    '9',
    '发票开具中，预计24小时内开具完成，请勿重复提交相同申请，稍后请去开票详情中查看开票结果',
  ],
  ['issueHeldInvoice', '007', '1', '原因'],
] as const)('%s of type %s ends at status %s', async (variant, fplxdm, status, said) => {
  const { tap, shown } = await open(variant, MERCHANT, { fplxdm })
  polls(status, { statusstr: '状态', errmsg: '原因' })
  await tap()
  expect([await answer(false), shown]).toEqual([`提示: ${said}`, [status]])
  expect(logged().filter(({ description }) => description?.includes('原因'))).toHaveLength(
    said.includes('原因') ? 1 : 0,
  )
})

test('an employee approves a re-issue over the limit too, and only the serial number is sent anew', async () => {
  const { start } = await open('reissueInvoice', EMPLOYEE, { fplxdm: '025', groups: [line({ spmc: '测试超限' })] })
  const release = backend.hold(ISSUE)
  // tap would not return here, because it waits for an overlay that stays up as long as the
  // response is held.
  start()
  await settled()
  expect(seen()).toContain('重新开具中...')
  release()
  await waitOut()
  expect([await answer(), await answer()]).toEqual([OVER_LIMIT, '提示: 开票成功'])
  const [first, second] = backend.sentTo(ISSUE)
  // Unlike on the confirmation screen, kprq stays the same too.
  expect(second!.fields).toEqual(first!.fields)
})

test('after a timeout the invoice is sent again only when it has failed', async () => {
  const { tap } = await open('reissueInvoice')
  polls('100')
  await tap()
  expect([await answer(), backend.sentTo(QUERY).length]).toEqual(['提示: 开票超时', 29])
  backend.answer(QUERY, { code: 0, data: null })
  await tap()
  expect(await answer()).toBe('提示: 开票超时')
  backend.fail(QUERY)
  await tap()
  expect(await answer()).toBe(MAYBE_ISSUED)
  polls('3', { statusstr: '查询超时' })
  await tap()
  expect(await answer()).toBe('提示: 查询超时,')
  // Four taps have led to one request. After the first timeout each tap queries again, and neither
  // an empty result, a failed query nor status 3 permits another sending. Status 1 below does.
  expect(backend.sentTo(ISSUE)).toHaveLength(1)
  polls('1')
  await tap()
  expect(backend.sentTo(ISSUE)).toHaveLength(2)
})

test('a held self-service invoice is left to the payment terminal', async () => {
  // Empty groups mark the self-service case, which ends with an instruction and no failure in the
  // log.
  const { tap } = await open('issueHeldInvoice', MERCHANT, { groups: [] })
  await tap()
  expect(await answer()).toBe('提示: 请于POS机上打印自助开票二维码')
  expect(logged().filter(({ title }) => title === '开具发票失败')).toEqual([])
})

test.each([
  ['reissueInvoice', '提示: 开票失败,获取操作结果失败'],
  ['issueHeldInvoice', MAYBE_ISSUED],
] as const)('%s sends an invoice without a result again under its serial number', async (variant, said) => {
  const { tap } = await open(variant)
  // The request is accepted but no result can be fetched, so the second tap has to repeat it with
  // identical fields.
  backend.answer(ISSUE, ({ fpqqlsh }: Fields) => ({ code: 0, fpqqlsh }))
  polls('1', { statusstr: '开票失败', errmsg: '获取操作结果失败' })
  for (const _ of [1, 2]) {
    await tap()
    expect(await answer()).toBe(said)
  }
  const [first, second] = backend.sentTo(ISSUE)
  expect(second!.fields).toEqual(first!.fields)
})

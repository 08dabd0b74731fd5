/*
 * Checks how getServiceStatus turns one reply into a status and a text for three services in
 * localStorage. The overlay is up from the call until the promise settles.
 */
import { expect, test } from 'vitest'
import { getServiceStatus } from '@/merchant/serviceStatus'
import { beginSession } from '@/session/session'
import { overlay } from '@/ui/overlay'
import { backend, settled } from '../world'

const PATH = '/api/bizApp/getMerchantStatus'
const stored = () =>
  ['INVOICE', 'ORDER', 'TRANS'].map((service) => [
    localStorage.getItem(`MERCHANT_${service}_STATUS`),
    localStorage.getItem(`MERCHANT_${service}_STATUS_STR`),
  ])
const FAILED = ['-1', '状态查询 网络超时']
const CLOSED = ['98', '未开通']

// ticket feeds INVOICE, third ORDER and pay TRANS. A missing or null part is stored as not opened,
// and statusStr wins over statusDic. A non-zero code discards the result even if it holds a
// status, just as a server error does.
test.each([
  [
    { code: 0, result: { ticket: { status: 2, statusDic: '已开通' }, third: { status: '3', statusDic: '已关闭' } } },
    [['2', '已开通'], ['3', '已关闭'], CLOSED],
  ],
  [
    { code: 0, result: { pay: { status: 6, statusStr: '已开通', statusDic: 'x' }, third: null } },
    [CLOSED, CLOSED, ['6', '已开通']],
  ],
  [{ code: 3, result: { pay: { status: 6 } } }, [FAILED, FAILED, FAILED]],
  [() => new Response('', { status: 500 }), [FAILED, FAILED, FAILED]],
])('%j is stored as %j, over what was there', async (reply, expected) => {
  // A leftover value shows that failures overwrite too.
  localStorage.setItem('MERCHANT_INVOICE_STATUS', '5')
  backend.answer(PATH, reply)
  const asked = getServiceStatus(77)
  expect(overlay.shown).toBe(true)
  await asked
  expect(overlay.shown).toBe(false)
  expect(backend.sentTo(PATH)[0]!.fields.merchantid).toBe('77')
  expect(stored()).toEqual(expected)
})

test("an answer that comes after the sign-out doesn't reach the next account", async () => {
  const release = backend.hold(PATH)
  const asked = getServiceStatus(77)
  await settled()
  beginSession()
  release()
  await asked
  // Not even the failure values may be written.
  expect(localStorage).toHaveLength(0)
})

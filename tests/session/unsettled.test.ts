/*
 * Puts damaged lists into the store and checks that they neither throw nor block a new request.
 * The first table goes through `rememberedRequest`, from asking to settling; the second opens the
 * screens that read the list.
 */
import { expect, test } from 'vitest'
import { rememberedRequest } from '@/session/unsettled'
import { backend, openScreen, seen, settled, signedInAs, startApp } from '../world'

/** Signs in with a stored list as a damaged store may hold it. */
function storeList(requests: unknown): void {
  signedInAs('13800000001')
  localStorage.setItem('unsettledRequests_merchantId', '1000101')
  localStorage.setItem('unsettledRequests', JSON.stringify({ requests }))
}

// `{ length: 1 }` resembles an array without being one; the last case is an array whose entries
// are all unusable.
test.each([[null], ['text'], [7], [{ length: 1 }], [[null, 'text', 3, [], {}]]])(
  'the stored list %j counts as empty, and takes new requests',
  async (list) => {
    storeList(list)
    const refund = rememberedRequest('refund 1')
    expect(await refund.maySend(String)).toBe(true)
    // Settling the only request removes the whole key instead of leaving an empty list behind.
    const settle = refund.add('5.00')
    expect(JSON.parse(localStorage.getItem('unsettledRequests')!).requests).toMatchObject([{ amount: '5.00' }])
    settle(true)
    expect(localStorage.getItem('unsettledRequests')).toBeNull()
  },
)

// The null and the bare `{}` around the 1.20 payment must not hide it.
test.each([
  ['no list', 'text', ''],
  ['empty entries', [null, { sentAt: Date.now(), subject: 'payment', amount: '1.20' }, {}], '此前 ¥1.20 结果未知'],
])('the screens that read the list open with %s', async (_name, list, status) => {
  storeList(list)
  await startApp()
  backend.answer('/api/invoice/detail', { code: 0, data: { fpqqlsh: 'A', status: '0', je: '58.00' } })
  await openScreen('invoiceDetailsView', { fpqqlsh: 'A' })
  expect(seen()).toContain('58.00')
  await openScreen('onlineApplyDetail')
  expect(seen()).toContain('申领数量')
  await (await import('@/state/cashier')).clickGatheringShowCashierModalModal()
  await settled()
  expect(seen(document.querySelector('.cashier .status')!)).toContain(status)
})

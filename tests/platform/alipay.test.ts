import { expect, test, vi } from 'vitest'
import { payWithAlipay } from '@/platform/alipay'
import { isOwnScreenUp } from '@/platform/ownScreens'
import { backend, phone, settled } from '../world'

async function payString(): Promise<string> {
  const response = await fetch(`${location.origin}/api/pay/app?bizOrderNumber=PL7-1&srcAmt=9.90`)
  return (await response.json()).json.payString
}

test.each([
  ['pays', { outcome: 'paid' }, true],
  ['cancels', { outcome: 'failed', memo: '用户取消支付' }, false],
  ['fails', { outcome: 'failed', memo: '订单支付失败' }, false],
  ['doesNotKnow', { outcome: 'unknown' }, true],
] as const)('Alipay %s', async (does, result, isPaid) => {
  phone.alipayApp.does = does
  expect(await payWithAlipay(await payString())).toMatchObject(result)
  expect(backend.shop.alipay.isPaid(7)).toBe(isPaid)
})

test.each([() => Promise.reject(new Error('crashed')), () => null, () => ({ resultStatus: '6004' })])(
  'a plugin that does not say how it ended leaves the result unknown',
  async (reply) => {
    phone.answer('alipay.payment', reply)
    expect(await payWithAlipay('x')).toEqual({ outcome: 'unknown' })
  },
)

test('silence counts only while the app is in front again, and a late answer still arrives', async () => {
  let answer = (_reply: object) => {}
  phone.answer('alipay.payment', () => new Promise((resolve) => (answer = resolve)))
  const [ended, late] = [vi.fn(), vi.fn()]
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  void payWithAlipay('x', late).then(ended)
  await settled()
  phone.toForeground()
  await vi.advanceTimersByTimeAsync(9000)
  phone.toBackground()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([ended.mock.calls, isOwnScreenUp()]).toEqual([[], true])

  phone.toForeground()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([ended.mock.calls, isOwnScreenUp()]).toEqual([[[{ outcome: 'unknown' }]], false])
  answer({ resultStatus: 9000 })
  await settled()
  expect(late.mock.calls).toMatchObject([[{ outcome: 'paid' }]])
})

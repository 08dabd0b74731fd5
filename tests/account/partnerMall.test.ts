/*
 * Checks that signing on to the partner mall leaves its outcome in `localStorage.crispelStore` as
 * a code and, where there is one, a token. The tests sign a merchant in, script the mall's reply,
 * call `loginCrispelStore`, and then compare the stored outcome with the requests that went out.
 * The stored outcome carries over between calls, so the second sign-on of the first test depends
 * on the first.
 */
import { expect, test } from 'vitest'
import { loginCrispelStore } from '@/merchant/partnerMall'
import { SERVER_ENV } from '@/platform/configuration'
import { backend, lost, signedInAs } from '../world'

const MALL = '/api/jsqdmall/rizi/register'
const outcome = () => JSON.parse(localStorage.crispelStore)
const seller = { operator_info: { mobile: '13700000000' } }

test('a merchant of the own platform is signed on, with the token of the last time', async () => {
  signedInAs('13800000001')
  localStorage.userProperty = JSON.stringify(seller)
  const tokens: (string | null)[] = []
  backend.answer(MALL, (_: unknown, { headers }: Request) => {
    // The count grows before the reply is built, so the first call gets `Bearer 1` and the second
    // `Bearer 2`. The headers recorded lag one step behind: empty at first, then the token stored
    // by the first call.
    tokens.push(headers.get('Authorization'))
    return { code: '0', token: `Bearer ${tokens.length}` }
  })
  await loginCrispelStore(1000101)
  await loginCrispelStore(1000101)
  expect(outcome()).toEqual({ code: 1, token: 'Bearer 2' })
  expect(tokens).toEqual(['', 'Bearer 1'])
  expect(JSON.parse(backend.sentTo(MALL)[0]!.body)).toEqual({
    outMerchantId: 1000101,
    nsrsbh: '13800000001',
    bizmobile: '13700000000',
    nsrmc: '晨光便利店',
  })
})

test.each([
  ['without a token', '13800000001', '{"x":1}', { code: 0 }, 1, { code: 1 }],
  ['refused', '13800000001', '{"x":1}', { code: 3, token: 'x' }, 1, { code: 0 }],
  ['lost', '13800000001', '{"x":1}', lost, 1, { code: 1, token: 'Bearer old' }],
  ['without a property', '13800000001', '{}', { code: 0 }, 0, { code: 0 }],
  ["of the partner's", '13800000003', '{"x":1}', { code: 0 }, 0, { code: 0 }],
])('%s', async (_, account, property, reply, asked, stored) => {
  signedInAs(account)
  // An earlier outcome is already in place, which shows whether a row keeps it, as after a lost
  // request, or replaces it.
  Object.assign(localStorage, { userProperty: property, crispelStore: '{"code":1,"token":"Bearer old"}' })
  backend.answer(MALL, reply)
  await loginCrispelStore(1)
  expect(backend.sentTo(MALL)).toHaveLength(asked)
  expect(outcome()).toEqual(stored)
  // The property `{"x":1}` has no `operator_info`, and the mobile number is then sent as an empty
  // text.
  if (asked) expect(JSON.parse(backend.sentTo(MALL)[0]!.body).bizmobile).toBe('')
})

test('a build without the mall fails as without a connection', async () => {
  signedInAs('13800000001')
  localStorage.userProperty = JSON.stringify(seller)
  const settings = SERVER_ENV as Record<string, unknown>
  const { HOSTKRS } = settings
  delete settings.HOSTKRS
  await loginCrispelStore(1000101)
  // Put back before the expectations, because a failing one would otherwise leave the shared
  // settings without the host.
  settings.HOSTKRS = HOSTKRS
  expect(outcome()).toEqual({ code: 0 })
  expect(backend.sent).toEqual([])
})

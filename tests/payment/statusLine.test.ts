/*
 * Checks the cashier's status line and what the app says about payments with an unknown result.
 * The tests open the cashier with typed keys, let a native or cash payment succeed, fail or hang,
 * and open it again, often after a restart. The line belongs to one merchant and lasts until it is
 * settled or has been shown.
 */
import { expect, test } from 'vitest'
import { backend, phone, seen, settled, signedInAs, startApp, tap, told } from '../world'
import { holdAction, MERCHANT, openCashier, startAs } from './counter'

const CASH = '/api/trans/add'
const EARLIER = '此前 ¥1.20 结果未知，请查询收款列表'
const status = () => seen(document.querySelector('.cashier .status')!)

/**
 * Confirms with a plain tap, so the message that follows is left for the caller to read.
 */
async function payInCash(): Promise<void> {
  await tap('现金')
  await tap('确定')
}

test('a payment that the app was killed over shows at the next opening, to its merchant, once', async () => {
  await startAs(MERCHANT)
  await openCashier('120')
  // The returned function is dropped, so the payment never gets a reply, as if the app had been
  // killed.
  holdAction('cashierScanForPay')
  await tap('扫一扫')

  await startAs('13800000021')
  await openCashier()
  expect(status()).toBe('')
  await startAs(MERCHANT)
  await openCashier('5')
  expect(status()).toBe(EARLIER)
  // A cancelled tap keeps the line; the next opening clears it.
  await tap('现金')
  await tap('取消')
  expect(status()).toBe(EARLIER)
  await openCashier()
  expect(status()).toBe('')
})

test.each([
  ['success', ''],
  ['cancel', ''],
  ['failed', ''],
  ['query_timeout', EARLIER],
])('after the result %s the next opening shows "%s"', async (result, line) => {
  await startAs(MERCHANT)
  await openCashier('120')
  phone.answerAction('cashierQRCodeForPay', JSON.stringify({ result }))
  await told('收款码')
  await startApp()
  await openCashier()
  expect(status()).toBe(line)
})

test('the line of an unanswered payment goes when its result comes', async () => {
  await startAs(MERCHANT)
  await openCashier('120')
  const reply = holdAction('cashierScanForPay')
  await tap('扫一扫')
  await openCashier()
  expect(status()).toBe(EARLIER)
  // The reply belongs to the payment started before the second opening and must still reach the
  // line shown now.
  await reply({ result: 'success' })
  expect(status()).toBe('')
})

test('"已收" outlasts a cancelled tap, and not a failed payment', async () => {
  await startAs(MERCHANT)
  await openCashier('120')
  await payInCash()
  await told()
  phone.answerAction('cashierScanForPay', '{"result":"cancel"}')
  await tap('扫一扫')
  expect(status()).toBe('现金已收 ¥1.20')
  backend.answer(CASH, { code: 1 })
  await payInCash()
  expect([await told(), status()]).toEqual(['温馨提示: 收款失败', ''])
})

// Such a code cannot be read as a clear no, so calling the payment failed could lead to charging
// twice.
test.each([{}, [], true])('the code %j is no refusal: the payment is unknown', async (code) => {
  await startAs(MERCHANT)
  await openCashier('120')
  backend.answer(CASH, { code })
  await payInCash()
  expect(await told()).toContain('无法确认这笔 1.20 元的收款结果')
})

test('a lost cash payment is not looked up under the next merchant', async () => {
  await startAs(MERCHANT)
  await openCashier('120')
  const release = backend.hold(CASH)
  await payInCash()
  // The request is already held, so the failure strikes on release, when another merchant is
  // signed in. The count taken just before would reveal a lookup.
  backend.fail(CASH)
  const { logoutUser } = await import('@/account/logout')
  logoutUser()
  await settled()
  signedInAs('13800000021')
  const sent = backend.sent.length
  release()
  expect(await told()).toContain('无法确认这笔 1.20 元的收款结果')
  expect(backend.sent.slice(sent)).toEqual([])
})

/*
 * Follows a switch in the message settings through what the screen shows, the flag in localStorage
 * and the update request. Holding that request makes it possible to look at the screen before the
 * answer is there.
 */
import { expect, test } from 'vitest'
import { backend, lastTo, openScreen, phone, settled, tap, visible } from '../world'
import { startAs } from './helpers'

const UPDATE = '/api/posPlat/merchant/updateconfig'
const switches = () =>
  visible('[role=switch]').map((it) => `${it.getAttribute('aria-label')} ${it.getAttribute('aria-checked')}`)

test('the voice switch goes at once with the payments, and both are back when the change is lost', async () => {
  await startAs('13800000011')
  await openScreen('msgConfig')
  backend.fail(UPDATE)
  const release = backend.hold(UPDATE)
  await tap('接收收款消息')
  // The voice switch has gone while the request is still held, so the screen doesn't wait for the
  // answer.
  expect(switches()).toEqual(['接收收款消息 false'])
  release()
  await settled()
  expect(switches()).toEqual(['接收收款消息 true', '收款到账语音提醒 true'])
  expect(localStorage.getItem('paymentMsg')).not.toBe('0')
})

test('of quick changes the last one counts', async () => {
  await startAs('13800000001')
  await openScreen('msgConfig')
  const release = backend.hold(UPDATE)
  // Starting from on, three taps give off, on, off, so the final value is 0 whatever happens to
  // the requests between.
  for (let taps = 0; taps < 3; taps++) await tap('接收订单消息')
  release()
  await settled()
  expect(lastTo(UPDATE)).toMatchObject({ merchant_id: '1000101', name: 'vovudoru_new_order', value: '0' })
  expect(localStorage.getItem('thirdOrderMsg')).toBe('0')
  expect(switches()).toContain('接收订单消息 false')
})

test('the voice is a setting of the phone', async () => {
  await startAs('13800000001')
  await openScreen('msgConfig')
  await tap('收款到账语音提醒')
  expect(localStorage.getItem('paymentVoiceAlertsFlag')).toBe('0')
  expect(phone.callsOf('JPush.setPaymentVoiceAlertsFlag').pop()).toEqual({ flag: 0 })
  expect(lastTo(UPDATE)).toBeUndefined()
})

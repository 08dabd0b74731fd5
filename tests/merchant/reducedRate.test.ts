/*
 * Tests the reduced rate through the simulated backend, down to the fields of the request. is3to1
 * answers from storage and may start a request, while getMerchantQyxz can be awaited. The device
 * comes from the merchant's configuration or, failing that, from the one chosen on the phone, and
 * an answer counts for that device and merchant alone.
 */
import { beforeEach, expect, test } from 'vitest'
import { getMerchantQyxz, is3to1 } from '@/merchant/reducedRate'
import { beginSession } from '@/session/session'
import { backend, deviceChosen, lastTo, settled, signedInAs } from '../world'

const QYXZ = '/api/microsrv/invoice/qyxz'

const chooseDevice = (device: string) =>
  localStorage.setItem('merchant_config', JSON.stringify({ vovudoru_invoice_device: device }))

beforeEach(() => {
  signedInAs('13800000001')
  chooseDevice('{"jsbh":"499900000001"}')
  backend.answer(QYXZ, { code: 0, data: { xsl: '1' } })
})

test('is known from the second call on, and belongs to the merchant and the device', async () => {
  expect(is3to1()).toBe(false)
  await settled()
  expect(backend.sentTo(QYXZ)[0]!.fields).toMatchObject({ merchantid: '1000101', jsbh: '499900000001' })
  expect(is3to1()).toBe(true)
  backend.fail(QYXZ)
  chooseDevice('{"jsbh":"499900000002"}')
  expect(is3to1()).toBe(false)
  chooseDevice('{"jsbh":"499900000001"}')
  expect(is3to1()).toBe(true)
  signedInAs('13800000003')
  expect(is3to1()).toBe(false)
})

test('a refusal takes it back, a lost connection and an ended session change nothing', async () => {
  await getMerchantQyxz()
  backend.fail(QYXZ)
  await getMerchantQyxz()
  expect(is3to1()).toBe(true)
  // The number 1 must count like the text '1'. The stored value is removed below, so the later
  // true rests on this reply.
  backend.answer(QYXZ, { code: 0, data: { xsl: 1 } })
  const late = getMerchantQyxz()
  beginSession()
  localStorage.removeItem('MERCHANT_QYXZ')
  await late
  expect(localStorage.getItem('MERCHANT_QYXZ')).toBeNull()
  await getMerchantQyxz()
  expect(is3to1()).toBe(true)
  backend.answer(QYXZ, { code: 5 })
  await getMerchantQyxz()
  expect(is3to1()).toBe(false)
})

test.each(['', '{"jsbh":', 'null', '{"sblx":"1"}', '{"jsbh":""}'])(
  "with the device text %j it is asked for the phone's own device, if there is one",
  async (text) => {
    chooseDevice(text)
    await getMerchantQyxz()
    expect(is3to1()).toBe(false)
    // With no usable device in the configuration and none chosen on the phone, nothing is asked.
    expect(backend.sent).toEqual([])
    for (const device of ['499900000003', '499900000004']) {
      deviceChosen('13800000001', { device })
      // For the second device this also shows that the first one's answer isn't carried over.
      expect(is3to1()).toBe(false)
      await settled()
      expect(lastTo(QYXZ)).toMatchObject({ jsbh: device })
      expect(is3to1()).toBe(true)
    }
  },
)

test('it stands after a configuration that names no device, but not for another device', async () => {
  await getMerchantQyxz()
  backend.fail(QYXZ)
  // This configuration has no device entry at all, so the earlier answer still holds although
  // requests now fail.
  localStorage.merchant_config = '{"vovudoru_new_order":"1"}'
  expect(is3to1()).toBe(true)
  chooseDevice('{"jsbh":"another"}')
  expect(is3to1()).toBe(false)
})

/*
 * Checks the memory for one device's detail: `askDeviceDetail` fills it, and `heldDeviceDetail`
 * gives it out just for the device that was asked about last with success.
 */
import { expect, test } from 'vitest'
import { askDeviceDetail, heldDeviceDetail } from '@/invoiceGateway/deviceDetail'
import { beginSession } from '@/session/session'
import { backend, lost } from '../world'

async function query(jsbh: string, reply: unknown) {
  backend.answer('/api/posPlat/queryDeviceInfo', reply)
  await askDeviceDetail(jsbh)
}

test('the detail of the last queried device is held for that device, until the session ends', async () => {
  const data = { fplxdm: '026', sksbbh: '44' }
  await query('first', { code: 0, data: { ...data, sksbbh: '33' } })
  await query('second', { code: 0, data })
  expect([heldDeviceDetail('first'), heldDeviceDetail('second')]).toEqual([undefined, data])

  // A lost reply, a refusal and an empty detail must neither replace what is held nor be held for
  // the third device.
  for (const reply of [lost, { code: 1 }, { code: 0, data: {} }]) await query('third', reply)
  expect([heldDeviceDetail('second'), heldDeviceDetail('third')]).toEqual([data, undefined])

  beginSession()
  expect(heldDeviceDetail('second')).toBeUndefined()
})

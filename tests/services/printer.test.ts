/*
 * Checks how `queryBluetoothConfig` matches the stored printer with those that the phone reports
 * as connected. The result goes to `localStorage` and to `bluetoothPrintDevice` alike, and the
 * overlay is shown while the phone is asked.
 */
import { expect, test } from 'vitest'
import { bluetoothPrintDevice, queryBluetoothConfig } from '@/services/printer'
import { overlay } from '@/ui/overlay'
import { phone, usePhone } from '../world'

const A = { name: 'PT-210', state: 1 }
const B = { name: 'PT-300' }
const connected = (...result: object[]) => JSON.stringify({ code: '0', result })

// A stored printer that is gone isn't replaced by another: with B stored and only A connected the
// result is `{}`. A is chosen only when nothing was stored.
test.each([
  ['the stored one while it is connected', B, connected(A, B), B],
  ['none when the stored one is gone', B, connected(A), {}],
  ['the first when none was stored', {}, connected(A, B), A],
  ['none when none is connected', A, connected(), {}],
  ['none without bluetooth', A, '{"code":"1"}', {}],
])('the printer is %s', async (_, stored, reply, expected) => {
  localStorage.setItem('bluetoothPrintDevice', JSON.stringify(stored))
  phone.answerAction('bluetoothHasConnect', reply)
  const asked = queryBluetoothConfig()
  expect(overlay.shown).toBe(true)
  await asked
  expect(overlay.shown).toBe(false)
  expect(JSON.parse(localStorage.bluetoothPrintDevice)).toEqual(expected)
  expect(bluetoothPrintDevice.value).toEqual(expected)
})

test('a phone that fails to answer leaves the stored one, and without a phone nothing waits', async () => {
  localStorage.setItem('bluetoothPrintDevice', JSON.stringify(A))
  // An error says nothing about the connection, so the stored printer stays, unlike with the reply
  // of code 1 above, which clears it.
  phone.answer('AppVersion.bluetoothHasConnect', () => {
    throw new Error('off')
  })
  await queryBluetoothConfig()
  usePhone({ platform: 'HTML' })
  await queryBluetoothConfig()
  expect(overlay.shown).toBe(false)
  expect(JSON.parse(localStorage.bluetoothPrintDevice)).toEqual(A)
})

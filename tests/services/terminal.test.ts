/*
 * Checks how a terminal is registered after a login. `posInfo` gets the device ID from the phone,
 * sends it to the backend, keeps the reply as `posinfo_g` and then uploads the merchant's key.
 * Without a device ID it stops before the first request, and the end of the session stops it
 * between two steps. `storedPosInfo` returns the kept record only to a login that it belongs to.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { merchantPubkeyUpload, posInfo, storedPosInfo } from '@/services/terminal'
import { beginSession } from '@/session/session'
import { backend, phone, settled, signedInAs } from '../world'

const INFO = '/api/posPlat/pos/info'
const KEY = '/api/pos/key'
const device = { device_id: '860000000000001', merchantInput: '860000000000001' }

// Vitest calls a function that `beforeEach` returns as its cleanup, and a spy is a function, so
// `void` keeps it from being returned.
beforeEach(() => void vi.spyOn(console, 'debug').mockReturnValue())

test('after a login the terminal is registered, its record kept and the key uploaded', async () => {
  signedInAs('13800000001')
  backend.answer(INFO, { code: 0, outMerchantId: 'P1', needReUpload: true })
  // Echoes the argument, so `key true` below shows that `needReUpload` was passed on to the phone.
  phone.answerAction('getMerchantPubkey', (again) => `key ${again}`)
  await posInfo({ unionMerchantId: 1000101 })
  expect(backend.sentTo(INFO)[0]!.fields).toMatchObject({ unionMerchantId: '1000101', ...device })
  expect(backend.sentTo(KEY)[0]!.fields).toMatchObject({ unionMerchantId: '1000101', ...device, key: 'key true' })
  expect(JSON.parse(localStorage.posinfo_g)).toEqual({ code: 0, outMerchantId: 'P1', needReUpload: true })
  expect(storedPosInfo().outMerchantId).toBe('P1')

  // The record is withheld from this login but not deleted, because the next login reads `P1`
  // again.
  signedInAs('13800000003')
  expect(storedPosInfo()).toEqual({})
  signedInAs('13800000002')
  expect(storedPosInfo().outMerchantId).toBe('P1')
})

test('a record that an older version stored serves the merchant whose login it came from', () => {
  // This record names no owner apart from its `outMerchantId`, so that is compared with the one of
  // the login: `P1` fits the first and not the second.
  localStorage.posinfo_g = '{"code":0,"outMerchantId":"P1"}'
  signedInAs('13800000001', { outMerchantId: 'P1' })
  expect(storedPosInfo().outMerchantId).toBe('P1')
  signedInAs('13800000003', { outMerchantId: 'P2' })
  expect(storedPosInfo()).toEqual({})
})

test('a refusal replaces the record and a lost request does not; the key goes up all the same', async () => {
  signedInAs('13800000001')
  await posInfo({ unionMerchantId: 1000101 })
  // The lost request leaves the record of the first call in place, while the refusal after it is
  // stored as `{ code: 1 }`. The three calls upload the key three times.
  backend.fail(INFO)
  await posInfo({ unionMerchantId: 1000101 })
  expect(storedPosInfo().outMerchantId).toBe('898330201000101')
  backend.answer(INFO, { code: 1 })
  await posInfo({ unionMerchantId: 1000101 })
  expect(storedPosInfo()).toEqual({ code: 1 })
  expect(backend.sentTo(KEY)).toHaveLength(3)
})

// The phone reports a refused permission as an ordinary text, which must not be sent as if it were
// the ID.
test.each(['reject_permission', 'reject_no_ask', new Error('no phone')])('%s is no device id', async (answer) => {
  phone.answerAction('getUUID', () => {
    if (answer instanceof Error) throw answer
    return answer
  })
  await posInfo({ unionMerchantId: 1000101 })
  expect(backend.sent).toEqual([])
  expect(localStorage).toHaveLength(0)
})

test('a reply that comes after the session ended changes nothing', async () => {
  const release = backend.hold(INFO)
  const asked = posInfo({ unionMerchantId: 1000101 })
  // Lets the request reach the backend before the session ends, so that it is the reply which
  // comes too late.
  await settled()
  beginSession()
  release()
  await asked
  expect(backend.sentTo(INFO)).toHaveLength(1)
  expect(backend.sentTo(KEY)).toEqual([])
  expect(localStorage.posinfo_g).toBeUndefined()

  // Here the session ends while the key is still being fetched, so nothing may be sent and the
  // result is false.
  const upload = merchantPubkeyUpload(device)
  beginSession()
  expect(await upload).toBe(false)
  expect(backend.sentTo(KEY)).toEqual([])
})

test('a repeated upload tells whether a key was sent, whatever the answer', async () => {
  backend.answer(KEY, { code: 9 })
  // True means that a key went out, even though the backend answered with code 9. It is false only
  // below, where the phone has no key to give.
  expect(await merchantPubkeyUpload(device, true)).toBe(true)
  expect(backend.sentTo(KEY)[0]!.fields).not.toHaveProperty('unionMerchantId')
  phone.answerAction('getMerchantPubkey', () => {
    throw new Error('no key')
  })
  expect(await merchantPubkeyUpload(device, true)).toBe(false)
  expect(backend.sentTo(KEY)).toHaveLength(1)
})

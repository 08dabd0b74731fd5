/*
 * Checks what the app finds out about its tax device when it comes back to the foreground. Two
 * answers flow into one stored record: the device's document decides isOnline and the status
 * request decides canInvoice. A stored record keeps later resumes from asking again, so a test
 * must arrange its replies before it resumes.
 */
import { expect, test } from 'vitest'
import { backend, phone, settled, signOut, stored, told } from '../../world'
import { documents, OWNER, PASSBY, startAs } from './shop'

const STATUS = '/api/posPlat/pos/info'
/**
 * Returns a function, because the table below is built before any case has started its app. The
 * refusal is set when the case calls it.
 */
const refusing = (returnmsg: string) => () => {
  backend.shop.taxDevices.refusals.SKPXXCX = { returncode: '1', returnmsg }
}

async function resume(): Promise<void> {
  phone.toForeground()
  await settled()
}

// Not every refusal means offline: a missing disk or 该设备不在线 does, while 设备离线中 leaves isOnline
// true. A reply without a status counts as not allowed to invoice.
test.each([
  ['all is well', () => {}, true, true],
  ['the disk is missing', refusing('00F101:税控盘不存在'), false, true],
  ['the device is offline', refusing('该设备不在线，请检查'), false, true],
  ['the device refuses otherwise', refusing('设备离线中'), true, true],
  ['the relay fails', () => backend.answer(PASSBY, { code: 500 }), false, true],
  ['the merchant is restricted', () => backend.answer(STATUS, { code: 0, invoice_status: '1' }), true, false],
  ['the reply names no status', () => backend.answer(STATUS, { code: 0 }), true, false],
])('%s', async (_, arrange, isOnline, canInvoice) => {
  await startAs(OWNER)
  arrange()
  await resume()
  expect(stored('localCheckInfo')).toEqual({ isOnline, canInvoice })
  expect(await told()).toBe('')
})

// A lost answer differs from the relay's code 500 above, which is an answer and is stored as
// offline.
test.each([PASSBY, STATUS])('a lost answer of %s stores nothing, and the next resume checks again', async (path) => {
  await startAs(OWNER)
  backend.fail(path)
  await resume()
  expect(stored('localCheckInfo')).toBeNull()
  backend.restore()
  await resume()
  expect(stored('localCheckInfo')).toEqual({ isOnline: true, canInvoice: true })
})

test('runs once, with an empty organisation, and only with a device', async () => {
  await startAs(OWNER)
  localStorage.orginfo = '{"orgid":"77"}'
  await resume()
  await resume()
  // Matching against an array also checks its length, so two resumes must have sent one document.
  // Its orgid is empty although 77 is stored.
  expect(backend.sent.filter(({ body }) => body.includes('SKPXXCX'))).toMatchObject([{ fields: { orgid: '' } }])

  // The old result has to go too, or it would hold the check back by itself and prove nothing
  // about the device.
  for (const key of ['localCheckInfo', 'invoice_device_config']) localStorage.removeItem(key)
  await resume()
  expect(documents('SKPXXCX')).toHaveLength(1)
})

test.each([PASSBY, STATUS])('a sign-out while %s is asked stores nothing', async (path) => {
  await startAs(OWNER)
  const release = backend.hold(path)
  // This returns while the answer is still held, so the sign-out falls between question and
  // answer.
  await resume()
  await signOut()
  release()
  await settled()
  expect(stored('localCheckInfo')).toBeNull()
})

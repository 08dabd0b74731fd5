/*
 * Checks that a photo is taken, uploaded and then recorded for the merchant, and that a failed
 * step stops the ones after it. The helper signs in, runs takePhoto2 with a serial and gives the
 * alerts joined into one text.
 */
import { expect, test } from 'vitest'
import { backend, lastTo, lost, phone, told } from '../../world'
import { IN_JSON, startAs } from './helpers'

const IMAGES = '/api/posPlat/images'
const RECORD = '/api/posPlat/createInvoice'

async function takePhoto(serial: string | number): Promise<string> {
  await startAs(IN_JSON)
  const { takePhoto2 } = await import('@/invoice/maintenance/photo/applicationPhoto')
  await takePhoto2(serial)
  return told()
}

// The serial 1, as number or text, is recorded with status 301 and an alert. Another serial is
// recorded as the invoice's number, without status or alert.
test.each([
  [1, ['301', undefined], '温馨提示: 上传成功'],
  ['1', ['301', undefined], '温馨提示: 上传成功'],
  ['S77', [undefined, 'S77'], ''],
])('the photo for %j is recorded', async (serial, expected, alert) => {
  expect(await takePhoto(serial)).toBe(alert)
  const { status, fpqqlsh, invoiceImg, unionMerchantId } = lastTo(RECORD)!
  expect([status, fpqqlsh]).toEqual(expected)
  expect([invoiceImg, unionMerchantId]).toEqual(['/storage/application.svg?number=1', '1000101'])
})

test.each([
  [{ code: '1' }, /^温馨提示: 上传失败,请稍候重试$/],
  [lost, /^温馨提示: 上传失败,请稍候重试 \/ 温馨提示: 上传失败:\{.*Failed to fetch/],
])('a failed upload records nothing', async (reply, alerts) => {
  backend.answer(IMAGES, reply)
  expect(await takePhoto(1)).toMatch(alerts)
  // Without an uploaded image there is no address to record.
  expect(backend.sentTo(RECORD)).toEqual([])
})

test('a cancelled camera sends nothing', async () => {
  phone.answer('Camera.takePhoto', lost)
  expect(await takePhoto(1)).toBe('')
  expect(backend.sentTo(IMAGES)).toEqual([])
})

/*
 * Drives the scan-to-result path of invoice checking: a scanned text is cleaned, completed by
 * dialogs where a roll invoice lacks fields, and sent to the backend after half a second. The
 * reply leads to the result screen or to a message. The scanner's answer must be set before the
 * scan starts, and because setTimeout is faked, the request leaves only when a test moves the
 * clock.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { arrivesAt, backend, phone, seen, settled, signedInAs, startApp, tap } from '../world'

/**
 * The seventh field, between the day and A07E, is empty: that is the gap the typed check code
 * fills.
 */
const ROLL = '01,11,033002100607,10482233,35.00,20260304,,A07E,'
/**
 * Here the sixth field, the day, is empty too, so two answers are needed before the code is
 * complete.
 */
const ROLL_WITHOUT_DAY = '01,11,033002100607,10482234,18.50,,,A07F,'
const FPCY = '/api/invoice/fpcy'
/**
 * Gives undefined while no request has gone out, which is how the tests see that nothing was sent.
 */
const code = () => backend.sentTo(FPCY)[0]?.fields.qrcode

async function scanned(text: string): Promise<void> {
  phone.answer('BarcodeScanner.scan', { text, cancelled: 0 })
  await import('@/invoiceGateway/verification')
  const { localEntries } = await import('@/homeEntries/localEntries')
  localEntries.get('Fpcy')!()
  await settled()
}
const type = async (text: string) => {
  // The day is a readonly field in the same kind of dialog, so excluding readonly inputs finds the
  // one for the check code.
  const input = document.querySelector<HTMLInputElement>('.van-dialog input:not([readonly])')!
  input.value = text
  // Setting value from a script fires no event, so the form would not notice the new text without
  // this one.
  input.dispatchEvent(new Event('input'))
  await settled()
}
const afterHalfASecond = async () => {
  await vi.advanceTimersByTimeAsync(500)
  await settled()
}

beforeEach(async () => {
  signedInAs('13800000001')
  backend.answer(FPCY, { code: 0, FPZL: '11', FPHM: '10482233' })
  // Faking setTimeout alone leaves dates and other timers real. It happens before the app starts,
  // so the app's delays already run on the fake clock.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  await startApp()
})

test('any other invoice is asked about half a second later, without control characters', async () => {
  // The line break inside the third field and the tab at the end must both vanish: 0330 and
  // 02100411 join to 033002100411.
  await scanned('01,10,0330\n02100411,48210573,94.34,20260305,66310842997120533816,5B1C,\t')
  expect(seen()).toContain('发票查验中...')
  // One millisecond short of the delay nothing may have been sent; the next advance passes the
  // mark.
  await vi.advanceTimersByTimeAsync(499)
  expect(code()).toBeUndefined()
  await afterHalfASecond()
  expect(code()).toBe('01,10,033002100411,48210573,94.34,20260305,66310842997120533816,5B1C,')
  expect(backend.sentTo(FPCY)[0]!.fields.unionMerchantId).toBe('1000101')
  await arrivesAt('fpcyResult')
  const { screens } = await import('@/ui/navigation')
  expect(screens.current).toMatchObject({ name: 'fpcyResult', params: { fpcyResultParams: { FPHM: '10482233' } } })
})

describe('a roll invoice', () => {
  test('its check code is asked for, and stays as it was typed', async () => {
    await scanned(ROLL)
    expect(seen()).not.toContain('开票日期')
    await tap('确定')
    expect(seen()).toContain('校验码后六位')
    // The leading zero shows that the check code is handled as text: read as a number, 012345
    // would come out as 12345.
    await type('012345')
    await tap('确定')
    await afterHalfASecond()
    expect(code()).toBe('01,11,033002100607,10482233,35.00,20260304,012345,A07E,')
  })

  test('so is the day where the code lacks it', async () => {
    await import('@/ui/dates/DatePopup.vue')
    await scanned(ROLL_WITHOUT_DAY)
    await type('012345')
    await tap('确定')
    expect(seen()).toContain('开票日期')
    document.querySelector<HTMLElement>('.van-dialog [readonly]')!.click()
    await settled()
    await tap('确定')
    document.querySelector<HTMLElement>('.van-dialog__confirm')!.click()
    await afterHalfASecond()
    // The test chooses no particular day, so it checks the shape alone: eight digits starting with
    // 20, in the sixth field.
    expect(code()).toMatch(/,18\.50,20\d{6},012345,A07F,$/)
  })

  test('giving up sends nothing', async () => {
    await scanned(ROLL)
    await tap('取消')
    await afterHalfASecond()
    expect(code()).toBeUndefined()
  })
})

test.each([
  ['a refusal', { code: 9, errmsg: '不是<b>增值税</b>发票的二维码' }, '不是<b>增值税</b>发票的二维码'],
  ['a refusal without words', { code: 9 }, '发票查验解析二维码失败'],
  ['no connection', undefined, '网络请求失败'],
])('%s is told and leaves the user where he is', async (_, reply, message) => {
  // An undefined reply stands for a lost connection.
  if (reply) backend.answer(FPCY, reply)
  else backend.fail(FPCY)
  await scanned('01,10,033002300111,80150231')
  await afterHalfASecond()
  expect(code()).toBe('01,10,033002300111,80150231')
  expect(seen()).toContain(message)
  expect(seen()).not.toContain('发票查验中')
})

// Neither text is an invoice code, although the first has commas like one. No dialog may open, and
// the text reaches the backend as scanned.
test.each([['https://example.com/menu,1,2,3'], ['134761234567890123']])(
  'the code "%s" is no invoice\'s, goes out unchanged and stays out of the log',
  async (text) => {
    backend.answer('/api/invoice/fpcy', { code: 1, errmsg: `无法解析${text}` })
    await scanned(text)
    await afterHalfASecond()
    expect(seen()).toContain('无法解析')
    expect(code()).toBe(text)
    // The backend's message repeats the scanned text, so the log entry must carry asterisks in its
    // place, while the user still sees the message.
    expect(backend.sentTo('/logstores/korvel/track').pop()!.fields.__logs__[0].description).toBe('无法解析***')
  },
)

test('a scan that ends under the next account asks for nothing', async () => {
  const { Fpcy } = await import('@/invoiceGateway/verification')
  const { beginSession } = await import('@/session/session')
  // The roll code would open a dialog and the other would send a request, so both ways of going on
  // are covered.
  for (const text of [ROLL, '01,10,033002300111,80150231']) {
    phone.answer('BarcodeScanner.scan', () => {
      // The session changes while the scanner is still open, so the result arrives under a
      // different session from the one that asked.
      beginSession()
      return { text, cancelled: 0 }
    })
    void Fpcy()
    await afterHalfASecond()
    expect([code(), seen().includes('校验码后六位')]).toEqual([undefined, false])
  }
})

test('a scanner that fails says so, and a cancelled scan says nothing', async () => {
  const { Fpcy } = await import('@/invoiceGateway/verification')
  phone.answer('BarcodeScanner.scan', { cancelled: true })
  const before = seen()
  await Fpcy()
  await settled()
  expect(seen()).toBe(before)
  phone.answer('BarcodeScanner.scan', () => {
    throw new Error('no camera')
  })
  await Fpcy()
  await settled()
  expect(seen()).toContain('发票查验解析二维码失败')
})

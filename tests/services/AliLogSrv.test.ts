/*
 * Checks what AliLogSrv.logger writes to the log store and how withoutSecrets masks text. The
 * logger tests send an entry, then read it back from the fake back end through written, which
 * takes the first log of each request. The tables at the end call withoutSecrets directly with
 * texts that are hard to cut at the right place.
 */
import { describe, expect, test, vi } from 'vitest'
import { AliLogSrv } from '@/services/AliLogSrv'
import { withoutSecrets } from '@/services/secrets'
import { backend, signedInAs } from '../world'

const TRACK = '/logstores/korvel/track'
/**
 * The body is JSON, and refer inside it is JSON text once more, so looking into refer takes a
 * second parse.
 */
const written = () => backend.sentTo(TRACK).map(({ body }) => JSON.parse(body)['__logs__'][0])
const info = { title: '退款失败', description: '余额不足', refer: { sceneEntry: 'transDetailsViewCtrl', fphm: 77 } }

describe('an entry', () => {
  // Who is logged depends on the login, and the useragent on the platform: HTML gives none, and
  // without a login there is no merchant either.
  test.each([
    [
      '13800000001',
      'IOS',
      { merchantId: '1000101', merchantName: '晨光便利店', useragent: 'iPhone OS:9/VovudOru Version:1.3.6' },
    ],
    [
      '13800000003',
      'ANDROID',
      { merchantId: '800301', merchantName: '海风茶馆', useragent: 'android OS:9/VovudOru Version:1.3.6' },
    ],
    ['13800000003', 'HTML', { merchantId: '800301', merchantName: '海风茶馆' }],
    [undefined, 'HTML', {}],
  ])('of %s on %s tells who and on what', async (login, PLAT, who) => {
    if (login) signedInAs(login)
    Object.assign(localStorage, { PLAT, SYSTEM_VERSION: '9', PATCH_VERSION: '1.3.6' })
    // With the date alone stopped, the time of the entry can be compared exactly. It goes out as
    // text, like service and level.
    vi.useFakeTimers({ now: 1_700_000_000_000, toFake: ['Date'] })
    // What the service adds wins over the caller's fields, also by leaving them out.
    const more = { service: 9, time: 1, useragent: 'mine', merchantId: 5 }
    await AliLogSrv.logger(1, '4', { ...info, ...more })
    expect(written()).toEqual([
      {
        title: '退款失败',
        description: '余额不足',
        refer: '{"sceneEntry":"transDetailsViewCtrl","fphm":77}',
        service: '1',
        level: '4',
        time: '1700000000000',
        ...who,
      },
    ])
  })

  test('that cannot be sent rejects for those who wait, and troubles nobody else', async () => {
    backend.fail()
    // Nobody waits for this call. Vitest reports a rejection that is left unhandled as an error,
    // so the test passes only if the logger has taken care of it itself.
    void AliLogSrv.logger(2, 5, info)
    await expect(AliLogSrv.logger(2, 5, info)).rejects.toThrow('Failed to fetch')
  })

  test('carries no secret, however deep it lies', async () => {
    // The quote inside the password checks that masking goes on to the real end of the value. The
    // same form is sent as a record in refer and as JSON within JSON in the description, where its
    // quotes are escaped twice.
    const form = { email: 'a@b.cn', password: 'geheim"1', smsToken: 'geheim', verifycode: 123456 }
    const xml = '<business id="CHANGEPWD"><sh>13800000001</sh><oldPwd>geheim</oldPwd><zjhm>geheim</zjhm></business>'
    await AliLogSrv.logger(0, 4, {
      title: '登录异常',
      description: JSON.stringify({ form: JSON.stringify(form) }),
      refer: {
        sceneEntry: 'account',
        form,
        xml,
        address: 'https://x/api?token=geheim&orgid=1',
        id: '11010519491231002X',
      },
    })
    const [{ description, refer }] = written()
    expect(description + refer).not.toMatch(/geheim|123456|11010519491231002X/)
    const masked = { email: 'a@b.cn', password: '***', smsToken: '***', verifycode: '***' }
    // Parsing twice also proves that masking left both layers valid JSON.
    expect(JSON.parse(JSON.parse(description).form)).toEqual(masked)
    expect(JSON.parse(refer)).toEqual({
      sceneEntry: 'account',
      form: masked,
      xml: '<business id="CHANGEPWD"><sh>13800000001</sh><oldPwd>***</oldPwd><zjhm>***</zjhm></business>',
      address: 'https://x/api?token=***&orgid=1',
      id: '***',
    })
  })
})

// A value ends at its first unescaped quote: in the first row \" belongs to the password, while \\
// is a finished backslash and the quote behind it closes. The second row is the same one level
// deeper. Records, lists, numbers and null are replaced whole, and a text that was cut off is
// masked up to its end. Names must fit as a whole: key is masked, delKey is not.
test.each([
  // Ends of texts: escaped quotes, a backslash at the end, a text that was cut off.
  [String.raw`{"password":"a\",b\\","x":"y"}`, '{"password":"***","x":"y"}'],
  [String.raw`{"t":"{\"pwd\":\"a\\\",b\\\\\",\"x\":1}"}`, String.raw`{"t":"{\"pwd\":\"***\",\"x\":1}"}`],
  ['失败：{"token":"abc', '失败：{"token":"***"'],
  ['{"token":{"__cdata":"a b"},"key":["a","b"],"n":1}', '{"token":"***","key":"***","n":1}'],
  ['{"token":null,"verifyCode":12}', '{"token":"***","verifyCode":"***"}'],
  ['<a:token x="1"><![CDATA[a<b>c]]></a:token><n>1</n>', '<a:token x="1">***</a:token><n>1</n>'],
  ['<bspkl></bspkl><n>1</n><passWord>cut o', '<bspkl>***</bspkl><n>1</n><passWord>***'],
  [`<user token="a b" psw='c' id="1"/>`, '<user token=*** psw=*** id="1"/>'],
  ['password: abc, sfzh=12', 'password: ***, sfzh=***'],
  // What only looks alike stays.
  ['{"VERSIONCODE":"1143","delKey":"77","code":0}', '{"VERSIONCODE":"1143","delKey":"77","code":0}'],
  ['91330200MA2DEMO01X 661811300101 202403191201011234', '91330200MA2DEMO01X 661811300101 202403191201011234'],
])('%s is logged as %s', (text, logged) => expect(withoutSecrets(text)).toBe(logged))

// Both have the length and the birth date of an identity number, but the last digit is a checksum.
// For the first the weighted sum is 219, which leaves 10 modulo 11 and calls for a final 2, not 4.
// The second sums to 167, leaves 2 and rightly ends in x, here in lower case.
test('a serial number in the shape of an identity number stays readable', () => {
  expect(withoutSecrets('330203199003071234 11010519491231002x')).toBe('330203199003071234 ***')
})

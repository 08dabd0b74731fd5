/*
 * Checks the tools of CommonTools, first those that work without the app: date texts, input
 * checks, encryption and opening outside pages. The last group starts the app before each test,
 * since its tools show popups, pickers and notices that are then read from the screen. The fake
 * phone records native calls in their order, the fake back end answers uploads, and a stopped
 * clock makes times and delays exact.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { CommonTools } from '@/services/CommonTools'
import { appears, backend, phone, seen, settled, startApp, tap, usePhone } from '../world'

// The short text pads month and day but not the time: 09:07:03 becomes 973. Its length therefore
// varies, and it cannot be split back into its parts. formatDate hands a text back untouched,
// whatever its form.
test.each([
  ['2024-03-05T09:07:03', '2024-03-05 09:07:03', '20240305973', '20240305'],
  ['2024-12-01T23:05:09', '2024-12-01 23:05:09', '202412012359', '20241201'],
])('the texts of %s', (now, long, short, day) => {
  vi.useFakeTimers({ now: new Date(now) })
  expect(CommonTools.getNowFormatDate()).toBe(long)
  expect(CommonTools.getNowFormatDate1()).toBe(short)
  expect(CommonTools.formatDate(new Date())).toBe(day)
  expect(CommonTools.formatDate('2024-3-5')).toBe('2024-3-5')
})

// checkNumInput returns the text itself or an empty one: it accepts one point with up to two
// decimals, also with none behind it yet. changeSblx turns an empty text or 0 into '1' and '1'
// into '2', and has no result for the rest. gblen adds up widths, not characters: the two Chinese
// characters take four of the seven, and an emoji, being two UTF-16 units, takes four.
test.each([
  ['checkNumInput', '12.34', '12.34'],
  ['checkNumInput', '12.345', ''],
  ['checkNumInput', '1.2.3', ''],
  ['checkNumInput', 'abc', ''],
  ['checkNumInput', '', ''],
  ['checkNumInput', '12.', '12.'],
  ['changeSblx', '', '1'],
  ['changeSblx', 0, '1'],
  ['changeSblx', '1', '2'],
  ['changeSblx', '2', undefined],
  ['changeSblx', undefined, undefined],
  ['gblen', '茶叶^a', 7],
  ['gblen', '😀', 4],
  ['gblen', undefined, 0],
] as const)('%s of %j is %j', (tool, value, result) =>
  expect((CommonTools[tool] as (value: unknown) => unknown)(value)).toBe(result),
)

test('AES in ECB mode gives what others decrypt, and back', async () => {
  // Sixteen bytes, as AES-128 requires. The text below has 17 bytes in UTF-8, one more than a
  // block, so that the padding and a second block are covered too.
  const key = new TextEncoder().encode('0123456789abcdef')
  // openssl enc -aes-128-ecb -base64 -K 30313233343536373839616263646566
  const encrypted = await CommonTools.aesEncrypt('发票 0123456789', key)
  expect(encrypted).toBe('cdPsJe3nnIt27MUgoQ3U7ZEssEydqqvZH9Iw5GdSNbI=')
  expect(await CommonTools.aesDecrypt(encrypted, key)).toBe('发票 0123456789')
})

describe('an outside page', () => {
  beforeEach(() => vi.useFakeTimers())

  // Escapes that are already there stay as they are, so %26 does not become %2526, while a lone
  // percent sign is turned into %25. Addresses of other schemes and the empty one open nothing.
  test.each([
    ['https://shop.example/活动?q=a b&x=1#top', 'https://shop.example/%E6%B4%BB%E5%8A%A8?q=a%20b&x=1#top'],
    ['https://shop.example/?name=%E8%8C%B6%26&rate=5%', 'https://shop.example/?name=%E8%8C%B6%26&rate=5%25'],
    ['javascript:alert(1)', undefined],
    ['file:///data/x', undefined],
    ['', undefined],
  ])('%j opens %j once, half a second later', async (address, opened) => {
    CommonTools.openOuterURL(address)
    // A second call within the half second is dropped, as after a double tap.
    CommonTools.openOuterURL(address)
    await vi.advanceTimersByTimeAsync(499)
    expect(phone.calls).toEqual([])
    await vi.advanceTimersByTimeAsync(1)
    expect(phone.callsOf('AppVersion.openBrowserWithUrl')).toEqual(opened ? [{ arguments: [opened, ''] }] : [])
  })

  // The page waits for the cookies to be cleared, but not for long: a failure counts as an end,
  // and silence is given one second on top of the usual 500 ms.
  test.each([
    ['answers', () => {}, 500],
    ['fails', () => Promise.reject(new Error('no such plugin')), 500],
    ['is silent', () => new Promise(() => {}), 1500],
  ])('opens without the cookies of the last one, and opens all the same when clearing %s', async (end, clear, ms) => {
    phone.answer('CapacitorCookies.clearAllCookies', clear)
    CommonTools.openOuterURL(`https://shop.example/${end}`)
    await vi.advanceTimersByTimeAsync(ms)
    expect(phone.calls.map(({ method }) => method)).toEqual(['clearAllCookies', 'openBrowserWithUrl'])
    // The extra time shows that no timer is left over that would open the page a second time.
    await vi.advanceTimersByTimeAsync(5000)
    expect(phone.calls).toHaveLength(2)
  })

  test('in a plain browser it gets a window that cannot reach back', () => {
    usePhone({ platform: 'HTML' })
    // With noopener, window.open gives back null even on success, so null must not be taken for a
    // failure.
    const open = vi.spyOn(window, 'open').mockReturnValue(null)
    CommonTools.openOuterURL('http://shop.example/')
    vi.runAllTimers()
    expect(open).toHaveBeenCalledWith('http://shop.example/', '_blank', 'noopener')
  })
})

describe('with the app running', () => {
  let tools: typeof CommonTools
  // The tools are imported after the start, so they are fetched anew for each test. The last
  // argument allows the hook 20 s for starting the app.
  beforeEach(async () => {
    await startApp()
    tools = (await import('@/services/CommonTools')).CommonTools
  }, 20_000)

  test('a popup shows server text as text, with its line breaks', async () => {
    tools.showPopup('第一行<br />第二行<b>')
    await settled()
    // textContent leaves out real tags, so finding <b> in it proves that the text was not parsed
    // as markup. The <br /> has become a line break.
    expect(document.querySelector('.van-dialog__message')?.textContent).toBe('第一行\n第二行<b>')
  })

  // A start that is empty or cannot be read falls back to today, which the stopped clock sets to 5
  // March 2024.
  test.each([
    ['2024-02-29', '2024年2月29日'],
    ['20231105', '2023年11月5日'],
    ['', '2024年3月5日'],
    ['昨天', '2024年3月5日'],
  ])('a date picker for %j starts at %s', async (start, shown) => {
    // Noon in local time keeps the day the same in each time zone. The timers stay real, because
    // waitFor and the picker need them.
    vi.useFakeTimers({ now: new Date(2024, 2, 5, 12), toFake: ['Date'] })
    const chosen = tools.showDatePicker(start)
    await vi.waitFor(() => expect(document.querySelector('.van-picker')).toBeTruthy())
    const day = [...document.querySelectorAll('.van-picker-column__item--selected')].map((item) => item.textContent)
    expect(day.join('')).toBe(shown)
    await tap('确定')
    // The labels are rewritten into the Chinese date format, so 2024年2月29日 is compared as
    // 2024/2/29.
    expect((await chosen)?.toLocaleDateString('zh-CN')).toBe(shown.replace(/[年月]/g, '/').replace('日', ''))
  })

  test('the back key and "取消" choose no date, and a double tap asks once', async () => {
    const first = tools.showDatePicker('')
    // The first picker is still open, so this call returns at once without a date and leaves that
    // one alone.
    expect(await tools.showDatePicker('')).toBeUndefined()
    await appears('选择日期')
    phone.pressBack()
    expect(await first).toBeUndefined()
    const second = tools.showDatePicker('')
    await settled()
    await tap('取消')
    expect(await second).toBeUndefined()
  })

  test('a picture goes up as a file beside the fields', async () => {
    vi.useFakeTimers({ now: 1_700_000_000_789, toFake: ['Date'] })
    backend.answer('/api/posPlat/images', { code: '0', imgUrl: '/a.jpg' })
    // The spy only listens: fetch still runs, so the answer prepared above arrives.
    const posted = vi.spyOn(globalThis, 'fetch')
    const reply = await tools.uploadImage('data:image/png;base64,AQID', `${location.origin}/api/posPlat/images`, {
      token: 't',
      fpqqlsh: undefined,
    })
    expect(reply).toEqual({ code: '0', imgUrl: '/a.jpg' })
    // Four base64 characters carry three bytes, hence the size. The file name uses whole seconds
    // filled up with zeros, so 789 ms become 000. Name and type say jpg although the data says
    // png, and a field without a value goes out empty.
    const form = posted.mock.lastCall![1]!.body as FormData
    const file = form.get('file') as File
    expect([form.get('token'), form.get('fpqqlsh'), file.name, file.type, file.size]).toEqual([
      't',
      '',
      'bd_assis_fb_1700000000000.jpg',
      'image/jpg',
      3,
    ])
  })

  test('a lost upload tells the user and the caller', async () => {
    backend.fail()
    await expect(tools.uploadImage('data:image/png;base64,AQID', `${location.origin}/api/x`)).rejects.toBeTruthy()
    await settled()
    expect(seen()).toContain('上传失败,请稍候重试')
  })

  // An error reported through the callback and one thrown by the call itself lead to different
  // notices. JSON.stringify gives {} for a plain Error, so its message has to be picked out to
  // appear in the text.
  test.each([
    [{ code: 1, message: 'denied' }, '获取位置信息失败,请打开GPS开关并且授权位置服务({"code":1,"message":"denied"})'],
    [new Error('no such part'), '系统异常,详情请联系研发部门({"message":"no such part"})'],
  ])('a place that cannot be found gives nothing and says %#', async (error, text) => {
    const getCurrentPosition = (_: unknown, fail: (error: unknown) => void) => {
      if (error instanceof Error) throw error
      fail(error)
    }
    vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
    const place = await tools.location()
    // The stub has nothing but geolocation, so it is removed before the app goes on to show the
    // notice.
    vi.unstubAllGlobals()
    await settled()
    expect(place).toBeUndefined()
    expect(seen()).toContain(text)
  })
})

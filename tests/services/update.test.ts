/*
 * Follows an update from the version check to the installed package. `checkVersion` asks the
 * server, opens a popup if an offer is due, counts it in `versionAlertInfo` and sets the tip for
 * the home page. An accepted offer downloads and installs a package on Android and opens the
 * download page on iOS. The tests answer the popups themselves and fake only the date, so promises
 * and timers run as usual.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { PATCH_VERSION } from '@/platform/configuration'
import { checkVersion, update, updateApplication } from '@/services/update'
import { overlay } from '@/ui/overlay'
import { popups } from '@/ui/popups'
import { backend, phone, settled, usePhone } from '../world'

const CHECK = '/api/merchant/check/version'
const PACKAGE = 'https://download.example.com/bizapp.apk'
/**
 * The reply that leads to an offer on Android and iOS alike; tests override single fields of it.
 */
const release = {
  code: 0,
  latest: 1200,
  latestPatchVersion: '1.4.0',
  needalert: 1,
  iosAlert: 1,
  link: PACKAGE,
  iosDownLoadPage: 'https://download.example.com/ios',
}

const record = () => JSON.parse(localStorage.versionAlertInfo ?? 'null')
const installed = () => phone.callsOf('NativePreferences.customCmd')
const asked = () => popups.filter((popup) => popup.open)
async function answer(value: unknown) {
  // Answers the oldest open popup, then waits, because the steps that depend on the answer run
  // after it.
  asked()[0]!.answer(value)
  await settled()
}

/** One start of the app on a day of March: whether it made an offer, and whether the home page shows its tip. */
async function startOn(day: number, reply: object = {}) {
  // Months count from 0, so 2 is March.
  vi.setSystemTime(new Date(2024, 2, day, 9))
  backend.answer(CHECK, { ...release, ...reply })
  await checkVersion()
  // Counted before the popups are closed, which keeps an open one from being counted again at the
  // next start.
  const offers = asked().length
  popups.forEach((popup) => popup.answer(false))
  return [offers, update.showUpdateTips]
}

beforeEach(() => {
  // Emptied in place, because the app adds to this same array.
  popups.length = 0
  vi.useFakeTimers({ toFake: ['Date'] })
})

describe('the offer at start', () => {
  test('is made on as many days as the server allows, once a day, whatever the answer; the tip stays', async () => {
    const starts = []
    // With three offers allowed, days 1, 2 and 3 use them up. The second start on day 1 comes too
    // early and day 4 too late, but the tip is shown each time.
    for (const day of [1, 1, 2, 3, 4]) starts.push(await startOn(day, { alertTimes: 3 }))
    expect(starts).toEqual([
      [1, 1],
      [0, 1],
      [1, 1],
      [1, 1],
      [0, 1],
    ])
    // The date is that of the last offer, not of the last check on day 4.
    expect(record()).toEqual({
      alertedTimes: 3,
      lastAlertDate: '20240303',
      lastAlertVersionCode: 1200,
      currentPatchVersion: PATCH_VERSION,
      latestPatchVersion: '1.4.0',
      androidDownloadLink: PACKAGE,
      iosDownloadLink: release.iosDownLoadPage,
    })
  })

  // On Android `needalert` has to be the number 1, while on iOS the text `'1'` in `iosAlert` is
  // accepted. A `latest` of 1143 is not newer than the running version. No record is written
  // without an offer, and without a phone the server isn't even asked.
  test.each([
    ['ANDROID', {}, [1, 1]],
    ['ANDROID', { needalert: '1' }, [0, 0]],
    ['ANDROID', { alertTimes: 0 }, [0, 0]],
    ['ANDROID', { latest: '1143' }, [0, 0]],
    ['ANDROID', { code: 1 }, [0, 0]],
    ['IOS', { iosAlert: '1' }, [1, 1]],
    ['IOS', { iosAlert: 0 }, [0, 0]],
    ['HTML', {}, [0, 0]],
  ] as const)('on %s with %j: offered and tip %j', async (platform, reply, expected) => {
    usePhone({ platform })
    expect(await startOn(1, reply)).toEqual(expected)
    expect(!!record()).toBe(!!expected[0])
    expect(backend.sent).toHaveLength(platform === 'HTML' ? 0 : 1)
  })

  test('once the offered version runs its record goes, but still counts for that check', async () => {
    const kept = {
      alertedTimes: 2,
      lastAlertDate: '20240301',
      lastAlertVersionCode: 1143,
      currentPatchVersion: '1.3.5',
    }
    // The check removes the record, so it is put back before each start.
    const again = () => localStorage.setItem('versionAlertInfo', JSON.stringify(kept))
    again()
    expect(await startOn(1)).toEqual([0, 0])
    again()
    expect(await startOn(2, { latest: 1143 })).toEqual([0, 0])
    expect(record()).toBeNull()
    again()
    // The removed record still supplies its count of 2, so this is the third and last offer
    // allowed, and the new record holds 3.
    expect(await startOn(2, { alertTimes: 3 })).toEqual([1, 1])
    expect(record().alertedTimes).toBe(3)
  })
})

describe('an accepted offer', () => {
  async function accept(link = PACKAGE) {
    backend.answer(CHECK, { ...release, link })
    await checkVersion()
    await answer(true)
  }

  test('downloads the package, shows how far it is, and installs it', async () => {
    let finish = () => {}
    // The download stays open until the test calls `finish`, which leaves time to send progress
    // events.
    phone.answer('FileTransfer.downloadFile', () => new Promise<void>((resolve) => (finish = resolve)))
    // The installer gives no answer here, so the overlay has to disappear without waiting for it.
    phone.answer('NativePreferences.customCmd', () => new Promise(() => {}))
    await accept()
    expect(overlay).toEqual({ shown: true, text: '正在下载 0%' })
    // Progress of another download must be ignored, or the overlay would show 90%. The next event
    // gives 455 of 1000, which is 45.5% and is rounded to 46%.
    phone.emit('FileTransfer', 'progress', { url: 'https://another.example.com', bytes: 9, contentLength: 10 })
    phone.emit('FileTransfer', 'progress', { url: PACKAGE, bytes: 455, contentLength: 1000 })
    expect(overlay.text).toBe('正在下载 46%')
    finish()
    await settled()
    const [{ path }] = phone.callsOf('FileTransfer.downloadFile')
    expect(path).toBe('file:///data/user/0/app.merchant/cache/bizapp.apk')
    expect(installed()).toEqual([{ arguments: [{ action: 'NewVersionInstall', append: { targetPath: path } }] }])
    // A late event must not bring the overlay back.
    phone.emit('FileTransfer', 'progress', { url: PACKAGE, bytes: 1000, contentLength: 1000 })
    expect(overlay.shown).toBe(false)
  })

  // Plain http is taken only from localhost. In the third address `localhost` is just the user
  // name before the `@`, and the host is the other one. A refused address ends with the same
  // message as a failed download.
  test.each([
    ['http://localhost/bizapp.apk', true],
    ['http://download.example.com/bizapp.apk', false],
    ['http://localhost@download.example.com/bizapp.apk', false],
    ['file:///sdcard/bizapp.apk', false],
    ['', false],
  ])('takes a package from %j: %s', async (link, taken) => {
    phone.answer('FileTransfer.downloadFile', {})
    await accept(link)
    expect(installed()).toHaveLength(taken ? 1 : 0)
    expect(asked().map(({ message }) => message)).toEqual(taken ? [] : ['下载失败，请稍候重试'])
  })

  test('says so when the download breaks off, and installs nothing', async () => {
    phone.answer('FileTransfer.downloadFile', () => Promise.reject(new Error('lost')))
    await accept()
    expect(asked()[0]!.message).toBe('下载失败，请稍候重试')
    expect(overlay.shown).toBe(false)
    expect(installed()).toEqual([])
  })

  // The first reply refuses the storage permission and leads to the popup. Only the answer true
  // asks the phone again, and its second reply then decides whether the package is installed.
  test.each([
    [['reject_permission', 'granted'], true, 1],
    [['reject_permission', 'reject_permission'], true, 0],
    [['reject_permission', 'granted'], false, 0],
    [['reject_no_ask', 'granted'], undefined, 0],
  ])('storage %j, answered %s: %i installed', async (replies, reply, count) => {
    phone.answer('FileTransfer.downloadFile', {})
    phone.answerAction('writeStoragePermisson', () => replies.shift()!)
    await accept()
    expect(asked()[0]!.message).toContain('更新应用必须存储权限')
    await answer(reply)
    expect(installed()).toHaveLength(count)
    expect(asked()).toEqual([])
  })

  test("opens the download page on iOS, also from the home page's tip", async () => {
    usePhone({ platform: 'IOS' })
    await accept()
    // Not awaited, because it waits for the popup that is answered below.
    void updateApplication()
    expect(asked()[0]!.message).toBe('是否确认更新到新版本？')
    await answer(true)
    const page = { arguments: [release.iosDownLoadPage] }
    expect(phone.callsOf('AppVersion.openDownLoadPage')).toEqual([page, page])
  })
})

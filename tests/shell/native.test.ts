/*
 * Checks calls between the app and the phone's native side, on a phone that records each call and
 * whose answers a test can replace. Covered are page counting, the report of an opened promotion,
 * pictures and copying. Refused or cancelled calls must not surface as errors.
 */
import { expect, test } from 'vitest'
import { backend, phone, settled, startApp } from '../world'

test('each screen counts as a page, the first included; a repeat has no end', async () => {
  // Ending a page is refused throughout, and the counting must go on regardless.
  phone.answer('MobileStatistics.pageEnd', () => Promise.reject(new Error('no such service')))
  await startApp()
  const { countPage } = await import('@/services/analytics')
  const { screens } = await import('@/ui/navigation')
  const home = screens.current!
  // The first page was counted by the start, so this repeat adds a second start without an end
  // before it.
  countPage(home)
  // A screen with an empty title is counted under its name.
  countPage({ ...home, name: 'settingMng', title: '' })
  countPage({ ...home, name: 'aboutVovudoru', title: '关于' })
  await settled()
  const counted = phone.calls.filter(({ plugin }) => plugin === 'MobileStatistics')
  expect(counted.map(({ method, options }) => `${method} ${(options as { name: string }).name}`)).toEqual([
    'pageStart 首页',
    'pageStart 首页',
    'pageEnd 首页',
    'pageStart settingMng',
    'pageEnd settingMng',
    'pageStart 关于',
  ])
})

test('the native part tells of an opened promotion, and can do so from the first moment', async () => {
  // Removes what an earlier start may have left on `window`, which would hide a late registration.
  Reflect.deleteProperty(window, 'nativeJpushReport')
  const wasThere = new Set<boolean>()
  phone.onCall(() => wasThere.add('nativeJpushReport' in window))
  await startApp()
  // Any native call made before the function existed would have added false to the set.
  expect([...wasThere]).toEqual([true])
  localStorage.setItem('userProperty', '{"merchantid":1000101}')
  ;(window as unknown as { nativeJpushReport: (id: string) => void }).nativeJpushReport('p-17')
  await settled()
  expect(backend.sentTo('/api/v2/reports')[0]?.fields).toMatchObject({ merchant_id: '1000101', msg_id: 'p-17' })
})

test('a picture comes from the camera or the album, and giving up is no failure', async () => {
  const { takePicture } = await import('@/platform/camera')
  expect(await takePicture('camera', { size: 1440 })).toMatch(/^data:image/)
  expect(phone.callsOf('Camera.takePhoto')).toMatchObject([{ targetWidth: 1440, saveToGallery: true }])
  expect(await takePicture('album')).toMatch(/^data:image/)
  // Cancelling reaches the app in two forms, as a rejection from the camera and as an empty result
  // from the album. Both must become undefined.
  phone.answer('Camera.takePhoto', () => Promise.reject(new Error('User cancelled')))
  phone.answer('Camera.chooseFromGallery', { results: [] })
  expect([await takePicture('camera'), await takePicture('album')]).toEqual([undefined, undefined])
})

test('a copied text is said to be copied, an empty one isn’t copied', async () => {
  const { copyOrderNumer } = await import('@/platform/copyOrderNumer')
  const { toast } = await import('@/ui/popups')
  // The empty text must return without a native call; the list of calls at the end begins with A1.
  await copyOrderNumer('')
  phone.answer('AppVersion.copy', () => Promise.reject(new Error('refused')))
  await copyOrderNumer('A1')
  expect(toast.shown).toBe(false)
  phone.answerAction('copy', '')
  await copyOrderNumer('A2')
  expect(toast).toMatchObject({ text: '复制成功', shown: true })
  expect(phone.callsOf('AppVersion.copy')).toEqual([{ arguments: ['A1'] }, { arguments: ['A2'] }])
})

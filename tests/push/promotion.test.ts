/*
 * Sends push messages through a fake phone and checks what the running app shows for a promotion
 * and which page it opens. Before each test the app is started signed in and the picture component
 * is imported. The tests then go through promote, which emits a message and waits until the app
 * has settled, and look at the dialog, the popup pictures or the spy on openOuterURL.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { phone, seen, settled, signedInAs, startApp, tap } from '../world'

beforeEach(async () => {
  signedInAs('13800000001')
  await startApp()
  await import('@/push/PromotionPicture.vue')
})

/**
 * The spy swallows the call, so no page opens and a test reads the wanted address from the
 * recorded calls. It has to be in place before the tap or click it should record.
 */
async function opened() {
  const { CommonTools } = await import('@/services/CommonTools')
  return vi.spyOn(CommonTools, 'openOuterURL').mockImplementation(() => {})
}

async function promote(extras: Record<string, string>) {
  phone.emit('JPush', 'messageReceived', { content: '', extras: { type: 'SystemMessages', ...extras } })
  await settled()
}

/**
 * Pictures outside a popup are left out, so those of the page behind do not count.
 */
const pictures = () => [...document.querySelectorAll('img')].filter((picture) => picture.closest('.van-popup'))

// The merchant's number joins the address with "?" when there is no query yet and with "&" when
// there is one. An empty address or one of another scheme leaves a plain confirming button that
// opens nothing.
test.each([
  ['https://shop.example/a', '了解更多', 'https://shop.example/a?merchantId=1000101'],
  ['http://shop.example/a?b=1', '了解更多', 'http://shop.example/a?b=1&merchantId=1000101'],
  ['', '确定', undefined],
  ['javascript:alert(1)', '确定', undefined],
  ['intent://pay', '确定', undefined],
])('the promotion of %j has the button %s and opens %s', async (promoteUrl, button, page) => {
  const open = await opened()
  await promote({ promoteTitle: '上新', promoteContent: '<b>立减</b>', promoteUrl })
  // Markup in the content appears literally, tags included.
  expect(seen()).toContain('上新 <b>立减</b>')
  await tap(button)
  expect(open.mock.calls).toEqual(page ? [[page]] : [])
})

test('without words it is shown for its page alone, and without a page not at all', async () => {
  await promote({ promoteTitle: '', promoteContent: '' })
  expect(document.querySelector('.van-dialog')).toBeNull()
  // With a page but no words, the dialog falls back to a general title.
  await promote({ promoteTitle: '', promoteUrl: 'https://shop.example/a' })
  expect(seen()).toContain('温馨提示')
})

test('a picture leads to its page, and only the latest one stands', async () => {
  const open = await opened()
  await promote({ pictureUrl: 'https://img.example/1.png' })
  // This message arrives while the first picture is still up and has to replace it, not stack on
  // it.
  await promote({ pictureUrl: 'https://img.example/2.png', promoteUrl: 'https://shop.example/2' })
  expect(pictures().map((picture) => picture.src)).toEqual(['https://img.example/2.png'])
  pictures()[0]!.click()
  await settled()
  expect(open).toHaveBeenCalledWith('https://shop.example/2?merchantId=1000101')
  const { isDialogShown } = await import('@/ui/dialogs')
  expect(isDialogShown('promotionPicture')).toBe(false)
})

test('a picture without a page only closes by its buttons', async () => {
  const open = await opened()
  const { isDialogShown } = await import('@/ui/dialogs')
  await promote({ pictureUrl: 'https://img.example/1.png', promoteUrl: 'javascript:alert(1)' })
  pictures()[0]!.click()
  expect(isDialogShown('promotionPicture')).toBe(true)
  await tap('确定')
  expect(isDialogShown('promotionPicture')).toBe(false)
  expect(open).not.toHaveBeenCalled()
})

/*
 * Checks the picture step of a registration: uploading, deleting, submitting, and reading one that
 * is already submitted. The helpers build on each other: openPictures passes the earlier steps
 * with saved data, add uploads one picture through the camera choice, and complete adds the three
 * that gateway 6 requires. The failure tests separate a refusal, after which the screen keeps its
 * state, from a lost answer, after which the screen has to ask the back end what really happened.
 */
import { expect, test } from 'vitest'
import { arrivesAt, backend, fillIn, loseAnswerOf, openScreen, seen, settled, tap, tapRow, told } from '../../world'
import {
  APPROVED_MERCHANT,
  BASIC,
  COMMIT,
  DELETE,
  DETAIL,
  ENTRIES,
  goBack,
  merchantId,
  openAccount,
  openList,
  page,
  RETRY,
  sent,
  SETTLEMENT,
  UPLOAD,
} from './road'

const count = () => page().querySelectorAll('img').length

async function openPictures(): Promise<void> {
  await openAccount(6, ENTRIES[6])
  await tap('下一步')
  await arrivesAt('registerPic')
}

/**
 * Returns once the overlay is gone, whether or not the upload succeeded, so the caller reads a
 * failure with told and the result with count.
 */
async function add(title: string): Promise<void> {
  await tapRow(title)
  await tap('相机')
  await expect.poll(() => document.querySelector('.overlay')).toBeNull()
  await settled()
}

/**
 * Imitates a long press on the first picture of the page. These events do not bubble, so they have
 * to be dispatched on the image itself.
 */
async function hold(): Promise<void> {
  const picture = page().querySelector('img')!
  for (const name of ['touchstart', 'contextmenu']) picture.dispatchEvent(new Event(name))
  await settled()
}

async function complete(): Promise<void> {
  await openPictures()
  for (const title of ['营业执照', '法人身份证', '门头照']) await add(title)
}

test('uploads, submits with the remark once, and leads back to the list', async () => {
  await openPictures()
  expect(seen(page())).toContain('* 营业执照 * 法人身份证 手持身份证 * 门头照 提交')
  await add('营业执照')
  expect(sent(UPLOAD)).toEqual({
    unionMerchantId: merchantId(),
    gateWay: '6',
    marketingId: '7',
    type: '01',
    queuePosition: '-1',
  })
  // One of the three marked pictures is there, which is not enough. 手持身份证 has no asterisk and is
  // left out of the successful submission below.
  expect(await told('提交')).toBe('温馨提示: 所有*的图片项均需选择上传，请重试！')
  await add('法人身份证')
  await add('门头照')
  await fillIn({ 备注: '加急' })
  await tap('提交')
  await arrivesAt('infomationGivenIn')
  expect(sent(COMMIT)).toEqual({ gateWay: '6', unionMerchantId: merchantId(), terminalType: '1', ext1: '加急' })
  expect(seen(page())).toMatch(/发送成功 .*开通申请已提交 .*可向富友申请微信的0费率/)
  await tap('完成')
  await arrivesAt('gateWayList')
})

// The hasCert given to the screen decides the list together with the gateway: without a
// certificate both gateways ask for the identity pictures alone. The text is cut behind the step
// title, so a missing or additional field changes the result.
test.each([
  [5, '0', '* 法人身份证 手持身份证 提交'],
  [5, '1', '* 营业执照 * 法人身份证 手持身份证 * 门头照 收银台 提交'],
  [1, '0', '* 法人身份证 手持身份证 提交'],
  [1, '1', '* 营业执照 * 法人身份证 提交'],
] as const)('gateway %i with hasCert %s asks for: %s', async (gateway, hasCert, fields) => {
  await openAccount(gateway)
  await openScreen('registerPic', { hasCert })
  expect(seen(page()).split('4 电子信息 ')[1]).toBe(fields)
})

test('tells an upload that is refused or has no file name, and reloads after a lost one', async () => {
  await openPictures()
  backend.answer(UPLOAD, { code: 1, errmsg: '图片过大' })
  await add('门头照')
  expect(await told()).toBe('温馨提示: 上传失败:图片过大')
  // The upload itself succeeds here, but a path without an extension cannot be used as a file
  // name, so no picture may appear.
  backend.answer(UPLOAD, { code: 0, type: '10', path: 'plain' })
  await add('门头照')
  expect([await told(), count()]).toEqual(['温馨提示: 文件名: plain , 不能被正确解析,添加失败', 0])
  // The back end stores the picture and just its answer is lost. The count of 1 comes from the
  // reload that follows.
  loseAnswerOf(UPLOAD)
  await add('门头照')
  expect([await told(), count()]).toEqual([expect.stringContaining('上传失败,请稍候重试'), 1])
})

test('a long press deletes; a refusal keeps the picture, and a lost answer is looked up', async () => {
  await complete()
  await tapRow('门头照')
  await arrivesAt('registerPicCarousel')
  // Has a second dot in the name and a code given as text; both must be accepted, and the delete
  // request further down must carry the whole name a.b.png.
  backend.answer(UPLOAD, { code: '0', type: '10', path: 'a.b.png', imgUrl: '/a.png' })
  await add('添加新图片')
  expect(count()).toBe(2)

  backend.answer(DELETE, { code: 1, errmsg: '不能删除' })
  await hold()
  expect(await told()).toBe('温馨提示: 确认删除此图片')
  expect([await told(), count()]).toEqual(['温馨提示: 删除失败:不能删除', 2])
  backend.restore()
  await hold()
  await told()
  // The first picture is deleted by now, so this press hits a.b.png. The empty message and the
  // count of 0 show that the lookup settled the lost answer without troubling the user.
  loseAnswerOf(DELETE)
  await hold()
  await told()
  expect(sent(DELETE)).toEqual({ unionMerchantId: merchantId(), fileName: 'a.b.png' })
  expect([await told(), count()]).toEqual(['', 0])
  await goBack()
  // Deleting the last 门头照 makes the step incomplete again, so the earlier uploads no longer allow
  // a submission.
  expect(await told('提交')).toContain('所有*的图片项')
})

test('a refused submission is a failure; a lost one is unknown until the status tells', async () => {
  await complete()
  backend.answer(COMMIT, { code: 1 })
  await tap('提交')
  await arrivesAt('infomationGivenIn')
  expect(seen(page())).toMatch(/发送失败 .*当前开通申请出现异常,请联系运维人员! 完成$/)
  await goBack()

  backend.fail(COMMIT)
  expect(await told('提交')).toContain('无法确认')
  // Unlike the failure before, this commit reaches the back end. From here a further tap on 提交
  // must first read the status: while DETAIL fails the result stays unknown, and once it answers,
  // success is shown with the number of commits unchanged.
  loseAnswerOf(COMMIT)
  expect(await told('提交')).toContain('无法确认')
  const commits = backend.sentTo(COMMIT).length
  backend.fail(DETAIL)
  expect(await told('提交')).toContain('无法确认')
  backend.restore()
  await tap('提交')
  await arrivesAt('infomationGivenIn')
  expect(seen(page())).toContain('发送成功')
  expect(backend.sentTo(COMMIT)).toHaveLength(commits)
  await goBack()
  expect(seen(page())).toMatch(/完 成$/)
})

test('a registration that is read changes nothing', async () => {
  await openList(APPROVED_MERCHANT)
  await tap('查看')
  for (const step of ['merchantBaseInfo', 'registerBank'] as const) {
    await arrivesAt(step)
    expect(page().querySelectorAll('input:enabled, textarea:enabled')).toHaveLength(0)
    // Set before leaving registerBank, so the load of the picture step is the one that fails and
    // its retry is tested too.
    if (step === 'registerBank') backend.fail(DETAIL)
    await tap('下一步')
  }
  await arrivesAt('registerPic')
  backend.restore()
  await tap(RETRY)
  await tapRow('手持身份证')
  expect(seen()).not.toContain('相机')
  await tapRow('法人身份证')
  await arrivesAt('registerPicCarousel')
  // A long press would ask for confirmation if deleting were possible. The empty message and the
  // two remaining pictures show that it does nothing here.
  await hold()
  expect([await told(), count(), seen(page())]).toEqual(['', 2, '商户支付进件图片 法人身份证'])
  await goBack()
  await tap('完 成')
  await arrivesAt('gateWayList')
  // Walking through all steps must not save any of them, though the same buttons lead on.
  expect([BASIC, SETTLEMENT, COMMIT].flatMap(backend.sentTo)).toEqual([])
})

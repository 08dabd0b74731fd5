/*
 * Checks the 我的 tab and the settings for several accounts and phone models, then calls the
 * functions for channel binding, partner marking and extra merchant data directly. signedInAs has
 * to come before startApp wherever a test needs an account. The user stored under USER_MODEL_BD is
 * read back to see whether a change was really kept.
 */
import { expect, test } from 'vitest'
import { appears, backend, phone, seen, signedInAs, startApp, tap } from '../world'

async function open(name: 'tab.management' | 'settingMng') {
  const { go } = await import('@/ui/navigation')
  await go(name)
}
/**
 * Cells without visible text are left out, since hidden ones may still be in the document.
 */
const rows = () =>
  [...document.querySelectorAll('.van-cell')].filter((row) => seen(row)).map((row) => row.textContent!.trim())

// An owner is named by the alias, with 暂无 for an empty one; an employee by the store and their own
// name.
test.each([
  ['13800000001', {}, '晨光'],
  ['13800000001', { merchant_info: { aliasName: '' } }, '暂无'],
  ['13800000002', {}, '晨光便利店（灵桥店） | 李小雨'],
  ['13800000003', {}, '海风茶馆'],
  ['13800000004', {}, '海风茶馆（老外滩店） | 吴帆'],
])('我的 names %s (%j) as %s', async (login, more, line) => {
  signedInAs(login, more)
  await startApp()
  await open('tab.management')
  expect(document.querySelector('.account')!.textContent).toBe(line)
})

test('signed out 我的 leads to the login, and so do the entries that need one', async () => {
  await startApp()
  await open('tab.management')
  expect(seen()).toContain('您未登录 点击登录')
  expect(phone.callsOf('MobileStatistics.pageStart')).toContainEqual({ name: '我的' })
  const { isDialogShown, hideDialog } = await import('@/ui/dialogs')
  for (const way of ['点击登录', '发票管理', '消息配置', '云音箱配置']) {
    await tap(way)
    await appears('忘记密码')
    expect(isDialogShown('loginmodal')).toBe(true)
    // Without closing the dialog, the next round would find it still open from this one and pass
    // without proof.
    hideDialog('loginmodal')
  }
  await tap('设置')
  await appears('连接蓝牙')
})

test.each(['K9', 'WPOS-3'])('a %s shows what it can do', async (model) => {
  await startApp({ model })
  await open('tab.management')
  expect(rows()).toEqual(['发票管理', '联系客服', '设置'])
})

test.each([
  [undefined, ['关于', '连接蓝牙', '登录']],
  ['13800000002', ['关于', '连接蓝牙', '退出登录']],
  ['13800000001', ['关于', '授权管理', '修改密码', '连接蓝牙', '退出登录']],
])('the settings of %s are %j', async (login, entries) => {
  if (login) signedInAs(login)
  await startApp()
  await open('settingMng')
  expect(rows()).toEqual(entries)
})

test('signing out asks first, and ends on 我的', async () => {
  signedInAs('13800000001')
  await startApp()
  await open('settingMng')
  await tap('退出登录')
  expect(seen()).toContain('确定退出登录？')
  await tap('取消')
  // Cancelling must leave the stored user alone.
  expect(localStorage.getItem('USER_MODEL_BD')).not.toBeNull()
  await tap('退出登录')
  const buttons = [...document.querySelectorAll<HTMLElement>('.van-action-sheet__item')]
  // The last item of the sheet confirms. It is taken by place, as 退出登录 also names the settings
  // entry behind the sheet.
  buttons.pop()!.click()
  await appears('您未登录')
  expect(localStorage.getItem('USER_MODEL_BD')).toBeNull()
})

// The new channel 9 is stored when both calls return 0. If either the code check or the binding
// fails, the old 7 stays.
test.each([
  [{ code: 0, result: { channelId: 9, id: 77 } }, { code: 0 }, '绑定成功', 9],
  [{ code: 1 }, { code: 0 }, '邀请码不正确', 7],
  [{ code: 0, result: { channelId: 9, id: 77 } }, { code: 5 }, '绑定失败', 7],
])('binding to a channel: %j, then %j, says %s', async (checked, bound, text, channelId) => {
  signedInAs('13800000001')
  await startApp()
  backend.answer('/api/merchant/checkKorvelBD', checked)
  backend.answer('/api/merchant/channel/merchantBind', bound)
  const { checkKorvelAndBing } = await import('@/home/inviteCode')
  void checkKorvelAndBing({ inviteCode: 'A1' })
  await appears(text)
  const stored = JSON.parse(localStorage.USER_MODEL_BD)
  // The channel is stored twice, on the user and inside merchant_info, and both copies must agree.
  expect([stored.channelId, stored.merchant_info.channelId]).toEqual([channelId, channelId])
})

test.each([
  [0, '绑定成功', 88],
  // Only the number says that it worked.
  ['0', '绑定失败', 501],
])('marking the merchant for the partner: the code %j says %s', async (code, text, operatorId) => {
  signedInAs('13800000001')
  await startApp()
  backend.answer('/api/merchant/qdMerchantMark', { code })
  const { markQuendalMerchant } = await import('@/home/inviteCode')
  void markQuendalMerchant(88)
  await appears(text)
  expect(JSON.parse(localStorage.USER_MODEL_BD).merchant_info.operatorId).toBe(operatorId)
})

test('a merchant with open payments keeps the data given for them', async () => {
  signedInAs('13800000001')
  await startApp()
  const { appendMerchantInfo } = await import('@/home/merchantScreens')
  localStorage.setItem('MERCHANT_TRANS_STATUS', '6')
  // Not awaited, so that the tap on 确定 can answer the dialog while the call is still running.
  void appendMerchantInfo()
  await appears('支付业务已开通，不可修改商户基本信息')
  await tap('确定')
  // Status 6 blocks the form, while 5 lets it open.
  localStorage.setItem('MERCHANT_TRANS_STATUS', '5')
  await appendMerchantInfo()
  const { screens } = await import('@/ui/navigation')
  expect(screens.current).toMatchObject({ name: 'merchantRegisterThird', params: { isLogined: true } })
})

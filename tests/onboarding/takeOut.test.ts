/*
 * Walks through the takeout order service, from the application screen over the choice of a store
 * to its platform bindings, with replies that each test scripts on the back end. Platforms such as
 * 美团 open an address in the phone's browser, while 达达 has a form inside the app. Replies that a
 * test changes have to be set before the tap that sends the request, and restore() brings the
 * normal ones back before a retry. The Dada tests at the end separate a request that had no effect
 * from one whose answer alone was lost.
 */
import { describe, expect, test, vi } from 'vitest'
import {
  arrivesAt,
  backend,
  fillIn,
  loseAnswerOf,
  lost,
  openScreen,
  phone,
  pick,
  screenName,
  seen,
  settled,
  tap,
  tapRow,
  told,
  typed,
} from '../world'
import { EMPLOYEE, NO_CONNECTION, openAs, OWN, ownFields, PARTNER, tapHomeEntry } from './helpers'

const STORES = '/api/bizApp/getThirdStore'
const BINDINGS = '/api/bizApp/merchant/stores'
const DADA = '/api/bizApp/dada'
const NEW = '13800000052'
const CHOICE = '门店选择:'
const [FIRST, SECOND] = ['晨光便利店（灵桥店）', '晨光便利店（鼓楼店）']
const RETRY = '加载失败，点击重试'
const NO_STORES = '温馨提示: 该商户目前暂无门店，请先创建门店后在进行此操作'

const UNKNOWN = '温馨提示: 网络异常，结果未知'

/**
 * Takes the last footer in the document, because screens further back may still have theirs there.
 */
const buttons = () => seen([...document.querySelectorAll('footer')].pop())

/**
 * Counts the browser calls before the tap and waits for one more, so a page opened earlier in the
 * same test cannot be returned by mistake. The wait gives up after 5000 ms.
 */
async function openedPage(platform: string): Promise<string> {
  const before = phone.callsOf('AppVersion.openBrowserWithUrl').length
  await tapRow(platform)
  await vi.waitUntil(() => phone.callsOf('AppVersion.openBrowserWithUrl').length > before, 5000)
  return phone.callsOf('AppVersion.openBrowserWithUrl').pop().arguments[0]
}

describe('the service', () => {
  test('closes and opens apart from the invoice service, and the menu shows it', async () => {
    await openAs(OWN, 'tab.management')
    await tap('业务申请')
    await tapRow('订单业务')
    await arrivesAt('orderBusiness')
    expect(await told('关闭')).toBe('温馨提示: 订单业务已关闭')
    expect(ownFields('/api/merchant/invoice/closebussiness')).toEqual({
      merchantid: '1000101',
      status: '3',
      type: 'takeout',
    })
    await tap('查看')
    await arrivesAt('order-selectStore')
    await openScreen('serviceApply')
    // The invoice service stays open although the takeout service was just closed: the two are
    // kept apart by the type field of the same request.
    expect(seen()).toContain('发票业务 已开通 订单业务 已关闭 支付业务 已开通')
  })

  // A partner sends isMid 0 and leaves channel, department and operator as empty strings, where an
  // owner sends real ids.
  test.each([
    [OWN, { mid: '1000101', isMid: '1', channelId: '7', departmentId: '11', operatorId: '9001' }],
    [PARTNER, { mid: '800301', isMid: '0', channelId: '', departmentId: '', operatorId: '' }],
  ])('%s asks for the stores', async (login, fields) => {
    await openAs(login, 'orderBusiness')
    await tap('查看')
    expect(ownFields(STORES)).toEqual(fields)
  })

  // The message alone does not tell an empty list from a refusal, but the stored status does: '2'
  // after a successful reply without stores, '98' after an error code or a lost reply.
  test.each([
    [{ code: 0, result: [] }, NO_STORES, '2'],
    [{ code: 1 }, NO_STORES, '98'],
    [lost, `温馨提示: ${NO_CONNECTION}`, '98'],
  ])('"进件" with the stores %j stays', async (reply, message, status) => {
    await openAs(NEW, 'orderBusiness')
    backend.answer(STORES, reply)
    expect(await told('进件')).toBe(message)
    expect([await screenName(), localStorage.MERCHANT_ORDER_STATUS]).toEqual(['orderBusiness', status])
  })

  test('offers a retry when its status is lost', async () => {
    // The status is requested while the screen opens, so the failure must be in place before
    // openAs().
    backend.fail('/api/merchant/app/order/status')
    await openAs(OWN, 'orderBusiness')
    backend.restore()
    await tap(RETRY)
    expect(buttons()).toBe('查看 关闭')
  })

  test.each(['applyForOrderBusiness', 'applyForTransService'])('the entry %s is not for an employee', async (entry) => {
    await openAs(EMPLOYEE, 'tab.dash')
    await tapHomeEntry(entry)
    expect([await told(), await screenName()]).toEqual(['温馨提示: 请使用商户账号操作', 'tab.dash'])
  })

  test('opens with the first binding, which the store choice shows on the return', async () => {
    await openAs(NEW, 'tab.dash')
    await tapHomeEntry('applyForOrderBusiness')
    await arrivesAt('orderBusiness')
    await tap('进件')
    expect(await told('确定')).toBe('温馨提示: 请选择门店')
    await pick(CHOICE, '甜田面馆（总店）')
    expect(seen()).toContain('已绑定外卖平台 暂无 已绑定配送平台 暂无')
    await tap('确定')
    await arrivesAt('order-platform')
    // Fetching the opened address with confirmed=1 plays the merchant who completes the binding in
    // the browser. Both screens behind were opened before that, so 饿了么 and 已开通 prove that each is
    // brought up to date on the return.
    await fetch(`${await openedPage('饿了么')}&confirmed=1`)
    phone.pressBack()
    await arrivesAt('order-selectStore')
    expect(seen()).toContain('已绑定外卖平台 饿了么')
    phone.pressBack()
    await arrivesAt('orderBusiness')
    expect(seen()).toContain('开通状态: 已开通')
  })
})

describe('the bindings', () => {
  async function openChoice(): Promise<void> {
    await openAs(OWN, 'orderBusiness')
    await tap('查看')
    await arrivesAt('order-selectStore')
  }

  test("show only the chosen store's reply, and a retry for a lost one", async () => {
    await openChoice()
    let answerFirst = (_reply: object) => {}
    // The promise stays open, so the first store's request is still unanswered when the second
    // store is picked. Its resolver is kept to deliver the reply later.
    backend.answer(BINDINGS, () => new Promise((resolve) => (answerFirst = resolve)))
    await pick(CHOICE, FIRST)
    backend.fail(BINDINGS)
    await pick(CHOICE, SECOND)
    answerFirst({ code: 0, result: { list: [{ meituanStoreId: 1 }] } })
    await settled()
    // The late 美团 belongs to the other store, and 暂无 would claim that the chosen store has no
    // bindings, which a lost reply does not show.
    expect(seen()).not.toMatch(/美团|暂无/)

    backend.answer(BINDINGS, { code: 0, result: { list: [{ shunfengShopId: 5 }] } })
    await tap(RETRY)
    expect(ownFields(BINDINGS)).toEqual({ unionMerchantId: '1000101', unionStoreId: '302' })
    // With shunfengShopId alone, the takeout side reads 暂无, while the delivery side has no such
    // text and is followed directly by the button 确定.
    expect(seen()).toContain('已绑定外卖平台 暂无 已绑定配送平台 确定')
    await pick(CHOICE, '请选择')
    expect(seen()).not.toContain('已绑定')
  })

  test('open pages whose values are encoded once', async () => {
    await openAs(OWN, 'serviceApply')
    // The name holds characters that would break a query, and a literal %25. Encoded once, &
    // becomes %26 and 50%25 becomes 50%2525; a second pass would turn %26 into %2526.
    await openScreen('order-platform', { store: { unionStoreId: 301, name: 'A&B #1 50%25店' } })
    const pages = [await openedPage('美团'), await openedPage('饿了么'), await openedPage('微盟')]
    expect(pages.map((page) => page.replace(location.origin, ''))).toEqual([
      '/binding/meituan/bindOrder?unionMerchantId=1000101&unionStoreId=301&storename=A%26B%20%231%2050%2525%E5%BA%97',
      '/binding/eleme/bindpage?unionStoreId=301',
      '/binding/weimo/address?quendalMerchantId=1000101&quendalStoreId=301',
    ])
  })

  test('to Dada are changed, removed and made anew', async () => {
    await openChoice()
    await pick(CHOICE, FIRST)
    await tap('确定')
    await arrivesAt('order-platform')
    backend.fail(`${DADA}/getDadaConfig`)
    await tapRow('达达')
    await arrivesAt('order-dada')
    // Without the configuration the page cannot know whether the store is bound, so it shows the
    // retry line and no fields.
    expect(seen()).not.toContain('达达门店ID')
    backend.restore()
    await tap(RETRY)
    // A bound store opens read-only: no editable input exists until 修改 is tapped.
    expect([typed('达达门店ID:'), document.querySelectorAll('input:not([readonly])').length]).toEqual(['11047059', 0])

    await tap('修改')
    await fillIn({ '达达商户ID:': '8' })
    // While the change is unanswered, the second 提交 and the 解绑 must both be ignored, which gives
    // one modify and no cancel.
    const release = backend.hold(`${DADA}/modify`)
    for (const button of ['提交', '提交', '解绑']) await tap(button)
    release()
    await arrivesAt('order-success')
    expect([backend.sentTo(`${DADA}/modify`).length, backend.sentTo(`${DADA}/cancel`).length]).toEqual([1, 0])
    await tap('确认')
    await arrivesAt('order-platform')

    await tapRow('达达')
    await arrivesAt('order-dada')
    expect(typed('达达商户ID:')).toBe('8')
    await tap('修改')
    // An error code keeps the store bound, so the removal can be tried again at once; after it
    // succeeds, the same page becomes an empty form for a new binding.
    backend.answer(`${DADA}/cancel`, { code: 1 })
    expect(await told('解绑')).toBe('温馨提示: 操作失败，请稍候重试')
    backend.restore()
    expect(await told('解绑')).toBe('温馨提示: 解绑成功')
    expect(buttons()).toBe('提交')
    expect(await told('提交')).toBe('温馨提示: 请填写完整信息')
    await fillIn({ '达达门店ID:': '1', '达达商户ID:': '2', '达达商户全称:': '晨光' })
    await tap('提交')
    expect(ownFields(`${DADA}/bind`)).toEqual({
      dada_shop_id: '1',
      dada_id: '2',
      dada_full_name: '晨光',
      quendalStoreId: '301',
    })
  })
  // fail() leaves the back end unchanged, while loseAnswerOf() lets it act and drops the reply.
  // The app cannot tell these apart, so it reports an unknown result and reads the configuration
  // again.
  describe('after a lost answer', () => {
    const ACCOUNT = { '达达门店ID:': '1', '达达商户ID:': '2', '达达商户全称:': '晨光' }
    const shown = () => Object.keys(ACCOUNT).map(typed)
    const openDada = async (storeId: number) => {
      await openAs(OWN, 'serviceApply')
      await openScreen('order-dada', { storeId })
    }

    test('of a binding, what was typed stays unless the store is bound', async () => {
      await openDada(302)
      await fillIn(ACCOUNT)
      backend.fail(`${DADA}/bind`)
      expect(await told('提交')).toBe(UNKNOWN)
      expect([shown(), buttons()]).toEqual([['1', '2', '晨光'], '提交'])

      // Here the reading after the lost binding fails as well, and what was typed has to survive
      // until the retry shows that the store is still unbound.
      backend.fail(`${DADA}/getDadaConfig`)
      await told('提交')
      backend.restore()
      await tap(RETRY)
      expect([shown(), buttons()]).toEqual([['1', '2', '晨光'], '提交'])

      loseAnswerOf(`${DADA}/bind`)
      expect(await told('提交')).toBe(UNKNOWN)
      // This time the binding did take place, so the button changes to 修改 although the message is
      // the same as before.
      expect([shown(), buttons()]).toEqual([['1', '2', '晨光'], '修改'])
    })

    test('of a change or a removal, the page shows what the back end holds', async () => {
      await openDada(301)
      await tap('修改')
      await fillIn({ '达达商户ID:': '8' })
      backend.fail(`${DADA}/modify`)
      await told('提交')
      // Unlike a new binding, a change that did not arrive is discarded: the typed 8 gives way to
      // the stored 73753.
      expect([typed('达达商户ID:'), buttons()]).toEqual(['73753', '修改'])
      await tap('修改')
      loseAnswerOf(`${DADA}/cancel`)
      expect(await told('解绑')).toBe(UNKNOWN)
      expect([shown(), buttons()]).toEqual([['', '', ''], '提交'])
    })
  })
})

/*
 * Checks how home page entries are fetched, filtered and opened. The link of an entry decides its
 * route: web addresses go to the phone's browser, outer: and third: leave for other apps, and
 * local: names something inside the app. The first two groups call the imported functions directly
 * and read the recorded plugin calls, while the last mounts the grid in a started app. Session and
 * phone features are shared state, so both are set anew before each test.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { onClickAppEntry } from '@/homeEntries/openEntry'
import { AppEntryList, getAppEntryList } from '@/merchant/appEntries'
import { phoneFeatures } from '@/platform/configuration'
import { isFirstTap } from '@/services/openAddress'
import type { AppEntry } from '@/services/replies/merchant'
import { beginSession } from '@/session/session'
import { arrivesAt, backend, phone, seen, settled, signedInAs, startApp, tap } from '../world'

const MERCHANT = '13800000001'
const EMPLOYEE = '13800000002'
const PARTNER = '13800000003'
const PARTNER_EMPLOYEE = '13800000004'
const LIST = '/api/mall/entry/list'

/**
 * The cast lets a test pass values outside the declared type, such as visible as the string '1'.
 */
const entry = (link: string, more: Partial<AppEntry> = {}) =>
  ({ entryId: 1, name: 'x', icon: '', link, visible: 1, ...more }) as AppEntry
const names = () => AppEntryList.value.map(({ name }) => name)

beforeEach(() => {
  // A new session empties the entry list, so nothing is carried over from the test before.
  beginSession()
  phoneFeatures.intactMode = true
})

describe('the list', () => {
  // The model is sent for the N910 and the K9; an ordinary phone such as the MI 9 leaves it
  // undefined.
  test.each([
    ['N910', 'N910'],
    ['K9', 'K9'],
    ['MI 9', undefined],
  ])('a %s is named as %s', async (model, sent) => {
    localStorage.setItem('deviceInfo', JSON.stringify({ model }))
    localStorage.setItem('PLAT', 'ANDROID')
    await getAppEntryList(77)
    expect(backend.sentTo(LIST)[0]!.fields).toMatchObject({ merchantId: '77', plat: 'ANDROID' })
    expect(backend.sentTo(LIST)[0]!.fields.model).toBe(sent)
  })

  test('simplified mode goes without some entries; a failure changes nothing', async () => {
    await getAppEntryList(77)
    expect(names()).toContain('收银')
    // The device may name its model after the list has come.
    phoneFeatures.intactMode = false
    // The same loaded list now reads differently without another request, so the filter works on
    // reading and not on arrival.
    expect(names()).toContain('开票')
    expect(names()).not.toContain('收银')

    const before = AppEntryList.value
    backend.answer(LIST, { code: 5, rows: [] })
    await getAppEntryList(77)
    backend.fail()
    await getAppEntryList(77)
    // toBe compares identity: after an error code and after a network failure it is still the very
    // same array.
    expect(AppEntryList.value).toBe(before)
  })

  test('may arrive as a record with numbers as keys', async () => {
    // Key 1 is absent on purpose; the names must come out in key order and without a hole.
    backend.answer(LIST, { code: 0, rows: { 0: entry('a', { name: '甲' }), 2: entry('b', { name: '乙' }) } })
    await getAppEntryList(77)
    expect(names()).toEqual(['甲', '乙'])
  })

  test('an answer for the account before is dropped', async () => {
    const release = backend.hold(LIST)
    const asked = getAppEntryList(77)
    // Lets the request leave under the old session before the new one begins.
    await settled()
    beginSession()
    release()
    await asked
    expect(names()).toEqual([])
  })
})

describe('a link out of the app', () => {
  // Other plugins are filtered out, so an empty result means that AppVersion was not called at
  // all.
  const calls = () =>
    phone.calls.filter(({ plugin }) => plugin === 'AppVersion').map(({ method, options }) => [method, options])
  const page = (address: string, title = '') => [['openBrowserWithUrl', { arguments: [address, title] }]]
  // In the address the token loses its "Bearer " and has its plus encoded, giving a.b%2Bc, because
  // a bare plus in a query reads as a space.
  const mall = { code: 1, token: 'Bearer a.b+c' }

  // Ordinary web addresses pass unchanged. One with /durudovazudo/ becomes a path under eshop/,
  // made of the part up to a second such marker, so b/durudovazudo/c leaves b/. Paths with a ".."
  // segment open nothing, also when the dots are written as %2E or split by tabs and line breaks,
  // which URL parsing removes. Addresses with dist/ gain the contact fields, where 7&7 is encoded
  // as 7%267 to keep it one value; isAdmin is 1 for an owner and 0 for an employee.
  test.each([
    [MERCHANT, 'https://a.example/x?y=1', page('https://a.example/x?y=1')],
    [MERCHANT, 'http://a.example/durudovazudo/goods/1', page('eshop/goods/1')],
    [MERCHANT, 'https://a/durudovazudo/b/durudovazudo/c', page('eshop/b/')],
    [MERCHANT, 'https://a/durudovazudo/../../../etc', []],
    [MERCHANT, 'https://a/durudovazudo/%2E%2e/.%2e/etc', []],
    [MERCHANT, 'https://a/durudovazudo/.\t./etc', []],
    [MERCHANT, 'https://a/durudovazudo/%2\r\ne\n./etc', []],
    [MERCHANT, 'https://a/dist/', page('https://a/dist/?isLedro=1&isAdmin=1&contactId=7%267&kvMerchantId=7%267')],
    [EMPLOYEE, 'https://a/dist/', page('https://a/dist/?isLedro=1&isAdmin=0&contactId=9002&kvMerchantId=7%267')],
    [PARTNER_EMPLOYEE, 'https://a/dist/', page('https://a/dist/?isLedro=1&isAdmin=0&contactId=&kvMerchantId=7%267')],
    [
      MERCHANT,
      'https://a/docs',
      page('https://a/docs?token=a.b%2Bc&channelID=5&merchantId=1000101&unionStoreId=null&operatorId=null'),
    ],
    [
      EMPLOYEE,
      'https://a/docs',
      page('https://a/docs?token=a.b%2Bc&channelID=5&merchantId=1000101&unionStoreId=301&operatorId=9002'),
    ],
    [
      MERCHANT,
      'https://a/durudovazudo/dist/docs',
      page(
        'eshop/dist/docs?isLedro=1&isAdmin=1&contactId=7%267&kvMerchantId=7%267' +
          '?token=a.b%2Bc&channelID=5&merchantId=1000101&unionStoreId=null&operatorId=null',
      ),
    ],
    [MERCHANT, 'outer:intent://pay#Intent;end', []],
    [MERCHANT, 'outer:https://a.example/', [['openOuterUrl', { arguments: ['https://a.example/'] }]]],
    [
      MERCHANT,
      'third:{"id":"app","append":"old"}',
      [
        [
          'openThirdApp',
          {
            arguments: [
              {
                id: 'app',
                append:
                  'from=ledroapp&merchantId=1000101&name=%E6%99%A8%E5%85%89%E4%BE%BF%E5%88%A9%E5%BA%97&mobile=13800000001',
              },
            ],
          },
        ],
      ],
    ],
    [
      PARTNER,
      'third:{}',
      [
        [
          'openThirdApp',
          {
            arguments: [
              {
                append:
                  'from=ledroapp&merchantId=800301&name=%E6%B5%B7%E9%A3%8E%E8%8C%B6%E9%A6%86&mobile=91330200MA2DEMO03Y',
              },
            ],
          },
        ],
      ],
    ],
    [MERCHANT, 'third:{"id":', []],
    [MERCHANT, 'third:["app"]', []],
    [MERCHANT, 'httpsecret://a', []],
    [MERCHANT, 'ftp://a.example', []],
    [MERCHANT, 'x', []],
  ])('for %s: %s', async (login, link, expected) => {
    signedInAs(login)
    localStorage.setItem('crispelStore', JSON.stringify(mall))
    // The guard against double taps remembers the last entry. A tap under another name clears that
    // memory, so the first click below counts even if the case before used the same link.
    isFirstTap('another entry')
    onClickAppEntry(entry(link, { channelID: 5 }), '7&7')
    // The second identical click must add no call, which is why the expected lists hold one at
    // most.
    onClickAppEntry(entry(link, { channelID: 5 }), '7&7')
    await settled()
    // For third: links the append field is replaced by the merchant's own data, so "old" is gone.
    // Broken JSON, an array instead of an object, an intent address after outer: and unknown
    // schemes such as httpsecret: lead to no call.
    expect(calls()).toEqual(expected)
  })

  test('carries its title, and a hidden one opens nothing', async () => {
    onClickAppEntry(entry('https://a', { visible: 0 }), 7)
    // The string '1' makes an entry visible just as the number does.
    onClickAppEntry(entry('https://b', { visible: '1', pageTitle: '帮助' }), 7)
    await settled()
    expect(calls()).toEqual(page('https://b', '帮助'))
  })

  // Success is code 1 here, not 0, and the token needs its "Bearer " in front: the bare word
  // "alone" is refused like a missing one.
  test.each([[{ code: 0 }], [{ code: 1 }], [{ code: 1, token: 'alone' }], [undefined]])(
    'into the partner mall needs its token: %j opens nothing',
    async (record) => {
      signedInAs(MERCHANT)
      if (record) localStorage.setItem('crispelStore', JSON.stringify(record))
      onClickAppEntry(entry('https://a/docs'), 7)
      await settled()
      expect(calls()).toEqual([])
    },
  )
})

describe('on the home page', () => {
  // Signs in, starts the app and mounts a second copy of the grid in a container of its own, so
  // that its text can be read apart from the rest of the page. The list is fetched after mounting,
  // and the grid has to pick it up by itself.
  async function showGrid(login: string) {
    signedInAs(login)
    await startApp()
    const [{ getAppEntryList }, { default: AppEntryGrid }] = await Promise.all([
      import('@/merchant/appEntries'),
      import('@/home/AppEntryGrid.vue'),
    ])
    document.body.insertAdjacentHTML('beforeend', '<div id="grid"></div>')
    createApp(AppEntryGrid, { merchantId: 1000101, awaited: false }).mount('#grid')
    await getAppEntryList(1000101)
    await settled()
  }
  const grid = () => seen(document.getElementById('grid')!)

  test('an entry opens what it names, and nothing that the register lacks', async () => {
    await showGrid(MERCHANT)
    const { screens } = await import('@/ui/navigation')
    const { onClickAppEntry } = await import('@/homeEntries/openEntry')
    await tap('外卖订单')
    expect(screens.current).toMatchObject({ name: 'orderListView', params: { queryType: undefined } })
    // toString, constructor and __proto__ are found on ordinary objects through their prototype,
    // so a plain lookup by name would return something for them. None may open a screen.
    for (const name of ['nothing', 'toString', '__proto__', 'constructor', '']) {
      onClickAppEntry(entry(`local:${name}`), 1)
      await settled()
    }
    expect(screens.current?.name).toBe('orderListView')
    for (const [name, state] of [
      ['invoiceApprove', 'invoiceApplyReview'],
      ['expressManage', 'expressManage'],
      ['jumpToStatistic', 'tab.statistic'],
    ] as const) {
      onClickAppEntry(entry(`local:${name}`), 1)
      await arrivesAt(state)
    }
  })

  test('"更多" begins and ends the choice of what shows', async () => {
    await showGrid(MERCHANT)
    const { screens } = await import('@/ui/navigation')
    await tap('更多')
    await tap('开票') // can't be hidden
    await tap('−外卖订单')
    // One request, for entry 3: the tap on 开票 sent nothing, as that entry can't be hidden.
    expect(backend.sentTo('/api/mall/entry/edit').map(({ fields }) => fields)).toMatchObject([
      { merchantId: '1000101', entryId: '3' },
    ])
    // While the choice is open a hidden entry stays in view, so that it can be brought back; it
    // leaves when the grid is folded.
    expect(grid()).toContain('外卖订单')
    await tap('收起')
    await vi.waitFor(() => expect(grid()).not.toContain('外卖订单'))
    expect(grid()).toContain('开票')
    // Taps made during the choice switch entries on and off and do not open them.
    expect(screens.current?.name).toBe('tab.dash')

    await tap('更多')
    // Vue ignores a tap in the very millisecond in which its place was drawn.
    await new Promise((resolve) => setTimeout(resolve, 5))
    backend.fail('/api/mall/entry/edit')
    await tap('+外卖订单')
    expect(seen()).toContain('网络异常，请稍候重试')
    // The failed change left the entry hidden with its plus sign, so the same tap can be repeated
    // once the backend answers.
    backend.restore()
    await tap('+外卖订单')
    await tap('收起')
    await vi.waitFor(() => expect(grid()).toContain('外卖订单'))
  })

  test('a change that is answered after a sign-out shows the next user neither its error nor its entries', async () => {
    await showGrid(MERCHANT)
    backend.answer('/api/mall/entry/edit', { code: 1, des: '不能隐藏' })
    // Holds the refusal until the user has signed out, so that it arrives in a session to which it
    // doesn't belong.
    const answer = backend.hold('/api/mall/entry/edit')
    await tap('更多')
    await tap('−外卖订单')
    ;(await import('@/account/logout')).logoutUser()
    await settled()
    const asked = backend.sentTo(LIST).length
    answer()
    await settled()
    // The late answer must not trigger a reload of the list either.
    expect(backend.sentTo(LIST)).toHaveLength(asked)
    expect(seen()).not.toContain('不能隐藏')
    expect(grid()).toBe('')
  })

  test('entries reach the support lines and the customer service by video', async () => {
    await showGrid(MERCHANT)
    const { onClickAppEntry } = await import('@/homeEntries/openEntry')
    // Both entries share entryId and name and differ in their link, yet both open: the guard
    // against double taps doesn't take them for one.
    onClickAppEntry(entry('local:suspend_call'), 1)
    onClickAppEntry(entry('local:goTXVedioService'), 1)
    await settled()
    expect(seen()).toContain('联系客服咨询或寻求帮助')
    expect(phone.callsOf('AppVersion.openTxmcc')).toHaveLength(1)
  })

  test.each([
    ['showGrantRightAgreement', '数据应用许可协议'],
    ['showInvoiceAgreement', '发票专用章（电子版）制作委托书'],
    ['showhelpDoc', '产品说明'],
  ])('the entry %s shows %s', async (name, title) => {
    await showGrid(MERCHANT)
    const { onClickAppEntry } = await import('@/homeEntries/openEntry')
    // The title must be absent first, or finding it later would prove nothing about the entry.
    expect(seen()).not.toContain(title)
    onClickAppEntry(entry(`local:${name}`), 1)
    await vi.waitFor(() => expect(seen()).toContain(title))
  })

  test('entries go back one screen and close the login dialog', async () => {
    await showGrid(MERCHANT)
    const { onClickAppEntry } = await import('@/homeEntries/openEntry')
    const { isDialogShown, showDialog } = await import('@/ui/dialogs')
    // Opens a second screen so that goBackHandler has one to return to.
    onClickAppEntry(entry('local:legalValueAdd'), 1)
    await arrivesAt('legalValueAdd')
    onClickAppEntry(entry('local:goBackHandler'), 1)
    await arrivesAt('tab.dash')
    await showDialog('loginmodal')
    onClickAppEntry(entry('local:nextStep'), 1)
    // Checked without a wait, so the dialog has to close within the click itself.
    expect(isDialogShown('loginmodal')).toBe(false)
  })

  test('the next account finds it closed', async () => {
    await showGrid(MERCHANT)
    const { beginSession } = await import('@/session/session')
    const { getAppEntryList } = await import('@/merchant/appEntries')
    await tap('更多')
    expect(grid()).toContain('收起')
    beginSession()
    await settled()
    // With the list emptied by the new session, the grid isn't drawn at all.
    expect(document.querySelector('#grid .van-grid')).toBeNull()
    await getAppEntryList(1000101)
    await settled()
    // Showing 更多 again means that the open choice ended with the old session and isn't handed to
    // the next account.
    expect(grid()).toContain('更多')
  })
})

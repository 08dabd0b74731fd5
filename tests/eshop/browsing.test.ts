/*
 * Opens pages of the mall with openMall and checks browsing: the home page, links in pictures, the
 * search, the order and application lists, the cart and the tab shell. A test usually bends the
 * simulated back end, taps, and then compares the visible text, the requests sent and the stack of
 * open pages. Timers are fake, so anything delayed happens only when pass() moves the time on. A
 * reply for a page's first request has to be set before that page opens.
 */
import { describe, expect, test } from 'vitest'
import { backend, lastTo, pass, phone, searchFor, seen, tap, tapRow } from '../world'
import { DETAIL, goBack, LIST, openMall, openPages, ORDERS, pushPage, SEARCH, toasted } from './mall'

const NETWORK = '网络异常，请稍后重试'
const RETRY = '加载失败，点击重试'
const count = (selector: string) => document.querySelectorAll(selector).length

describe('the home page', () => {
  test('shows prices as they come and only above 0, names as text, and encodes the id', async () => {
    // The first id contains the separators of a query. The third row has neither a name nor a
    // price above 0 and leaves no text, and the null must not stop the others from being drawn.
    const rows = [
      { id: 'a&b=c', name: '<b>纸</b>', price: '1.005' },
      { id: 2, name: '赠品', price: '0.00' },
      { id: 3, price: '面议' },
      null,
    ]
    backend.answer(LIST, { code: '0', rows })
    await openMall('homepage')
    expect(backend.sentTo(LIST)[0]?.body).toMatch(/^merchantId=1000101&page=1&pagesize=1000&token=\w{32}$/)
    expect(seen()).toBe('搜索商品 <b>纸</b> ¥ 1.005 赠品 首页 我的')
    await tapRow('纸')
    // The id is encoded in the page's address and decoded again for the request, so the back end
    // gets it unchanged.
    expect([await openPages(), lastTo(DETAIL)?.specID]).toEqual([['homepage', 'skuDetail?id=a%26b%3Dc'], 'a&b=c'])
    expect(location.pathname).toBe('/eshop/skuDetail/index.html')
  })

  test('is fetched once: a tab that is open comes back, and so does the page beneath', async () => {
    await openMall('homepage')
    await tap('首页')
    await tap('我的')
    await tap('我的')
    expect([await openPages(), seen()]).toEqual([['homepage', 'userCenter'], expect.stringContaining('晨光便利店')])
    await tap('首页')
    await pass(400)
    await pushPage('searchSku')
    await goBack()
    // The home page came back twice, by its tab and from beneath the search, yet the list was
    // requested once. The state is null again because openMall put null there for the first page.
    expect([await openPages(), backend.sentTo(LIST).length, history.state]).toEqual([['homepage'], 1, null])
  })

  test('offers a retry after a failure, and asks nothing without a merchant', async () => {
    await openMall('homepage', null)
    expect([await toasted(), backend.sent]).toEqual(['请先登录，再进入商城', []])
    backend.fail(LIST)
    // The app is loaded anew while the list still fails; the retry after restore() must fill the
    // page without another load.
    await openMall('homepage')
    backend.restore()
    await tap(RETRY)
    expect(count('.skuview')).toBe(30)
  })
})

// The columns are the link, the pages pushed in the app and the addresses handed to the browser. A
// known page is recognised by the end of its path, even on another host. Other web addresses leave
// the app, while unknown relative pages and other schemes do nothing.
test.each([
  ['../orders/index.html?status=1', ['orders?status=1'], []],
  ['https://a.example/durudovazudo/skuDetail/index.html?id=5', ['skuDetail?id=5'], []],
  ['https://a.example/sale', [], ['https://a.example/sale']],
  ['../nothing/index.html', [], []],
  ['javascript:alert(1)', [], []],
  ['file:///eshop/orders/index.html', [], []],
])('a picture that links to %s', async (url, pushed, opened) => {
  backend.answer(DETAIL, { code: 0, result: { id: 1, images: [{ src: 'a.png', url }] } })
  await openMall('skuDetail?id=1')
  await tap('查看详情')
  // The first page is the product itself, which openMall opened, so it is cut off.
  expect((await openPages()).slice(1)).toEqual(pushed)
  expect(phone.callsOf('AppVersion.openBrowserWithUrl').map((call) => call.arguments[0])).toEqual(opened)
})

describe('the search', () => {
  const search = (text: string) => searchFor('搜索商品', text)

  test('sends the text as typed, and keeps the results when it fails', async () => {
    await openMall('searchSku')
    await tap('搜索')
    expect([await toasted(), backend.sent]).toEqual(['请输入搜索内容', []])
    await search(' a&b ')
    expect([lastTo(SEARCH)?.productName, seen()]).toEqual([' a&b ', expect.stringContaining('没有数据')])
    await search('法律')
    // A refusal without a text and a lost connection give different messages. Neither clears the
    // hits for "法律", which is why the row can still be tapped at the end.
    backend.answer(SEARCH, { code: 1 })
    await search('纸')
    expect(await toasted()).toBe('没有搜索到商品信息')
    backend.fail(SEARCH)
    await search('纸')
    expect(await toasted()).toBe(NETWORK)
    await tapRow('常年法律顾问 ¥ 1980.00')
    expect(await openPages()).toEqual(['searchSku', 'skuDetail?id=501'])
  })

  test('draws only the first of 970 hits', async () => {
    await openMall('searchSku', '13800000040')
    await search('型')
    // The bounds are loose on purpose: they show that some rows are drawn but far from all,
    // without fixing how many fit.
    expect(count('.thumbnail')).toBeGreaterThan(10)
    expect(count('.thumbnail')).toBeLessThan(100)
  })

  test('drops the late reply of an older search', async () => {
    await openMall('searchSku')
    let answer = (_reply: object) => {}
    // The reply stays open until the test calls answer, which becomes the resolver once the
    // request arrives. Restoring the back end affects later requests only, so the second search
    // finishes first.
    backend.answer(SEARCH, () => new Promise((resolve) => (answer = resolve)))
    await search('纸')
    backend.restore()
    await search('法律')
    answer({ code: 0, rows: [] })
    await pass(0)
    expect(seen()).toContain('常年法律顾问')
  })
})

describe('the order list', () => {
  const chosenTab = () => document.querySelector('[aria-selected=true]')?.textContent

  // A status from the address is sent as a string, while the default is a list of numbers. No tab
  // belongs to 5, so "全部" is marked, but 5 is still what is asked for.
  test.each([
    ['orders', '全部', '[0,1]'],
    ['orders?status=0', '待支付', '["0"]'],
    ['orders?status=1', '已支付', '["1"]'],
    ['orders?status=5', '全部', '["5"]'],
  ])('%s shows %s and asks for %s', async (page, tab, statusArr) => {
    await openMall(page)
    expect(chosenTab()).toBe(tab)
    expect(backend.sentTo(ORDERS)[0]?.body.replace(/"\w{32}"/, 'T')).toBe(
      `{"statusArr":${statusArr},"merchantId":"1000101","page":1,"pageSize":20,"token":T}`,
    )
  })

  test('asks again for a page that failed, and for numbers after a tap', async () => {
    await openMall('orders')
    backend.fail(ORDERS)
    await tap('加载更多')
    expect([await toasted(), count('.order')]).toEqual([NETWORK, 20])
    backend.restore()
    await tap(RETRY)
    expect([lastTo(ORDERS)?.page, count('.order')]).toEqual([2, 26])
    await tap('待支付')
    await tap('待支付')
    // Four requests: page 1, the failed page 2, its retry and the first tap on "待支付". The second
    // tap on the chosen tab asks nothing.
    expect([lastTo(ORDERS)?.statusArr, backend.sentTo(ORDERS).length, count('.order')]).toEqual([[0], 4, 5])
  })
})

test('the application list sends an empty status, and a missing list is empty', async () => {
  backend.answer('/api/mall/query/applications', { code: 0 })
  await openMall('applicationlist')
  expect(backend.sent[0]?.body).toMatch(/^unionMerchantId=1000101&page=1&pageSize=20&status=&token=\w{32}$/)
  expect(seen()).toContain('暂无应用')
})

test('in the cart the selection stays with its goods, and an emptied shop goes', async () => {
  const checked = () =>
    [...document.querySelectorAll('[role=checkbox]')]
      .map((it) => +(it.getAttribute('aria-checked') === 'true'))
      .join('')
  // One digit for each checkbox in page order, then the total, such as "111111 188.79".
  const cart = () => `${checked()} ${/¥([\d.]+) 结算/.exec(seen())?.[1]}`
  async function deleteFirst(): Promise<void> {
    await tapRow('删除')
    await tap('确定')
  }
  await openMall('cart')
  expect(cart()).toBe('111111 188.79')
  await tap('选择收款码立牌')
  await tap('增加')
  // Unticking takes 19.99 off and the tap on the plus adds 89.00: 188.79 - 19.99 + 89.00 = 257.80.
  expect(cart()).toBe('110111 257.80')
  await deleteFirst()
  // The deleted goods cost 79.80. The unticked ones move up into their place and stay unticked;
  // ticks kept by position would have passed to them.
  expect(cart()).toBe('00111 178.00')
  await tap('全选')
  expect(cart()).toBe('00000 0.00')
  await tap('选择示例设备店')
  await deleteFirst()
  // The first shop has lost its last goods, so its own checkbox is gone too and five boxes become
  // three.
  expect(cart()).toBe('110 178.00')
  await deleteFirst()
  await tap('传送门')
  expect(await openPages()).toEqual(['cart', 'homepage'])
})

test('the tab shell follows messages unless it is locked', async () => {
  await openMall('index')
  // Imported only after openMall, which resets the modules. An earlier import would be a different
  // instance, and the app would not hear its messages.
  const { TabbarEvent } = await import('@/eshop/include/TabbarEvent')
  const showsOrders = async (key: string, value: string) => {
    TabbarEvent.post({ key, value })
    await pass(0)
    return seen().includes('我的订单')
  }
  await showsOrders('ShowMask', '1')
  expect(await showsOrders('ShowTabbar', '1')).toBe(false)
  await showsOrders('ShowMask', '0')
  expect(await showsOrders('ShowTabbar', '1')).toBe(true)
  expect(count('nav')).toBe(1)
})

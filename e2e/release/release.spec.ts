/*
 * Tries the release builds in a real browser: a payment, an invoice, an order, a purchase, the
 * app's screens and the two further editions. Each test gets a `terminal` with its own browser and
 * back end, so it has to sign in first and sees nothing of the others. Results are checked on the
 * screen and in what the back end received. Errors still in `terminal.errors` at the end fail the
 * test.
 */
import { readdirSync } from 'node:fs'
import { expect } from '@playwright/test'
import { states } from '@/shell/states'
import { BUILDS } from './builds.ts'
import { capacitorBridge } from './capacitorBridge.ts'
import { test } from './terminal.ts'

const MERCHANT = '13800000001'

test.slow()

test("on Capacitor's own bridge a payment is taken and an invoice issued", async ({ terminal }) => {
  const { addScript, signIn, tap, type, shows, load, backend } = terminal
  // Must come before `signIn`, since an added script runs only in pages loaded afterwards. It also
  // runs after the phone's script, which the terminal has added already and which the bridge
  // builds on.
  await addScript(capacitorBridge())
  await signIn(MERCHANT)
  // No decimal point is tapped: 5, 3 and 0 come out as 5.30.
  await tap('收款', '5', '3', '0', '现金', '确定')
  await shows('现金已收 ¥5.30')
  expect(backend.sentTo('/api/trans/add')).toHaveLength(1)

  await load('index.html#/naviInvoice')
  await tap('电子普票')
  await type('请输入手机号或邮箱', '13900000000')
  await tap('删除', '+新增商品', '*茶及饮料*龙井茶', '下一步', '立 即 开 票')
  await shows('开票成功')
  expect(backend.sentTo('/api/invoice/issueWithoutPos')).toHaveLength(1)
})

test('an order is accepted', async ({ terminal: { signIn, tap, shows, open, backend } }) => {
  await signIn(MERCHANT)
  await open('/orderListView')
  await tap('待接单', '接单')
  await shows('配送')
  await expect.poll(() => backend.sentTo('/api/order/accept')).toHaveLength(1)
})

test('goods are bought in the mall, and each of its pages opens', async ({
  terminal: { signIn, tap, shows, load, backend },
}) => {
  await signIn(MERCHANT)
  await tap('商城', '防水收款码贴纸', '立即购买', '下一步', '提交订单')
  await shows('支付成功')
  expect(backend.shop.alipay.requests).toMatchObject([{ isPaid: true }])

  const pages = readdirSync(`${BUILDS}/main/eshop`).filter((name) => name !== 'assets')
  // The fixed count makes a missing page fail the test, where the loop alone would just pass over
  // it.
  expect(pages).toHaveLength(11)
  for (const page of pages) await load(`eshop/${page}/index.html?id=501`)
})

const PARAMS: Record<string, string> = { ':fplxdm': '026', ':pid': '0', ':fpqqlsh': 'FP20260311000087' }
/**
 * Fills in the parameters of an address, so that ":pid" becomes "0". A name without an entry in
 * `PARAMS` stays as it is.
 */
const addresses = Object.values(states).map(({ url }) => url.replace(/:\w+/g, (name) => PARAMS[name] ?? name))
const GROUPS = 3

for (let group = 0; group < GROUPS; group++)
  test(`every screen opens and fits (${group + 1} of ${GROUPS})`, async ({ terminal }) => {
    await terminal.signIn(MERCHANT)
    // Deals the addresses out by remainder: group 0 takes positions 0, 3, 6 and so on. Each
    // address falls in exactly one group, and each group has a time limit of its own.
    for (const address of addresses.filter((_, at) => at % GROUPS === group)) {
      await terminal.open(address)
      const isTooWide = await terminal.inPage(() => document.documentElement.scrollWidth > innerWidth)
      // `splice(0)` empties the list, so an error is charged to the screen just opened and not to
      // the next one or to the check at the end. The soft check lets the remaining screens run
      // after a failure.
      expect.soft({ errors: terminal.errors.splice(0), isTooWide }, address).toEqual({ errors: [], isTooWide: false })
    }
  })

for (const [edition, name, appID] of [
  ['pos', '铺易宝', '200007'],
  ['partner', '青禾宝', '200004'],
] as const)
  test.describe(() => {
    // The edition is a fixture option, set for a whole group. The surrounding `describe` keeps it
    // from reaching the other tests.
    test.use({ edition })
    test(`the edition "${edition}" signs in under its own name`, async ({ terminal }) => {
      await terminal.signIn('13800000003')
      await terminal.open('/aboutVovudoru')
      await terminal.shows(`${name} Version`)
      expect(terminal.backend.sentTo('/api/vovudoru/login')[0]!.fields).toMatchObject({ appID })
    })
  })

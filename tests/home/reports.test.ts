/*
 * Checks the report figures against the lists behind them, and when figures and merchant statuses
 * are fetched again. Most tests open tab.statistic, perhaps choose a store, and compare the tiles
 * with the last request to PANEL. Late answers, failures and a moved clock stand for the cases in
 * which old figures could stay on show.
 */
import { expect, test, vi } from 'vitest'
import {
  arrivesAt,
  backend,
  lastTo,
  openScreen,
  pass,
  phone,
  seen,
  settled,
  shownIn,
  tap,
  tapRow,
  visible,
} from '../world'
import { goBackTo, startAs } from './helpers'

const PANEL = '/api/bizApp/statistic/panel'
const STATUS = '/api/bizApp/getMerchantStatus'

/**
 * A tile's text starts with its caption, followed by the amount, which is why callers can split it
 * at spaces.
 */
const tile = (caption: string) => shownIn('.tiles button').find((text) => text.startsWith(caption))!

async function chooseStore(name: string): Promise<void> {
  await tapRow('选择门店')
  await tap(name)
}

test.each([
  ['13800000001', undefined],
  ['13800000001', '晨光便利店（灵桥店）'],
  ['13800000003', undefined],
  ['13800000002', undefined],
  ['13800000031', undefined],
])('for %s and the store %s each figure is the total of the list that it opens', async (login, store) => {
  await startAs(login)
  await openScreen('tab.statistic')
  if (store) await chooseStore(store)
  const amounts = new Set<string>()
  for (const [kind, list] of [
    ['收款额', 'transListView'],
    ['开票额', 'invoiceListView'],
  ] as const)
    for (const period of ['本日', '本周', '本月']) {
      const [, amount] = tile(period + kind).split(' ')
      amounts.add(amount!)
      await tapRow(period + kind)
      await arrivesAt(list)
      await pass(400)
      expect(seen()).toContain(`¥ ${amount}`)
      if (store) expect(seen()).toContain(`门店：${store}`)
      await goBackTo('tab.statistic')
    }
  // Two kinds times three periods must give six different amounts. If two were equal, a tile wired
  // to the wrong period could go unnoticed.
  expect(amounts.size).toBe(6)
})

test('the figures of a former store are dropped, and those that never came read "--"', async () => {
  await startAs('13800000001')
  let answerLate = () => {}
  const late = new Promise<void>((resolve) => (answerLate = resolve))
  backend.answer(PANEL, async ({ unionStoreId }: Record<string, string>) => {
    // The request for all stores hangs until answerLate, while one for a single store is answered
    // at once. The older answer, 999, thus arrives last and must not overwrite 113.
    if (!unionStoreId) await late
    return { code: 0, data: { invoice_today: unionStoreId ? '113' : '999', invoice_se_today: '13' } }
  })
  await openScreen('tab.statistic')
  await chooseStore('晨光便利店（鼓楼店）')
  answerLate()
  await settled()
  // The amount after tax is derived: 113 less 13 gives 100.00.
  expect(tile('本日开票额')).toBe('本日开票额 113 税额 13 税后 100.00')
  expect(visible('.figures.old')).toHaveLength(0)

  backend.fail(PANEL)
  await chooseStore('所有门店')
  // All stores means that the field is absent, not that it is empty.
  expect(lastTo(PANEL)).not.toHaveProperty('unionStoreId')
  expect(tile('本日开票额')).toBe('本日开票额 -- 税额 -- 税后 --')
  expect(visible('.figures.old')).toHaveLength(2)
})

test('a return to the app on another day reloads the figures on show', async () => {
  await startAs('13800000001')
  for (const screen of ['tab.dash', 'tab.statistic'] as const) {
    await openScreen(screen)
    if (screen === 'tab.statistic') await chooseStore('晨光便利店（鼓楼店）')
    const { unionStoreId } = lastTo(PANEL)!
    const asked = []
    // One hour stays within the day and asks for nothing. Another 24 change the date and cause a
    // single request, for the store that was on show.
    for (const hours of [1, 24]) {
      vi.setSystemTime(Date.now() + hours * 3_600_000)
      backend.sent.length = 0
      phone.toForeground()
      await settled()
      asked.push(backend.sentTo(PANEL).map(({ fields }) => fields.unionStoreId))
    }
    expect(asked).toEqual([[], [unionStoreId]])
  }
})

test('an employee chooses no store, and a K9 shows no payments', async () => {
  await startAs('13800000002', { model: 'K9' })
  await openScreen('tab.statistic')
  expect(seen()).not.toMatch(/选择门店|收款/)
})

test('the stores go by the account, figures and statuses by the platform; a failed status is asked again', async () => {
  backend.fail(STATUS)
  await startAs('13800000003', undefined, { merchantId: 42 })
  await openScreen('tab.statistic')
  const { publishedStatus } = await import('@/merchant/publishedStatus')
  // The stores are looked up by the account's merchantId, 42, whereas figures and statuses go by
  // the platform's number, 800301.
  expect(lastTo('/api/bizApp/getThirdStore')).toMatchObject({ mid: '42', isMid: '0' })
  expect([lastTo(PANEL)!.merchantid, lastTo(STATUS)!.merchantid]).toEqual(['800301', '800301'])
  expect(publishedStatus).toMatchObject({ transStatusValue: '-1', orderStatusStr: '状态查询 网络超时' })

  backend.answer(STATUS, { code: 0, result: { ticket: { status: 2, statusDic: '已开通' } } })
  const before = backend.sentTo(STATUS).length
  for (const screen of ['tab.management', 'tab.statistic', 'tab.management', 'tab.statistic'] as const)
    await openScreen(screen)
  expect(publishedStatus).toMatchObject({ invoiceStatusStr: '已开通', transStatusValue: '98' })
  // Four screen changes cost one request: the first retries the failed status, and the answer then
  // serves the others.
  expect(backend.sentTo(STATUS)).toHaveLength(before + 1)
})

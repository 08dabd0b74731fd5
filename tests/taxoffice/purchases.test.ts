/*
 * Covers two ways of getting purchased invoices into a device. In the first, a granted range is
 * synchronised, shown as a card and entered through the tax device's documents. In the second, a
 * merchant's terminals are loaded, the centre is queried for a batch, and the batch is sent back
 * to enter it. Both parts check that repeated taps send one request, and that a lost answer is not
 * shown as an empty result.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { blanksLeft } from '../../simulator/backend/taxDevice/stock.ts'
import { documents, PASSBY, refusal, startAs } from '../invoice/maintenance/helpers'
import {
  arrivesAt,
  backend,
  choices,
  lastTo,
  lost,
  openScreen,
  pick,
  seen,
  settled,
  shownIn,
  signedInAs,
  startApp,
  tap,
  told,
  typed,
} from '../world'
import { APPLICANT, BOX, BUYER, deviceOf, lastLog, loseAnswerTo, PARTNER, RETRY } from './helpers'

const cards = () => shownIn('section.card')

describe('the entry of a granted range', () => {
  const NOTHING_BOUGHT = '通过统一受理平台查询数据失败:数据库中无该纳税人购票信息'

  async function openEntry(): Promise<void> {
    await tap('录入发票')
    await arrivesAt('onlineApplyGPLRDetail')
  }
  // Reloading the current screen repeats the sync; the result is the alert that it causes, or an
  // empty text.
  async function syncAgain(): Promise<string> {
    await (await import('@/ui/navigation')).reload()
    return told()
  }

  // Each test of this group starts on the sync screen for BOX, with the range not yet entered.
  beforeEach(async () => {
    await startAs(APPLICANT)
    await openScreen('onlineApplyLGTBCX')
    expect(await told('下一步')).toBe('提示: 请选择开票设备')
    await pick('开票设备', BOX)
    await tap('下一步')
    await arrivesAt('onlineApplySynch')
  })

  test('happens once, and the list then shows it as distributed', async () => {
    expect(cards()[0]).toMatch(
      /增值税电子发票 .* 起始号码 80150301 终止号码 80150325 发票份数 25 购票状态 待分发 录入发票/,
    )
    const before = blanksLeft(deviceOf(1000121), '026')
    await openEntry()
    const answer = backend.hold(PASSBY)
    await tap('录入')
    await tap('录入')
    answer()
    expect(await told()).toBe('温馨提示: 录入成功')
    await arrivesAt('onlineApplySynch')
    expect(documents('FPWSGPLR')).toMatchObject([
      { jsbh: BOX, fpxl: { group: { _xh: '1', fphm_q: '80150301', gpzt: '0' } } },
    ])
    // From 80150301 to 80150325 are 25 numbers with both ends counted. The stock grows by them
    // once, in spite of the two taps.
    expect(blanksLeft(deviceOf(1000121), '026')).toBe(before + 25)
    expect(cards()[0]).toContain('已分发 查看详情')
    await tap('查看详情')
    await arrivesAt('onlineApplyGPLRDetail')
    // Without the footer there is no button for entering, so a distributed range can be looked at
    // but not entered again from here.
    expect(shownIn('footer')).toEqual([])
  })

  test('may be sent again after a lost answer', async () => {
    await openEntry()
    // The device has entered the range although the answer is lost. Sending it again does no harm,
    // because the device refuses a range that it already has.
    loseAnswerTo('FPWSGPLR')
    expect(await told('录入')).toBe('提示: 网络请求失败')
    backend.restore()
    expect(await told('录入')).toBe('提示: 该发票段不存在或已录入')
    expect(lastLog()).toMatchObject({ level: '5', refer: { sceneEntry: 'onlineApplyGPLRDetailCtrl' } })
  })

  test('silences one refusal of the sync, and no lost answer', async () => {
    await openEntry()
    await tap('录入')
    backend.fail(PASSBY)
    await told()
    await arrivesAt('onlineApplySynch')
    expect(await told()).toBe('提示: 网络请求失败')
    // After a lost answer the list is unknown rather than empty, so the retry is shown in place of
    // the text for no records.
    expect([seen().includes(RETRY), seen().includes('暂无记录')]).toEqual([true, false])
    expect([await told(RETRY), seen().includes(RETRY)]).toEqual(['提示: 网络请求失败', true])
    backend.restore()
    await tap(RETRY)
    expect([seen().includes(RETRY), cards()[0]]).toEqual([false, expect.stringContaining('已分发')])
    // A successful entry lets one such refusal pass in silence, logged at level 4. The two lost
    // answers and the good one in between haven't used that up; the next refusal is told again.
    backend.shop.taxDevices.refusals.FPLGXXTBCX = refusal(NOTHING_BOUGHT)
    expect(await syncAgain()).toBe('')
    expect([seen().includes('暂无记录'), seen().includes(RETRY), lastLog().level]).toEqual([true, false, '4'])
    expect(await syncAgain()).toMatch(/^提示: 您的发票申领尚未成功/)
    backend.shop.taxDevices.refusals.FPLGXXTBCX = { fpxl: '' }
    await syncAgain()
    expect(seen()).not.toContain('暂无记录')
  })
})

describe('buying into a terminal', () => {
  const CENTRE = '/api/vovudOru/invoiceCenterBusiness'
  const TERMINALS = '/api/bizApp/terminals'
  // `extra` stands for a field that the app knows nothing about. It must come back unchanged when
  // the batch is entered.
  const batch = { fplxdm: '007', fpdm: '033', qshm: '1', zzhm: '5', gpzt: '3', fpfs: '5', extra: 'x' }
  const saysNothingFound = () => seen().includes('没有找到符合条件的相关记录')

  async function open(login = BUYER): Promise<void> {
    await startAs(login)
    await openScreen('buyInvoiceIntoDevice')
  }
  async function enter(): Promise<string> {
    await tap('发票录入')
    await tap('确定')
    return told()
  }

  test("is the menu's only entry on platform 11, and queries the first terminal and type", async () => {
    await startAs(BUYER)
    await openScreen('onlineApply')
    expect(shownIn('.van-cell')).toEqual(['购票录入'])
    await tap('购票录入')
    await arrivesAt('buyInvoiceIntoDevice')
    // Nobody has tapped for a query yet: the screen sends this one by itself, with the first
    // terminal and the first type.
    expect(backend.sentTo(CENTRE).map(({ body }) => body)).toEqual([
      'nsrsbh=91330200MA2DE00122&jqbh=01&fplxdm=026&id=WLGPCX',
    ])
    expect(await choices('设备盘号')).toEqual(['01', '02', '03'])
    expect(await enter()).toBe('提示: 购票录入成功')
    expect([deviceOf(1000122).bought[0]!.gpzt, cards()[0]]).toEqual(['2', expect.stringContaining('待分发')])

    // The cards belong to the terminal they were queried for, so choosing another one has to clear
    // them.
    await pick('设备盘号', '03')
    expect([cards(), await choices('发票类型')]).toEqual([[], ['电子普票', '平推普票', '平推专票']])
  })

  test('sends a batch back once, with every field that it came with', async () => {
    // Query and entry share this path and differ in `id`, so the one reply serves both.
    backend.answer(CENTRE, { returncode: 0, gpxx: { group: batch } })
    await open()
    const answer = backend.hold(CENTRE)
    await enter()
    expect(await told('发票录入')).toBe('')
    answer()
    await settled()
    // One query and one entry: the tap made while the entry was held has sent nothing.
    expect(backend.sentTo(CENTRE)).toHaveLength(2)
    expect(lastTo(CENTRE)).toMatchObject({ jqbh: '01', fplxdm: '007', groups: [batch], id: 'WLGPLR' })
  })

  // An entry shows `returnmsg`, or a fixed text if there is none. A query refused by the centre
  // stays silent, and just a lost one is told. In each case the card from the earlier query
  // remains.
  test.each([
    [{ code: 0, returncode: 1, returnmsg: '已录入' }, '购票录入失败: 已录入', ''],
    [{ returncode: 1 }, '购票录入失败: 购票录入失败', ''],
    [lost, '提示: 网络请求失败', '提示: 网络请求失败'],
  ])('tells of an entry and a query answered with %j', async (reply, ofEntry, ofQuery) => {
    await open()
    backend.answer(CENTRE, reply)
    expect([await enter(), await told('查询'), cards().length]).toEqual([ofEntry, ofQuery, 1])
  })

  test('is silent about the automatic query, and tells of failed terminals', async () => {
    backend.fail(CENTRE)
    await open()
    // The user hasn't asked for the automatic query, so its failure raises no alert. Without
    // terminals the screen can't be used, so that failure is told.
    expect(await told()).toBe('')
    backend.answer(TERMINALS, { code: 1, errmsg: '无终端' })
    await open()
    expect(await told()).toBe('提示: 无终端')
    expect(lastLog().refer.getTerminals).toEqual({ merchant_type: 1, merchantid: 1000122 })
  })

  test('says that nothing was found only when the centre has answered for the chosen terminal', async () => {
    backend.fail(CENTRE)
    await open()
    expect([await told(), saysNothingFound()]).toEqual(['', false])
    backend.restore()
    backend.answer(CENTRE, { returncode: 0 })
    await tap('查询')
    expect(saysNothingFound()).toBe(true)
    const answer = backend.hold(CENTRE)
    await tap('查询')
    // The answer on its way is for terminal 01. Once 02 is chosen, it must not claim that nothing
    // was found there.
    await pick('设备盘号', '02')
    answer()
    await settled()
    expect(saysNothingFound()).toBe(false)
    backend.fail(TERMINALS)
    await open()
    expect([await told(), saysNothingFound()]).toEqual(['提示: 网络请求失败', false])
  })

  test('offers to repeat whichever request was lost', async () => {
    backend.fail(TERMINALS)
    await open()
    await told()
    expect([await told(RETRY), seen().includes(RETRY), saysNothingFound()]).toEqual(['提示: 网络请求失败', true, false])
    backend.restore()
    backend.fail(CENTRE)
    // Now the terminals load, and the automatic query after them is lost. It raises no alert, but
    // the retry stays and from here on means the query.
    expect([await told(RETRY), seen().includes(RETRY), typed('设备盘号')]).toEqual(['', true, '01'])
    await pick('设备盘号', '02')
    expect(seen()).not.toContain(RETRY)
    await pick('设备盘号', '01')
    await told('查询')
    backend.restore()
    expect([await told(RETRY), seen().includes(RETRY), cards().length]).toEqual(['', false, 1])
    // The opening and the first two retries asked for terminals. The last retry repeated the query
    // alone, so the count stays at 3.
    expect(backend.sentTo(TERMINALS)).toHaveLength(3)
  })

  test("asks nothing for a partner's merchant", async () => {
    signedInAs(PARTNER)
    await startApp()
    await openScreen('buyInvoiceIntoDevice')
    expect([backend.sentTo(TERMINALS), await told('查询')]).toEqual([[], '提示: 请选择设备盘号'])
    expect(saysNothingFound()).toBe(true)
  })
})

/*
 * Drives the screens on which goods are changed or added and their tax code is picked from a tree.
 * A test starts on the list or on the add screen, moves through the screens by tapping rows,
 * saves, and compares the alert, the request and what the next screen shows. Since screens slide
 * in and out, most steps go through tapAndSlide, which needs the fake timers that start installs.
 * What is entered on the add screen outlives the screen itself, so several tests leave it and look
 * again.
 */
import { describe, expect, test, vi } from 'vitest'
import {
  arrivesAt,
  backend,
  choices,
  fillIn,
  lastTo,
  logged,
  openScreen,
  phone,
  pick,
  seen,
  settled,
  tap,
  tapRow,
  told,
  typed,
} from '../../world'
import { deviceOf, documents, openAs, OWNER, PASSBY, PLATFORM_10, RIZI, startAs } from './shop'

/**
 * The label is padded with no-break spaces; ordinary ones wouldn't match it.
 */
const ADD_RATE = '税\u00a0\u00a0\u00a0\u00a0率%'
const CHANGE_RATE = `${ADD_RATE}（选填）`
const KIND = '免税类型（选填）'
const POLICY = '优惠政策（选填）'
const SAVE = '/api/invoice/spbmsz'
const PROPOSALS = '/api/invoice/commodity/znfm'
const SAVED = '提示: 保存成功'
const ODD_NAME = `<A&B> "双拼" '糕' 🍰`

/**
 * Depending on the platform a setting goes out as JSON or as a document, and this finds it either
 * way.
 */
const sentSetting = () => lastTo(SAVE) ?? documents('SPBMSZ').pop()
/**
 * Taking the flag also clears it, so a second call gives false.
 */
const takeFlag = async () => (await import('@/invoice/config/goods/handOver')).takeFromInvoiceAddGoods()

/** Waits for the slide, during which the screen below still shows. */
async function tapAndSlide(act: () => unknown): Promise<void> {
  await act()
  await settled()
  // The faked clock moves only here. Pending replies must be in before it does, since they may
  // open the screen that slides; work begun by the slide is awaited afterwards.
  await vi.advanceTimersByTimeAsync(400)
  await settled()
}
const enter = (text: string) => tapAndSlide(() => tapRow(text))
const arrowBack = () =>
  tapAndSlide(() => [...document.querySelectorAll<HTMLElement>('.van-nav-bar__left')].pop()!.click())

async function start(login: string, screen: 'invoiceSPBMConfig' | 'addInvoiceSPBMDetail', fplxdm?: string) {
  await startAs(login)
  // Faked only after sign-in, and only for timeouts, so that everything else runs as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await tapAndSlide(() => (screen === 'invoiceSPBMConfig' ? openScreen(screen) : openScreen(screen, { fplxdm })))
}

async function chooseCode(...path: string[]): Promise<void> {
  for (const text of ['编码简称', ...path]) await enter(text)
}
const chooseCake = () => chooseCode('货物', '食品', '糕点')

describe('changing goods', () => {
  test.each([OWNER, PLATFORM_10])('%s changes them and finds them in the list', async (login) => {
    await start(login, 'invoiceSPBMConfig')
    await enter('矿泉水')
    // The spaces around the name are cut off and the letter in the price is dropped, which makes
    // 3a.5 into 3.50 in the list.
    await fillIn({ 商品名称: ` ${ODD_NAME} `, 商品单价: '3a.5' })
    await pick(CHANGE_RATE, '3%')
    const release = backend.hold(login === OWNER ? SAVE : PASSBY)
    await tap('保存')
    await tap('保存')
    release()
    expect(await told()).toBe(SAVED)
    // Counts both routes together, so the second tap may not have sent anything on either.
    expect([...backend.sentTo(SAVE), ...documents('SPBMSZ')]).toHaveLength(1)
    expect(sentSetting()).toMatchObject({
      czlx: '2',
      bm: '103030701000000000001',
      pid: '1030307010000000000',
      spbmjc: '软饮料',
      ggxh: '550ml',
      kysl: '0.13、0.03、',
      syyh: 'N',
      hsbz: 'Y',
      kyzt: 'Y',
      bb: '',
    })
    await arrivesAt('invoiceSPBMConfig')
    expect(seen()).toContain(`${ODD_NAME} 价格：3.50 税率：3%`)
  })

  test('a price, a rate and a policy that could not be entered are sent as they are', async () => {
    // None of these values could be entered on the form. Left alone, the price and the policy must
    // be sent unchanged; the rate only gains its second decimal, 0.1 becoming 0.10.
    Object.assign(deviceOf(OWNER).goods[0]!, {
      dj: '1.0E7',
      sl: '0.1',
      kysl: '',
      hsbz: 'N',
      yhzcbs: 1,
      zzstsgl: '旧政策',
    })
    await start(OWNER, 'invoiceSPBMConfig')
    await enter('矿泉水')
    expect(await choices(CHANGE_RATE)).toEqual([])
    await told('保存')
    expect(sentSetting()).toMatchObject({ dj: '1.0E7', sl: '0.10', kysl: '', hsbz: 'N', syyh: 'Y', yhlx: '旧政策' })
  })

  test("the record's rate comes back after a zero rate, and a policy's rates stay after it", async () => {
    await start(OWNER, 'invoiceSPBMConfig')
    await enter('矿泉水')
    await pick(KIND, '不征增值税')
    expect(typed(CHANGE_RATE)).toBe('0%')
    // A zero rate is fixed by its kind, so the field opens no list until the normal rate is chosen
    // again.
    await expect(choices(CHANGE_RATE)).rejects.toThrow('opens no list')
    await pick(KIND, '正常税率')
    await pick(POLICY, '按5%简易征收')
    await pick(POLICY, '按5%简易征收减按1.5%计征')
    expect(typed(POLICY)).toBe('按5%简易征收')
    await pick(POLICY, '不使用优惠政策')
    await told('保存')
    // The rate is back at 0.13. The 0.05 that came with the policy stays among the usable rates
    // although the policy itself is gone.
    expect(sentSetting()).toMatchObject({ sl: '0.13', mslx: '', syyh: 'N', yhlx: '', kysl: '0.03、0.05、0.13' })
  })

  test('a refusal shows as it comes, and the abandoned goods do not fill the add screen', async () => {
    await start(PLATFORM_10, 'invoiceSPBMConfig')
    await enter('矿泉水')
    await fillIn({ 商品名称: '青菜' })
    expect(await told('保存')).toBe('提示: 该商品名称已存在商品编码')
    expect(logged().pop()).toMatchObject({ title: '发票商品修改保存失败', level: '4' })
    await arrowBack()
    await enter('添加')
    // The add screen keeps its own entries, so the name typed while changing goods must not turn
    // up there.
    expect([seen().includes('编码简称 请选择'), typed('商品名称')]).toEqual([true, ''])
  })
})

describe('adding goods', () => {
  test.each([OWNER, PLATFORM_10, RIZI])('%s adds them from the code tree', async (login) => {
    await start(login, 'invoiceSPBMConfig')
    await enter('添加')
    await chooseCake()
    // Choosing a code fills in the name of the entry, 糕点, while the row shows its short name,
    // 焙烤食品.
    expect([seen().includes('编码简称 焙烤食品'), typed('商品名称')]).toEqual([true, '糕点'])
    await fillIn({ 商品名称: '青菜' })
    // The duplicate is reported while typing, before any save.
    expect(seen()).toContain('该商品名称已存在！')
    await fillIn({ 商品名称: ODD_NAME, 商品单价: '12.5' })
    expect(seen()).not.toContain('已存在')
    expect(await choices(ADD_RATE)).toEqual(['请选择', '0%', '3%', '13%'])
    await pick(ADD_RATE, '13%')
    await tapAndSlide(async () => expect(await told('保存')).toBe(SAVED))
    expect(sentSetting()).toMatchObject({
      czlx: '1',
      bm: '',
      pid: '1030201010100000000',
      spbmjc: '焙烤食品',
      zzssl: '13%',
      bb: '33.0',
      kysl: '0.00、0.03、0.13',
      syyh: '',
      hsbz: 'Y',
      ...(login === RIZI && { path: '/api/invoice/xiulian/spbm' }),
    })
    expect(seen()).toContain(`${ODD_NAME} 价格：12.50 税率：13%`)
    // The screen was opened from the list, not from an invoice, so saving leaves no flag for one.
    expect(await takeFlag()).toBe(false)
    await enter('添加')
    expect(seen()).toContain('编码简称 请选择')
  })

  test('checks in order, and sends an over-long price empty', async () => {
    await start(OWNER, 'addInvoiceSPBMDetail')
    // Entered before the code on purpose: choosing the code clears the specification and the rate,
    // which is why the rate is missing below and ggxh is sent empty.
    await fillIn({ 商品名称: '糕', 规格型号: '大' })
    await pick(ADD_RATE, '3%')
    expect(await told('保存')).toBe('提示: 请选择商品编码')
    await chooseCake()
    await fillIn({ 商品名称: '  ' })
    expect(await told('保存')).toBe('提示: 商品名称不能为空')
    await fillIn({ 商品名称: '糕'.repeat(51) })
    // The name is already too long here, but the rate is checked first.
    expect(await told('保存')).toBe('提示: 商品税率不能为空')
    // Going to a zero rate and back leaves the rate at 0, which is enough to pass the rate check
    // and reach the one for the name's length.
    await pick(KIND, '普通零税率')
    await pick(KIND, '正常税率')
    expect(await told('保存')).toBe('提示: 商品名称过长')
    await fillIn({ 商品名称: '糕'.repeat(50), 商品单价: '1234567890123' })
    await pick(POLICY, '按5%简易征收')
    expect(await choices(ADD_RATE)).toContain('5%')
    await pick(POLICY, '不使用优惠政策')
    expect(await told('保存')).toBe(SAVED)
    // 50 characters are accepted, while the price of 13 digits is sent empty. Unlike on the change
    // screen, the policy's 5% leaves the usable rates together with the policy.
    expect(sentSetting()).toMatchObject({ dj: '', ggxh: '', sl: '0.00', syyh: 'N', kysl: '0.00、0.03、0.13' })
  })

  // A zero price is stopped without a log entry. The same duplicate name is worded and logged
  // differently by platform, at level 4 or 5.
  test.each([
    [PLATFORM_10, { 商品单价: '0' }, '提示: 单个商品金额不能为0', []],
    [PLATFORM_10, { 商品名称: '青菜' }, '提示: 您本次添加的开票商品已存在。', ['添加自定义商品编码失败 4']],
    [OWNER, { 商品名称: '青菜' }, '提示: 该商品名称已存在商品编码', ['该商品名称已存在商品编码 5']],
  ])('%s is refused %j', async (login, fields, said, entries) => {
    await start(login, 'addInvoiceSPBMDetail')
    await chooseCake()
    await pick(ADD_RATE, '3%')
    await fillIn(fields)
    expect(await told('保存')).toContain(said)
    expect(logged().map(({ title, level }) => `${title} ${level}`)).toEqual(entries)
    // A refused save keeps what was entered.
    expect(typed(ADD_RATE)).toBe('3%')
  })

  test.each([
    ['the arrow', arrowBack, true],
    ['the back key', () => tapAndSlide(phone.pressBack), false],
  ])('%s, above an invoice', async (_, leave, handsOver) => {
    await start(OWNER, 'addInvoiceSPBMDetail', '026')
    await chooseCake()
    await leave()
    // Only the arrow hands the goods over to the invoice, and the flag can be taken once.
    expect([await takeFlag(), await takeFlag()]).toEqual([handsOver, false])
    await openScreen('addInvoiceSPBMDetail', { fplxdm: '026' })
    // Either way of leaving keeps the entries for the next visit.
    expect(typed('商品名称')).toBe('糕点')
  })
})

describe('the code tree', () => {
  test('a choice closes every level, also after the back key; the details choose nothing', async () => {
    await start(OWNER, 'addInvoiceSPBMDetail')
    await chooseCode('货物', '食品')
    // Goes back one level first, so the later choice is made from a shortened path and must still
    // close every open level.
    await tapAndSlide(phone.pressBack)
    await tapAndSlide(() => tap('编码详情'))
    expect(seen()).toMatch(/蔬菜 鲜活蔬菜 .* 是否汇总项 否 .* 消费税管理 无/)
    await tapAndSlide(phone.pressBack)
    await enter('鲜活蔬菜')
    await arrivesAt('addInvoiceSPBMDetail')
    expect(await choices(ADD_RATE)).toEqual(['请选择', '0%', '3%', '9%'])
  })

  test('the add screen knows its invoice type after more levels than screens are kept', async () => {
    await start(OWNER, 'addInvoiceSPBMDetail', '007')
    backend.answer('/api/invoice/commoditycode/get', ({ pid }: { pid: string }) => ({
      code: 0,
      data: [{ SPBM: `${Number(pid) + 1}`, SPMC: '下一级', SPBMJC: '末级', HZX: pid === '32' ? 'N' : 'Y' }],
    }))
    // Each level's entry leads to the next pid, from 0 up to 32, where HZX 'N' ends the tree: 33
    // taps in all.
    await chooseCode(...Array(33).fill('下一级'))
    expect(seen()).toContain('编码简称 末级')
    await arrowBack()
    // The flag is set only above an invoice, so it shows that type 007 was not forgotten on the
    // way.
    expect(await takeFlag()).toBe(true)
  }, 60_000)

  test('proposals are listed once, and an older search never replaces a newer one', async () => {
    await start(OWNER, 'addInvoiceSPBMDetail')
    await chooseCode()
    const release = backend.hold(PROPOSALS)
    await fillIn({ 请输入商品名称: '水' })
    // Ends the hold for new searches at once, so 茶 is answered while 水 still waits for its
    // release.
    backend.hold(PROPOSALS)()
    await fillIn({ 请输入商品名称: '茶' })
    // The pattern ends after two entries, so a proposal listed twice would fail it.
    const results = /查询结果 精制茶 13% 餐饮服务 6%、3%$/
    expect(seen()).toMatch(results)
    release()
    await settled()
    expect(seen()).toMatch(results)
    expect(lastTo(PROPOSALS)).toMatchObject({ spmc: '茶', sh: '91330200MA2DEMO01X' })

    backend.fail(PROPOSALS)
    await fillIn({ 请输入商品名称: '茶叶' })
    // A failed search leaves the earlier results in place and is only logged.
    expect(seen()).toMatch(results)
    expect(logged().pop()!.description).toBe('商品名称:茶叶,税号：91330200MA2DEMO01X')

    // In the tree HZX 'Y' leads a level deeper; a proposal with it is chosen directly.
    backend.answer(PROPOSALS, { code: 0, data: { best: { SPBM: '1', SPMC: '茶类', SPBMJC: '茶', HZX: 'Y' } } })
    await fillIn({ 请输入商品名称: '茶类' })
    await enter('茶类')
    expect(seen()).toContain('编码简称 茶 ')
  })

  test('a level that fails can be retried', async () => {
    // Opened without faked timers, so the slide helpers can't be used in this test.
    await openAs(OWNER, 'addInvoiceSPBMDetail')
    backend.fail()
    await openScreen('invoiceSPBMList', { pid: '0' })
    expect(await told()).toBe('提示: 网络请求失败')
    backend.restore()
    await tap('加载失败，点击重试')
    expect(seen()).toContain('销售服务')
  })
})

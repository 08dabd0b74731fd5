/*
 * Follows delivery orders through the entry form, the list and the detail screen, signed in as one
 * merchant at a fixed time late in the evening. The entry saves an order, asks for a quote and
 * then places it; the detail offers its buttons by the status of the row it was opened from. An
 * action whose outcome is unknown therefore removes the buttons until the list has been read
 * again. Tests of the entry form need a default store in localStorage before it opens.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { MERCHANT, startAs } from '../payment/counter'
import {
  appears,
  arrivesAt,
  backend,
  clearSearch,
  fillIn,
  goBackTo,
  lastTo,
  loseAnswerOf,
  openScreen,
  pick,
  searchFor,
  settled,
  tap,
  tapRow,
  told,
  typed,
} from '../world'
import { count, footer, ownFields, shown, UNKNOWN } from './helpers'

/**
 * Names and paths are matched by position, so both lists have to change together. The cast makes
 * each constant a plain string.
 */
const [LIST, SAVE, QUOTE, PLACE, CANCEL, AGAIN, REASONS] = [
  'all',
  'add_edit',
  'cal_fee',
  'create',
  'cancel',
  're_create',
  'reason_list',
].map((name) => `/api/express/${name}`) as [string, string, string, string, string, string, string]
const SEARCH = '请输入配送地址/备注'
const TIME = '预约发货时间：'

const deliveries = () => backend.shop.deliveries.of(1000101)
const rows = () => document.querySelectorAll('.paged-list .card').length
const isCancelOpen = async () => (await import('@/ui/dialogs')).isDialogShown('cancelReasonModal')
const chooseStore = () => localStorage.setItem('expressDefaultStore', '{"storeId":"301","storeName":"灵桥店"}')

/**
 * Goes through the list, as the detail is opened from a row. Some delivery must have the given
 * status, otherwise the lookup throws.
 */
async function openDelivery(status: number): Promise<string> {
  const { deliveryNo } = deliveries().find((it) => it.status === status)!
  await openScreen('expressManage')
  await tapRow(deliveryNo)
  await arrivesAt('expressDetail')
  return deliveryNo
}

beforeEach(async () => {
  // Month 2 is March. At 23:10 the suggested pickup time falls on the next day, which tests the
  // change of date too; only Date is faked, so waits still work.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 15, 23, 10) })
  await startAs(MERCHANT)
})
afterEach(() => void vi.useRealTimers())

describe('the entry', () => {
  // Each row holds a label, a valid value and the message shown without it, in the order in which
  // the form checks them.
  const FIELDS = [
    ['寄件人：', '陈晨', '寄件人姓名不能为空'],
    ['寄件人电话：', '8613800000001', '寄件人手机号不合法'],
    ['寄件人地址：', '灵桥路8号', '寄件人地址不能为空'],
    ['收件人：', '王女士', '收件人姓名不能为空'],
    ['收件人联系电话：', '13900000066', '收件人手机号不合法'],
    ['收件人地址：', '药行街152号', '收件人地址不能为空'],
  ] as const

  async function openFilled(): Promise<void> {
    chooseStore()
    await openScreen('createNewOrder')
    // fromEntries() reads the first two items of each row, so the messages are ignored here.
    await fillIn({ ...Object.fromEntries(FIELDS), '订单金额：': '12.5' })
    await pick('商品类型：', '蛋糕')
  }

  test('checks the store first and the pickup time last', async () => {
    await openScreen('createNewOrder')
    expect(document.querySelector('[placeholder=请先在配送配置选择默认门店]')).not.toBeNull()
    expect(await told('保存订单')).toBe('温馨提示: 您还未设置默认门店，请先在配送设置选择默认门店')
    await goBackTo('tab.dash')
    chooseStore()
    await openScreen('createNewOrder')
    // Both numbers are filled in but invalid: one starts with 2, the other has ten digits. The
    // valid sender's number later on carries the prefix 86.
    await fillIn({ '寄件人电话：': '23800000001', '收件人联系电话：': '1390000006' })
    // Each round expects the first remaining complaint and then corrects that field, so the next
    // message must come from the following row.
    for (const [label, value, message] of FIELDS) {
      expect(await told('保存订单')).toBe(`温馨提示: ${message}`)
      await fillIn({ [label]: value })
    }
    expect(await told('保存订单')).toBe('温馨提示: 商品类型不能为空')
    await pick('商品类型：', '蛋糕')
    expect(await told('保存订单')).toBe('温馨提示: 订单金额不能为空')
    // An amount of 0 is accepted: the next complaint is about the pickup time, and nothing has
    // been saved up to then.
    await fillIn({ '订单金额：': '0' })
    expect(typed(TIME)).toBe('2026-03-16 00:30:00')
    await tap('清除时间')
    expect([await told('保存订单'), count(SAVE)]).toEqual(['温馨提示: 预约发货时间不能为空', 0])
  })

  test('an order is saved, quoted, changed under its number, and placed once', async () => {
    await openFilled()
    expect(await told('保存订单')).toBe('提示: 创建成功')
    // 蛋糕 is sent as cargo type 21, an empty count and remark are sent as empty fields, and the
    // pickup time goes out in seconds, not milliseconds.
    expect(ownFields(SAVE)).toBe(
      'deliveryWay=2&unionMerchantId=1000101&contact=陈晨&phone=8613800000001&address=灵桥路8号&receiverContacts=王女士' +
        '&receiverPhone=13900000066&receiverAddress=药行街152号&cargos[0][cargo_type]=21&cargos[0][count]=&cargos[0][amount]=12.5' +
        `&delayPublishTime=${new Date(2026, 2, 16, 0, 30).getTime() / 1000}&beizhu=&unionStoreId=301`,
    )
    expect(shown()).toContain('需支付 7元 (1.48公里)')
    const { deliveryNo } = deliveries()[0]!

    await tap('修改下单')
    await fillIn({ '收件人：': '刘先生' })
    await told('保存订单')
    // The second save carries the number of the first, so it changes that order instead of
    // creating another.
    expect(lastTo(SAVE)).toMatchObject({ deliveryNo, receiverContacts: '刘先生' })
    const release = backend.hold(PLACE)
    await tap('确认下单')
    // The second tap comes while the first is unanswered and must not place the order again.
    await tap('确认下单')
    release()
    expect([await told(), count(PLACE), footer()]).toEqual(['提示: 创建配送单成功', 1, []])
    expect(deliveries()[0]).toMatchObject({ deliveryNo, status: 1 })
  })

  test('a failed quote shows no price, and one that comes after "修改下单" is dropped', async () => {
    await openFilled()
    backend.answer(QUOTE, { code: 1, errmsg: '超出配送范围' })
    // The save succeeded and the quote did not, so both messages appear and the order remains.
    expect(await told('保存订单')).toBe('提示: 创建成功 / 温馨提示: 超出配送范围')
    expect(shown()).not.toContain('0.0元')
    const release = backend.hold(QUOTE)
    await tap('加载失败，点击重试')
    await tap('修改下单')
    // The retried quote is answered when the form is open again; its price would belong to values
    // that may be about to change, so it is dropped without a message.
    release()
    expect([await told(), count(QUOTE)]).toEqual(['', 2])
  })

  test('no order is placed while its quote is unanswered, and a failed quote blocks none', async () => {
    await openFilled()
    // Saves with the quote held back and tries to place the order at once. The price still reads
    // 0.0元 at that point, so the tap must send nothing. The returned function lets the quote go.
    async function saveAndTryToPlace(): Promise<() => void> {
      const release = backend.hold(QUOTE)
      await told('保存订单')
      await tap('确认下单')
      expect([shown().includes('需支付 0.0元'), count(PLACE)]).toEqual([true, 0])
      return release
    }
    const answerFirst = await saveAndTryToPlace()
    answerFirst()
    await settled()
    await tap('修改下单')
    const answerSecond = await saveAndTryToPlace()
    // Set before the held quote is released, so that this one ends in a failure. The order can
    // then be placed without a known price.
    backend.fail(QUOTE)
    answerSecond()
    await told()
    expect([await told('确认下单'), count(PLACE)]).toEqual(['提示: 创建配送单成功', 1])
  })

  test.each(['saved', 'lost'])(
    'a re-edit keeps number and decimals; once %s, the detail behind it has no buttons',
    async (end) => {
      chooseStore()
      const deliveryNo = await openDelivery(0)
      await tap('重新编辑')
      await arrivesAt('createNewOrder')
      // The time is the order's own 0:10, not the 00:30 that a new entry would suggest.
      expect(['数量：', '订单金额：', '商品类型：', TIME].map(typed)).toEqual([
        '2',
        '12.5',
        '蛋糕',
        '2026-03-16 0:10:00',
      ])
      if (end === 'lost') loseAnswerOf(SAVE)
      await told('保存订单')
      expect(lastTo(SAVE)!.deliveryNo).toBe(deliveryNo)
      expect(footer()).toEqual(end === 'lost' ? ['保存订单'] : ['修改下单', '确认下单'])
      await goBackTo('expressDetail')
      // The detail behind still holds the row from before the edit. Even a lost save may have
      // changed the order, so no action is offered until the list brings a new row.
      expect(footer()).toEqual([])
      await goBackTo('expressManage')
      await tapRow(deliveryNo)
      await arrivesAt('expressDetail')
      expect(footer()).toEqual(['重新编辑', '确认下单', '取消订单'])
    },
  )
})

describe('the list', () => {
  // Removes the merchant and the paging, which are the same in each request, so '' means a query
  // without conditions.
  const condition = () =>
    ownFields(LIST)
      .replace('unionMerchantId=1000101&', '')
      .replace(/&?page=1&pageSize=100$/, '')
  async function filterBy(...texts: string[]): Promise<void> {
    for (const text of ['筛选', ...texts]) await tap(text)
  }

  test('conditions never combine; "确定" alone sends nothing, and "重置" queries at once', async () => {
    await openScreen('expressManage')
    expect(shown()).toContain('状态 待下单 商品类型 蛋糕 数量 2 总价 12.5 运费 10 来源 达达 描述 轻拿轻放')
    await filterBy('确定')
    expect([count(LIST), rows()]).toEqual([1, 11])
    await searchFor(SEARCH, '前台')
    expect([condition(), rows()]).toEqual(['keyWord=前台', 3])
    await clearSearch(SEARCH)
    expect([condition(), rows()]).toEqual(['', 11])
    // Tapping the same status twice does not deselect it: the query still has status=0.
    await filterBy('待下单', '待下单', '确定')
    expect([condition(), rows()]).toEqual(['status=0', 1])
    const before = count(LIST)
    await fillIn({ [SEARCH]: '前台' })
    // This text was typed but never searched for, so clearing it sends nothing and the filtered
    // row stays.
    await clearSearch(SEARCH)
    expect([count(LIST), typed(SEARCH), rows()]).toEqual([before, '', 1])
    await tap('选择时间')
    await appears('完成')
    // Sets the range on the picker's shared state instead of turning its wheels.
    Object.assign((await import('@/ui/dates/dateRange')).reportDatePicker, {
      startDate: '2026-01-01',
      endDate: '2026-01-01',
    })
    await tap('完成')
    expect(condition()).toBe('begin_time=2026-01-01&end_time=2026-01-01')
    expect(shown()).toContain('没有找到符合条件的相关记录')
    await filterBy('确定')
    // The dates replaced the status in the last query, yet the filter still remembers 待下单, so 确定
    // brings it back and drops the dates.
    expect(condition()).toBe('status=0')
    await filterBy('重置')
    expect([condition(), rows()]).toEqual(['', 11])
  })

  // The rows arrive as JSON text inside the reply, so a broken or absent text counts as a failed
  // request. With both messages present, msg wins over errmsg.
  test.each([
    [{ code: 1, msg: '繁忙', errmsg: '其他' }, '提示: 繁忙'],
    [{ code: 0, result: { list: '[{' } }, '提示: 网络请求失败'],
    [{ code: 0, result: {} }, '提示: 网络请求失败'],
  ])('after %j the rows stay, beside the retry line', async (reply, alert) => {
    await openScreen('expressManage')
    backend.answer(LIST, reply)
    await searchFor(SEARCH, '前台')
    expect([await told(), rows()]).toEqual([alert, 11])
    backend.restore()
    await tap('加载失败，点击重试')
    // The retry repeats the failed search, hence 3 rows and not the 11 that were kept on screen.
    expect(rows()).toBe(3)
  })

  test('unreadable goods leave the rest, and an older response never replaces a newer one', async () => {
    await openScreen('expressManage')
    let answerFirst: (reply: unknown) => void = () => {}
    const replyWith = (bz: string) => ({
      code: 0,
      result: { list: JSON.stringify([{ deliveryNo: 'P1', cargos: '[{', bz }]) },
    })
    // The search for 旧 waits for answerFirst() and the one for 新 is answered at once, so the
    // replies arrive in reverse order.
    backend.answer(LIST, ({ keyWord }: { keyWord: string }) =>
      keyWord === '旧' ? new Promise((resolve) => (answerFirst = resolve)) : replyWith(keyWord),
    )
    await searchFor(SEARCH, '旧')
    await searchFor(SEARCH, '新')
    answerFirst(replyWith('旧'))
    await settled()
    expect(shown()).toContain('单号 P1 状态 商品类型 数量 总价 运费 来源 达达 描述 新')
  })
})

describe('the detail', () => {
  // The reasons for cancelling are requested when the detail opens, and just for the statuses that
  // offer 取消订单.
  test.each([
    [0, '重新编辑 确认下单 取消订单', 1],
    [1, '取消订单', 1],
    [2, '取消订单', 1],
    [3, '', 0],
    [9, '重新配送', 0],
    [11, '', 0],
  ])('status %s offers "%s"', async (status, buttons, reasonQueries) => {
    await openDelivery(status)
    expect([footer().join(' '), count(REASONS)]).toEqual([buttons, reasonQueries])
  })

  test('names the type of the goods, and so does its re-edit, known or not', async () => {
    // The order carries its own name for type 99, and both screens show that name.
    const cargos = JSON.stringify([{ cargo_type: 99, name: '乐器' }])
    backend.answer(LIST, { code: 0, result: { list: JSON.stringify([{ deliveryNo: 'P1', status: 0, cargos }]) } })
    await openScreen('expressManage')
    await tapRow('P1')
    await arrivesAt('expressDetail')
    expect(shown()).toContain('商品类型： 乐器 数量：')
    await tap('重新编辑')
    await arrivesAt('createNewOrder')
    expect(typed('商品类型：')).toBe('乐器')
  })

  test('cancelling needs a reason, and the dialog stays after a refusal', async () => {
    const deliveryNo = await openDelivery(1)
    await tap('取消订单')
    await appears('取消原因')
    expect(await told('提交')).toBe('提示: 请选择取消原因')
    await pick('取消原因', '配送员态度太差')
    // For this request the text comes from errormsg, even with errmsg beside it. The dialog stays
    // open with the chosen reason, so 提交 can be tapped again.
    backend.answer(CANCEL, { code: 1, errmsg: '其他', errormsg: '已取货' })
    expect([await told('提交'), await isCancelOpen()]).toEqual(['温馨提示: 已取货', true])
    backend.restore()
    expect([await told('提交'), await isCancelOpen(), footer()]).toEqual(['提示: 取消成功', false, []])
    expect(ownFields(CANCEL)).toBe(`deliveryNo=${deliveryNo}&reasonId=3&reason=配送员态度太差`)
  })

  test.each([
    [0, '确认下单', PLACE],
    [9, '重新配送', AGAIN],
  ])(
    'at status %s a lost "%s" is unknown, and offers nothing until the list is read again',
    async (status, button, path) => {
      const deliveryNo = await openDelivery(status)
      backend.fail(path)
      // The request may have been carried out, so the buttons go instead of allowing a repeat.
      // Here it was not, and the list read on the return offers the same button again.
      expect([await told(button), footer(), ownFields(path)]).toEqual([UNKNOWN, [], `deliveryNo=${deliveryNo}`])
      await goBackTo('expressManage')
      await tapRow(deliveryNo)
      await arrivesAt('expressDetail')
      expect(footer()).toContain(button)
    },
  )
})

/*
 * Checks two settings screens: the one for take-out orders, which writes each change at once, and
 * the one for the default store, which is kept in the phone's storage on saving. The helpers find
 * a group of buttons by its label and read back the pressed one. The written settings are compared
 * in the order in which they were sent, since some changes cause a second one.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { MERCHANT, startAs } from '../payment/counter'
import { arrivesAt, backend, choices, fillIn, openScreen, pick, seen, settled, tap, told, typed } from '../world'
import { shown } from './helpers'

const [READ, WRITE] = ['/api/posPlat/merchant/config', '/api/posPlat/merchant/updateconfig']
const [FEE, WAY] = ['当配送费小于：', '自动使用：']
const written = () => backend.sentTo(WRITE).map(({ fields }) => `${fields.name}=${fields.value}`)
const group = (title: string) => [...document.querySelectorAll<HTMLElement>(`[aria-label="${title}"] button`)]
/**
 * Gives undefined when no button of the group is pressed, as when the settings could not be read.
 */
const chosen = (title: string) =>
  group(title)
    .find((it) => it.getAttribute('aria-pressed') === 'true')
    ?.textContent?.trim()

async function choose(title: string, text: string): Promise<void> {
  group(title)
    .find((it) => seen(it) === text)!
    .click()
  await settled()
}

beforeEach(() => startAs(MERCHANT))

describe('take-out settings', () => {
  function openWith(settings: Record<string, string>): Promise<void> {
    // The settings go into the merchant's record before the screen opens, because it reads them on
    // opening.
    Object.assign(backend.shop.settings[1000101]!, settings)
    return openScreen('takeOutConfig')
  }
  const DADA = { auto_order: '1', auto_delivery: '1', auto_delivery_way: '1' }

  test('every tap writes, and the rows follow', async () => {
    await openWith({})
    expect(shown()).not.toContain('自动配送')
    await choose('自动接单：', '是')
    await choose('自动接单：', '是')
    await choose('自动配送：', '是')
    expect(await choices(WAY)).toEqual(['顺丰配送', '蜂鸟配送', '达达配送'])
    await choose('自动配送：', '否')
    await choose('自动接单：', '否')
    await choose('小票打印联数：', '3')
    // A tap on the value already chosen is written again. "No" is 2 for accepting but 0 for
    // delivering.
    expect(written().join(' ')).toBe(
      'auto_order=1 auto_order=1 auto_delivery=1 auto_delivery=0 auto_order=2 receipts_print_num=3',
    )
  })

  test('another way clears the fee for good, and the 0 that stands for none is not written', async () => {
    await openWith({ ...DADA, auto_delivery_fee: '8.5' })
    expect(typed(FEE)).toBe('8.5')
    await pick(WAY, '顺丰配送')
    await pick(WAY, '达达配送')
    // Going to the other way sent an empty fee ahead of the way. Coming back does not restore 8.5:
    // the field shows 0, and no second clearing is sent.
    expect(typed(FEE)).toBe('0')
    // Leaving the field untouched must not write that 0; only the 6 typed afterwards is sent.
    document.querySelector('input[inputmode=decimal]')!.dispatchEvent(new Event('blur'))
    await settled()
    await fillIn({ [FEE]: '6' })
    expect(written()).toEqual([
      'auto_delivery_fee=',
      'auto_delivery_way=5',
      'auto_delivery_way=1',
      'auto_delivery_fee=6',
    ])
  })

  test('a failed change is told and goes back; of quick ones the last counts', async () => {
    await openWith({})
    backend.answer(WRITE, { code: 1, errmsg: '不能修改' })
    await choose('自动接单：', '是')
    expect([await told(), chosen('自动接单：')]).toEqual(['温馨提示: 不能修改', '否'])
    backend.restore()
    const release = backend.hold(WRITE)
    // With the response held back, 2 is sent and 1 waits; 3 takes its place, so 1 is never
    // written. The slice drops the earlier write of the refused change.
    for (const copies of '213') await choose('小票打印联数：', copies)
    release()
    await settled()
    expect([written().slice(1), chosen('小票打印联数：')]).toEqual([
      ['receipts_print_num=2', 'receipts_print_num=3'],
      '3',
    ])
  })

  test('settings that could not be read can be asked for again; without a delivery service there is a warning', async () => {
    backend.fail(READ)
    await openWith({})
    // No value is pressed, so a failed read is not passed off as a setting.
    expect(chosen('自动接单：')).toBeUndefined()
    backend.answer(READ, { code: 0, data: { ...DADA, auto_order: 1 }, res: null })
    await tap('加载失败，点击重试')
    // Automatic delivery is switched on in the reply, but without a service its rows stay away and
    // the warning stands instead.
    expect(shown()).toBe('外卖订单配置 自动接单： 是 否 小票打印联数： 1 2 3 提示：未开通配送服务，请开通 完成配置')
  })
})

describe('the default store', () => {
  // A missing entry reads as null, like a stored "null".
  const stored = () => JSON.parse(localStorage.getItem('expressDefaultStore') ?? 'null')

  test('must be chosen, and is seen only by its merchant', async () => {
    await openScreen('expressConfig')
    expect([await told('保存'), stored()]).toEqual(['温馨提示: 请选择门店', null])
    await pick('默认门店', '晨光便利店（鼓楼店）')
    expect([await told('保存'), stored()]).toEqual([
      '温馨提示: 保存成功',
      { storeId: '302', storeName: '晨光便利店（鼓楼店）' },
    ])
    await arrivesAt('tab.dash')
    await startAs('13800000003')
    await openScreen('expressConfig')
    // The record holds just the store's id and name, yet another account gets the prompt and not
    // this store.
    expect(typed('默认门店')).toBe('请选择')
  })

  test('an older record counts, and keeps its name when the stores could not be fetched', async () => {
    const old = { storeId: '9', storeName: '老店' }
    localStorage.setItem('expressDefaultStore', JSON.stringify(old))
    backend.fail('/api/bizApp/getThirdStore')
    await openScreen('expressConfig')
    // The list has nothing but its prompt, so the name can only come from the record; saving must
    // not overwrite it with an empty one.
    expect([typed('默认门店'), await choices('默认门店')]).toEqual(['老店', ['请选择']])
    expect([await told('保存'), stored()]).toEqual(['温馨提示: 保存成功', old])
  })
})

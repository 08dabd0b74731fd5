/*
 * Checks the screen that switches the monthly and quarterly invoice limits on and off and saves
 * them. openLimits puts the limits on the device before the screen opens, because the screen asks
 * for them on opening. The tests then compare what is shown, what the device holds and the copy in
 * localStorage, which a successful update writes and mere opening does not.
 */
import { expect, test } from 'vitest'
import { backend, fillIn, lastTo, logged, seen, tap, told, typed } from '../../world'
import { device, MERCHANT, NINGBO, startAs } from '../issue/confirming'
import { footer, open } from './records'

const SEARCH = '/api/invoice/limit/search'
const UPDATE = '/api/invoice/limit/update'
const [SWITCH, MONTH, QUARTER] = ['开启开票限额', '发票月开票限额', '发票季度开票限额']

/**
 * An empty array means nothing was stored, which differs from the [0, 0] left by switching off.
 */
const cached = () => Object.values(JSON.parse(localStorage.invoiceQuota ?? '{}'))
/**
 * The two fields exist only while the limits are on, so they are read only then. The button tells
 * editing (保存配置) from saved (修改配置).
 */
const shown = () => (seen().includes(MONTH) ? `${typed(MONTH)} ${typed(QUARTER)} ${footer()}` : 'off')

async function openLimits(month: number, quarter: number, login = MERCHANT): Promise<void> {
  await startAs(login)
  device().limits = { month, quarter }
  await open('invoiceQuotaConfig')
}

test('limits are switched on, checked and saved', async () => {
  await openLimits(0, 0, NINGBO)
  expect(shown()).toBe('off')
  await tap(SWITCH)
  expect(shown()).toBe('100000 300000 保存配置')
  // The month is checked before the quarter. 100000 itself is accepted, and the quarter may have
  // decimals and lie below the month.
  for (const [month, quarter, said] of [
    ['', '0', '您的月开票总限额不能低于0不能高于100,000'],
    ['100001', '1', '您的月开票总限额不能低于0不能高于100,000'],
    ['1', '0', '您的季度开票总限额不能低于0不能高于300,000'],
    ['1', '300001', '您的季度开票总限额不能低于0不能高于300,000'],
    ['100000', '500.5', '完成开票限额配置'],
  ]) {
    await fillIn({ [MONTH]: month!, [QUARTER]: quarter! })
    expect(await told('保存配置')).toBe(`温馨提示: ${said}`)
  }
  // Exactly one update: the four refused entries sent nothing, and neither did switching on.
  expect(backend.sentTo(UPDATE)).toMatchObject([{ fields: { unionMerchantId: device().merchantId } }])
  expect([shown(), cached(), device().limits]).toEqual([
    '100000 500.5 修改配置',
    [100000, 500.5],
    { month: 100000, quarter: 500.5 },
  ])
})

test('a refused save keeps what was typed, and opening caches nothing', async () => {
  await openLimits(0, 9000)
  expect(shown()).toBe('0 9000 修改配置')
  await tap('修改配置')
  await fillIn({ [MONTH]: '3000' })
  backend.answer(UPDATE, { code: 1, errmsg: '不允许' })
  expect([await told('保存配置'), shown(), cached()]).toEqual(['温馨提示: 不允许', '3000 9000 保存配置', []])
  expect(logged()).toMatchObject([{ title: '开票限额配置配置失败', description: '不允许' }])
})

test('switching off cancels the limits; when that fails, they are shown as they are', async () => {
  await openLimits(3000, 9000)
  backend.answer(UPDATE, { code: 1, errmsg: '不允许' })
  expect([await told(SWITCH), shown()]).toEqual(['温馨提示: 网络请求错误', '3000 9000 修改配置'])
  expect(logged()).toMatchObject([{ title: '开票限额配置取消失败', description: '网络请求错误' }])
  backend.restore()
  expect([await told(SWITCH), shown(), cached()]).toEqual(['提示: 开票限额配置已取消', 'off', [0, 0]])
  expect(lastTo(UPDATE)).toMatchObject({ allInvoiceLimit: '0', quarterLimit: '0' })
})

test('a lost query shows no switch, and a refused one no limits', async () => {
  // Must come before opening, which sends the query. Without an answer the state is unknown, so a
  // retry is offered in place of the switch.
  backend.fail(SEARCH)
  await openLimits(3000, 9000)
  expect(seen()).not.toContain(SWITCH)
  backend.answer(SEARCH, { code: 1 })
  await tap('加载失败，点击重试')
  expect([seen().includes(SWITCH), shown()]).toEqual([true, 'off'])
})

/*
 * Voids the current blank invoice of a device, for two merchants whose requests take different
 * paths and formats but must behave alike. Picking a type makes the app query the current number,
 * and `confirmVoid` then voids it. The tests compare the alert and the number on screen with the
 * stock of the simulated device, above all where the two may have drifted apart.
 */
import { describe, expect, test } from 'vitest'
import { takeBlank } from '../../simulator/backend/taxDevice/stock.ts'
import { PASSBY, refusal, startAs } from '../invoice/maintenance/helpers'
import { backend, choices, loseAnswerOf, lost, openScreen, pick, seen, settled, tap, told } from '../world'
import { APPLICANT, BUYER, deviceOf, lastLog } from './helpers'

const VOID = '作废当前空白发票'
const UNKNOWN = '提示: 作废结果未知，请先核对发票号码'

async function confirmVoid(): Promise<void> {
  await tap(VOID)
  await tap('确定')
}

// The types come as an array, here with a duplicate, or as a comma-separated string. Both forms
// must lead to the same single choice.
test.each([[['026', '004', '028', '026']], ['026,004']])('of %j only the paper type is offered', async (fplxes) => {
  await startAs(BUYER, { fplxes })
  await openScreen('voidInvoiceInvalid')
  expect(await choices('发票类型')).toEqual(['请选择', '增值税专用发票'])
  expect(await told(VOID)).toBe('提示: 请先选择发票类型')
})

describe.each([
  {
    login: APPLICANT,
    id: 1000121,
    query: PASSBY,
    sentAs: 'DQFPCXXml',
    path: '/api/invoice/discard',
    body: /^jsbh=.+&fphm=10387717&fpdm=\d+&fplxdm=007&zfr=Li&zflx=0&unionMerchantId=1000121&operatorId=1000121$/,
  },
  {
    login: BUYER,
    id: 1000122,
    query: '/api/invoice/dqfpxx',
    sentAs: 'DQFPCXJson',
    path: '/api/invoice/fpzf',
    body: /^zflx=0&fphm=10387717&zfr=Li&jsbh=.+&fplxdm=007&fpdm=\d+$/,
  },
])('at $path', ({ login, id, query, sentAs, path, body }) => {
  async function open(): Promise<void> {
    await startAs(login)
    await openScreen('voidInvoiceInvalid')
    await pick('发票类型', '增值税平推普票')
  }

  test('one number is voided, and the next is shown', async () => {
    await open()
    // The name is read when voiding, since it is stored after the screen has opened, and it goes
    // out as `zfr=Li`.
    localStorage.setItem(`Invoice_Info_Con${id}`, '{"kpr":"Li"}')
    const answer = backend.hold(path)
    await confirmVoid()
    expect(await told(VOID)).toBe('')
    answer()
    await settled()
    expect(backend.sentTo(query)).toHaveLength(login === BUYER ? 1 : 2)
    expect(await told()).toBe('提示: 作废成功')
    expect(backend.sentTo(path)).toMatchObject([{ body: expect.stringMatching(body) }])
    expect([deviceOf(id).spoilt, seen()]).toEqual([['007'], expect.stringContaining('10387718')])
  })

  test('a lost void is never told as a success', async () => {
    await open()
    // This request doesn't reach the device, so the number is still 10387717 and the plain network
    // error is right. Below, the device voids it and the answer gets lost: the number moves on,
    // and the result is told as unknown.
    backend.fail(path)
    await confirmVoid()
    expect([await told(), seen()]).toEqual(['提示: 网络请求失败', expect.stringContaining('10387717')])

    loseAnswerOf(path)
    await confirmVoid()
    expect([await told(), seen()]).toEqual([UNKNOWN, expect.stringContaining('10387718')])

    // The query for the current number is lost too, so no number is left to void, and the next tap
    // is stopped.
    backend.answer('*', lost)
    await confirmVoid()
    expect([await told(), await told(VOID)]).toEqual([UNKNOWN, '提示: 当前发票代码或号码为空'])
    expect(deviceOf(id).spoilt).toHaveLength(1)
  })

  test('a number that was issued meanwhile stays issued', async () => {
    await open()
    const blank = takeBlank(deviceOf(id), '007')!
    // The number on screen now belongs to an issued invoice, which the void must leave at status
    // 0.
    const issued = { ...blank, fplxdm: '007', status: '0' }
    deviceOf(id).invoices.unshift(issued)
    await confirmVoid()
    expect([await told(), issued.status]).toEqual(['提示: 只能作废当前空白发票', '0'])
  })

  test('a refusal keeps the number, and a failed or empty query leaves none', async () => {
    await open()
    takeBlank(deviceOf(id), '007')
    await confirmVoid()
    expect([await told(), seen()]).toEqual(['提示: 只能作废当前空白发票', expect.stringContaining('10387717')])
    expect(lastLog()).toMatchObject({ level: '5', title: '空白发票作废失败', refer: { fphm: '10387717' } })

    backend.shop.taxDevices.refusals.DQFPXX = refusal('00D103:发票已用完')
    await pick('发票类型', '增值税专用发票')
    expect(await told()).toBe('提示: 00D103:发票已用完')
    expect(lastLog()).toMatchObject({ level: '4', refer: { [sentAs]: expect.stringContaining('004') } })

    // The query succeeds here but brings an empty number, which must block voiding just as a
    // refusal does.
    backend.shop.taxDevices.refusals.DQFPXX = { dqfpdm: '033', dqfphm: '' }
    await pick('发票类型', '增值税平推普票')
    expect(await told(VOID)).toBe('提示: 当前发票代码或号码为空')
  })
})

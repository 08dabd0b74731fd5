/*
 * Checks the screen that loads a merchant's invoice limits and saves them again: what was loaded
 * goes out with the edits, and saving is blocked until a load has brought a list.
 */
import { expect, test } from 'vitest'
import { arrivesAt, backend, fillIn, lastTo, lost, tap, told, typed } from '../world'
import { NO_CONNECTION, openAs, OWN, ownFields, PARTNER } from './helpers'

const SEARCH = '/api/vovudOru/invoice/limit/search'
const UPDATE = '/api/vovudOru/invoice/limit/update'

test('the limits are loaded, missing ones as 0, and saved; a failed save is told', async () => {
  await openAs(OWN, 'merchantauthority')
  expect(typed('电子发票月开票限额：')).toBe('50000')
  await fillIn({ '平推发票单张开票限额：': '800.5' })
  backend.fail(UPDATE)
  expect(await told('提交授权')).toBe(`温馨提示: ${NO_CONNECTION}`)
  backend.restore()
  await tap('提交授权')
  await arrivesAt('tab.management')
  // The 800.5 typed as 平推发票单张开票限额 goes out as maxEInvoiceDay, so the member names don't follow the
  // captions.
  expect(ownFields(UPDATE)).toEqual({
    unionMerchantId: '1000101',
    maxCommonInvoiceMonth: '50000',
    maxCommonInvoiceDay: '9999.99',
    maxRollInvoiceMonth: '0',
    maxRollInvoiceDay: '0',
    maxEInvoiceMonth: '0',
    maxEInvoiceDay: '800.5',
    maxTotalInvoiceMonth: '100000',
  })
})

// A reply of code 0 without a list counts as a failed load too. An empty list is a valid load and
// leaves a limit as '', not as the 0 of one missing from a filled list.
test.each([lost, { code: 1 }, { code: 0 }])(
  'limits that came as %j cannot be saved, an empty list can',
  async (reply) => {
    backend.answer(SEARCH, reply)
    await openAs(PARTNER, 'merchantauthority')
    await tap('提交授权')
    expect(backend.sentTo(UPDATE)).toEqual([])
    backend.restore()
    await tap('加载失败，点击重试')
    await tap('提交授权')
    expect(lastTo(UPDATE)).toMatchObject({ unionMerchantId: '800301', maxEInvoiceDay: '' })
  },
)

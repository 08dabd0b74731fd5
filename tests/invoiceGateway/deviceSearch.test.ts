/*
 * Checks how the partner platform's listing becomes a list of devices. `searchDevices` asks and
 * reads in one go, while `readDevices` works on rows that came in JSON or are made up here. Both
 * have to merge rows that describe one device and name it by the field the caller wants.
 */
import { beforeEach, expect, test } from 'vitest'
import { readDevices, searchDevices, type DeviceListOptions } from '@/invoiceGateway/deviceSearch'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { partnerMerchantId } from '@/session/user'
import { backend, signedInAs } from '../world'

const TAXPAYER = '91330200MA2DEMO03Y'
const teaHouse = () => backend.shop.taxDevices.find({ merchantid: 800301 })!

async function found(listing: DeviceListOptions): Promise<string[]> {
  const answer = await searchDevices({ merchantid: partnerMerchantId()!, ...listing })
  if (answer.outcome !== 'done') throw new Error(answer.outcome)
  return answer.reply.map(({ device, kpdmc }) => `${device} ${kpdmc}`)
}

beforeEach(() => {
  signedInAs('13800000003')
  // A second device without `skph`, so that naming by that field has to fall back on something
  // else.
  teaHouse().terminals.push({
    nsrsbh: TAXPAYER,
    devicetype: '2',
    jsbh: '499900000009',
    kpddm: '02',
    kpdmc: '吧台',
    fplxdm: '026,007',
  })
})

test('devices are found apart from print terminals, each once, by the name that is asked for', async () => {
  expect(await found({})).toEqual([`${TAXPAYER}~~01 一号收银台`, `${TAXPAYER}~~02 吧台`])
  // The added terminal has no `skph` and goes by its bare `jsbh`, without the taxpayer's number in
  // front.
  expect(await found({ calledBy: 'skph' })).toEqual([`${TAXPAYER}~~${teaHouse().skph} 一号收银台`, '499900000009 吧台'])
  expect(await found({ find: 'printers' })).toEqual([`${TAXPAYER}~~09 收银台电脑`])
  teaHouse().terminals = []
  expect(await found({})).toEqual([])
})

test('the lists that come in JSON read alike', async () => {
  const { terminals } = await InvoiceService.searchTerminals({ merchant_type: 1, merchantid: 800301 })
  expect(readDevices(terminals).map(({ device }) => device)).toEqual([`${TAXPAYER}~~01`, `${TAXPAYER}~~02`])
  const { list } = await InvoiceService.searchSKDevices_json({ searchtype: 5, searchid: TAXPAYER, merchantid: 800301 })
  // The invoice types 026,007 come out joined without the comma.
  expect(readDevices(list, { calledBy: 'kpdmc' })[1]).toMatchObject({ device: `${TAXPAYER}~~02`, fplxdm: '026007' })
})

// Rows with the same name are one device unless their `skph` or `jsbh` contradict each other, and
// a later row fills the gaps: '0' without a disk and '1' with disk A give '0 A'. When `skph`
// itself is the name, the first row stands alone and the later `sblx` is not taken over. Rows
// without a name are kept apart.
test.each([
  [
    'fill each other in',
    [
      { kpddm: '1', sblx: '0' },
      { kpddm: '1', sblx: '1', skph: 'A' },
    ],
    'kpddm',
    ['0 A'],
  ],
  [
    'stay apart with other disks',
    [
      { kpddm: '1', skph: 'A' },
      { kpddm: '1', skph: 'B' },
    ],
    'kpddm',
    [' A', ' B'],
  ],
  [
    'stay apart with other numbers',
    [
      { kpdmc: '1', jsbh: 'a' },
      { kpdmc: '1', jsbh: 'b' },
    ],
    'kpdmc',
    [' ', ' '],
  ],
  ['share nothing without a name', [{ sblx: '0' }, { sblx: '1' }], 'kpddm', ['0 ', '1 ']],
  [
    'are the first when the disk names them',
    [
      { skph: 'A', jsbh: 'a' },
      { skph: 'A', jsbh: 'b', sblx: '1' },
    ],
    'skph',
    [' A'],
  ],
] as const)('rows with one number %s', (_, rows, calledBy, expected) =>
  expect(readDevices(rows, { calledBy }).map(({ sblx, skph }) => `${sblx} ${skph}`)).toEqual(expected),
)

/*
 * Checks what the backend operations send: the method, the path, the encoding and the fields they
 * add to those of the caller. It also checks when a guarded operation sends nothing. A test
 * usually signs a merchant in, calls one operation and reads the newest request that the simulated
 * backend received. The selected store and `intactMode` are state shared between tests, so they
 * are set back after each one.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { phoneFeatures, storeStartValues } from '@/platform/configuration'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { AppEntrySrv } from '@/services/operations/AppEntrySrv'
import { EventReport } from '@/services/operations/EventReport'
import { OpenplatFactory } from '@/services/operations/OpenplatFactory'
import { QRMng } from '@/services/operations/QRMng'
import { StatisticReport } from '@/services/operations/StatisticReport'
import { statisticSelected } from '@/state/statisticSelected'
import { overlay } from '@/ui/overlay'
import { backend, signedInAs } from '../world'

/**
 * A function, because the newest request has to be looked up after each call.
 */
const sent = () => backend.sent[backend.sent.length - 1]!
/**
 * Merged so that a table can name an operation without its group. If two groups had an operation
 * of the same name, the later one would win here.
 */
const OPERATIONS = { ...AccountCenter, ...AppEntrySrv, ...EventReport, ...OpenplatFactory, ...StatisticReport }
type Operation = keyof typeof OPERATIONS

afterEach(() => {
  statisticSelected.value = undefined
  phoneFeatures.intactMode = true
})

test.each([
  ['orderAccept', 'POST', '/api/order/accept', 'urlencoded'],
  ['createInvoiceRecode', 'POST', '/api/posPlat/createInvoice', 'urlencoded'],
  ['getSystemMsg', 'POST', '/api/push/send', 'json'],
  ['delKeySystemMsg', 'POST', '/api/push/send', 'json'],
  ['getMsgV2', 'GET', '/api/v2/notifications', undefined],
  ['login_qd', 'POST', '/api/vovudoru/login', 'urlencoded'],
  ['invoiceListView', 'POST', '/api/invoice/listAll', 'urlencoded'],
  ['updateStatusAuth', 'POST', '/api/openplat/updateAuthStatus', 'urlencoded'],
  ['updateStatusAuthByPosPlat', 'POST', '/api/merchant/updateAuthStatus', 'urlencoded'],
] as const)('%s is a %s to %s', async (name, method, path, form) => {
  signedInAs('13800000001')
  const asked = vi.spyOn(backend, 'handle')
  await OPERATIONS[name]({ mine: 1 } as never)
  // A GET has no matching content type, so the expression finds nothing and the table expects
  // undefined.
  const type = asked.mock.lastCall![0].headers.get('Content-Type') ?? ''
  expect([sent().method, sent().path, /json|urlencoded/.exec(type)?.[0]]).toEqual([method, path, form])
  // Fields in a form or a query arrive as text, so 1 becomes `'1'`, while JSON keeps the number.
  expect(sent().fields).toMatchObject({ mine: form === 'json' ? 1 : '1', appCode: '10000' })
})

describe('a guarded call', () => {
  test.each([
    ['getProperty', false, true],
    ['queryMsgConfig', false, true],
    ['getSystemMsg', false, true],
    ['getMsgV2', false, true],
    ['statisticPanel', false, true],
    ['delKeySystemMsg', true, true],
    ['constantsTrans', true, false],
    ['constantsOrder', true, false],
    ['constantsInvoice', true, true],
  ] as const)('%s goes out signed out: %s, in simplified mode: %s', async (name: Operation, signedOut, simplified) => {
    // The signed-out run has to come first, since the second one signs in and nothing signs out in
    // between. For `constantsTrans` the first run adds one request and the second adds none.
    for (const [goes, prepare] of [
      [signedOut, () => {}],
      [simplified, () => (signedInAs('13800000001'), (phoneFeatures.intactMode = false))],
    ] as const) {
      prepare()
      const before = backend.sent.length
      const { outcome } = await ask(OPERATIONS[name]({} as never) as Promise<object>, { loading: true })
      expect(backend.sent.length - before).toBe(goes ? 1 : 0)
      // A call that isn't sent has to end as dropped, and any other end counts as sent. The
      // overlay must be gone in both cases, so a guard that stops a call can't leave it standing.
      expect(outcome === 'dropped').toBe(!goes)
      expect(overlay.shown).toBe(false)
    }
  })
})

describe('added fields', () => {
  const all = { storeName: '所有门店' }
  const store = { storeName: '灵桥店', unionStoreId: 301 }
  const manager = { store_info: { isManager: 1, manager: 9002 } }
  const employee = { departID: '101', empid: '9002' }

  // The caller passes store 5. A selected store replaces it, as with 301, but "all stores", no
  // selection or an ID of `'null'` leaves 5. The second login is sent with 301 even when 302 is
  // selected, and its employee is added unless it is the manager. For the first login with a
  // department, `transStatistic` adds the employee and `transListView` does not.
  test.each([
    ['orderListView', '13800000001', {}, store, { unionStoreId: '301' }],
    ['orderListView', '13800000001', {}, undefined, { unionStoreId: '5' }],
    ['invoiceListView', '13800000001', {}, all, { unionStoreId: '5' }],
    ['invoiceStatistic', '13800000001', {}, { ...all, unionStoreId: 'null' }, { unionStoreId: '5' }],
    ['transListView', '13800000001', {}, store, { unionStoreId: '301' }],
    ['transStatistic', '13800000001', {}, all, { unionStoreId: '5' }],
    ['transListView', '13800000002', {}, { ...store, unionStoreId: 302 }, { unionStoreId: '301', ...employee }],
    ['transStatistic', '13800000002', {}, undefined, { unionStoreId: '301', ...employee }],
    ['transListView', '13800000002', manager, undefined, { unionStoreId: '301' }],
    ['transStatistic', '13800000002', manager, undefined, { unionStoreId: '301' }],
    ['transStatistic', '13800000001', { departID: 102 }, undefined, { unionStoreId: '5', ...employee, empid: '9001' }],
    ['transListView', '13800000001', { departID: 102 }, undefined, { unionStoreId: '5' }],
  ] as const)('%s by %s %j with the store %j', async (name, login, more, selected, added) => {
    signedInAs(login, more)
    statisticSelected.value = selected
    await StatisticReport[name]({ unionStoreId: 5 })
    const { unionStoreId, departID, empid } = sent().fields
    // The round trip through JSON removes the fields that weren't sent.
    expect(JSON.parse(JSON.stringify({ unionStoreId, departID, empid }))).toEqual(added)
  })

  // The names are mapped one by one, since one becomes lower case and the other gets a capital.
  // For an app that isn't known the field is left out.
  test.each([
    ['vovudOru', 'vovudoru'],
    ['lumaTide', 'LumaTide'],
    ['another', undefined],
  ])('messages for the app %s are asked for as %s', async (appName, app) => {
    signedInAs('13800000001')
    localStorage.setItem('appName', appName)
    await AccountCenter.getMsgV2({ tag: 'x' })
    expect(sent().fields.app).toBe(app)
  })

  test('the event of the edition, and the platform of the home entries', async () => {
    storeStartValues()
    // The caller's `eventID` has to give way to that of the edition.
    await AccountCenter.delKeySystemMsg({ eventID: 'mine' })
    expect(sent().fields).toMatchObject({ eventID: '003001', apiKey: 'deleteMsgByKeys' })
    await AppEntrySrv.list()
    expect(sent().fields.plat).toBe('ANDROID')
  })
})

test('a card is asked for with the token and its code, and nothing else', async () => {
  signedInAs('13800000002')
  // Unencoded, `&` would start another field and `#` would cut the query off.
  await QRMng.query('a&b#c')
  expect([sent().method, sent().path]).toEqual(['GET', '/api/misc/codecard/query'])
  // The pattern covers the whole query, so a common field such as `appCode` would make it fail.
  expect(sent().query).toMatch(/^token=[0-9a-f]{32}&code=a%26b%23c$/)
})

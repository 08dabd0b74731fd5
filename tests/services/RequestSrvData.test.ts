/*
 * Checks how RequestSrvData wraps requests and reads replies. The methods post, posts and get send
 * the caller's fields as a form, as JSON and as a query, each with an envelope and, for employees,
 * extra fields; the tests read these back from the fake back end. Whatever goes wrong resolves to
 * NO_CONNECTION instead of rejecting, also after a time limit. The last table covers the addresses
 * that belong to the request keys.
 */
import { describe, expect, test, vi } from 'vitest'
import { storeStartValues } from '@/platform/configuration'
import { NO_CONNECTION } from '@/services/backend/reply'
import { RequestSrvData } from '@/services/backend/RequestSrvData'
import { addressOf } from '@/services/backend/UrlKeyMap'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { backend, signedInAs } from '../world'

const sent = () => backend.sent[backend.sent.length - 1]!
const names = (form: string) => form.split('&').map((pair) => pair.split('=')[0])

/**
 * The envelope follows the caller's fields in this order, and the organisation and the phone come
 * behind it.
 */
const ENVELOPE = ['appID', 'appCode', 'appPlat', 'token', 'appVersion', 'patchVersion']

describe('the envelope', () => {
  // The app version has no stored value here. The form sends it empty, while JSON drops it
  // together with the caller's undefined field; null is kept.
  test('signed out, a form carries an empty organisation and JSON none', async () => {
    storeStartValues()
    await RequestSrvData.post({ b: 1, a: 2 }, 'getEmployee')
    expect(names(sent().body)).toEqual(['b', 'a', ...ENVELOPE, 'orgid'])
    expect(sent().fields).toMatchObject({ appID: '200002', appCode: '10000', appPlat: '1', appVersion: '', orgid: '' })
    expect(sent().fields.token).toMatch(/^[0-9a-f]{32}$/)

    await RequestSrvData.posts({ b: 1, gone: undefined, nothing: null }, 'REQUEST_SYSTEM_MSG')
    expect(Object.keys(JSON.parse(sent().body))).toEqual([
      'b',
      'nothing',
      ...ENVELOPE.filter((name) => name !== 'appVersion'),
    ])
  })

  // JSON puts the phone before the organisation, a query the other way round.
  test('signed in, phone and organisation end it, in an order that depends on the form', async () => {
    signedInAs('13800000001')
    localStorage.setItem('orginfo', '{"orgid":"77"}')
    localStorage.setItem('VERSION', '5.2.0')
    await RequestSrvData.posts({}, 'REQUEST_SYSTEM_MSG')
    expect(Object.keys(JSON.parse(sent().body)).slice(-2)).toEqual(['userPhone', 'orgid'])
    await RequestSrvData.get({}, 'REQUEST_SYSTEM_MSG_v2')
    expect(names(sent().query).slice(-2)).toEqual(['orgid', 'userPhone'])
    expect(sent().fields).toMatchObject({ userPhone: '13800000001', orgid: '77', appVersion: '5.2.0' })
  })

  // A replaced field keeps its place, so token stays first with a new value, and new fields are
  // appended behind last. The caller's record must stay unchanged, as it may be used for another
  // request.
  test("the layer's fields replace the caller's where those stand, and leave the caller's record alone", async () => {
    signedInAs('13800000002')
    const fields = { token: 'mine', unionStoreId: 1, last: 'x' }
    await RequestSrvData.post(fields, 'getEmployee')
    expect(names(sent().body).slice(0, 4)).toEqual(['token', 'unionStoreId', 'last', 'operatorId'])
    expect(sent().fields).toMatchObject({ unionStoreId: '301', last: 'x' })
    expect(sent().fields.token).not.toBe('mine')
    expect(fields).toEqual({ token: 'mine', unionStoreId: 1, last: 'x' })
  })
})

describe('what an employee adds', () => {
  const employee = ['unionStoreId', 'operatorId', 'operatorName']
  const manager = { store_info: { isManager: '1', manager: '9002' } }

  // By post an employee adds store, id and name, but for the two transaction keys the store alone.
  // The other two ways leave out the name. A manager's statistics panel covers the whole store, so
  // the operator is dropped there, though not for other keys. The logins of the last two rows add
  // nothing.
  test.each([
    ['13800000002', {}, 'post', 'getEmployee', employee],
    ['13800000002', {}, 'post', 'TRANS_LIST_VIEW', ['unionStoreId']],
    ['13800000002', {}, 'post', 'TRANS_STATISTIC', ['unionStoreId']],
    ['13800000002', {}, 'post', 'statisticPanel', employee],
    ['13800000002', manager, 'post', 'statisticPanel', ['unionStoreId']],
    ['13800000002', manager, 'post', 'getEmployee', employee],
    ['13800000002', {}, 'posts', 'REQUEST_SYSTEM_MSG', ['unionStoreId', 'operatorId']],
    ['13800000002', {}, 'get', 'TRANS_LIST_VIEW', ['unionStoreId', 'operatorId']],
    ['13800000004', { departID: '101' }, 'post', 'getEmployee', employee],
    ['13800000001', {}, 'post', 'getEmployee', []],
    ['13800000003', {}, 'posts', 'REQUEST_SYSTEM_MSG', []],
  ] as const)('%s %j: %s to %s adds %j', async (login, more, form, key, added) => {
    signedInAs(login, more)
    await RequestSrvData[form]({}, key)
    // Filtering the fixed list compares which fields are present, not their order.
    expect(employee.filter((name) => name in sent().fields)).toEqual(added)
  })
})

// Without fields there is no envelope either, and the query is not escaped again: %26 does not
// become %2526.
test('a query to a full address without fields goes out as it stands', async () => {
  signedInAs('13800000002')
  await RequestSrvData.get(undefined, `${location.origin}/api/misc/codecard/query?code=a%26b` as 'http')
  expect(sent().query).toBe('code=a%26b')
})

describe('replies', () => {
  const path = '/api/merchant/get/Employee'
  const json = (text: string, type = 'application/json') => new Response(text, { headers: { 'Content-Type': type } })

  // What counts is the body, not its declared type: it must parse to a record with a code, and the
  // status must be a success. A failure code is still an answer and reaches the caller. A text in
  // front of the JSON, a bare string, null or a status of 502 with a good body all count as no
  // connection.
  test.each([
    ['JSON', () => json('{"code":0,"rows":[1]}'), { code: 0, rows: [1] }],
    ['JSON under another name', () => json('{"code":0}', 'text/html'), { code: 0 }],
    ['a failure code', () => json('{"code":7}'), { code: 7 }],
    ['a maintenance page', () => json('<html>busy</html>', 'text/html'), NO_CONNECTION],
    ['an empty body', () => json('', 'text/html'), NO_CONNECTION],
    ['a warning before the JSON', () => json('Warning: x {"code":0}', 'text/html'), NO_CONNECTION],
    ['a mere text, as phones hand on broken JSON', () => json('"{code"'), NO_CONNECTION],
    ['JSON without a code', () => json('{"ok":1}'), NO_CONNECTION],
    ['broken JSON', () => json('{"code":0', 'text/plain'), NO_CONNECTION],
    ['JSON that is none', () => json('ok'), NO_CONNECTION],
    ['JSON that says nothing', () => json('null'), NO_CONNECTION],
    ['a status that is no success', () => new Response('{"code":0}', { status: 502 }), NO_CONNECTION],
  ])('%s', async (_, reply, expected) => {
    backend.answer(path, reply)
    expect(await RequestSrvData.post({}, 'getEmployee')).toEqual(expected)
  })

  test('a lost connection and an address that nobody has look alike', async () => {
    backend.fail()
    expect(await RequestSrvData.post({}, 'getEmployee')).toEqual(NO_CONNECTION)
    const before = backend.sent.length
    // This key has no address, so nothing is sent at all, which the unchanged count of requests
    // proves.
    expect(await RequestSrvData.post({}, 'ALL_MESSAGE')).toEqual(NO_CONNECTION)
    expect(backend.sent).toHaveLength(before)
    expect(RequestSrvData.getUrl('ALL_MESSAGE')).toBeUndefined()
  })
})

test('an answer that never comes is a lost connection too', async () => {
  // The clock has to be stopped before the request, or its time limit would run on a real timer.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  backend.hold('/api/merchant/get/Employee')
  const reply = RequestSrvData.post({}, 'getEmployee')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await reply).toEqual(NO_CONNECTION)
})

// This operation has a longer limit than the 30 s above. The result goes to a mock instead of
// being awaited, so the test can see that after 89 s nothing has come and after 90 s the lost
// connection has.
test('an operation on a tax device waits 90 s', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  backend.hold('/api/invoice/discard')
  const answered = vi.fn()
  void AccountCenter.obsoleteInvoiceDiscard({} as never).then(answered)
  await vi.advanceTimersByTimeAsync(89_000)
  expect(answered).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(answered).toHaveBeenCalledWith(NO_CONNECTION)
})

// Keys are matched with their case: REQUEST_CODE has an address, request_code has none. For a
// missing path the expected value stays undefined instead of becoming the bare origin.
test.each([
  ['REQUEST_CODE', '/api/merchant/tel/exists'],
  ['adjustOrder', '/api/order/jdhome/adjustOrder?XDEBUG_SESSION_START='],
  ['PAY_QR_CODE', '/korvel/qrcode'],
  ['closebussiness', '/api/merchant/invoice/closebussiness'],
  ['updateAtuhStatus', '/api/openplat/updateAuthStatus'],
  ['request_code', undefined],
])('%s has the address %s', (key, path) => expect(addressOf(key)).toBe(path && location.origin + path))

/*
 * Checks the requests InvoiceService builds: their path, the order of the address fields, the
 * body, and what is added from the signed-in account and the stored organisation. A general
 * success answer is set before each test, so most tests ignore the result and read the last
 * request through sent(). Accounts differ in what is added, which is why some tests sign in twice.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { backend, signedInAs } from '../world'

const TOKEN = /^[0-9a-f]{32}$/
/**
 * Looks up the last request at each call, so the operation has to be awaited first.
 */
const sent = () => backend.sent[backend.sent.length - 1]!
/**
 * JSON.stringify drops an undefined orgid, so organisation(undefined) stores an object without
 * that key.
 */
const organisation = (orgid: unknown) => localStorage.setItem('orginfo', JSON.stringify({ orgid }))

beforeEach(() => {
  backend.answer('*', { code: 0 })
  localStorage.setItem('PATCH_VERSION', '1.3.6')
})

describe('addresses', () => {
  // Taken out of the object and called on their own, so these operations must not depend on this.
  const { sqylj_json, fpqddy, getPreferentialpolicy, hasAppliedList } = InvoiceService

  test.each([
    [sqylj_json, '/api/invoice/sqylj', 'token orgid isLedro patch_version'],
    [fpqddy, '/api/invoice/fpqddy', 'token isLedro patch_version'],
    [getPreferentialpolicy, '/api/invoice/preferentialpolicy/get', 'orgid isLedro patch_version'],
    [hasAppliedList, '/api/invoice/apply/list', 'token orgid isLedro patch_version'],
  ])('%#: %s', async (operation, path, fields) => {
    organisation('77')
    await operation({} as never)
    expect(sent().path).toBe(path)
    // Order counts as well as presence. getPreferentialpolicy has no token in its address, yet the
    // check below finds one, because fields also covers the body.
    expect([...new URLSearchParams(sent().query).keys()].join(' ')).toBe(fields)
    expect(sent().fields).toMatchObject({
      isLedro: 'true',
      patch_version: '1.3.6',
      token: expect.stringMatching(TOKEN),
    })
    if (fields.includes('orgid')) expect(sent().fields.orgid).toBe('77')
  })

  // Neither value is usable text, and neither may reach the address as 'undefined' or '[object
  // Object]'.
  test.each([[undefined], [{}]])('an organisation stored as %j goes out empty', async (orgid) => {
    organisation(orgid)
    await InvoiceService.sqylj_json({})
    expect(sent().query).toContain('&orgid=&isLedro=true&')
    await InvoiceService.bassby('<a/>')
    expect(sent().query).toMatch(/^orgid=&isLedro/)
  })

  test('a scanned text stays one value of the address', async () => {
    await InvoiceService.decodeQrcode('甲&乙=1#+ 2')
    // Unescaped, & and = would start another field, # would end the address and + could be read as
    // a space.
    expect(sent().query).toMatch(/&content=%E7%94%B2%26%E4%B9%99%3D1%23%2B%202$/)
  })
})

test('an employee adds store and operator to a form, and the store alone to JSON', async () => {
  const names = () => ['unionStoreId', 'operatorId'].filter((name) => name in sent().fields)
  signedInAs('13800000004')
  // The operator of the account wins over the one the caller passes: 'mine' goes out as 70302.
  await InvoiceService.queryLimit({ je: 1, operatorId: 'mine' } as never)
  expect(sent().fields).toMatchObject({ unionStoreId: '40301', operatorId: '70302' })
  await InvoiceService.invoiceznprint({ jsbh: 'x' } as never)
  expect(names()).toEqual(['unionStoreId'])
  signedInAs('13800000003')
  await InvoiceService.queryLimit({ je: 1 } as never)
  expect(names()).toEqual([])
})

describe('passing documents on', () => {
  beforeEach(() => organisation('77'))

  // Only undefined falls back to the stored organisation 77. An empty string is a choice of its
  // own and goes out empty.
  test.each([
    ['bassby', undefined, '/api/invoice/passby', '77'],
    ['bassby', '', '/api/invoice/passby', ''],
    ['bassby', '88', '/api/invoice/passby', '88'],
    ['passby_spbm', '', '/api/invoice/passby', ''],
    ['accountPassby', undefined, '/api/invoice/passby/account', '77'],
  ] as const)('%s with the organisation %j', async (road, orgid, path, expected) => {
    const send: typeof InvoiceService.bassby = InvoiceService[road]
    await send('<a>茶&amp;</a>', orgid)
    expect(sent()).toMatchObject({ path, fields: { xml: '<a>茶&amp;</a>', orgid: expected } })
    expect(sent().query).not.toContain('token')
    // The token closes the form body and stays out of the address.
    expect(sent().body).toMatch(/&token=[0-9a-f]{32}$/)
  })

  test("goods codes of the cloud platform's merchants take their own road, with the stored organisation", async () => {
    // This tag changes the path, and the empty organisation passed in gives way to the stored 77.
    signedInAs('13800000001', { tag: 'rizi' })
    await InvoiceService.passby_spbm('<a/>', '')
    expect(sent()).toMatchObject({ path: '/api/invoice/xiulian/spbm', fields: { orgid: '77' } })
    expect(sent().query).toContain('token=')
    expect(sent().body).toContain('token=')
  })
})

describe('what operations make of their arguments', () => {
  test('the limit is checked where somebody else issues for the merchant', async () => {
    signedInAs('13800000002')
    const request = { je: '10', groups: [{ spmc: '茶' }, { spmc: '水' }] }
    await InvoiceService.invoice(request as never)
    // This account has the limit check and the message flag added. For the next one the caller's
    // checkQuato of 0 is kept and no message flag is sent.
    expect(sent().fields).toMatchObject({ ...request, checkQuato: '1', send_message: '1', operatorId: '9002' })
    signedInAs('13800000001')
    await InvoiceService.invoice({ ...request, checkQuato: 0 } as never)
    expect(sent().fields).toMatchObject({ checkQuato: '0' })
    expect(sent().fields).not.toHaveProperty('send_message')
  })

  test('goods settings go out whole and in order, usable unless they say otherwise', async () => {
    await InvoiceService.spbmsz_json({ czlx: 1, mc: '茶', kyzt: 'N', yxbz: '', jsbh: 'J', whbz: '1' })
    // Names are read from the raw body, because both their order and their number matter. The
    // caller gives czlx first, but jsbh leads.
    const names = sent()
      .body.split('&')
      .map((pair) => pair.split('=')[0])
    expect(names).toHaveLength(42)
    expect(names.slice(0, 5)).toEqual(['jsbh', 'bm', 'pid', 'czlx', 'mc'])
    // An empty yxbz becomes 'Y' while a given kyzt of 'N' stays. Settings the caller leaves out
    // are sent as empty text.
    expect(sent().fields).toMatchObject({ mc: '茶', kyzt: 'N', yxbz: 'Y', by1: '', cmbz: '' })
  })

  // Some values are filled in or replaced by the operation: getWLGPCX overrides the caller's id
  // 'x', and SKPBind adds an empty storeid.
  test.each([
    [() => InvoiceService.queryDeviceInfo('J~~1'), { jsbh: 'J~~1', fplxdm: '026', whbz: '' }],
    [() => InvoiceService.deleteApplyInvoice({ selectedRows: [5] }), { selectedRows: ['5'] }],
    [() => InvoiceService.getWLGPCX({ id: 'x', nsrsbh: 'N' }), { id: 'WLGPCX', nsrsbh: 'N' }],
    [() => InvoiceService.SKPBind({ sksbbh: 'S', other: 1 } as never), { sksbbh: 'S', storeid: '' }],
    [() => InvoiceService.listDevices(7), { unionMerchantId: '7', pageSize: '99999999' }],
  ])('%#', async (call, fields) => {
    backend.answer('*', { code: 0, CODE: 200, returncode: 0 })
    await call()
    expect(sent().fields).toMatchObject(fields)
  })
})

test('a lost connection and a status that is no success reject', async () => {
  // An HTTP error rejects just as a broken connection does, so callers have to handle a rejection
  // besides an answer that reports failure.
  backend.answer('/api/invoice/detail', () => new Response('', { status: 500 }))
  await expect(InvoiceService.query('1')).rejects.toThrow()
  backend.fail()
  await expect(InvoiceService.print('1')).rejects.toThrow()
})

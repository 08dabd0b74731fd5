/*
 * Checks how a merchant without a stored invoice device gets one, and when the lookup must leave
 * things as they are. `setDefaultInvoiceDevice` first respects a stored device, then asks the
 * server's settings, and then searches the partner's platform after a delay, where a sole device
 * is taken. The outcome is read from `localStorage`, from the popups and from the settings and
 * requests of the test backend. Several tests hold a reply back to change the device or the
 * session while the lookup is waiting. The last ones cover the user type and the question whether
 * invoices are applied for, which read the same storage.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { getNBUserType, setDefaultInvoiceDevice } from '@/invoiceGateway/defaultDevice'
import { isApply } from '@/invoiceGateway/storedDevice'
import { beginSession } from '@/session/session'
import { overlay } from '@/ui/overlay'
import { popups } from '@/ui/popups'
import { backend, settled, signedInAs } from '../world'

/**
 * The accounts lead down different ways: the first is searched by merchant once its store is taken
 * away, the second by store, and the third is told to ask its headquarters when the server has no
 * device.
 */
const PARTNER = '13800000003'
const PARTNER_STORE = '13800000004'
const OWN = '13800000001'

/**
 * A missing entry reads as null, so `toBeNull` proves that nothing was stored.
 */
const stored = () => JSON.parse(localStorage.getItem('invoice_device_config') ?? 'null')
/**
 * Empties the shared list of popups while reading it, so a message is reported once.
 */
const messages = () => popups.splice(0).map(({ message }) => message)

const SEARCH = '/api/invoice/passby/account'
const CONFIG = '/api/posPlat/merchant/config'
const SAVE = '/api/posPlat/merchant/updateconfig'
const DETAIL = '/api/posPlat/queryDeviceInfo'

/** The tea house's devices: one server that is listed twice, and a computer that only prints. */
const teaHouse = () => backend.shop.taxDevices.find({ merchantid: 800301 })!

/** Runs the lookup to its end, the delay before a search included. */
async function lookUp(merchantId = 1): Promise<void> {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const found = setDefaultInvoiceDevice(merchantId)
  // The first requests must be answered before the clock moves, because the timer for the delay is
  // set after them. Just `setTimeout` is faked, and it has to be faked before the lookup starts,
  // or the delay would run in real time.
  await settled()
  await vi.advanceTimersByTimeAsync(1500)
  await found
  // Every lookup that goes through here, successful or not, must have taken its overlay away
  // again.
  expect(overlay.shown).toBe(false)
}

// Drops messages that an earlier test left behind.
beforeEach(() => void messages())

test('a device that is stored already stays', async () => {
  signedInAs(PARTNER)
  localStorage.setItem('invoice_device_config', '{"device":"mine"}')
  await lookUp()
  // Not even the server's settings are asked for when a device is stored.
  expect(backend.sent).toEqual([])
})

test("the server's device comes first", async () => {
  signedInAs(OWN)
  // The server's record calls the device `jsbh`, while the stored one calls it `device` and adds
  // `hasConfig`. The other fields pass unchanged.
  const kept = { jsbh: 'A~~1', devicetype: '2', sblx: '', fplxes: ['026'], nsrsbh: 'N', nsrmc: '晨光', sksbbh: 'S' }
  backend.answer(CONFIG, { code: 0, data: { vovudoru_invoice_device: JSON.stringify(kept) } })
  await lookUp()
  const { jsbh, ...rest } = kept
  expect(stored()).toEqual({ hasConfig: true, device: jsbh, ...rest })
})

test('a merchant without a device and without a store is told whom to ask', async () => {
  signedInAs(OWN)
  await lookUp()
  expect(messages()).toEqual(['请联系总部管理员设置开票设备'])
  expect(stored()).toBeNull()
})

describe("searching the partner's platform", () => {
  // Signs in with the account's own record, in which just the store id is replaced.
  const withoutStore = (storeid: unknown = 'null') => {
    const account = backend.shop.accounts.find(({ phone }) => phone === PARTNER)!
    signedInAs(PARTNER, { xml: { ...account.record.xml.body.output, storeid } })
  }

  // Both the word null and an empty object stand for having no store. The search then runs with
  // type 1 and uses the merchant's id as `searchid` too.
  test.each([['null'], [{}]])('with the store id %j it is by merchant, and the only device is taken', async (id) => {
    withoutStore(id)
    await lookUp()
    const { xml } = backend.sentTo(SEARCH)[0]!.fields
    expect(xml).toContain('<searchtype>1</searchtype><searchid>800301</searchid><merchantid>800301</merchantid>')
    expect(xml).toContain('<userCode>91330200MA2DEMO03Y</userCode>')
    const device = '91330200MA2DEMO03Y~~01'
    // The detail is asked for under the very name that is stored afterwards: the taxpayer's
    // number, two tildes and the terminal's number 01.
    expect(backend.sentTo(DETAIL)[0]!.fields).toMatchObject({ jsbh: device, whbz: '0' })
    expect(stored()).toEqual({
      hasConfig: true,
      device,
      devicetype: '0',
      sblx: '0',
      fplxes: ['026', '007', '004', '025'],
      nsrsbh: '91330200MA2DEMO03Y',
      nsrmc: '海风茶馆',
      sksbbh: teaHouse().skph,
    })
    // The choice is also saved on the server, under merchant 1, and the device is bound there with
    // an empty `storeid`.
    expect(JSON.parse(backend.shop.settings[1]!.vovudoru_invoice_device!)).toMatchObject({ jsbh: device })
    const bound = backend.sentTo('/api/invoice/skp/bind')[0]!.fields
    expect(bound).toMatchObject({ sksbbh: teaHouse().skph, swjgdm: '13302030000', unionMerchantId: '1', storeid: '' })
  })

  test('an employee takes the only device, and leaves the one alone that the merchant has chosen', async () => {
    signedInAs('13800000002', { merchant_info: { qdMerchantId: 800301 } })
    // With the store's setting emptied the lookup has to search. The merchant's own setting stays
    // in place, so the last check can show that the employee's choice does not overwrite it.
    backend.shop.settings['store 301'] = {}
    await lookUp(1000101)
    expect(stored()).toMatchObject({ hasConfig: true, device: '91330200MA2DEMO03Y~~01' })
    expect(JSON.parse(backend.shop.settings[1000101]!.vovudoru_invoice_device!).jsbh).toBe('91330200MA2DEMO01X~~01')
  })

  test("a store's device is taken as it is listed, even when the server can't keep it", async () => {
    signedInAs(PARTNER_STORE)
    // Saving for a store may fail without costing the merchant the device in this browser. For a
    // merchant without a store it is different: the table below expects nothing to be stored when
    // the server refuses to save.
    backend.fail('/api/posPlat/merchant/store/updateconfig')
    await lookUp()
    const { xml } = backend.sentTo(SEARCH)[0]!.fields
    expect(xml).toContain('<searchtype>2</searchtype><searchid>40301</searchid>')
    expect(stored()).toMatchObject({ hasConfig: true, fplxes: ['026', '007', '004', '025'], nsrmc: '海风茶馆' })
    // The invoice types and the name come out of the listing itself, so no detail is requested.
    expect(backend.sentTo(DETAIL)).toEqual([])
  })

  // Each row changes the world and names the messages expected. Two devices are as useless as
  // none, because the lookup does not choose between them. Among these rows just a refused search
  // tells the merchant something; a lost connection, missing details and a refused save stay
  // silent.
  test.each([
    ['two devices', () => teaHouse().terminals.push({ ...teaHouse().terminals[0], kpddm: '02' }), []],
    ['none', () => (teaHouse().terminals = []), []],
    [
      'a refusal',
      () => (backend.shop.taxDevices.refusals.TERMINALMANAGE = { returncode: '1', returnmsg: '查无数据' }),
      [expect.stringMatching(/^您的开票设备查询未成功/)],
    ],
    ['no connection', () => backend.fail(SEARCH), []],
    ['a device without details', () => backend.answer(DETAIL, { code: 3 }), []],
    ['a device that the server refuses', () => backend.answer(SAVE, { code: 3 }), []],
  ])('%s: nothing is chosen', async (_, arrange, told) => {
    withoutStore()
    arrange()
    await lookUp()
    expect(stored()).toBeNull()
    expect(messages()).toEqual(told)
  })

  test('a device that the merchant has chosen meanwhile stays', async () => {
    withoutStore()
    const release = backend.hold(SEARCH)
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    const found = setDefaultInvoiceDevice(1)
    await settled()
    await vi.advanceTimersByTimeAsync(1500)
    // The merchant's choice arrives while the search is still unanswered. The lookup must
    // therefore look at the storage again after the reply, before it saves or stores anything.
    localStorage.setItem('invoice_device_config', '{"device":"mine"}')
    release()
    await found
    expect(stored()).toEqual({ device: 'mine' })
    expect(backend.sentTo(SAVE)).toEqual([])
  })

  // The session may change during any of the four requests, so the lookup has to check after each
  // of them that it still works for the same session.
  test.each([[CONFIG], [SEARCH], [DETAIL], [SAVE]])(
    "who signs in while %s answers doesn't get the former merchant's device",
    async (path) => {
      withoutStore()
      const release = backend.hold(path)
      vi.useFakeTimers({ toFake: ['setTimeout'] })
      const found = setDefaultInvoiceDevice(1)
      await settled()
      await vi.advanceTimersByTimeAsync(1500)
      // The detail and the save are sent after the search has been answered, so the replies need
      // another chance to come through before the held request is on its way.
      await settled()
      // Proves that the request is really pending when the session changes; otherwise the test
      // could pass without having tried anything.
      expect(backend.sentTo(path)).toHaveLength(1)
      beginSession()
      release()
      await found
      expect(stored()).toBeNull()
      expect(overlay.shown).toBe(false)
    },
  )
})

test('the kind of a Ningbo user is learnt, and kept when nobody can tell', async () => {
  teaHouse().userType = '0'
  await getNBUserType('91330200MA2DEMO03Y', '1304221336041001')
  expect(backend.sentTo('/api/invoice/passby')[0]!.fields.orgid).toBe('1304221336041001')
  expect(localStorage.getItem('NB_USER_TYPE')).toBe('0')
  // From here on the backend fails. The type 0 learnt before must survive, since a failed question
  // says nothing about the user.
  backend.fail()
  await getNBUserType('91330200MA2DEMO03Y', '1304221336041001')
  expect(localStorage.getItem('NB_USER_TYPE')).toBe('0')
})

// For the long organisation number it is enough that no device is stored, and a device of type 2
// turns the answer to false. For organisation 77 the tag and device type 0 are both needed:
// without the tag, or with type 1, the answer is false.
test.each([
  ['1304221336041001', undefined, '', true],
  ['1304221336041001', 2, '', false],
  ['77', '0', 'rizi', true],
  ['77', '1', 'rizi', false],
  ['77', '0', '', false],
])('organisation %s, device type %s, tag "%s": applied for only %s', (orgid, devicetype, tag, applied) => {
  signedInAs(OWN, { tag })
  localStorage.setItem('orginfo', JSON.stringify({ orgid }))
  // An undefined type leaves the storage without any device, which is not the same as a device of
  // another type.
  if (devicetype !== undefined) localStorage.setItem('invoice_device_config', JSON.stringify({ devicetype }))
  expect(isApply()).toBe(applied)
})

/*
 * Drives the invoice device screen from sign-in to the saved result, for owners on several
 * platforms and for employees. The usual path is to open the screen, pick a device, save and close
 * the alert; the tests then compare what the backend was sent with what the phone stored. The
 * order matters: the phone's copy is written only after the alert is closed, so the helper told,
 * which closes it, must come before stored values are checked. Requests are held, refused or
 * failed to show what survives a late or missing reply.
 */
import { describe, expect, test } from 'vitest'
import { typeLines } from '@/invoice/config/device/typeNames'
import { SERVER_ENV } from '@/platform/configuration'
import {
  arrivesAt,
  backend,
  choices,
  fillIn,
  lastTo,
  logged,
  openScreen,
  pick,
  seen,
  settled,
  signedInAs,
  signOut,
  stored,
  tap,
  told,
  typed,
} from '../../world'
import { deviceOf, documents, EMPLOYEE, NINGBO, openAs, OWNER, PARTNER, PASSBY, RIZI, startAs } from './shop'

const TAXPAYER = '91330200MA2DEMO01X'
const CONFIG = '/api/posPlat/merchant/config'
const SAVE = '/api/posPlat/merchant/updateconfig'
const DETAIL = '/api/posPlat/queryDeviceInfo'
const BIND = '/api/invoice/skp/bind'
const TERMINALS = '/api/bizApp/terminals'
const SAVED = '提示: 配置已保存'

/**
 * The device travels as JSON text inside the update, so it has to be parsed a second time. Works
 * only after a save that sent an update.
 */
const savedDevice = () => JSON.parse(lastTo(SAVE)!.update.vovudoru_invoice_device)
const open = () => openScreen('invoiceConfig')

// Five codes are passed in each time, and the device decides which remain. A cloud printer keeps
// 025 and 026, giving 卷式 and 电子发票; a server adds the two 平推票, and in Ningbo it loses 卷式. The names
// come in an order of their own, not in that of the codes.
test.each([
  ['a cloud printer', '1', '1', false, ['卷式', '电子发票']],
  ['a box', '2', '1', false, ['电子发票', '平推票', '平推票']],
  ['a server', '0', '1', false, ['卷式', '电子发票', '平推票', '平推票']],
  ['a server in Ningbo', '0', '1', true, ['电子发票', '平推票', '平推票']],
  ['a box on platform 11', '2', '11', false, ['电子发票', '平推票', '平推票', '电子']],
])('the types of %s', (_, devicetype, platform, isNingbo, names) => {
  signedInAs(OWNER, { platform })
  if (isNingbo) localStorage.orginfo = JSON.stringify({ orgid: SERVER_ENV.ORGIDNINGBO })
  // Takes just the words between the full-width brackets of each type.
  expect(typeLines(devicetype, ['004', '007', '025', '026', '028']).match(/(?<=（).+(?=）)/g)).toEqual(names)
})

describe('a merchant of our own platform', () => {
  test('chooses another device, which is saved, bound, and stored once the alert is closed', async () => {
    await openAs(OWNER, 'invoiceConfig')
    expect(await choices('开票设备')).toEqual(['请选择', ...['01', '02', '03'].map((code) => `${TAXPAYER}~~${code}`)])
    expect([typed('开票设备'), typed('自助开票有效期')]).toEqual([`${TAXPAYER}~~01`, '15'])

    await pick('开票设备', `${TAXPAYER}~~03`)
    expect(seen()).toContain('开票类型 增值税普通发票（卷式） 增值税普通发票（电子发票） 自助')
    await fillIn({ 自助开票备注: '谢谢惠顾' })
    // The reply is held so that the second tap falls while the first save is still running; only
    // one update may go out.
    const release = backend.hold(SAVE)
    await tap('保存')
    await tap('保存')
    release()
    await settled()

    const device = { devicetype: '1', sblx: '0', nsrsbh: TAXPAYER, fplxes: ['025', '026'], sksbbh: '661811300101' }
    // The update is compared as text, so the order of the keys counts: jsbh comes first, then the
    // fields in the order given above.
    const value = JSON.stringify({ jsbh: `${TAXPAYER}~~03`, ...device })
    expect(backend.sentTo(SAVE).map(({ fields }) => fields.update)).toEqual([
      { vovudoru_invoice_device: value, auto_invoice_time: '15', auto_invoice_memo: '谢谢惠顾' },
    ])
    expect(lastTo(DETAIL)).toMatchObject({ jsbh: `${TAXPAYER}~~03`, whbz: '0' })
    expect(lastTo(BIND)).toMatchObject({ sksbbh: '661811300101', unionMerchantId: '1000101', storeid: '' })
    // With the alert still open, the save and the binding are done but the phone keeps the old
    // device.
    expect(stored('invoice_device_config').device).toBe(`${TAXPAYER}~~01`)

    expect(await told()).toBe(SAVED)
    // The phone's copy has the number under device, where the saved value calls it jsbh.
    expect(stored('invoice_device_config')).toEqual({ hasConfig: true, device: `${TAXPAYER}~~03`, ...device })
    expect(stored('merchant_config')).toMatchObject({ vovudoru_invoice_device: value })
    // The organisation's data are asked for again, now with the new device.
    expect(lastTo('/api/microsrv/invoice/qyxz')).toMatchObject({ jsbh: `${TAXPAYER}~~03` })
  })

  test('is offered the types of the saved device, and the next invoice is made out on it', async () => {
    await openAs(OWNER, 'invoiceConfig')
    await pick('开票设备', `${TAXPAYER}~~03`)
    await told('保存')
    await openScreen('naviInvoice')
    // Device 03 has only the types 025 and 026, so the flat invoice must be gone from the menu.
    expect(seen()).not.toContain('平推普票')
    await tap('卷式发票')
    await arrivesAt('invoiceJuan')
    const { formData1 } = await import('@/invoice/form/invoiceForm')
    expect(formData1.value).toMatchObject({ jsbh: `${TAXPAYER}~~03`, device_type: '1', fplxdm: '025' })
  })

  test('binds the held detail of the stored device without asking again, and stores no name', async () => {
    await openAs(OWNER, 'invoiceConfig')
    expect(await told('保存')).toBe(SAVED)
    // The single detail request is the one made on opening; saving reuses its reply for the
    // binding.
    expect([backend.sentTo(DETAIL).length, backend.sentTo(BIND).length]).toEqual([1, 1])
    expect(savedDevice()).toMatchObject({ nsrmc: '晨光便利店', fplxes: ['026', '007', '004', '025'] })
    // The name is part of the value sent to the backend, but the phone's copy leaves it out.
    expect(stored('invoice_device_config')).not.toHaveProperty('nsrmc')
  })

  test('without a stored device starts empty, and must choose one', async () => {
    await startAs(OWNER)
    backend.answer(CONFIG, { code: 0, data: {} })
    await open()
    // 30 is the validity filled in when the settings hold none.
    expect([typed('开票设备'), typed('自助开票有效期')]).toEqual(['请选择', '30'])
    expect(seen()).toContain('(无)')
    expect(await told('保存')).toBe('提示: 请先选择开票设备')
    expect(backend.sentTo(SAVE)).toEqual([])
  })

  test('saves an unlisted device without its kind, and with the types known before a refused detail', async () => {
    await startAs(OWNER)
    // Takes device 01 out of the search result while the settings still name it, so its kind can't
    // be looked up.
    deviceOf(OWNER).terminals.splice(0, 2)
    backend.answer(DETAIL, { code: 1, msg: '00F101:税控盘不存在' })
    await open()
    expect(await told()).toContain('您的税控盘未安装或未被系统识别')
    expect(typed('开票设备')).toBe(`${TAXPAYER}~~01`)
    expect(seen()).toContain('(无)')
    expect(await told('保存')).toBe(SAVED)
    // Since the search answered without this device, sblx is saved empty. The types are the three
    // known before the detail was refused, and without a detail nothing is bound.
    expect(savedDevice()).toMatchObject({ jsbh: `${TAXPAYER}~~01`, sblx: '', fplxes: ['026', '007', '004'] })
    expect(backend.sentTo(BIND)).toEqual([])
  })

  test('sees and saves the device of this phone, not the one that another counter has saved', async () => {
    await startAs(OWNER)
    const other = { ...stored('invoice_device_config'), device: `${TAXPAYER}~~03`, devicetype: '1', fplxes: ['025'] }
    // The record on the phone wins: 03 is shown, asked about and saved, and opening the screen
    // leaves the record unchanged.
    localStorage.invoice_device_config = JSON.stringify(other)
    await open()
    expect(typed('开票设备')).toBe(`${TAXPAYER}~~03`)
    expect(lastTo(DETAIL)).toMatchObject({ jsbh: `${TAXPAYER}~~03` })
    expect(stored('invoice_device_config')).toEqual(other)
    await told('保存')
    expect(savedDevice().jsbh).toBe(`${TAXPAYER}~~03`)
  })

  test('two disks under one number are two devices', async () => {
    await startAs(OWNER)
    // Gives the second disk a number of its own. The list then adds that number in brackets to
    // tell the two apart, while the saved jsbh stays without it and sksbbh carries the 77.
    Object.assign(deviceOf(OWNER).terminals[1]!, { skph: '77', sblx: '1' })
    await open()
    await pick('开票设备', `${TAXPAYER}~~01（77）`)
    await told('保存')
    expect(savedDevice()).toMatchObject({ jsbh: `${TAXPAYER}~~01`, sblx: '1', sksbbh: '77' })
    // Not one binding may go out for the other disk of the same number.
    expect(backend.sentTo(BIND).filter(({ fields }) => fields.sksbbh !== '77')).toEqual([])
  })

  test('keeps the stored kind while the search is lost', async () => {
    await startAs(OWNER)
    const vovudoru_invoice_device = JSON.stringify({ jsbh: `${TAXPAYER}~~01`, sblx: '1', fplxes: ['026'] })
    backend.answer(CONFIG, { code: 0, data: { vovudoru_invoice_device } })
    // A lost search says nothing about the device, so the stored sblx '1' is kept. This differs
    // from a search that answers without the device, where sblx becomes empty.
    backend.fail(TERMINALS)
    await open()
    await told()
    await told('保存')
    expect(savedDevice().sblx).toBe('1')
  })

  test('keeps the self-service settings when the first device is saved', async () => {
    await startAs(OWNER)
    const settings = { auto_invoice_time: '7', auto_invoice_memo: '欢迎' }
    backend.answer(CONFIG, { code: 0, data: settings })
    await open()
    await pick('开票设备', `${TAXPAYER}~~02`)
    await told('保存')
    // The update carries the settings along with the device, so they must be the ones read, not
    // the defaults.
    expect(lastTo(SAVE)!.update).toMatchObject(settings)
  })

  test('loses the result of the device check with the device, and only then', async () => {
    await openAs(OWNER, 'invoiceConfig')
    localStorage.localCheckInfo = '{"isOnline":true}'
    await told('保存')
    // Saving the same device again keeps the check result, as it still describes that device.
    expect(stored('localCheckInfo')).toEqual({ isOnline: true })
    await pick('开票设备', `${TAXPAYER}~~03`)
    await told('保存')
    expect(stored('localCheckInfo')).toBeNull()
  })

  test('the late detail of the stored device leaves a newly chosen one alone', async () => {
    await startAs(OWNER)
    // Holds the detail of device 01 until 03 has been picked. If it were applied when it arrives,
    // 03 would be saved with the four types of 01.
    const release = backend.hold(DETAIL)
    await open()
    await pick('开票设备', `${TAXPAYER}~~03`)
    release()
    await told('保存')
    expect(savedDevice()).toMatchObject({ jsbh: `${TAXPAYER}~~03`, fplxes: ['025', '026'] })
  })

  test('settings that could not be read are saved only where they were entered', async () => {
    await startAs(OWNER)
    backend.answer(CONFIG, { code: 1, msg: '系统繁忙' })
    await open()
    // An empty text means that no alert was shown.
    expect(await told()).toBe('')
    await pick('开票设备', `${TAXPAYER}~~02`)
    await told('保存')
    // The form can't know what the backend holds, so a field nobody touched is left out instead of
    // overwriting it with a default. Once 7 is entered the validity goes along, while the memo
    // still stays out.
    expect(Object.keys(lastTo(SAVE)!.update)).toEqual(['vovudoru_invoice_device'])
    await fillIn({ 自助开票有效期: '7' })
    await told('保存')
    expect(Object.keys(lastTo(SAVE)!.update)).toEqual(['vovudoru_invoice_device', 'auto_invoice_time'])
  })

  test('without a network there is one alert, and a retry', async () => {
    await startAs(OWNER)
    backend.fail()
    await open()
    // Two requests fail and both are logged, but the user has only one alert to close.
    expect(await told()).toBe('提示: 网络请求失败')
    expect(logged().map(({ title }) => title)).toEqual(
      expect.arrayContaining(['开票配置终端获取接口查询失败', '开票配置获取商户配置信息失败']),
    )
    backend.restore()
    await tap('加载失败，点击重试')
    expect(typed('开票设备')).toBe(`${TAXPAYER}~~01`)
  })

  // The phone stores the value that the reply returns. In the second row the save succeeds and
  // says so, but there is no value to store, so the phone stays on device 01.
  test.each([
    ['a refusal', { code: 1, msg: '无权修改' }, '提示: 无权修改'],
    ['a reply without the value', { code: 0, data: {} }, SAVED],
  ])('%s stores nothing', async (_, reply, said) => {
    await openAs(OWNER, 'invoiceConfig')
    await pick('开票设备', `${TAXPAYER}~~02`)
    backend.answer(SAVE, reply)
    expect(await told('保存')).toBe(said)
    expect(stored('invoice_device_config').device).toBe(`${TAXPAYER}~~01`)
  })

  test('a sign-out under the alert stores nothing', async () => {
    await openAs(OWNER, 'invoiceConfig')
    // The alert is left open here, and the step that would store the device waits for it to close.
    // By then the session is over, and writing would leave one user's device behind for the next.
    await tap('保存')
    await signOut()
    await told()
    expect([stored('invoice_device_config'), stored('merchant_config')]).toEqual([null, null])
  })

  test('a failed binding is only logged', async () => {
    await openAs(OWNER, 'invoiceConfig')
    backend.fail(BIND)
    // The device is already saved when the binding fails, so the user sees success and the failure
    // goes to the log only.
    expect(await told('保存')).toBe(SAVED)
    expect(logged().pop()).toMatchObject({ title: '开票配置保存税控盘绑定失败', level: '5' })
  })
})

describe('a RIZI merchant', () => {
  test('gets both searches as one list, and no detail', async () => {
    await startAs(RIZI)
    const { nsrsbh, terminals } = deviceOf(RIZI)
    // The first device is in both searches and must be listed once; 05 is only in this one.
    backend.answer(TERMINALS, {
      code: 0,
      terminals: [terminals[0], { ...terminals[0], kpddm: '05', fplxdm: '026,004' }],
    })
    await open()
    expect(seen()).toContain('增值税普通发票（电子） ')
    expect(await choices('开票设备')).toEqual(['请选择', `${nsrsbh}~~01`, `${nsrsbh}~~05`])
    // The types of 05 come from its text '026,004', split at the comma and kept in that order.
    for (const [code, fplxes] of [
      ['01', ['026', '007', '004', '025']],
      ['05', ['026', '004']],
    ] as const) {
      await pick('开票设备', `${nsrsbh}~~${code}`)
      await told('保存')
      expect(savedDevice().fplxes).toEqual(fplxes)
    }
    expect([...backend.sentTo(DETAIL), ...backend.sentTo(BIND)]).toEqual([])
  })

  // One device in either search is enough; the alert appears only when both are empty.
  test.each([
    [1, ''],
    [0, '提示: 您的开票设备不存或没有正确设置'],
  ])('with %i devices in one search and none in the other', async (count, said) => {
    await startAs(RIZI)
    // Shortening the array drops the devices beyond the count.
    deviceOf(RIZI).terminals.length = count
    backend.answer(TERMINALS, { code: 0, terminals: [] })
    await open()
    expect(await told()).toBe(said)
  })
})

describe("a merchant of the partner's platform", () => {
  test('searches by document and saves one named value', async () => {
    await openAs(PARTNER, 'invoiceConfig')
    const { nsrsbh } = deviceOf(PARTNER)
    expect(documents('TERMINALMANAGE')).toMatchObject([
      { path: `${PASSBY}/account`, searchtype: '1', searchid: '800301', userCode: nsrsbh },
    ])
    expect(seen()).not.toContain('自助开票')
    await pick('开票设备', `${nsrsbh}~~01`)
    expect(await told('保存')).toBe(SAVED)
    // On this platform the setting is sent as a name with its value, not as an update object with
    // several keys.
    expect(lastTo(SAVE)).toMatchObject({ merchant_id: '800301', name: 'vovudoru_invoice_device' })
  })

  test("with a store searches, saves and binds the store's device", async () => {
    // The store id is a number in the sign-in data and is sent as text.
    await startAs(PARTNER, { xml: { storeid: 40301 } })
    await open()
    // With a store, searchtype changes from 1 to 2 and the store's id takes the place of the
    // merchant's.
    expect(documents('TERMINALMANAGE')).toMatchObject([{ searchtype: '2', searchid: '40301' }])
    await pick('开票设备', `${deviceOf(PARTNER).nsrsbh}~~01`)
    await told('保存')
    expect(backend.shop.settings['store 40301']).toHaveProperty('vovudoru_invoice_device')
    expect(lastTo(BIND)).toMatchObject({ storeid: '40301' })
  })

  test('who shares a device takes the general pass-through, and gets advice on a refusal', async () => {
    await startAs(NINGBO)
    localStorage.NB_USER_TYPE = '0'
    backend.shop.taxDevices.refusals.TERMINALMANAGE = { returncode: '1', returnmsg: '查无数据' }
    await open()
    // The path lacks the account part that the partner's own merchants use.
    expect(documents('TERMINALMANAGE')).toMatchObject([{ path: PASSBY }])
    // The user reads advice made from the refusal, while the device's own words, 查无数据, go into the
    // log.
    expect(await told()).toContain('云端开票设备未能成功配置')
    expect(logged().pop()).toMatchObject({
      description: '查无数据',
      refer: expect.stringContaining('terminalmanageXml'),
    })
  })
})

describe('an employee', () => {
  test.each([EMPLOYEE, '13800000004'])("%s gets the store's device and can't save", async (login) => {
    await startAs(login)
    const vovudoru_invoice_device = JSON.stringify({ jsbh: 'A~~7', fplxes: ['004', '026'] })
    // Each login belongs to another store, and the setting has to lie under that store's key to be
    // found.
    backend.shop.settings[login === EMPLOYEE ? 'store 301' : 'store 40301'] = { vovudoru_invoice_device }
    await open()
    expect(typed('开票设备')).toBe('A~~7')
    // The pattern ends right after the types, so nothing such as a save button or the self-service
    // fields may follow. The electronic type is shown first although the saved list starts with
    // 004.
    expect(seen()).toMatch(/开票类型 增值税普通发票（电子） 增值税专用发票（平推票）$/)
    // Merely opening the screen stores the device for an employee, who has no save to do it.
    expect(stored('invoice_device_config')).toEqual({ hasConfig: true, device: 'A~~7', fplxes: ['004', '026'] })
  })

  test('is sent to the head office when the store has none', async () => {
    await startAs(EMPLOYEE)
    backend.shop.settings['store 301'] = {}
    await open()
    expect(await told()).toBe('提示: 请联系总部管理员设置开票设备')
  })
})

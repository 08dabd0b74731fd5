/*
 * Checks three device screens against the simulated back end and phone: the scan-to-invoice
 * counter, the counter's Wi-Fi code and the cloud speakers. A screen test signs in with startAs,
 * opens a screen by name, acts through its labels, and then compares messages, sent requests and
 * stored values. That order matters because merchantId and the device lookups read what the
 * sign-in has stored. The rate, type and query-string helpers are called directly and need no
 * running app.
 */
import { describe, expect, test } from 'vitest'
import type { GoodsRecord } from '@/invoice/config/goods/goods'
import { offeredTypes, rateOfGoods, ratesOfGoods, ratesOfRecord } from '@/payment/devices/counterRecord'
import { getQueryVariable } from '@/payment/devices/speakers'
import {
  backend,
  deviceChosen,
  fillIn,
  lastTo,
  logged,
  lost,
  openScreen,
  phone,
  seen,
  settled,
  tap,
  tapRow,
  told,
  typed,
} from '../world'
import { MERCHANT, merchantId, startAs } from './counter'

/**
 * Gives undefined while no code is drawn, which the tests compare against to prove that the code
 * is absent.
 */
const code = () => document.querySelector('.qr-code')?.getAttribute('data-text')
/**
 * The last match in document order counts when several switches carry the label. The name goes
 * into the selector unquoted, so it must be a valid CSS identifier.
 */
const isOn = (name: string) =>
  [...document.querySelectorAll(`[aria-label=${name}]`)].pop()!.getAttribute('aria-checked')

/**
 * Loads the current screen anew, to check that it can be rebuilt from what was saved.
 */
async function enterAgain(): Promise<void> {
  await (await import('@/ui/navigation')).reload()
  await settled()
}

describe('the scan-to-invoice counter', () => {
  const SAVE = '/api/invoice/qyxx/add'

  // The device has to be chosen after the sign-in and before the screen opens. Entries in changes
  // replace fields of that device, as the empty sksbbh does in a later test.
  async function open(login = MERCHANT, changes = {}): Promise<void> {
    await startAs(login)
    deviceChosen(login, changes)
    await openScreen('saoMaTai')
  }

  test.each([MERCHANT, '13800000022'])('of %s is set up, and then shows its code', async (login) => {
    await open(login)
    // The stored configuration is the search key here, so the expected goods and numbers come from
    // the very device that was chosen.
    const device = backend.shop.taxDevices.find(JSON.parse(localStorage.getItem('invoice_device_config')!))!
    const { spmc, spbm } = device.goods[0]!
    expect(typed('发票类型')).toBe('增值税电子普票')
    // A refused save names the next missing field: first the goods code, then the address, then
    // the person issuing. Filling one in moves the message on by one.
    expect(await told('保存')).toBe('提示: 请选择商品编码')
    await tapRow('请选择商品编码')
    await tapRow(spmc)
    expect(await told('保存')).toBe('提示: 请输入地址电话')
    await fillIn({ 地址电话: '灵桥路 8 号' })
    expect(await told('保存')).toBe('提示: 请输入开票人')
    await fillIn({ 开票人: '陈晨' })

    // The user sees a general text when the back end refuses, while the log keeps the back end's
    // own reason. A network failure has the same text in both places.
    backend.answer(SAVE, { code: '1', returnmsg: '盘号不符' })
    expect(await told('保存')).toBe('提示: 扫码台企业信息保存失败')
    backend.fail(SAVE)
    expect(await told('保存')).toBe('提示: 网络请求失败')
    expect(logged().map(({ description }) => description)).toEqual(['盘号不符', '网络请求失败'])
    backend.restore()
    expect(await told('保存')).toBe('提示: 保存成功')
    expect(lastTo(SAVE)).toMatchObject({
      fplxdm: '026',
      spmc,
      spbm,
      xhdwdzdh: '灵桥路 8 号',
      byzd1: '陈晨',
      nsrsbh: device.nsrsbh,
    })
    const link = `${location.origin}/toThirdPlat?qykpm=QY${device.skph}`
    expect(code()).toBe(link)

    await enterAgain()
    expect(seen()).toContain(`商品名称 ${spmc}`)
    expect(code()).toBe(link)
  })

  test('takes the reduced rate also for a device that only the search after the login has found', async () => {
    await open('13800000025')
    // Both entries go before the goods are picked, so the reduced rate cannot rest on them: goods
    // at 0.03 must still come out as 1%.
    localStorage.removeItem('merchant_config')
    localStorage.removeItem('MERCHANT_QYXZ')
    await tapRow('请选择商品编码')
    await tapRow(
      backend.shop.taxDevices.find({ merchantId: merchantId() })!.goods.find(({ sl }) => Number(sl) === 0.03)!.spmc,
    )
    expect(typed('商品税率')).toBe('1%')
  })

  test('whose record could not be read opens no empty form', async () => {
    await startAs(MERCHANT)
    deviceChosen(MERCHANT)
    // The device gets a saved counter record, so that a failed read can be told from a device that
    // has none.
    backend.shop.taxDevices.find({ merchantId: 1000101 })!.counter = {
      fplxdm: '007',
      spsl: '0.03',
      byzd1: '陈晨',
      qykpm: 'Q',
    }
    backend.fail()
    await openScreen('saoMaTai')
    expect(await told()).toBe('提示: 网络请求失败')
    // An answered refusal must be treated like a lost connection: no save button and no code, so
    // nothing can be saved in place of the record that was not read.
    backend.answer('*', { code: 1, errmsg: 'relay down' })
    expect([await told('编辑'), seen().includes('保存'), code()]).toEqual(['提示: 网络请求失败', false, undefined])
    backend.restore()
    await tap('编辑')
    expect([typed('开票人'), typed('商品税率')]).toEqual(['陈晨', '3%'])
  })

  test('needs a disk number', async () => {
    await open(MERCHANT, { sksbbh: '' })
    expect(await told()).toBe('提示: 税控盘盘号为空，请去开票配置页面重新保存一下，开票设备')
  })

  test('offers the types and rates that fit', () => {
    const goods = (sl: string, kysl = '') => ({ sl, kysl }) as GoodsRecord
    // With the flag set, three types are offered although the list holds only 025. With it unset,
    // the list itself is filtered: 025 and 005 drop out of the five.
    expect(offeredTypes(['025'], true)).toEqual(['026', '007', '004'])
    expect(offeredTypes(['004', '007', '025', '026', '005'], false)).toEqual(['004', '007', '026'])
    // The record's own rate comes first. 0.03 and 0.01 bring each other along as the alternative,
    // while 0.13 stands alone.
    expect(['0.03', '0.01', '0.13'].map((rate) => ratesOfRecord(rate).join())).toEqual([
      '0.03,0.01',
      '0.01,0.03',
      '0.13',
    ])
    // kysl is a list separated by "、". The empty piece after a trailing separator is dropped, a
    // lone 0.03 still brings 0.01, and 0 is written as 0.00.
    expect(['0.03、', '0.01、0.03', '0、0.01'].map((kysl) => ratesOfGoods(goods('', kysl)).join())).toEqual([
      '0.03,0.01',
      '0.01,0.03',
      '0.00,0.01',
    ])
    // The flag turns 0.03 into 0.01 and leaves 0.13 alone; without it 0.03 stays.
    expect(['0.03', '0', '0.13'].map((sl) => rateOfGoods(goods(sl), true))).toEqual(['0.01', '0.00', '0.13'])
    expect(rateOfGoods(goods('0.03'), false)).toBe('0.03')
  })
})

describe("the counter's Wi-Fi", () => {
  const GENERATE = '保存并生成配置二维码'
  // The protected store uses the same record name as localStorage behind a prefix, so the two
  // places must be checked separately.
  const secret = () => phone.kept.getItem('keystore:smtWifiConfig')

  // These names contain the separators, quotes and backslashes that the code's own format uses;
  // one even holds ";P:", which otherwise starts the password. They go in unescaped and must still
  // be told apart on reading.
  test.each(['shop-wifi', 'a:b;c', 'x;P:y;', '"店\\'])(
    '%s goes into the code as typed, and comes back',
    async (name) => {
      await startAs(MERCHANT)
      await openScreen('saoMaTaiWifi')
      await tap('WIFI开关')
      expect(await told(GENERATE)).toBe('温馨提示: WIFI名称不能为空')
      await fillIn({ WIFI名称: name })
      expect(await told(GENERATE)).toBe('温馨提示: WIFI密码不能为空')
      await fillIn({ WIFI密码: 'se;cret"' })
      await tap(GENERATE)
      expect(code()).toBe(`{"wifi":"WIFI:1;T:wpa2_psk;S:${name};P:se;cret";","tax_sw":"1","idle_tas":"1"}`)
      // Searching for the tail of the password also finds a remainder left behind by a split at
      // its semicolon.
      expect(localStorage.getItem('smtWifiConfig')).not.toContain('cret')

      await enterAgain()
      expect([typed('WIFI名称'), typed('WIFI密码'), code()]).toEqual([name, 'se;cret"', undefined])
    },
  )

  test("an older record's password moves to the protected store; switching off and logout delete both", async () => {
    await startAs(MERCHANT)
    localStorage.setItem('smtWifiConfig', '{"wifi":"WIFI:1;T:wpa2_psk;S:shop;P:secret;","tax_sw":"1","idle_tas":"1"}')
    await openScreen('saoMaTaiWifi')
    // Opening the screen is enough to move the password: the field is still filled, but the plain
    // record keeps only an empty P.
    expect([typed('WIFI名称'), typed('WIFI密码'), secret()]).toEqual(['shop', 'secret', 'secret'])
    expect(localStorage.getItem('smtWifiConfig')).toContain('S:shop;P:;')

    await tap(GENERATE)
    await tap('WIFI开关')
    // The switch alone hides the code and deletes nothing. The stored entries go when the change
    // is saved with the button.
    expect([code(), secret()]).toEqual([undefined, 'secret'])
    await tap(GENERATE)
    expect(code()).toBe('{"wifi":"WIFI:0;","tax_sw":"1","idle_tas":"1"}')
    expect([localStorage.getItem('smtWifiConfig'), secret()]).toEqual([null, null])

    // The password is stored again without being typed, as the form still holds it; the logout
    // then has something to delete.
    await tap('WIFI开关')
    await tap(GENERATE)
    expect(secret()).toBe('secret')
    ;(await import('@/account/logout')).logoutUser()
    await settled()
    expect([localStorage.getItem('smtWifiConfig'), secret()]).toEqual([null, null])
  })
})

describe('cloud speakers', () => {
  const [LIST, BIND, PUSH] = ['queryDevices', 'bindCloudspeakers', 'setPushStatus'].map(
    (it) => `/api/cloudspeakers/${it}`,
  ) as [string, string, string]

  // The whole name must match, so xsn is passed over, and the first sn wins. The value ends at the
  // next "&" or "=", stays percent-encoded, and is not taken from the path before the question
  // mark.
  test.each([
    ['https://a.example/?id=7&sn=AB12', 'AB12'],
    ['sn=AB12', 'AB12'],
    ['?xsn=1&sn=A%20B=C&sn=2', 'A%20B'],
    ['https://a.example/sn=1?id=7', ''],
  ])('the serial of %s is "%s"', (text, sn) => expect(getQueryVariable(text, 'sn')).toBe(sn))

  test('are bound by their code', async () => {
    await startAs('13800000021')
    await openScreen('cloudspeakersConfig')
    expect(seen()).toContain('没有找到绑定的设备')
    expect(backend.sentTo(LIST)[0]!.body).toMatch(/^merchantId%5B%5D=\d+$/)
    async function bind(text: string): Promise<string> {
      phone.answer('BarcodeScanner.scan', { text })
      await tap('扫码绑定')
      return told('确定')
    }
    expect(await bind('id=7')).toBe('提示: 序列号不正确')
    expect(await bind('sn=AB12')).toBe('提示: 绑定成功')
    expect(seen()).toContain('序列号 AB12')
    expect(await bind('sn=AB12')).toBe('提示: 该设备已被绑定')
    // errmsg wins over errormsg, and a refusal with neither gets the general text.
    for (const [reply, text] of [
      [{ code: 1, errormsg: 'c', errmsg: 'b' }, 'b'],
      [{ code: 1 }, '提交失败'],
      [lost, '网络请求失败'],
    ]) {
      backend.answer(BIND, reply)
      expect(await bind('sn=CD')).toBe(`提示: ${text}`)
    }
  })

  test('switch their notices with 0 and 3, and only when tapped', async () => {
    await startAs(MERCHANT)
    await openScreen('cloudspeakersConfig')
    await tap('推送管理')
    // Showing the switch as on must not send anything; a request may only follow a tap.
    expect([isOn('发票审核推送'), lastTo(PUSH)]).toEqual(['true', undefined])
    for (const pushStatus of ['0', '3']) {
      expect(await told('发票审核推送')).toBe('提示: 提交成功')
      expect(lastTo(PUSH)).toMatchObject({ sn: 'YX20260118', pushStatus })
    }
    // After the refusal the switch shows off; entering again brings back the state from before
    // that tap.
    backend.answer(PUSH, { code: 1, msg: '设备离线' })
    expect([await told('发票审核推送'), isOn('发票审核推送')]).toEqual(['提示: 设备离线', 'false'])
    phone.pressBack()
    await settled()
    await tap('推送管理')
    expect(isOn('发票审核推送')).toBe('true')
  })
})

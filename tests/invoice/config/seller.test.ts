/*
 * Covers two settings screens by typing into their fields, saving and comparing what arrived. The
 * seller's data end on the tax device, as two texts that are split into four fields. The issuer
 * names go to local storage and to the server, and invoices read them from the local side. Checks
 * on the input run before anything is saved, so a refused text must leave the stored values as
 * they were.
 */
import { describe, expect, test } from 'vitest'
import { issuerNames } from '@/invoice/config/issuerNames'
import { SERVER_ENV } from '@/platform/configuration'
import { arrivesAt, backend, fillIn, lastTo, logged, openScreen, stored, told, typed } from '../../world'
import { deviceOf, documents, openAs, OWNER, PLATFORM_10, PLATFORM_11, startAs } from './shop'

describe("the seller's data", () => {
  // The number is how many QYXXSZ documents a save sends. The first platform saves without one,
  // yet the device must end up with the same data.
  test.each([
    [PLATFORM_11, 0],
    [PLATFORM_10, 1],
  ])('%s reads them, and saves them split at the last character', async (login, documentCount) => {
    await openAs(login, 'QYXXSZ')
    expect(typed('地址电话')).toBe('宁波市海曙区灵桥路 8 号 0574-87000001')
    // The trailing space is itself the last character and becomes dh. 𠮷 takes two UTF-16 units, so
    // a split by units would cut it in half, and the & has to survive the way to the device.
    await fillIn({ 地址电话: 'A&B 路 1 ', 银行及账号: '银行𠮷' })
    expect(await told('保存')).toBe('提示: 保存成功')
    expect(deviceOf(login).seller).toEqual({ dz: 'A&B 路 1', dh: ' ', yh: '银行', zh: '𠮷' })
    expect(documents('QYXXSZ')).toHaveLength(documentCount)
  })

  test('short texts are refused, the address first; a lost save keeps what was typed', async () => {
    await startAs(PLATFORM_10)
    // With the read lost both fields stay empty, so the first save breaks both rules and shows
    // that the address is checked before the bank.
    backend.fail()
    await openScreen('QYXXSZ')
    expect(await told()).toBe('提示: 网络请求失败')
    expect(await told('保存')).toBe('提示: 营业地址、电话号码输入内容长度必须大于一')
    // Two characters are just enough for the address. The bank text has three with its spaces but
    // is refused, so outer spaces don't count.
    await fillIn({ 地址电话: 'ab', 银行及账号: ' a ' })
    expect(await told('保存')).toBe('提示: 银行名称、账号输入内容长度必须大于一')
    await fillIn({ 银行及账号: 'cd' })
    expect(await told('保存')).toBe('提示: 网络请求失败')
    expect(typed('银行及账号')).toBe('cd')
  })

  // The screen is left only for the first pair. The same platform with another message stays, and
  // so does the other platform with the same message.
  test.each([
    [PLATFORM_11, '该平台不支持查询', 'tab.dash'],
    [PLATFORM_11, '设备忙', 'QYXXSZ'],
    [PLATFORM_10, '该平台不支持查询', 'QYXXSZ'],
  ] as const)('%s, refused with "%s", ends on %s', async (login, returnmsg, screen) => {
    backend.shop.taxDevices.refusals.QYXXCX = { returncode: '1', returnmsg }
    await openAs(login, 'QYXXSZ')
    expect(await told()).toBe(`提示: ${returnmsg}`)
    await arrivesAt(screen)
  })
})

describe('the issuer names', () => {
  const SAVE = '/api/posPlat/merchant/updateconfig'
  // Ends in the merchant's number, the same 1000101 that is sent as merchantId below.
  const KEY = 'Invoice_Info_Con1000101'
  const SAVED = '温馨提示: 保存成功'
  const YINGMEI = '映美电子发票打印机邮箱(选填)'

  test('"管理员" stands in for absent names only; further stored fields stay', async () => {
    localStorage[KEY] = '{"fhr":"","other":1}'
    await openAs(OWNER, 'invoiceInfoConfig')
    expect(['开票人', '复核人（选填）', '收款人（选填）'].map(typed)).toEqual(['管理员', '', '管理员'])
    await fillIn({ [YINGMEI]: 'print@shop.cn' })
    expect(await told('保存')).toBe(SAVED)
    const names = { kpr: '管理员', fhr: '', skr: '管理员' }
    expect(stored(KEY)).toEqual({ ...names, yingmeiMail: 'print@shop.cn', deshiyunMail: '', other: 1 })
    // The mail addresses and the further field stay local. The value is compared as text, so the
    // order of its keys counts as well.
    expect(lastTo(SAVE)).toMatchObject({
      name: 'vovudoru_invoice_config',
      value: JSON.stringify({ merchantId: 1000101, ...names }),
    })
  })

  test('each rule is checked', async () => {
    await openAs(OWNER, 'invoiceInfoConfig')
    // Each wrong text must leave the storage untouched, and the right one then saves, so the next
    // row starts from a valid form. The limits are tried from both sides: ten 王 pass and eleven
    // fail, eight ^ pass and nine fail. The accepted mail text has words around the address, so
    // the pattern need not cover the whole field.
    for (const [name, wrong, said, right] of [
      ['开票人', ' ', '温馨提示: 开票人不能为空', '王'],
      ['开票人', '王'.repeat(11), '提示: 开票人过长', '王'.repeat(10)],
      ['复核人（选填）', '^'.repeat(9), '提示: 复核人过长', '^'.repeat(8)],
      ['收款人（选填）', 'a'.repeat(17), '提示: 收款人过长', ''],
      [YINGMEI, 'a@b.cn', '提示: 请输入正确的映美邮箱地址', 'to a@bb.cn now'],
      ['得实云打印机邮箱(选填)', 'none', '提示: 请输入正确的得实云邮箱地址', ''],
    ] as const) {
      const before = stored(KEY)
      await fillIn({ [name]: wrong })
      expect(await told('保存')).toBe(said)
      expect(stored(KEY)).toEqual(before)
      await fillIn({ [name]: right })
      expect(await told('保存')).toBe(SAVED)
    }
    // Under this organisation the limit is lower: seven 王 are refused where ten passed above.
    localStorage.orginfo = JSON.stringify({ orgid: SERVER_ENV.ORGIDNINGBO })
    await fillIn({ 开票人: '王'.repeat(7) })
    expect(await told('保存')).toBe('提示: 开票人过长')
  })

  test('invoices carry the new names although the server refuses them', async () => {
    await openAs(OWNER, 'invoiceInfoConfig')
    // The refusal concerns the server's copy alone. The local names are already replaced, the user
    // gets a general message, and the server's reason goes to the log.
    backend.answer(SAVE, { code: 1, msg: '系统繁忙' })
    await fillIn({ 开票人: '陈晨' })
    expect(await told('保存')).toBe('温馨提示: 保存失败')
    expect(issuerNames().kpr).toBe('陈晨')
    expect(logged().pop()).toMatchObject({ title: '开票人信息保存失败', description: '系统繁忙' })
  })
})

/*
 * Checks the wording and code tables around invoices: advice built from error texts, log levels,
 * type codes cut from strings, and terminals recognised by model or maker. The calls are plain
 * lookups, but some depend on state set beforehand: the signed-in platform decides which invoice
 * types exist, and deviceInfo in localStorage decides the maker.
 */
import { describe, expect, test } from 'vitest'
import { decodeFplxdm, invoiceDictionary, kvInvoiceOpFactory } from '@/invoiceGateway/invoiceDictionary'
import { posInfoService } from '@/invoiceGateway/posInfoService'
import { returnCode } from '@/invoiceGateway/returnCode'
import { signedInAs } from '../world'

const BUSY = '获取操作结果失败，请调用相应接口查询当前操作结果或稍后查询'

describe('advice', () => {
  test.each([
    ['invoiceError', '09D101:已超过单张发票开票金额限额[100000]', /^本次开票金额超出您的单张发票限额；\n您可以：\n1\)/],
    ['invoiceError', '错误 09D101:已超过单张发票开票金额限额', '错误 09D101:已超过单张发票开票金额限额'],
    ['invoiceError', '<b>税号</b>有误', 'b税号/b有误'],
    ['invoiceError', BUSY, /请联系后台维护人员协助解决。$/],
    ['queryDeviceError', BUSY, /请联系当地后台维护人员协助解决。$/],
    ['queryInvoiceDetailError', '09D106:没有找到指定的数据', /“发票管理”-->“网上申领”/],
    ['invoiceConfigPlatformQueryError', '查无数据(3)', /^您的开票设备查询未成功/],
    ['addCustomGoodsError', '<i>别的</i>', '<i>别的</i>'],
  ] as const)('%s of "%s"', (advisor, text, advice) => {
    // A plain string must equal the whole advice; a pattern need match just part of it, enough for
    // the long texts.
    expect(returnCode[advisor](text)).toEqual(typeof advice === 'string' ? advice : expect.stringMatching(advice))
  })

  test.each([
    ['00D103:发票已用完', '4'],
    ['已超过单张发票开票金额限额', '4'],
    ['00F101:税控盘不存在', '5'],
    ['注意：电子发票尚未生成', '5'],
  ])('"%s" is logged at level %s', (text, level) => expect(returnCode.getLogLevel(text)).toBe(level))
})

describe('the electronic special invoice', () => {
  test.each([
    ['1', ['004', '007', '025', '026'], ['026'], '增值税普通发票（电子）\n增值税专用发票（平推票）'],
    [
      '11',
      ['004', '007', '025', '026', '028'],
      ['028', '026'],
      '增值税普通发票（电子）\n增值税专用发票（平推票）\n增值税专用发票（电子）',
    ],
  ])('on platform %s', (platform, supported, chosen, lines) => {
    signedInAs('13800000001', { platform })
    expect(invoiceDictionary.hasSupportFplxArr()).toEqual(supported)
    // Codes such as 004 aren't integer-like keys, so objects keep them in insertion order and this
    // comparison checks the order too.
    expect(Object.keys(invoiceDictionary.fplxDic('C'))).toEqual(supported)
    // The run is cut in threes, 028, 026 and a leftover 9, which matches no type and drops out. On
    // platform 1 the 028 drops out as well.
    expect(kvInvoiceOpFactory.fplxStrToArr('0280269').map(({ fplxdm }) => fplxdm)).toEqual(chosen)
    // The lines follow an order of their own rather than that of the codes passed in.
    expect(kvInvoiceOpFactory.fplxHtml(['028', '004', '026'])).toBe(lines)
    expect(invoiceDictionary.fplxdmMapNameByType('028', 'C')).toBe('电子专票')
  })
})

test('a run of type codes is cut from its start', () => {
  expect(decodeFplxdm('02502')).toEqual(['025', '02'])
  expect([undefined, null, ''].map(decodeFplxdm)).toEqual([[], [], []])
})

test('an unknown style of names is the usual one', () => {
  expect(invoiceDictionary.fplxDic('X')).toEqual(invoiceDictionary.fplxDic('B'))
  expect(invoiceDictionary.fplxdmMapNameByType('007', 'X')).toBe('增值税平推普票')
})

test('a terminal is known by its model or its maker', () => {
  // The method is handed to map detached, so it has to work without its object as this.
  expect(['V1s', 'v1S', 'A930'].map(posInfoService.isSupportPos)).toEqual([true, false, false])
  localStorage.setItem('deviceInfo', '{"manufacturer":"LANDI"}')
  expect(posInfoService.isSupportPos('A930')).toBe(true)
})

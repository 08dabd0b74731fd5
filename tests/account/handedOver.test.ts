import { expect, test } from 'vitest'
import { backend, phone, seen, settled, signedInAs, startApp } from '../world'
import { logIn, showLogin } from './loginDialog'

const SYNC = '/api/posPlat/syn/posdevice'
const user = () => JSON.parse(localStorage.getItem('USER_MODEL_BD') ?? '{}')

async function startHandedOver(data: unknown): Promise<void> {
  phone.kept.setItem('native:jumpinfo', typeof data === 'string' ? data : JSON.stringify({ data }))
  await startApp()
  await settled()
}

test('another app hands a merchant of either platform over, in place of whoever was signed in', async () => {
  signedInAs('13800000002')
  localStorage.Account = '13800000002'
  await startHandedOver(1000101)
  expect(user()).toMatchObject({ name: '陈晨', isKV: '1', source: 'channelAuth' })
  expect(localStorage.getItem('jurStr')).toBeNull()
  expect(localStorage.Account).toBe('13800000002')
  expect(phone.kept.getItem('native:jumpinfo')).toBeNull()
  const { screens } = await import('@/ui/navigation')
  expect(screens.current?.name).toBe('naviInvoice')
  expect(backend.sentTo(SYNC)[0]!.fields).toMatchObject({
    deviceNo: '860000000000001',
    unionMerchantId: '1000101',
    terminalSymbol: '1',
    unionStoreId: '',
  })

  await startHandedOver('{"data":"800301"}')
  expect(user()).toMatchObject({
    merchantId: '800301',
    departID: 100,
    isKV: '0',
    name: '海风茶馆',
    channelId: 2,
    source: 'channelAuth',
    xml: { orgid: '1304221336041777' },
  })
  expect(JSON.parse(localStorage.orginfo)).toEqual({ orgid: '1304221336041777', orgname: '海风茶馆' })
})

test.each([
  [1000000, '/api/merchant/merchantSearchRe', true],
  [1000001, '/api/merchant/id/detail', false],
])('merchant %i is looked up at %s, and may not be found', async (id, path, isTold) => {
  signedInAs('13800000001')
  await startHandedOver(id)
  expect(backend.sentTo(path)).toHaveLength(1)
  expect(user()).toEqual({})
  expect(seen().includes('商户不存在')).toBe(isTold)
})

test.each(['{}', 'no JSON', ''])('%j hands nobody over', async (text) => {
  signedInAs('13800000001')
  await startHandedOver(text)
  expect(user().name).toBe('陈晨')
  expect(backend.sentTo(SYNC)).toEqual([])
})

test('whoever signs in while a merchant is being handed over stays', async () => {
  const answer = backend.hold('/api/merchant/id/detail')
  await startHandedOver(1000101)
  await showLogin()
  await logIn('13800000003')
  answer()
  await settled()
  expect(user().name).toBe('海风茶馆')
})

/*
 * Tests how a merchant grants, refuses and revokes access for other products, both in the dialog
 * that a push opens and from the list of authorisations. A push is delivered to the simulated
 * phone, the dialog is answered, and the updates that reached the back end are compared. Failed
 * and delayed answers show when the question has to stay open.
 */
import settings from 'virtual:settings'
import { describe, expect, test } from 'vitest'
import { arrivesAt, backend, lastTo, openScreen, pass, phone, seen, settled, tap } from '../world'
import { push, startAs } from './helpers'

const UPDATE = '/api/openplat/updateAuthStatus'
const GRANTED = '/api/openplat/getMerchantAuth'

const updates = () => backend.sentTo(UPDATE).map(({ fields }) => `${fields.appId} ${fields.status}`)
const isAsking = async () => (await import('@/ui/dialogs')).isDialogShown('authConfirmModal')

describe('a request by push', () => {
  // Status 1 grants and 2 refuses. Refusing the credit request is reported, refusing the invoicing
  // request sends nothing, and the back key sends nothing for either.
  test.each([
    ['协助开票授权', '确认授权', [`${settings.BizAppId} 1`]],
    ['协助开票授权', '取消授权', []],
    ['协助开票授权', 'back', []],
    ['征信授权', '确认授权', ['credit-app 1']],
    ['征信授权', '取消授权', ['credit-app 2']],
    ['征信授权', 'back', []],
  ])('%s answered with %s sends %j', async (name, button, sent) => {
    await startAs('13800000001')
    await push(name)
    expect(await isAsking()).toBe(true)
    if (button === 'back') phone.pressBack()
    else await tap(button)
    await settled()
    expect(updates()).toEqual(sent)
    expect(await isAsking()).toBe(false)
    expect(seen().includes('授权成功')).toBe(button === '确认授权')
  })

  // An employee is asked for neither, and a merchant is not asked when the invoicing push carries
  // a different `appId`.
  test.each([
    ['13800000002', '征信授权', {}],
    ['13800000002', '协助开票授权', {}],
    ['13800000001', '协助开票授权', { appId: 'another' }],
  ])('%s is not asked for %s %j', async (login, name, extras) => {
    await startAs(login)
    await push(name, extras)
    expect(await isAsking()).toBe(false)
  })

  test('a lost grant leaves the question open, and so does one that a newer request has overtaken', async () => {
    await startAs('13800000001')
    await push('协助开票授权')
    backend.fail(UPDATE)
    await tap('确认授权')
    expect(await isAsking()).toBe(true)

    backend.restore()
    // The answer to the grant is held back until a second push has replaced the question. When it
    // arrives it must not close the newer dialog, which has not been answered yet.
    const release = backend.hold(UPDATE)
    await tap('确认授权')
    await push('征信授权')
    release()
    await settled()
    expect(await isAsking()).toBe(true)
    expect(seen()).toContain('征信授权请求')
  })
})

test('a pending request is granted and revoked from the list', async () => {
  await startAs('13800000001')
  await openScreen('authList')
  async function decide(button: string, facts: string) {
    await tap('澈岭服务通')
    await arrivesAt('authDetail')
    expect(seen()).toContain(facts)
    await tap(button)
    await arrivesAt('authList')
    await pass(400)
  }
  // Both calls of `decide` start from the list and end there, so the second finds the product as
  // the first left it.
  await decide('授权', '授权内容： 业务员可通过')
  expect(lastTo('/api/merchant/updateAuthStatus')).toMatchObject({ id: '1', merchantId: '1000101', status: '1' })
  expect(seen()).toContain('授权了以下产品 澈岭服务通')
  await decide('解除授权', '授权时间： 2026-03-11 15:00')
  expect(seen()).toContain('待授权 澈岭服务通')
})

// A failed query must offer a retry instead of the text for an empty list, which would pass a
// network error off as a fact.
test('"none granted" is said only when the back end says so', async () => {
  await startAs('13800000001')
  backend.fail(GRANTED)
  await openScreen('authList')
  expect(seen()).not.toContain('你的账号未授权其他产品')
  backend.answer(GRANTED, { code: 0, result: [{ appId: 'a', authStatus: '1' }] })
  await tap('加载失败，点击重试')
  expect(seen()).toContain('你的账号未授权其他产品')
})

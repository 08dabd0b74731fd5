/*
 * Covers the support numbers offered to a merchant and how one is dialled. getChannelBdTel fetches
 * the numbers for the signed-in merchant, and offeredLines builds the visible list from what is
 * kept, with a built-in platform number to fall back on. What was kept belongs to the account, so
 * a change of account hides it.
 */
import { expect, test, vi } from 'vitest'
import { dial, getChannelBdTel, offeredLines, supportLines } from '@/merchant/supportLines'
import { beginSession } from '@/session/session'
import { backend, phone, settled, signedInAs, usePhone } from '../world'

const ASKED = '/api/merchant/merchantAppendInfo'
const PLATFORM = '400-000-0000'
const answer = (merchant_append: object) => backend.answer(ASKED, { code: 0, result: { merchant_append } })
const numbers = () => offeredLines().map(({ name, number }) => `${name} ${number}`)

test('signed out there is the number of the platform alone, and nothing is asked', async () => {
  await getChannelBdTel()
  expect(backend.sent).toEqual([])
  expect(numbers()).toEqual([`平台客服 ${PLATFORM}`])
})

test("the merchant's numbers survive a failure, and go with the account", async () => {
  signedInAs('13800000001')
  // One number comes as a number and the others as text; both kinds must end up in the list alike.
  answer({ exclusiveSupportTel: 13900000021, agentSupportTel: '1234567', platformSupportTel: '400-111-1111' })
  await getChannelBdTel()
  expect(backend.sentTo(ASKED)[0]!.fields).toMatchObject({ merchantId: '1000101', isMid: '1' })
  // The agent's number is kept but doesn't appear among the offered lines.
  expect(supportLines().agentSupportTel).toBe('1234567')
  expect(numbers()).toEqual(['专属客服 13900000021', '平台客服 400-111-1111'])

  backend.fail(ASKED)
  await getChannelBdTel()
  // After a failed request the exclusive number stays, while the platform's goes back to the
  // built-in one.
  expect(numbers()).toEqual(['专属客服 13900000021', `平台客服 ${PLATFORM}`])

  signedInAs('13800000003')
  expect(numbers()).toEqual([`平台客服 ${PLATFORM}`])
  // The backend still fails here, so the second account must not inherit the first one's number.
  await getChannelBdTel()
  expect(numbers()).toEqual([`平台客服 ${PLATFORM}`])
})

test('a reply that comes after the sign-out is nobody’s', async () => {
  signedInAs('13800000001')
  answer({ exclusiveSupportTel: '13900000099' })
  const release = backend.hold(ASKED)
  const asking = getChannelBdTel()
  beginSession()
  release()
  await asking
  expect(numbers()).not.toContain('专属客服 13900000099')
})

test('iOS dials through the native part, the others by a link', async () => {
  const opened = vi.spyOn(location, 'assign').mockImplementation(() => {})
  dial('0574-00000022')
  expect(opened).toHaveBeenCalledWith('tel:0574-00000022')
  usePhone({ platform: 'IOS' })
  dial('0574-00000022')
  await settled()
  expect(phone.callsOf('AppVersion.callLocalPhone')).toEqual([{ arguments: ['0574-00000022'] }])
  // Still one call in total, so the iOS dial didn't open the link as well.
  expect(opened).toHaveBeenCalledTimes(1)
})

/*
 * Settles two requests of one merchant while another is signed in. Each settle function must keep
 * to the merchant it was made for, so the 3.00 stays and the first list ends empty.
 */
import { expect, test } from 'vitest'
import { rememberedRequest, unsettledRequests } from '@/session/unsettled'
import { signedInAs } from '../world'

test("late results settle their own merchant's requests, and leave those of the next one", () => {
  const stored = () => unsettledRequests().about('refund')
  const remember = (amount: string) => rememberedRequest('refund').add(amount)
  signedInAs('13800000001')
  const settlements = [remember('1.00'), remember('2.00')]
  signedInAs('13800000003')
  remember('3.00')
  for (const settle of settlements) {
    settle(false)
    expect(stored()).toMatchObject([{ amount: '3.00' }])
  }
  signedInAs('13800000001')
  expect(stored()).toEqual([])
})

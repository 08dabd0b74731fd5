/*
 * Signs two merchants in by turns and checks that one key keeps a separate record per merchant,
 * read and written by default for whoever is signed in.
 */
import { expect, test } from 'vitest'
import { ownRecord } from '@/session/ownRecord'
import { signedInAs } from '../world'

test('each merchant finds his own record again, also one that was written after he had signed out', () => {
  const orders = ownRecord<{ ids: string[] }>('collectedOrders')
  signedInAs('13800000001')
  orders.set({ ids: ['a'] })
  signedInAs('13800000003')
  expect(orders.get()).toEqual({})
  orders.set({ ids: ['b'] })
  expect(orders.get(1000101)).toEqual({ ids: ['a'] })
  orders.set({ ids: ['a', 'late'] }, 1000101)
  expect(orders.get()).toEqual({ ids: ['b'] })
  orders.remove()
  expect(orders.get()).toEqual({})

  localStorage.removeItem('USER_MODEL_BD')
  expect(orders.get()).toEqual({})
  // This login reads what 13800000001 stored, so both belong to merchant 1000101.
  signedInAs('13800000002')
  expect(orders.get()).toEqual({ ids: ['a', 'late'] })
})

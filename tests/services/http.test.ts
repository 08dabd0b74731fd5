/*
 * Checks that importing the http module supplies `Object.fromEntries` where it is missing.
 */
import { expect, test, vi } from 'vitest'

test('old web views get what the phone needs to send anything', async () => {
  const own = Object.getOwnPropertyDescriptor(Object, 'fromEntries')!
  Reflect.deleteProperty(Object, 'fromEntries')
  vi.resetModules()
  await import('@/services/backend/http')
  const given = (Object as any).fromEntries
  // Restored before `expect` runs, because the test runner uses the same `Object`.
  Object.defineProperty(Object, 'fromEntries', own)
  expect(
    given(
      new Map([
        ['a', 1],
        ['b', 2],
      ]),
    ),
  ).toEqual({ a: 1, b: 2 })
})

import { afterEach, beforeEach, vi } from 'vitest'
import { newWorld } from './world'

newWorld()

beforeEach(() => {
  localStorage.clear()
  newWorld()
})

// The app's timers mustn't reach into the next test, where they would act for another account.
const timers = new Set<NodeJS.Timeout>()
const { setTimeout } = globalThis
globalThis.setTimeout = ((...given: Parameters<typeof setTimeout>) => {
  const timer = setTimeout(...given)
  timers.add(timer)
  return timer
}) as typeof setTimeout
afterEach(() => {
  vi.useRealTimers()
  timers.forEach(clearTimeout)
  timers.clear()
})

import { afterAll, afterEach, beforeEach, vi } from 'vitest'
import { newWorld } from './world'

newWorld()

beforeEach(() => {
  localStorage.clear()
  newWorld()
})

afterEach(() => {
  vi.useRealTimers()
})

// The app's timers mustn't outlive the page that they work on, which ends with the file.
const timers = new Set<NodeJS.Timeout>()
const { setTimeout } = globalThis
globalThis.setTimeout = ((...given: Parameters<typeof setTimeout>) => {
  const timer = setTimeout(...given)
  timers.add(timer)
  return timer
}) as typeof setTimeout
afterAll(() => timers.forEach(clearTimeout))

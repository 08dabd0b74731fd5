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

// The top bars of an app that has just started measure themselves for a while, and need their window for it.
afterAll(() => new Promise((resolve) => setTimeout(resolve, 350)))

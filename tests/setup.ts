import { afterEach, beforeEach, vi } from 'vitest'
import { newWorld } from './world'

newWorld()

beforeEach(() => {
  localStorage.clear()
  newWorld()
})

afterEach(() => {
  vi.useRealTimers()
})

import { afterEach, beforeEach, vi } from 'vitest'
import { newWorld, stopApp } from './world'

newWorld()

beforeEach(() => {
  localStorage.clear()
  newWorld()
})

afterEach(async () => {
  await stopApp()
  vi.useRealTimers()
})

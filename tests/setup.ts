/*
 * Clears localStorage and builds a new world before each test, then stops the app.
 */
import { afterEach, beforeEach, vi } from 'vitest'
import { newWorld, stopApp } from './world'

newWorld()

beforeEach(() => {
  localStorage.clear()
  newWorld()
  vi.spyOn(console, 'debug').mockImplementation(() => {})
})

afterEach(async () => {
  await stopApp()
  vi.useRealTimers()
})

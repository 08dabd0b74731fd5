import { LocalStore } from '@/platform/LocalStore'

const LAST = 'lastValidMessageTimestamp'
const SECONDS_APART = 120

/**
 * Throttles message alerts by arrival time (in milliseconds). A stored time in the future comes from a corrected clock
 * and is ignored, or it would block all alerts until then.
 */
export function checkMessageTimeInterval(arrived: number): boolean {
  const now = Math.round(arrived / 1000)
  const since = now - Number(LocalStore.get(LAST, '-Infinity'))
  if (since >= 0 && since <= SECONDS_APART) return false
  LocalStore.set(LAST, now)
  return true
}

import { LocalStore } from '@/platform/LocalStore'

const LAST = 'lastValidMessageTimestamp'
const SECONDS_APART = 120

/**
 * Lets a message that arrived at this moment (in milliseconds) ask for attention unless another one just did. A last
 * time in the future comes from a clock that was corrected since, and would silence everything until then.
 */
export function checkMessageTimeInterval(arrived: number): boolean {
  const now = Math.round(arrived / 1000)
  const since = now - Number(LocalStore.get(LAST, '-Infinity'))
  if (since >= 0 && since <= SECONDS_APART) return false
  LocalStore.set(LAST, now)
  return true
}

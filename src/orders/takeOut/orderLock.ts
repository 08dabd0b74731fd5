import { shallowReactive } from 'vue'

/**
 * An order is locked from the moment an operation is sent. A refusal unlocks it. After a success or a lost response
 * the screen is outdated, so the lock stays until a load that began after that response has succeeded.
 */
const locks = shallowReactive(new Map<string, { isAnswered: boolean }>())

export const isLocked = (unionOrderId: string) => locks.has(unionOrderId)

export function lockOrder(unionOrderId: string) {
  const lock = { isAnswered: false }
  locks.set(unionOrderId, lock)
  return {
    unlock: () => void locks.delete(unionOrderId),
    keepUntilLoaded: () => void (lock.isAnswered = true),
  }
}

/** Take this before the order is loaded, and call the result when the load has succeeded. */
export function unlockAfterLoad(unionOrderId: string): () => void {
  const lock = locks.get(unionOrderId)
  const wasAnswered = lock?.isAnswered
  return () => void (wasAnswered && locks.get(unionOrderId) === lock && locks.delete(unionOrderId))
}

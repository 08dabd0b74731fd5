import { shallowRef, watchEffect } from 'vue'

/** The priority of back-key handlers when several things are open. */
export const BackKeyPriority = { dialog: 200, sheet: 300, popup: 400, overlay: 500 }

const takers: { level: number; take: () => void }[] = []

/** The number of registered back-key handlers. */
export const backKeyHandlerCount = shallowRef(0)

/** Registers a back-key handler until the returned function is called. */
export function takeBackKey(level: number, take: () => void): () => void {
  const taker = { level, take }
  const above = takers.findIndex((other) => other.level > level)
  takers.splice(above < 0 ? takers.length : above, 0, taker)
  backKeyHandlerCount.value = takers.length
  return () => {
    const at = takers.indexOf(taker)
    if (at >= 0) takers.splice(at, 1)
    backKeyHandlerCount.value = takers.length
  }
}

/** Takes the back key whenever `isOpen` holds, until the calling component is unmounted. */
export function takeBackKeyWhile(isOpen: () => boolean, level: number, take: () => void): void {
  watchEffect((onCleanup) => {
    if (isOpen()) onCleanup(takeBackKey(level, take))
  })
}

/** Calls the handler with the highest priority; false when there is none. */
export function pressBackKey(): boolean {
  const top = takers[takers.length - 1]
  top?.take()
  return !!top
}

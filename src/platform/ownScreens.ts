// Android pauses the app under every native screen, also under those that the app opens itself: the scanner, the
// camera, a payment, a permission question. Such a pause doesn't mean that the user has left the app.

/** A screen that opens without a reply covers the app within this time. */
const OPENING_MS = 3000

let unanswered = 0
let expectedUntil = 0

/** Marks a native call that shows a screen until it answers. */
export async function inOwnScreen<T>(call: () => Promise<T>): Promise<T> {
  unanswered++
  try {
    return await call()
  } finally {
    unanswered--
  }
}

/** Marks a native call that answers before its screen is there. */
export const expectOwnScreen = () => void (expectedUntil = Date.now() + OPENING_MS)
export const expectNoOwnScreen = () => void (expectedUntil = 0)

export const isOwnScreenUp = () => unanswered > 0 || Date.now() < expectedUntil

import { reactive, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { BackKeyPriority, takeBackKey } from './backKey'

const CANCEL_AFTER_MS = 10_000

interface Holder {
  text: MaybeRefOrGetter<string>
  cancel: { value: (() => void) | undefined }
  release: () => void
}

const holders = shallowRef<Holder[]>([])

/** The one loading overlay: it shows while anybody holds it, with the newest text. */
export const overlay = reactive({
  get shown() {
    return holders.value.length > 0
  },
  get text() {
    return holders.value.map(({ text }) => toValue(text)).find(Boolean) ?? ''
  },
  /** Set while the overlay offers "取消". */
  get cancel() {
    return holders.value.map(({ cancel }) => cancel.value).find(Boolean)
  },
})

/**
 * Shows the overlay until the returned function is called. For a single request use `ask` with `loading`.
 * With `onCancel` the overlay offers "取消" after 10 s.
 */
export function holdLoading(text: MaybeRefOrGetter<string> = '', onCancel?: () => void): () => void {
  const cancel = shallowRef<() => void>()
  const timer = onCancel && setTimeout(() => (cancel.value = onCancel), CANCEL_AFTER_MS)
  const releaseBackKey = takeBackKey(BackKeyPriority.overlay, () => overlay.cancel?.())
  const release = () => {
    clearTimeout(timer)
    releaseBackKey()
    holders.value = holders.value.filter((holder) => holder.release !== release)
  }
  holders.value = [{ text, cancel, release }, ...holders.value]
  return release
}

/** Shows the overlay while a chain of requests runs. */
export async function withLoading<T>(text: MaybeRefOrGetter<string>, act: () => Promise<T>): Promise<T> {
  const release = holdLoading(text)
  try {
    return await act()
  } finally {
    release()
  }
}

/** Releases every holder. Only a sign-out does this. */
export const dropLoading = () => holders.value.forEach(({ release }) => release())

import { onUnmounted } from 'vue'

const details = new Set<(fpqqlsh: string) => void>()

/** For the controller of an application's detail: it hears of every new photo for as long as it is built. */
export function onPhotoStored(listener: (fpqqlsh: string) => void): void {
  details.add(listener)
  onUnmounted(() => details.delete(listener))
}

/** Reloads the tax-office application with this serial number, if its detail is open. */
export const getDetail = (fpqqlsh: string) => details.forEach((listener) => listener(fpqqlsh))

import { shallowRef } from 'vue'
import { LocalStore } from '@/platform/LocalStore'

const KEY = 'fpqqlshArray'
const MOST = 100

function stored(): string[] {
  const serials = LocalStore.getObject(KEY)
  return Array.isArray(serials) ? serials : []
}

/** The serial numbers of the invoices that were opened on this phone, the oldest first. They survive a logout. */
export function openedMarks() {
  const fpqqlshArray = shallowRef(stored())
  return {
    isOpened: (fpqqlsh: string) => fpqqlshArray.value.includes(fpqqlsh),
    saveFpqqlsh(fpqqlsh: string): void {
      const serials = stored()
      if (serials.includes(fpqqlsh)) return
      fpqqlshArray.value = [...serials.slice(serials.length < MOST ? 0 : MOST / 2), fpqqlsh]
      LocalStore.setObject(KEY, fpqqlshArray.value)
    },
  }
}

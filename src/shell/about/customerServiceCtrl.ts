import { shallowRef, watchEffect } from 'vue'
import { offeredLines, PLATFORM_SUPPORT_TEL } from '@/merchant/supportLines'
import { onEnter } from '@/ui/navigation'

export function customerServiceCtrl() {
  const lines = shallowRef<ReturnType<typeof offeredLines>>([])
  const read = () => void (lines.value = offeredLines())
  // The numbers can arrive while the screen is open, and belong to another account at the next visit.
  watchEffect(read)
  onEnter(read)
  return { lines, PLATFORM_SUPPORT_TEL }
}

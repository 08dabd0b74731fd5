import { shallowRef } from 'vue'
import { dial, offeredLines, PLATFORM_SUPPORT_TEL } from '@/merchant/supportLines'
import { onBeforeEnter } from '@/ui/navigation'

export function customerServiceCtrl() {
  const lines = shallowRef(offeredLines())
  onBeforeEnter(() => (lines.value = offeredLines()))
  return { lines, dial, PLATFORM_SUPPORT_TEL }
}

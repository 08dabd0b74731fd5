import { go } from '@/ui/navigation'

/** Opens the home tab. */
export const jumpToIndex = () => go('tab.dash')

import { go } from '@/ui/navigation'

/** To the home tab, from where a road ends. */
export const jumpToIndex = () => go('tab.dash')

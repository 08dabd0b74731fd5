import { back, onEnter } from '@/ui/navigation'

/**
 * For a controller: goes back when its screen was opened by its address, without the account or the parameters that
 * it needs. Otherwise runs `enter` at each entry.
 */
export const leaveUnless = (holds: () => unknown, enter?: () => unknown) =>
  onEnter(() => (holds() ? enter?.() : back()))

/*
 * Installs the app-wide handlers for screens, keys and taps, then starts the device work. The
 * message listeners are handed over before `deviceReady`, because that may already resume push.
 */
import { onFirstPushStart } from '@/push/pushSwitch'
import { countPage } from '@/services/analytics'
import { keepFieldInSight } from '@/ui/keyboard'
import { onScreenEntered } from '@/ui/navigation'
import { guardTaps } from '@/ui/tapGuard'
import { handleBackButton } from './backButton'
import { deviceReady } from './deviceReady'
import { listenToMessages } from './pushDispatch'

/** Runs once, after the first paint. */
export function start(): void {
  onScreenEntered(countPage)
  handleBackButton()
  keepFieldInSight()
  guardTaps()
  onFirstPushStart(listenToMessages)
  deviceReady()
}

import { handleBackButton } from './backButton'
import { deviceReady } from './deviceReady'

/** Runs once, behind the first picture. */
export function start(): void {
  handleBackButton()
  deviceReady()
}

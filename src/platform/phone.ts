import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'
import { Keyboard } from '@capacitor/keyboard'
import { StatusBar, Style } from '@capacitor/status-bar'
import { hasNativeSide } from './native'
import { expectNoOwnScreen, isOwnScreenUp } from './ownScreens'

/** The device information, as it is stored and sent to the back end. */
export interface DeviceInfo {
  model: string
  version: string
  manufacturer: string
  imsi?: string
  msisdn?: string
}

export async function askDeviceInfo(): Promise<DeviceInfo> {
  const { model, osVersion, manufacturer, ...more } = await Device.getInfo()
  const { imsi, msisdn } = more as Partial<DeviceInfo>
  return { model, version: osVersion, manufacturer, imsi, msisdn }
}

export const askAppVersion = async () => (await App.getInfo()).version

export const exitApp = () => void App.exitApp().catch(() => {})

export const vibrate = (ms: number) => void navigator.vibrate?.(ms)

/** The returned function stops it. */
export function onResume(act: () => void): () => void {
  const listener = App.addListener('resume', act)
  return () => void listener.then((handle) => handle.remove()).catch(() => {})
}

/** The user leaves the app. A pause under a native screen that the app opened itself isn't that. */
export function onDeparture(act: () => void): void {
  void App.addListener('pause', () => isOwnScreenUp() || act())
  onResume(expectNoOwnScreen)
}

/** A listener turns off the phone's default handling of the back key. */
export const onBackButton = (act: () => void) => void App.addListener('backButton', act)

/** The page stays where it is when the keyboard opens, and the bars look as the phone has them. */
export function setUpKeyboardAndStatusBar(): void {
  if (!hasNativeSide()) return
  if (Capacitor.isPluginAvailable('Keyboard')) {
    Keyboard.setAccessoryBarVisible({ isVisible: false }).catch(() => {})
    Keyboard.setScroll({ isDisabled: true }).catch(() => {})
  }
  if (Capacitor.isPluginAvailable('StatusBar')) StatusBar.setStyle({ style: Style.Default }).catch(() => {})
}

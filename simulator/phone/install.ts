// Turns mouse events into touch events: parts of the app listen only to those.
import '@vant/touch-emulator'
import { displayIn } from './display.ts'
import { createPhone, type Phone } from './phone.ts'
import type { PhonePlatform } from './plugin.ts'
import { isWebView, webViewIn } from './webView.ts'

/**
 * The same phone object is visible in the app's window and in a web view's frame.
 */
declare global {
  interface Window {
    simulatedPhone: Phone
  }
}

/**
 * Without a stored setting the object is empty, so platform and model stay undefined and
 * createPhone's defaults apply.
 */
const { platform, model } = JSON.parse(localStorage.getItem('simulated-phone') ?? '{}') as {
  platform?: PhonePlatform
  model?: string
}
const isInWebView = isWebView(window)
// A packaged page takes the phone of the window around it, so both share its listeners, calls and
// storage.
window.simulatedPhone = isInWebView
  ? window.parent.simulatedPhone
  : createPhone({ platform, model, kept: localStorage, display: displayIn(document), openWebView: webViewIn(document) })
window.simulatedPhone.install(window, { isInWebView })

/*
 * Plays the native side for one or more windows. Code in a window reaches a plugin method through
 * nativePromise or nativeCallback; both end in call, which logs the call and prefers a reply set
 * by answer or answerAction to the plugin's own method. Events run the other way: a plugin, or a
 * control such as toBackground, uses emit, which calls the listeners that addListener stored.
 * Windows given to install share one listener map, call log and kept storage. While a web view is
 * open, the app below it hears no events of the App plugin.
 */
import { createAlipayApp } from './alipayApp.ts'
import { createCustomer } from './customer.ts'
import type { Display } from './display.ts'
import type { PhonePlatform, Inside, Method, Plugin } from './plugin.ts'
import { alipay } from './plugins/alipay.ts'
import { App } from './plugins/App.ts'
import { AppVersion } from './plugins/AppVersion.ts'
import { BarcodeScanner } from './plugins/BarcodeScanner.ts'
import { Camera } from './plugins/Camera.ts'
import { CapacitorCookies } from './plugins/CapacitorCookies.ts'
import { CapacitorSQLite } from './plugins/CapacitorSQLite.ts'
import { Device } from './plugins/Device.ts'
import { Filesystem } from './plugins/Filesystem.ts'
import { FileTransfer } from './plugins/FileTransfer.ts'
import { JPush } from './plugins/JPush.ts'
import { MobileStatistics } from './plugins/MobileStatistics.ts'
import { NativePreferences } from './plugins/NativePreferences.ts'
import { SecureStorage } from './plugins/SecureStorage.ts'
import { Wechat } from './plugins/Wechat.ts'
import { createPrinter } from './printer.ts'
import type { OpenWebView, WebView } from './webView.ts'

const PLUGINS: Record<string, Plugin> = {
  alipay,
  App,
  AppVersion,
  BarcodeScanner,
  Camera,
  CapacitorCookies,
  CapacitorSQLite,
  Device,
  FileTransfer,
  Filesystem,
  JPush,
  MobileStatistics,
  NativePreferences,
  SecureStorage,
  Wechat,
}

/** The methods that answer through a callback, any number of times. */
const CALLBACK_METHODS = ['bluetoothList']

export interface NativeCall {
  plugin: string
  method: string
  options: unknown
}

/**
 * isInWebView tells which window added the listener: emit uses it to pass over the covered app,
 * and closing the view uses it to drop that page's listeners.
 */
interface Listener {
  plugin: string
  event: string
  hear: (data: unknown) => void
  isInWebView: boolean
}

interface Options {
  platform?: PhonePlatform
  model?: string
  kept?: Inside['kept']
  /** Without one, native screens are over at once. */
  display?: Display
  /** Without one, packaged pages aren't shown. */
  openWebView?: OpenWebView
}

/**
 * The app's native side, played through the same bridge that Capacitor uses on a phone: installed into a window before the app
 * loads, it answers the plugins' calls and sends their events.
 */
export function createPhone({
  platform = 'ANDROID',
  model = 'MI 9',
  kept = memory(),
  display = async () => false,
  openWebView,
}: Options = {}) {
  const listeners = new Map<string, Listener>()
  // Replacement replies by "plugin.method", tried before the plugin's own method; a later one for
  // the same name takes the earlier one's place.
  const answers = new Map<string, Method>()
  const calls: NativeCall[] = []
  // Holds a single watcher: onCall replaces it, and it is told of a call before the method runs.
  let watch = (_call: NativeCall) => {}
  let lastId = 0
  let webView: WebView | undefined
  const printer = createPrinter()
  const customer = createCustomer()
  const alipayApp = createAlipayApp()

  const emit = (plugin: string, event: string, data: unknown = {}) => {
    for (const listener of listeners.values()) {
      // A covered app is paused already, and gets no key or app-switch events.
      const isCovered = plugin === 'App' && !!webView && !listener.isInWebView
      // An event that no listener matches is lost: nothing is queued for one added later.
      if (listener.plugin === plugin && listener.event === event && !isCovered) listener.hear(data)
    }
  }

  function openPackagedPage(address: string, title: string): void {
    // A second page can't open while one is showing, and without openWebView the app isn't paused
    // either.
    if (!openWebView || webView) return
    // The pause must go out before webView is set, since from then on emit withholds App events
    // from the covered app.
    emit('App', 'pause')
    webView = openWebView(address, title, () => {
      // Clearing webView first lets the resume below reach the app. The page's listeners are
      // dropped before it too, so that the removed frame doesn't hear it.
      webView = undefined
      for (const [id, { isInWebView }] of listeners) if (isInWebView) listeners.delete(id)
      emit('App', 'resume')
    })
  }

  const plugins = Object.entries(PLUGINS).map(([name, plugin]) => {
    // Each plugin gets its own emit, bound to its name in PLUGINS, so its events go only to
    // listeners of that plugin.
    const inside: Inside = {
      platform,
      model,
      kept,
      printer,
      customer,
      alipayApp,
      display,
      openPackagedPage,
      // Sends the pause at once and the resume when the returned function runs; a plugin that
      // doesn't run it leaves the app paused.
      leaveApp() {
        emit('App', 'pause')
        return () => emit('App', 'resume')
      },
      emit: (event, data) => emit(name, event, data),
    }
    return [name, plugin(inside)] as const
  })
  const methods = Object.fromEntries(plugins)

  const call = async (plugin: string, method: string, options: unknown, hear?: (data: unknown) => void) => {
    const told = { plugin, method, options }
    // Logged before the method is looked up, so calls that fail or find no method show up as well.
    // As call is async, a plugin's throw reaches the app as a rejected promise.
    calls.push(told)
    watch(told)
    const answer = answers.get(`${plugin}.${method}`) ?? methods[plugin]?.[method]
    if (!answer) throw new Error(`${plugin}.${method} isn't there on this phone`)
    return answer(options, hear)
  }

  return {
    platform,
    model,
    kept,
    printer,
    customer,
    alipayApp,
    calls,
    /** The arguments of each call of one method, such as "AppVersion.copy". */
    callsOf: (name: string) => calls.filter((c) => `${c.plugin}.${c.method}` === name).map((c) => c.options as any),
    onCall: (listener: typeof watch) => void (watch = listener),
    /** Answers one method differently, such as "Device.getInfo": with a reply, or with what a function gives. */
    answer(name: string, reply: unknown): void {
      answers.set(name, typeof reply === 'function' ? (reply as () => unknown) : () => reply)
    },
    /** Answers an action of the app's own native part with a text, or by what a function makes of its arguments. */
    answerAction(action: string, reply: string | ((...args: any[]) => string | Promise<string>)): void {
      // The function gets the action's arguments spread out, and its text is wrapped in the shape
      // that AppVersion gives: a reply of 'granted' arrives as { value: 'granted' }.
      answers.set(`AppVersion.${action}`, async (options: { arguments: unknown[] }) => ({
        value: typeof reply === 'function' ? await reply(...options.arguments) : reply,
      }))
    },
    emit,
    // With a web view open, the key steps back in its page and the app gets no event.
    pressBack: () => (webView ? webView.back() : emit('App', 'backButton', { canGoBack: false })),
    toBackground: () => emit('App', 'pause'),
    toForeground: () => emit('App', 'resume'),
    /** Kills the app: it gets no more events. */
    killApp: () => listeners.clear(),

    install(window: any, { isInWebView = false } = {}): void {
      // Capacitor tells the platform by these two objects, so leftovers go before the one for this
      // platform is set.
      delete window.androidBridge
      delete window.webkit
      if (platform === 'ANDROID') window.androidBridge = {}
      if (platform === 'IOS') window.webkit = { messageHandlers: { bridge: {} } }
      // With 'HTML' neither object is there and no plugins are announced, so Capacitor finds
      // itself in a plain browser.
      if (platform === 'HTML') return
      // Capacitor builds each plugin's methods from these headers. The rtype decides the way in:
      // 'promise' leads to nativePromise, 'callback' to nativeCallback.
      const headers = plugins.map(([name, methods]) => ({
        name,
        methods: [
          { name: 'addListener', rtype: 'callback' },
          ...['removeListener', ...Object.keys(methods)].map((method) => ({
            name: method,
            rtype: CALLBACK_METHODS.includes(method) ? 'callback' : 'promise',
          })),
        ],
      }))
      window.Capacitor = Object.assign(window.Capacitor ?? {}, {
        PluginHeaders: headers,
        nativePromise(plugin: string, method: string, options: any) {
          if (method !== 'removeListener') return call(plugin, method, options ?? {})
          // callbackId is the id that nativeCallback returned for addListener; an unknown one
          // changes nothing.
          listeners.delete(options.callbackId)
          return Promise.resolve()
        },
        async nativeCallback(plugin: string, method: string, options: any, hear: (data: unknown) => void) {
          // Ids count up across the windows, "1", "2" and so on, so a frame's listener can't
          // overwrite one of the app's in the shared map.
          const id = String(++lastId)
          if (method === 'addListener') listeners.set(id, { plugin, event: options.eventName, hear, isInWebView })
          else await call(plugin, method, options, hear)
          return id
        },
      })
    },
  }
}

export type Phone = ReturnType<typeof createPhone>

/**
 * Storage that lasts as long as the phone object. Like localStorage it gives null for a missing
 * key, which the plugins' checks rely on.
 */
function memory(): Inside['kept'] {
  const values = new Map<string, string>()
  return {
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => void values.set(key, value),
    removeItem: (key) => void values.delete(key),
  }
}

import { readFileSync } from 'node:fs'

const SCRIPT = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'

/** Plays the native side of the bridge script. Runs in the page, so it uses nothing newer than Chromium 64. */
function answerMessages() {
  const page = window as any
  const { PluginHeaders, nativePromise, nativeCallback } = page.Capacitor
  const find = (all: any[], wanted: string) => all.find(({ name }) => name === wanted)

  /** The plugin `CapacitorHttp`: the script hands it what the page posts with `fetch`. */
  async function post({ url, method, headers, data }: any) {
    const response: Response = await page.CapacitorWebFetch(url, { method, headers, body: data })
    const type = response.headers.get('Content-Type') || ''
    const body = await (type.startsWith('application/json') ? response.json() : response.text())
    return { url, status: response.status, headers: { 'Content-Type': type }, data: body }
  }

  function postMessage(text: string): void {
    const { callbackId, pluginId, methodName, options } = JSON.parse(text)
    const answer = (result: object) => page.Capacitor.fromNative(JSON.parse(JSON.stringify({ callbackId, ...result })))
    const succeed = (data: unknown) => answer({ success: true, data })
    const fail = ({ message, data }: any) => answer({ success: false, error: { message, data } })
    if (pluginId === 'CapacitorHttp') post(options).then(succeed, fail)
    else if (find(find(PluginHeaders, pluginId).methods, methodName).rtype === 'promise')
      nativePromise(pluginId, methodName, options).then(succeed, fail)
    else nativeCallback(pluginId, methodName, options, succeed)
  }

  Object.assign(page, {
    androidBridge: { postMessage },
    Capacitor: { PluginHeaders, Plugins: {} },
    CapacitorHttpAndroidInterface: { isEnabled: () => true },
    WEBVIEW_SERVER_URL: `${location.origin}/app`,
  })
}

/** Puts the bridge script of Capacitor's Android app between the page and the simulated phone, which is there already. */
export const capacitorBridge = () => `if (location.host) { (${answerMessages})(); ${readFileSync(SCRIPT, 'utf8')} }`

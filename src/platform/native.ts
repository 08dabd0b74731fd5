import { Capacitor, registerPlugin } from '@capacitor/core'

export type Platform = 'IOS' | 'ANDROID' | 'HTML'

/** "HTML" is a plain browser: there is no native side, and what it would answer never comes. */
export function platform(): Platform {
  const name = Capacitor.getPlatform()
  return name === 'android' ? 'ANDROID' : name === 'ios' ? 'IOS' : 'HTML'
}

export const hasNativeSide = () => platform() !== 'HTML'

/** The actions of the app's own native part, with their arguments. */
interface NativeActions {
  getUUID: []
  getAccessCoarseLocation: [] | [1]
  writeStoragePermisson: []
  setOrGetLocalstorage: ['set', string, string] | ['get' | 'delete', string]
  getMerchantPubkey: [needReUpload: unknown]
  openBrowserWithUrl: [address: string, title: string]
  openOuterUrl: [address: string]
  openThirdApp: [app: Record<string, unknown>]
  openDownLoadPage: [address: string]
  callLocalPhone: [number: string]
  copy: [text: string]
  bluetoothHasConnect: ['1']
  openTxmcc: [merchantId: unknown, department: string, merchantName: string]
}

type AppVersion = Record<string, (options: { arguments: unknown[] }) => Promise<{ value?: unknown }>>
const plugin = registerPlugin<AppVersion>('AppVersion')

export const NativeBridge = {
  /** Resolves with the reply's text and rejects when the action fails. Without a native side it never settles. */
  async ask<A extends keyof NativeActions>(action: A, ...args: NativeActions[A]): Promise<string> {
    if (!hasNativeSide()) return new Promise(() => {})
    const { value } = (await plugin[action]({ arguments: args })) ?? {}
    return typeof value === 'string' ? value : value === undefined ? '' : JSON.stringify(value)
  },

  /** For the actions whose reply nobody waits for. */
  tell<A extends keyof NativeActions>(action: A, ...args: NativeActions[A]): void {
    NativeBridge.ask(action, ...args).catch(() => {})
  },
}

/** A record out of a text from outside, or nothing when the text isn't the JSON of one. */
export function readRecord<T = Record<string, any>>(text: string | undefined): T | undefined {
  try {
    const value = JSON.parse(text ?? '')
    return value !== null && typeof value === 'object' && !Array.isArray(value) ? value : undefined
  } catch {
    return undefined
  }
}

type PhonePermission = 'reject_permission' | 'reject_no_ask'

export interface Refusal {
  refused: PhonePermission
}

const refusal = (reply: string): Refusal | undefined =>
  reply === 'reject_permission' || reply === 'reject_no_ask' ? { refused: reply } : undefined

/** The phone's id, or how the user refused it: a refusal must never pass for an id. */
export async function askDeviceId(): Promise<{ id: string } | Refusal> {
  const id = await NativeBridge.ask('getUUID')
  return refusal(id) ?? { id }
}

/** Whether the app may write files outside its own folder. */
export async function askStorage(): Promise<{ granted: true } | Refusal> {
  return refusal(await NativeBridge.ask('writeStoragePermisson')) ?? { granted: true }
}

import { Capacitor, registerPlugin } from '@capacitor/core'
import { isRecord } from '@/ui/values'
import { delay } from '@/ui/waiting'
import { expectNoOwnScreen, expectOwnScreen, inOwnScreen } from './ownScreens'

export type Platform = 'IOS' | 'ANDROID' | 'HTML'

/** "HTML" is a plain browser: there is no native side. */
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
  cashierScanForPay: [envelope: object]
  cashierQRCodeForPay: [envelope: object]
  refundPayQRCode: [envelope: object]
  switchSimkeyInvoice: [invoice: object]
  switchRedSimkeyInvoice: [invoice: object]
  /** Without an invoice it prints the one that waits for a printer. */
  printSimkeyInvoice: [invoice?: object]
  printCodeInvoice: [ticket: object]
  printOrderDetail: [detailReply: object, 1]
  bluetoothConnect: [index: number]
  bluetoothDisconnect: [index: number]
}

/**
 * What covers the app during an action: a native screen of its own until the reply (`asks`) or from the reply on
 * (`opens`), or another app (`leaves`). Only for another app does a pause count as a departure.
 */
const COVERS: { [Action in keyof NativeActions]?: 'asks' | 'opens' | 'leaves' } = {
  getUUID: 'asks',
  getAccessCoarseLocation: 'asks',
  writeStoragePermisson: 'asks',
  cashierScanForPay: 'asks',
  cashierQRCodeForPay: 'asks',
  refundPayQRCode: 'asks',
  switchSimkeyInvoice: 'asks',
  switchRedSimkeyInvoice: 'asks',
  printSimkeyInvoice: 'asks',
  printCodeInvoice: 'asks',
  printOrderDetail: 'asks',
  bluetoothHasConnect: 'asks',
  bluetoothConnect: 'asks',
  openBrowserWithUrl: 'opens',
  openTxmcc: 'opens',
  openOuterUrl: 'leaves',
  openThirdApp: 'leaves',
  openDownLoadPage: 'leaves',
  callLocalPhone: 'leaves',
}

/** These wait for a printer and not for a person, so they fail without a reply in time. A later one is ignored. */
const WITH_TIMEOUT: (keyof NativeActions)[] = ['printOrderDetail', 'printCodeInvoice', 'bluetoothHasConnect']
const TIMEOUT_MS = 30_000

async function timeout(): Promise<never> {
  await delay(TIMEOUT_MS)
  throw new Error('No reply')
}

type Reply = { value?: unknown } | null | undefined
type AppVersion = Record<
  keyof NativeActions | 'bluetoothList',
  (options: { arguments: unknown[] }, callback?: (reply: Reply) => void) => Promise<Reply>
>
const plugin = registerPlugin<AppVersion>('AppVersion')

const replyText = (reply: Reply) =>
  typeof reply?.value === 'string' ? reply.value : (JSON.stringify(reply?.value) ?? '')

export const NativeBridge = {
  /** Resolves with the reply's text, or with nothing where there is no native side. Rejects when the action fails. */
  async ask<A extends keyof NativeActions>(action: A, ...args: NativeActions[A]): Promise<string | undefined> {
    if (!hasNativeSide()) return undefined
    if (COVERS[action] === 'opens') expectOwnScreen()
    if (COVERS[action] === 'leaves') expectNoOwnScreen()
    const call = () => {
      const reply = plugin[action]({ arguments: args })
      return WITH_TIMEOUT.includes(action) ? Promise.race([reply, timeout()]) : reply
    }
    return replyText(await (COVERS[action] === 'asks' ? inOwnScreen(call) : call()))
  },

  /** For the actions whose reply nobody waits for. */
  tell<A extends keyof NativeActions>(action: A, ...args: NativeActions[A]): void {
    NativeBridge.ask(action, ...args).catch(() => {})
  },
}

/** Scans for bluetooth devices. The callback gets the text of each result, and an empty one when the scan can't start. */
export function listenToBluetoothScan(callback: (text: string) => void): void {
  if (!hasNativeSide()) return callback('')
  // The phone may ask to switch bluetooth on.
  expectOwnScreen()
  plugin.bluetoothList({ arguments: [''] }, (reply) => callback(replyText(reply))).catch(() => callback(''))
}

/** A record out of a text from outside, or nothing when the text isn't the JSON of one. */
export function readRecord<T = Record<string, any>>(text: string | undefined): T | undefined {
  try {
    const value = JSON.parse(text ?? '')
    return isRecord(value) ? (value as T) : undefined
  } catch {
    return undefined
  }
}

type PhonePermission = 'reject_permission' | 'reject_no_ask'

export interface PermissionRefusal {
  refused: PhonePermission
}

const refusal = (reply: string | undefined): PermissionRefusal | undefined =>
  reply === 'reject_permission' || reply === 'reject_no_ask' ? { refused: reply } : undefined

/** The phone's id, or how the user refused it: a refusal must never pass for an id. Rejects without one. */
export async function askDeviceId(): Promise<{ id: string } | PermissionRefusal> {
  const id = await NativeBridge.ask('getUUID')
  if (!id) throw new Error('This phone has no id')
  return refusal(id) ?? { id }
}

/** Whether the app may write files outside its own folder. */
export async function askStorage(): Promise<{ granted: true } | PermissionRefusal> {
  return refusal(await NativeBridge.ask('writeStoragePermisson')) ?? { granted: true }
}

/** Whether the app may know the phone's place, as a bluetooth scan requires. Without the 1 it asks a second time. */
export async function askLocation(...first: [] | [1]): Promise<{ granted: true } | PermissionRefusal> {
  return refusal(await NativeBridge.ask('getAccessCoarseLocation', ...first)) ?? { granted: true }
}

import type { Code } from '@/account/user'

/** What became of a document that was sent to the tax device. */
export type DeviceAnswer =
  | { outcome: 'done'; body: Record<string, any> }
  /** The device said no; `text` is what to tell the user. */
  | { outcome: 'refused'; text: string; body: Record<string, any> }
  /** The back end could not pass the document on. */
  | { outcome: 'notRelayed'; text: string }
  | { outcome: 'noConnection'; text: string }

export interface DeviceCall {
  /** The stored organisation unless one is given; an empty text is sent as such. */
  orgid?: Code
  route?: 'bassby' | 'passby_spbm' | 'accountPassby'
  /** Whether the answer lies in the body itself or in its `output`. */
  within?: 'body' | 'output'
  /** Turns the device's text into advice. */
  advise?: (text: string) => string
  /** The title of the cloud-log entry of a failure; without one nothing is logged. */
  logTitle?: string
}

/** Sends one document to the tax device and tells how it went. Never rejects. */
export async function askDevice(_document: string, _call: DeviceCall = {}): Promise<DeviceAnswer> {
  return { outcome: 'noConnection', text: '网络请求失败' }
}

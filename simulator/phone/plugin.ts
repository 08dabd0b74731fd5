import type { AlipayApp } from './alipayApp.ts'
import type { Customer } from './customer.ts'
import type { Display } from './display.ts'
import type { Printer } from './printer.ts'

export type PhonePlatform = 'ANDROID' | 'IOS' | 'HTML'

/** What a plugin's methods get to work with. */
export interface Inside {
  platform: PhonePlatform
  model: string
  /** The context that a plugin's methods get. */
  kept: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>
  emit: (event: string, data?: unknown) => void
  printer: Printer
  customer: Customer
  alipayApp: AlipayApp
  display: Display
  /** The phone's persistent storage. */
  openPackagedPage: (address: string, title: string) => void
  /** Another app comes to the front, until the returned function is called. */
  leaveApp: () => () => void
}

export type Method = (options: any, hear?: (data: unknown) => void) => unknown

export type Plugin = (inside: Inside) => Record<string, Method>

import { registerPlugin, type PluginListenerHandle } from '@capacitor/core'
import type { JPushPlugin } from 'capacitor-plugin-jpush'
import { LocalStore } from '@/platform/LocalStore'

export interface PushNotification {
  title: string
  content: string
}

/** A message for the app itself, which no notification shows. */
export interface PushEvent extends PushNotification {
  extras: Record<string, any>
}

/** The result of setting an alias and tags; 0 is success. */
export interface AudienceOutcome {
  alias: string
  tags: string[]
  resultCode: number
}

interface PushEvents {
  notificationOpened: PushNotification
  notificationReceived: PushNotification
  messageReceived: PushEvent
  audienceSet: AudienceOutcome
}

/** What the app's own build of the push plugin adds to the published one. */
interface OwnBuild {
  setDebugMode(options: { debugMode: boolean }): Promise<void>
  setStatisticsReporting(options: { on: boolean }): Promise<void>
  /** The outcome comes later, as the event `audienceSet`. */
  setTagsWithAlias(options: { tags: string[]; alias: string }): Promise<void>
  setTags(options: { tags: string[] }): Promise<void>
  stopPush(): Promise<void>
  resumePush(): Promise<void>
  isPushStopped(): Promise<{ stopped: boolean }>
  getBadgeNumber(): Promise<{ badge: number | string }>
  setPaymentVoiceAlertsFlag(options: { flag: 0 | 1 }): Promise<void>
  getPaymentVoiceAlertsFlag(): Promise<{ flag: 0 | 1 }>
  addListener<Name extends keyof PushEvents>(
    name: Name,
    hear: (event: PushEvents[Name]) => void,
  ): Promise<PluginListenerHandle>
}

type Published = Pick<
  JPushPlugin,
  'startJPush' | 'checkPermissions' | 'requestPermissions' | 'getRegistrationID' | 'setAlias' | 'setBadgeNumber'
>

export const sdk = registerPlugin<Published & OwnBuild>('JPush')

/** The debug log of push, for developers. */
export function debugLog(value: unknown): void {
  if (LocalStore.get('DEBUG_LOG') === '1') console.log(value)
}

/** A push call that fails, or that this phone lacks, is only written to the debug log. */
export const catchToDebugLog = <T>(call: Promise<T>): Promise<T | void> => call.catch(debugLog)

import { shallowRef } from 'vue'
import type { Code } from '@/account/user'

/** A home page entry as the back end sends it. */
export interface AppEntry {
  entryId: Code
  name: string
  icon: string
  link: string
  visible: Code
  isFixed: Code
  simpleSupport: Code
  pageTitle: string
  channelID: Code
}

export const AppEntryList = shallowRef<AppEntry[]>([])

export async function getAppEntryList(_merchantId: Code | undefined): Promise<void> {}
export function onClickAppEntry(_entry: AppEntry, _merchantId: Code | undefined): void {}

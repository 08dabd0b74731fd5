import { reactive } from 'vue'

/** An entry of a message list, with what its fetcher adds. */
export interface MessageCenterItem {
  ext: string
  date?: string
  delKey?: string
  sendID?: string
  [field: string]: unknown
}

/** The newest message of each kind, and how many there are. */
export const newestMessages = reactive({})

/** Forgets the messages of the account that is signing out. */
export function clearMessages(): void {}

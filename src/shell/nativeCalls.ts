import { reportMerchantPromote } from '@/push/promotion'

/** What the app's native part may call, by name: nothing else of the app is within its reach. */
const CALLS = {
  /** The user opened the notification of a promotion. */
  nativeJpushReport: (messageId: string) => reportMerchantPromote(messageId),
}

export const takeNativeCalls = () => void Object.assign(window, CALLS)

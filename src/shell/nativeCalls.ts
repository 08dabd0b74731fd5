/** What the app's native part may call, by name: nothing else of the app is within its reach. */
const CALLS = {
  /** The user opened the notification of a promotion, which may be what started the app. */
  nativeJpushReport: (messageId: string) =>
    void import('@/push/promotion').then(({ reportMerchantPromote }) => reportMerchantPromote(messageId)),
}

export const exposeNativeCalls = () => void Object.assign(window, CALLS)

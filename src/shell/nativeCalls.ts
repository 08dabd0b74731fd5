/** The only functions of the app that its native part can call, by name. */
const CALLS = {
  /** The user opened the notification of a promotion, which may be what started the app. */
  nativeJpushReport: (messageId: string) =>
    void import('@/push/promotion').then(({ reportMerchantPromote }) => reportMerchantPromote(messageId)),
}

export const exposeNativeCalls = () => void Object.assign(window, CALLS)

import { registerPlugin } from '@capacitor/core'
import { inOwnScreen } from './ownScreens'

/** A prepaid order as the payee's server has signed it. */
export type WeChatRequest = Record<'partnerid' | 'prepayid' | 'noncestr' | 'timestamp' | 'sign', string>

const plugin = registerPlugin<{ sendPaymentRequest(request: WeChatRequest): Promise<void> }>('Wechat')

/** Pays in the WeChat app. Rejects with the plugin's error. */
export const payWithWeChat = (request: WeChatRequest) => inOwnScreen(() => plugin.sendPaymentRequest(request))

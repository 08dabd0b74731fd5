import type { Plugin } from '../plugin.ts'

/** WeChat pays any request that is signed. */
export const Wechat: Plugin = () => ({
  sendPaymentRequest({ sign }: { sign?: string }) {
    if (!sign) throw new Error('参数格式错误')
  },
})

import { payWithWeChat, type WeChatRequest } from '@/platform/wechat'
import { showAlert } from '@/ui/popups'

/** Unused: the back end has no operation that signs a request for WeChat. */
export const WeChatSrv = {
  getPayParams(): void {},

  async pay(request: WeChatRequest): Promise<'Success'> {
    try {
      await payWithWeChat(request)
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error)
      void showAlert(`Failed: ${reason}`)
      return Promise.reject(reason)
    }
    void showAlert('Success')
    return 'Success'
  },
}

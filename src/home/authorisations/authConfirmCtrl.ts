import { computed } from 'vue'
import type { AuthRequest } from '@/push/authRequests'
import { hideDialog, isDialogShown } from '@/ui/dialogs'
import { once } from '@/ui/waiting'
import { businessAppId, GRANT, REFUSE, showGrantedToast, updateStatusAuth } from './authorisations'

const ASSISTED_INVOICING = {
  title: '协助开票授权',
  text: '您的业务员发起协助开票授权请求。同意后，业务员将获取您的开票设备信息，并可以帮助您开具发票。请与您的业务员线下沟通确认。授权后您仍可在我的-设置-授权管理页面取消授权。',
}
const CREDIT_CHECK =
  '您的业务员发起征信授权请求。同意后，业务员将获取您的发票信息，授权后您仍可在我的-设置-授权管理页面取消授权。'

const hiddenAuthConfirmModal = () => hideDialog('authConfirmModal')
/** The dialog can still be tapped while it slides out. */
const isOpen = () => isDialogShown('authConfirmModal')

/** `authInfo` is the request of a credit check. Without one the dialog asks for assisted invoicing. */
export function authConfirmCtrl(authInfo: () => AuthRequest | undefined) {
  return {
    wording: computed(() => (authInfo() ? { title: authInfo()!.title, text: CREDIT_CHECK } : ASSISTED_INVOICING)),

    authConfirm: once(async () => {
      const request = authInfo()
      if (!isOpen() || !(await updateStatusAuth(request ? request.extras.appId : businessAppId(), GRANT))) return
      // A request that came meanwhile is still to be answered.
      if (request === authInfo()) hiddenAuthConfirmModal()
      showGrantedToast()
    }),

    /** Only a credit check is refused; a request for assisted invoicing stays pending. */
    authRefuse(): void {
      const request = authInfo()
      if (request && isOpen()) void updateStatusAuth(request.extras.appId, REFUSE, { loading: false })
      hiddenAuthConfirmModal()
    },
  }
}

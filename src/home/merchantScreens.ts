import { LocalStore } from '@/platform/LocalStore'
import { go } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'

export const goPOSMng = () => go('posMng')
export const achieveServiceStatus = () => go('serviceApply')
export const goAccountCenter = () => go('accountCenter')

/** No entry offers this. Once payments are open, the merchant's own data stay as they are. */
export const appendMerchantInfo = () =>
  LocalStore.get('MERCHANT_TRANS_STATUS') === '6'
    ? showAlert('支付业务已开通，不可修改商户基本信息')
    : go('merchantRegisterThird', { isLogined: true })

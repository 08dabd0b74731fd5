import { LocalStore } from '@/platform/LocalStore'
import { go, type ScreenName } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'

// Ways on from 我的 that no entry offers yet. Their screens aren't in the table, so for now they open nothing.
const open = (name: string, params = {}) => go(name as ScreenName, params)

export const goPOSMng = () => open('posMng')
export const achieveServiceStatus = () => open('serviceApply')
export const goAccountCenter = () => open('accountCenter')

/** Once payments are open, the merchant's own data stay as they are. */
export const appendMerchantInfo = () =>
  String(LocalStore.getObject('MERCHANT_TRANS_STATUS')) === '6'
    ? showAlert('支付业务已开通，不可修改商户基本信息')
    : open('merchantRegisterThird', { isLogined: true })

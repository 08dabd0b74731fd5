import { LocalStore } from '@/platform/LocalStore'
import { go, type ScreenName } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'

// Ways on from 我的 that no entry offers yet.

// These screens aren't in the table: the ways to them open nothing until they are.
const open = (name: string) => go(name as ScreenName)
export const goPOSMng = () => open('posMng')
export const achieveServiceStatus = () => open('serviceApply')
export const goAccountCenter = () => open('accountCenter')

/** Once payments are open, the merchant's own data stay as they are. */
export const appendMerchantInfo = () =>
  LocalStore.get('MERCHANT_TRANS_STATUS') === '6'
    ? showAlert('支付业务已开通，不可修改商户基本信息')
    : go('merchantRegisterThird', { isLogined: true })

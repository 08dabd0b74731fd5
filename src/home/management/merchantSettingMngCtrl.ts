/*
 * Builds a settings menu whose three rows each open their own screen, and requests the stores on
 * entry without checking whether some are already held.
 */
import { getStores } from '@/merchant/stores'
import { unionMerchantId } from '@/session/user'
import type { MenuRow } from '@/ui/MenuList.vue'
import { go, onEnter } from '@/ui/navigation'

export function merchantSettingMngCtrl() {
  onEnter(() => getStores(unionMerchantId()))
  const entries: MenuRow[] = [
    { text: '账号管理', icon: 'friends-o', open: () => go('EmployeeMng') },
    { text: '外卖订单配置', icon: 'bag-o', open: () => go('takeOutConfig') },
    { text: '消息配置', icon: 'chat-o', open: () => go('msgConfig') },
  ]
  return { entries }
}

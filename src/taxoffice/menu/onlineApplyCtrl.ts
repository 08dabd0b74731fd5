/*
 * Supplies menu rows that each open another screen: where `isVaziPlat()` holds just the purchase
 * entry, elsewhere the three rows for applying online. The choice is made once per call, so later
 * changes don't alter the rows.
 */
import { isVaziPlat } from '@/session/user'
import type { MenuRow } from '@/ui/MenuList.vue'
import { go } from '@/ui/navigation'

const goOnlineApplyVerify = () => go('onlineApplyVerify')
const goOnlineApplyManageIndex = () => go('onlineApplyManage')
const goOnlineApplyLGTBCX = () => go('onlineApplyLGTBCX')
const goBuyInvoiceIntoDevice = () => go('buyInvoiceIntoDevice')

export function onlineApplyCtrl() {
  const entries: MenuRow[] = isVaziPlat()
    ? [{ text: '购票录入', icon: 'down', open: goBuyInvoiceIntoDevice }]
    : [
        { text: '申领电子发票', icon: 'add-o', open: goOnlineApplyVerify },
        { text: '申领发票管理', icon: 'records-o', open: goOnlineApplyManageIndex },
        { text: '申领发票录入税控盘', icon: 'down', open: goOnlineApplyLGTBCX },
      ]
  return { entries }
}

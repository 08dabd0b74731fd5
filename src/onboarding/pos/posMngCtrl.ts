/*
 * Supplies the POS menu with its two entries, one leading to the products and one to the
 * applications already made.
 */
import type { MenuRow } from '@/ui/MenuList.vue'
import { go } from '@/ui/navigation'

const enterProductList = () => go('productList')
const enterPosApplyQuery = () => go('posApplyQuery')

export function posMngCtrl() {
  const entries: MenuRow[] = [
    { text: 'POS申请', icon: 'cashier-o', open: enterProductList },
    { text: 'POS申请查询', icon: 'records-o', open: enterPosApplyQuery },
  ]
  return { entries }
}

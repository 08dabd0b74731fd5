/*
 * Supplies the entries of two menus. The account centre leads to the value-added services, and
 * their menu leads on to the purchase page and the purchase records, all through `go`.
 */
import type { MenuRow } from '@/ui/MenuList.vue'
import { go } from '@/ui/navigation'

const goValueAddedService = () => go('valueAddedService')
const goPurchaseValueAddedService = () => go('purchaseValueAddedService')
const goLogValueAddedService = () => go('logValueAddedService')

export function accountCenterCtrl() {
  const entries: MenuRow[] = [{ text: '增值服务充值', icon: 'gem-o', open: goValueAddedService }]
  return { entries }
}

export function valueAddedServiceCtrl() {
  const entries: MenuRow[] = [
    { text: '充值服务', icon: 'gold-coin-o', open: goPurchaseValueAddedService },
    { text: '充值记录', icon: 'records-o', open: goLogValueAddedService },
  ]
  return { entries }
}
